/*
 * Starts the analytics service on a headless host whose HTTP requests are answered by a local
 * handler, then times calls of TrackEvent. Run does the whole pass twice, each with its own host,
 * and only the second pass writes to the caller's table. Within a pass, StartAnalytics has to come
 * first, because the Analytics property asks the service locator for the service. MeasureFrames
 * then sends 30 bursts of events, and a handler of the pause event sends a smaller burst while the
 * host is paused. Both get their times from MeasureEvents.
 */
using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;

namespace Benchmarks;

/// <summary>Measures how long the studio's analytics events occupy the main thread.</summary>
internal sealed class AnalyticsTopic : Topic
{
    private const int EventsPerFrame = 1_000;
    private const int EventsWhilePaused = 20;
    /// <summary>
    /// One dictionary serves all events, so building it adds neither time nor bytes to the results.
    /// </summary>
    private static readonly Dictionary<string, string?> Values = new() { ["type"] = "shop", ["step"] = "open", ["item"] = "tomato" };

    public override string Name => "studio analytics: calls";

    /// <summary>
    /// The lookup runs on each access, so its cost is part of the time of each tracked event.
    /// </summary>
    private static IAnalyticsService Analytics => ServiceLocator.Instance.GetService<IAnalyticsService>();

    public override void Run(ResultTable table)
    {
        // The first run is not reported, because it includes the time of the JIT compiler.
        Measure(new ResultTable { IsSilent = true });
        Measure(table);
    }

    private static void Measure(ResultTable table)
    {
        using var host = new HeadlessHost();
        Logger.GlobalSettings.Level = LogLevel.Off;
        SharedHttp.Handler = new Collector();
        var start = Stopwatch.GetTimestamp();
        StartAnalytics();
        table.AddRow("start, including the event for a new installation", Stopwatch.GetElapsedTime(start).TotalMilliseconds);

        foreach (var name in (string[])["fps", "gold", "xp_level", "xp", "capacity", "ms_timestamp", "board_size", "game_index"])
        {
            // The entries are added after the start has been timed, so they can influence only the
            // event measurements.
            VA.Config.AddToPayload(name, static () => "12");
        }

        MeasureFrames(table, host);
        AppLifeCycleManager.OnPauseStateChanged += MeasurePause;
        host.PauseFor(TimeSpan.FromMinutes(1));
        // The event is static and can outlive this pass. If the handler stayed, the one from the
        // silent pass could run again in the second pass and send 20 more events.
        AppLifeCycleManager.OnPauseStateChanged -= MeasurePause;

        void MeasurePause(object? sender, PauseStateChangeEventArgs args)
        {
            if (args.IsPaused)
            {
                table.AddRow($"{EventsWhilePaused} events while the game is paused", MeasureEvents(EventsWhilePaused));
            }
        }
    }

    private static void StartAnalytics()
    {
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "farm")
            .PutData("BufferType", BufferType.AsyncThreadSqlite);
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), static () => new AnalyticsService(null)));
    }

    private static void MeasureFrames(ResultTable table, HeadlessHost host)
    {
        var times = new List<double>();
        var bytesInLastFrame = 0L;
        for (var frame = 0; frame < 30; frame++)
        {
            var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
            times.Add(MeasureEvents(EventsPerFrame));
            // Only the count of the last frame is kept, so allocations of a first use do not
            // appear. It covers this thread alone, not the work of background threads.
            bytesInLastFrame = GC.GetAllocatedBytesForCurrentThread() - bytesBefore;
            host.RunFrames();
            // Waiting until no events are pending keeps the backlog of one frame from slowing the
            // next.
            while (VA.HasPendingEvents())
            {
                Thread.Sleep(5);
            }
        }

        // With 30 times, index 15 is the upper of the two middle values, and a single slow frame
        // hardly shifts it.
        var median = times.Order().ElementAt(times.Count / 2);
        table.AddRow($"{EventsPerFrame:N0} events in one frame", median, bytesInLastFrame, limit: 4);
    }

    private static double MeasureEvents(int eventCount)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < eventCount; i++)
        {
            Analytics.TrackEvent("ui", Values);
        }

        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private sealed class Collector : HttpMessageHandler
    {
        /// <summary>
        /// Each request gets status 200, the default of HttpResponseMessage, without any network
        /// access.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage { Content = new StringContent("ok") });
    }
}
