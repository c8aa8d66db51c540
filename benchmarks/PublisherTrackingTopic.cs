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
    private const int QueueCount = 3;
    private const int EventsPerQueue = 10_000;
    private const int BatchSize = 1_000;

    private static readonly Dictionary<string, object?> CustomData = new() { ["field"] = 12 };

    public override string Name => "publisher tracking";

    public override void Run(ResultTable table)
    {
        var folder = Directory.CreateTempSubdirectory("tracking-").FullName;
        try
        {
            MeasureLogging(table, folder);

            // The first run is not reported, because it includes the time of the JIT compiler.
            MeasureReload(new ResultTable { IsSilent = true }, folder);
            MeasureReload(table, folder);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void MeasureLogging(ResultTable table, string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        SharedHttp.Handler = new AcceptingServer();
        var start = Stopwatch.GetTimestamp();
        var container = CreateContainer();
        table.AddRow("build the container of the publisher's services", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        var trackService = container.Get<TrackServiceBase>();
        var settings = container.Get<BatchedTrackSettings>();
        settings.FloodTime = TimeSpan.Zero;

        table.Measure("an idle frame", () => host.RunFrames());
        start = Stopwatch.GetTimestamp();
        trackService.LogCount("first");
        table.AddRow(
            "log the first event, which also logs the events that describe the device", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        table.Measure("log a count", () => trackService.LogCount("harvest", 3), limit: 0.005);
        table.Measure("log an event with custom data", () => trackService.LogEvent("game", "harvest", CustomData));
        table.Measure("a frame while offline and with full queues", () => host.RunFrames());

        start = Stopwatch.GetTimestamp();
        container.Dispose();
        table.AddRow("dispose of the container after all events are written", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        DeleteStoredEvents(folder);
    }

    /// <summary>
    /// Measures the longest frame while the tracking service loads the events that an earlier session has stored, and while it sends them.
    /// </summary>
    private static void MeasureReload(ResultTable table, string folder)
    {
        StoreEvents(folder);
        using var host = new HeadlessHost(dataFolder: folder);
        var server = new AcceptingServer();
        SharedHttp.Handler = server;
        var container = CreateContainer();
        container.Get<BatchedTrackSettings>().FloodTime = TimeSpan.Zero;
        var trackService = container.Get<BatchedTrackServiceBase>();
        var loadedEventCount = 0;
        trackService.OnTrackEventLoaded += (_, _) => loadedEventCount++;
        table.AddRow(
            $"load {QueueCount * EventsPerQueue:N0} stored events: the longest frame",
            MeasureLongestFrame(host, () => loadedEventCount < QueueCount * EventsPerQueue),
            limit: 8);
        var startedBatchCount = 0;
        trackService.OnBeforeSend += (_, _) => startedBatchCount++;

        // In a real game, the events that describe the device are logged long before a player signs in.
        container.Get<TrackServiceBase>().InitializeAppLoadId();
        SignIn(container);
        var config = container.Get<AutoCollectedEventsRemoteConfigProvider>().GetConfigAsync();
        table.AddRow("load the list of disabled events: the longest frame", MeasureLongestFrame(host, () => !config.IsCompleted));

        // Several event queues may send a batch in the same frame, so the time of a frame is divided by the number of its batches.
        var longestBatch = MeasureLongestFrame(
            host, () => server.BatchCount < QueueCount * EventsPerQueue / BatchSize, () => startedBatchCount);
        table.AddRow($"send a batch of {BatchSize:N0} events: the longest time in a frame", longestBatch, limit: 4);
        container.Dispose();
        DeleteStoredEvents(folder);
    }

    /// <summary>Simulates a game that stores events in all queues, but exits before it can send them.</summary>
    private static void StoreEvents(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        using var container = CreateContainer();
        container.Get<BatchedTrackSettings>().FloodTime = TimeSpan.Zero;
        var trackService = container.Get<TrackServiceBase>();
        for (var i = 0; i < EventsPerQueue; i++)
        {
            trackService.LogCount("harvest", i);
            trackService.LogEvent(new TrackEvent("urgent", "1.0", """{"a":1}""", highPriority: true));
            trackService.LogEvent("game", "harvest", CustomData);
        }
    }

    private static void SignIn(Qdk container)
    {
        var session = new ServiceSession(password: null, new Qid(5), Snid.Quenza, new Snuid("player"));
        session.SetPlayerId(new Pid(5));
        session.SetToken("token", DateTime.MaxValue);
        container.Get<ServiceClientBase>().SetSession(session);
    }

    private static void DeleteStoredEvents(string folder)
    {
        foreach (var jobs in Directory.GetDirectories(folder, "trackCalls*"))
        {
            Directory.Delete(jobs, recursive: true);
        }
    }

    /// <summary>
    /// Runs frames as long as a condition is true, and returns the duration of the longest frame in milliseconds. If
    /// <paramref name="countOperations"/> is given, returns the highest time per operation of any frame instead.
    /// </summary>
    /// <param name="countOperations">
    /// Returns the number of operations so far. The duration of a frame is divided by the number of operations in it.
    /// </param>
    private static double MeasureLongestFrame(HeadlessHost host, Func<bool> isRunning, Func<int>? countOperations = null)
    {
        const int TimeoutSeconds = 30;
        var longest = 0.0;
        var start = Stopwatch.GetTimestamp();
        while (isRunning())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > TimeoutSeconds)
            {
                throw new InvalidOperationException($"The operation has not ended within {TimeoutSeconds} seconds.");
            }

            var operationsBefore = countOperations?.Invoke() ?? 0;
            var frameStart = Stopwatch.GetTimestamp();
            host.RunFrames();
            var milliseconds = Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds;
            var operationCount = (countOperations?.Invoke() ?? 0) - operationsBefore;
            longest = Math.Max(longest, milliseconds / Math.Max(1, operationCount));

            // The operation continues on other threads, which need some time between the frames.
            Thread.Sleep(1);
        }

        return longest;
    }

    private static Qdk CreateContainer()
    {
        // Each new host resets the log settings, so they must be set again.
        Config.Current = new Config(["/enable/error/Benchmarks/console"]);
        var builder = new Qdk.Builder(new QdkSettings(appId: "1", appVersion: "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesTrack>();
        builder.SetFactory(static container => new ServicesSettings.Builder
        {
            QuenzaAppId = "1",
            ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        }.Build());
        return builder.Build(validateDependencyUnions: true);
    }

    /// <summary>A server that accepts all events.</summary>
    private sealed class AcceptingServer : HttpMessageHandler
    {
        private int _batchCount;

        public int BatchCount => _batchCount;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (request.RequestUri!.AbsolutePath.EndsWith("/track/events", StringComparison.Ordinal))
            {
                Interlocked.Increment(ref _batchCount);
            }

            var content = new StringContent("""{"batches":1,"data":[]}""");
            return Task.FromResult(new HttpResponseMessage(HttpStatusCode.OK) { Content = content });
        }
    }
}
