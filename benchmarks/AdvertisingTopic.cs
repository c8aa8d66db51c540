using System.Diagnostics;
using Backend;
using Nexo;
using Outside;
using Outside.Advertising;
using Play;
using Quenza.Ads;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Measures the cost of advertisements: starting them at the beginning of the game, queries by menus, and granting a reward.
/// </summary>
internal sealed class AdvertisingTopic : Topic
{
    private const int Frame = 16;
    private const double LongestFrame = 8;
    private const string Receiver = "QuenzaMobileAdsObject";

    public override string Name => "advertising: its start, and what it is asked while the farm is played";

    public override void Run(Table table)
    {
        using var world = new BackendState(new BackendSettings
        {
            AppIds = ["5120347"],
            Secret = Secrets.Get,
            Experiments = Resources.ReadText("Data/experiments")!,
        });
        using var host = new HeadlessHost(() =>
        {
            WebGateway.Handler = world.CreateHandler();
            PlatformServices.Ads.Settings = new AdSimulationSettings { LoadSeconds = 0, Viewer = AdViewer.WatchesToEnd };
            Quietly.Begin();
        });
        NewPlayer.AcceptTerms(host);
        MeasureStart(table, host);
        var ads = GameServices.GetAdManager();
        ads.PrepareRewardedVideo();
        while (!ads.CanShowRewardedVideo())
        {
            Step(host);
        }

        table.Measure("asking whether there is a video", () => ads.CanShowRewardedVideo(), 0.001);
        table.Measure("a call that nobody wants to read in the log", static () => AdLogger.Trace("AdvertisingTopic", "Run", "slot", "surface"), 0.0001);
        MeasureReward(table, host, ads);
    }

    private static void MeasureStart(Table table, HeadlessHost host)
    {
        var longest = 0.0;
        while (!ServiceLocator.Instance.HasService<IAdvertisingService>())
        {
            // The last of these frames starts the advertising service.
            longest = Step(host);
        }

        var (start, frames) = (Stopwatch.GetTimestamp(), 1);
        while (!GameServices.GetAdService().HasReportedInitialization)
        {
            longest = Math.Max(longest, Step(host));
            frames++;
        }

        table.Row($"until there are advertisements, {frames} frames", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);
        table.Row("the longest frame in between", longest, 0, LongestFrame);
    }

    /// <summary>
    /// Measures the time from the plug-in's message that a video has ended until the reward is granted, including all event handlers.
    /// </summary>
    private static void MeasureReward(Table table, HeadlessHost host, AdManager ads)
    {
        var (told, paid, frame) = (0L, 0.0, 0);
        ads.ShowRewardedVideo(() => (paid, frame) = (Stopwatch.GetElapsedTime(told).TotalMilliseconds, Time.Frame - frame));
        while (paid == 0)
        {
            // The last of these frames delivers the message.
            (told, frame) = (Stopwatch.GetTimestamp(), Time.Frame);
            host.RunFrames();
        }

        table.Row($"from the end of a video to its reward, {frame} frame", paid, 0, LongestFrame);
    }

    /// <summary>Runs a frame and returns its duration in milliseconds. Then waits, so that the simulated servers can work.</summary>
    private static double Step(HeadlessHost host)
    {
        var start = Stopwatch.GetTimestamp();
        host.RunFrames();
        var taken = Stopwatch.GetElapsedTime(start);
        Thread.Sleep(Frame);
        return taken.TotalMilliseconds;
    }
}
