using System.Diagnostics;
using System.Net;
using Nexo;
using Quenza.Core;
using Quenza.Core.Net.Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;

namespace Benchmarks;

/// <summary>Measures how long the tracking service occupies the main thread.</summary>
internal sealed class PublisherTrackingTopic : Topic
{
    private const int Stored = 10_000;
    private const int BatchSize = 1_000;

    private static readonly Dictionary<string, object?> Free = new() { ["field"] = 12 };

    public override string Name => "publisher tracking";

    public override void Run(Table table)
    {
        var folder = Directory.CreateTempSubdirectory("tracking-").FullName;
        try
        {
            MeasureLogging(table, folder);

            // The first run only warms up the JIT compiler.
            MeasureReload(new Table(), folder);
            MeasureReload(table, folder);
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    private static void MeasureLogging(Table table, string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        WebGateway.Handler = new Taker();
        var start = Stopwatch.GetTimestamp();
        var container = CreateContainer();
        table.Row("build the container with it", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);
        var track = container.Get<TrackServiceBase>();
        var settings = container.Get<BatchedTrackSettings>();
        settings.FloodTime = TimeSpan.Zero;

        table.Measure("an idle frame", () => host.RunFrames());
        start = Stopwatch.GetTimestamp();
        track.LogCount("first");
        table.Row("the first event of a run, with all there is to tell of the device", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);
        table.Measure("log a count", () => track.LogCount("harvest", 3), 0.005);
        table.Measure("log an event with free data", () => track.LogEvent("game", "harvest", Free));
        table.Measure("a frame, offline and with all queues full", () => host.RunFrames());

        start = Stopwatch.GetTimestamp();
        container.Dispose();
        table.Row("end when all is written", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);
        Clean(folder);
    }

    private static void MeasureReload(Table table, string folder)
    {
        using (new HeadlessHost(dataFolder: folder))
        {
            var container = CreateContainer();
            container.Get<BatchedTrackSettings>().FloodTime = TimeSpan.Zero;
            var track = container.Get<TrackServiceBase>();
            for (var i = 0; i < Stored; i++)
            {
                track.LogCount("harvest", i);
                track.LogEvent(new TrackEvent("urgent", "1.0", """{"a":1}""", true));
                track.LogEvent("game", "harvest", Free);
            }

            container.Dispose();
        }

        using var host = new HeadlessHost(dataFolder: folder);
        var taker = new Taker();
        WebGateway.Handler = taker;
        var restarted = CreateContainer();
        restarted.Get<BatchedTrackSettings>().FloodTime = TimeSpan.Zero;
        var loaded = 0;
        restarted.Get<BatchedTrackServiceBase>().OnTrackEventLoaded += (_, _) => loaded++;
        table.Row($"find {3 * Stored:N0} events again: the longest frame", LongestFrame(host, () => loaded < 3 * Stored), 0, 8);
        var leaving = 0;
        restarted.Get<BatchedTrackServiceBase>().OnBeforeSend += (_, _) => leaving++;

        // In a real game, the events that describe the device have long been sent when a player signs in.
        restarted.Get<TrackServiceBase>().InitializeAppLoadId();
        var session = new ServiceSession(null, new Qid(5), Snid.Quenza, new Snuid("player"));
        session.SetPlayerId(new Pid(5));
        session.SetToken("token", DateTime.MaxValue);
        restarted.Get<ServiceClientBase>().SetSession(session);
        var config = restarted.Get<AutoCollectedEventsRemoteConfigProvider>().GetConfigAsync();
        table.Row("hear which events are wanted: the longest frame", LongestFrame(host, () => !config.IsCompleted), 0);

        // All three event queues may send a batch in the same frame.
        table.Row(
            $"send a batch of {BatchSize:N0}: the longest time in a frame",
            LongestFrame(host, () => taker.Batches < 3 * Stored / BatchSize, () => leaving),
            0,
            4);
        restarted.Dispose();
        Clean(folder);
    }

    private static void Clean(string folder)
    {
        foreach (var jobs in Directory.GetDirectories(folder, "trackCalls*"))
        {
            Directory.Delete(jobs, true);
        }
    }

    /// <param name="count">Counts operations. The time of a frame is divided by the number of operations in it.</param>
    private static double LongestFrame(HeadlessHost host, Func<bool> goesOn, Func<int>? count = null)
    {
        var longest = 0.0;
        for (var begun = Stopwatch.GetTimestamp(); goesOn(); Thread.Sleep(1))
        {
            if (Stopwatch.GetElapsedTime(begun).TotalSeconds > 30)
            {
                throw new InvalidOperationException("It does not end.");
            }

            var (before, start) = (count?.Invoke() ?? 0, Stopwatch.GetTimestamp());
            host.RunFrames();
            var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            longest = Math.Max(longest, time / Math.Max(1, (count?.Invoke() ?? 0) - before));
        }

        return longest;
    }

    private static Qdk CreateContainer()
    {
        Config.Current = new Config(["/enable/error/Benchmarks/console"]);
        var builder = new Qdk.Builder(new QdkSettings("1", "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesTrack>();
        builder.SetFactory(static container => new ServicesSettings.Builder
        {
            QuenzaAppId = "1",
            ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        }.Build());
        return builder.Build(true);
    }

    /// <summary>A server that accepts all events.</summary>
    private sealed class Taker : HttpMessageHandler
    {
        private int _batches;

        public int Batches => _batches;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var isBatch = request.RequestUri!.AbsolutePath.EndsWith("/track/events", StringComparison.Ordinal);
            Interlocked.Add(ref _batches, isBatch ? 1 : 0);
            return Task.FromResult(new HttpResponseMessage(HttpStatusCode.OK) { Content = new StringContent("""{"batches":1,"data":[]}""") });
        }
    }
}
