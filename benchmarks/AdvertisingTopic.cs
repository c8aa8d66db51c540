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

/// <summary>Measures the cost of the ad code: starting it, checking in menus whether an ad is available, and granting a reward.</summary>
internal sealed class AdvertisingTopic : Topic
{
    private const int FrameMilliseconds = 16;
    private const double MaxFrameMilliseconds = 8;

    public override string Name => "advertising: startup, queries and rewards";

    public override void Run(ResultTable table)
    {
        using var backend = new BackendState(new BackendSettings
        {
            AppIds = ["5120347"],
            GetSecret = Secrets.Get,
            Experiments = Resources.ReadText("Data/experiments")!,
        });
        using var host = new HeadlessHost(() =>
        {
            SharedHttp.Handler = backend.CreateHandler();
            PlatformServices.Ads.Settings = new AdSimulationSettings { LoadSeconds = 0, Viewer = AdViewerBehavior.WatchesToEnd };
            QuietConsole.StartGame();
        });
        NewPlayer.AcceptTerms(host);
        MeasureStart(table, host);
        var ads = GameServices.GetAdManager();
        ads.PrepareRewardedVideo();
        while (!ads.CanShowRewardedVideo())
        {
            RunFrame(host);
        }

        table.Measure("check whether a rewarded video is available", () => ads.CanShowRewardedVideo(), limit: 0.001);
        table.Measure(
            "log a message below the log level", static () => AdLogger.Trace("AdvertisingTopic", "Run", "slot", "surface"), limit: 0.0001);
        MeasureReward(table, host, ads);
    }

    private static void MeasureStart(ResultTable table, HeadlessHost host)
    {
        // The last of these frames starts the advertising service.
        var startFrameMilliseconds = 0.0;
        while (!ServiceLocator.Instance.HasService<IAdvertisingService>())
        {
            startFrameMilliseconds = RunFrame(host);
        }

        var start = Stopwatch.GetTimestamp();
        var longestFrame = startFrameMilliseconds;
        var frameCount = 1;
        while (!GameServices.GetAdService().HasReportedInitialization)
        {
            longestFrame = Math.Max(longestFrame, RunFrame(host));
            frameCount++;
        }

        table.AddRow($"start of the advertising service, {frameCount} frames", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        table.AddRow("the longest of these frames", longestFrame, limit: MaxFrameMilliseconds);
    }

    /// <summary>
    /// Measures the time from the plug-in's message that a video has ended until the reward is granted, including all event handlers.
    /// </summary>
    private static void MeasureReward(ResultTable table, HeadlessHost host, AdManager ads)
    {
        var startTimestamp = 0L;
        var startFrameNumber = 0;
        double? rewardMilliseconds = null;
        var framesUntilReward = 0;
        ads.ShowRewardedVideo(() =>
        {
            rewardMilliseconds = Stopwatch.GetElapsedTime(startTimestamp).TotalMilliseconds;
            framesUntilReward = Time.Frame - startFrameNumber;
        });

        // The last of these frames delivers the plug-in's message.
        while (rewardMilliseconds == null)
        {
            startTimestamp = Stopwatch.GetTimestamp();
            startFrameNumber = Time.Frame;
            host.RunFrames();
        }

        var label = $"from the end of a video to its reward, {framesUntilReward} frame";
        table.AddRow(label, rewardMilliseconds.Value, limit: MaxFrameMilliseconds);
    }

    /// <summary>Runs a frame and returns its duration in milliseconds. Also gives the simulated servers some time to work.</summary>
    private static double RunFrame(HeadlessHost host)
    {
        var start = Stopwatch.GetTimestamp();
        host.RunFrames();
        var duration = Stopwatch.GetElapsedTime(start);
        Thread.Sleep(FrameMilliseconds);
        return duration.TotalMilliseconds;
    }
}
