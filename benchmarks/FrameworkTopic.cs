/*
 * Starts the studio's framework on a headless host and drives its services frame by frame. Run
 * does the start twice, on two hosts, and uses the second host for the other measurements.
 * MeasureStart must come first, because the others use the services and the thread dispatcher of
 * the running framework. They share one host, so what one leaves behind, such as the waiting
 * tasks, is still there for the next. MeasureCacheCleaning comes last and moves the host's clock,
 * which therefore affects no other measurement.
 */
using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.Persistence;

namespace Benchmarks;

/// <summary>Measures the studio's framework: its startup, an idle frame, and the execution of actions that other threads post.</summary>
internal sealed class FrameworkTopic : Topic
{
    public override string Name => "framework";

    public override void Run(ResultTable table)
    {
        // The first start is not reported, because it includes the time of the JIT compiler.
        using (var firstHost = new HeadlessHost())
        {
            MeasureStart(new ResultTable { IsSilent = true }, firstHost);
        }

        using var host = new HeadlessHost();
        MeasureStart(table, host);
        MeasureIdleFrame(table, host);
        MeasureQueue(table, host);
        MeasureCacheCleaning(table, host);
    }

    private static void MeasureStart(ResultTable table, HeadlessHost host)
    {
        const int MaxFrameCount = 1000;
        EngineConsole.PrintFilter = static (_, _) => false;

        // Startup would otherwise wait until the player accepts the terms of service, and for responses from servers.
        Preferences.SetInt("data_policy_terms_of_services_status", 1);
        Reachability.IsForcedOffline = true;

        var start = Stopwatch.GetTimestamp();
        VXApp.Init(new VXAppConfig("orchadoa", forceCultureThreadInfo: "invariant", contextInitializer: new Settings()));
        var frameCount = 0;
        // The start continues over several frames, so the host has to run until the framework
        // reports that it is initialized.
        while (!VXApp.Initialized)
        {
            // The check comes before the next frame, so a start that completes in exactly the
            // 1,000th frame still succeeds. One that never completes ends in an exception instead
            // of an endless loop.
            if (frameCount == MaxFrameCount)
            {
                throw new InvalidOperationException($"The services have not started within {MaxFrameCount} frames.");
            }

            host.RunFrames();
            frameCount++;
        }

        var milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        table.AddRow($"start of all services, number of frames: {frameCount}", milliseconds, limit: 60);
    }

    private static void MeasureIdleFrame(ResultTable table, HeadlessHost host)
    {
        var persistency = ServiceLocator.Instance.GetService<IPersistencyService>();
        var logger = Logger.Factory.Create("benchmark");
        persistency.SetInt("eggs", 5, flush: false);
        persistency.SetString("name", "Berta", flush: false);
        // These tasks never complete, because their callback always returns InProgress. Nothing
        // here removes them, so they also wait during the later measurements on this host.
        for (var i = 0; i < 10; i++)
        {
            FrameControlledTaskManager.GlobalInstance.Push(
                "waiting", static () => FrameControlledTaskExecutionState.InProgress, FrameControlledTaskOptions.TimeBasedExecution, "");
        }

        host.RunFrames(5);
        table.Measure("an idle frame with 10 waiting tasks", () => host.RunFrames());
        var sum = 0;
        // Each call adds 10: the number 5 and the length of the text, which is also 5.
        table.Measure(
            "read a cached number and a cached text",
            () => sum += persistency.GetInt("eggs", 0) + persistency.GetString("name", "")!.Length);
        table.Measure("a log call below its level", () => logger.Debug("{0} ate {1}", "Berta", "grass"));
    }

    private static void MeasureQueue(ResultTable table, HeadlessHost host)
    {
        var dispatcher = ThreadDispatcher.GlobalInstance!;
        // The counter needs no lock, because the posted actions run one after the other on the
        // dispatcher's owner thread, not on the four threads that post them.
        var completedActionCount = 0;
        var threads = Enumerable.Range(0, 4).Select(_ => new Thread(() =>
        {
            for (var i = 0; i < 2500; i++)
            {
                dispatcher.RunOnOwnerThreadAsync(() => completedActionCount++);
            }
        })).ToArray();
        Array.ForEach(threads, static thread => thread.Start());
        // Joining the threads ensures that all 4 x 2,500 actions are posted before the clock
        // starts, so the time covers their execution and not the posting.
        Array.ForEach(threads, static thread => thread.Join());
        var start = Stopwatch.GetTimestamp();
        host.RunFrames();
        var milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // The count is read after the frame, so the row shows how many actions really ran in it.
        table.AddRow($"run {completedActionCount:N0} actions of four threads in one frame", milliseconds, limit: 8);
    }

    private static void MeasureCacheCleaning(ResultTable table, HeadlessHost host)
    {
        // The files get the current time as their write time, so moving the host's clock by five
        // days makes each of them old enough to be deleted.
        for (var i = 0; i < 5000; i++)
        {
            File.WriteAllText(Path.Combine(Cache.GetCacheDirectoryPath(), $"_vcache_{i}"), "");
        }

        // The cache deletes files that were written more than three days ago.
        host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(5);
        // The cleaning is spread over frames, so the worst frame says more about a visible stall
        // than the total time would.
        var longestFrame = 0.0;
        var cleaning = Coroutines.Start(Cache.RunGarbageCollectorInCoroutine(force: true));
        while (!cleaning.IsDone)
        {
            var start = Stopwatch.GetTimestamp();
            host.RunFrames();
            longestFrame = Math.Max(longestFrame, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        table.AddRow("the longest frame while 5,000 old cache files are deleted", longestFrame, limit: 8);
    }

    /// <summary>
    /// VXApp.Init receives this object in its configuration. Each context is opened by name, filled
    /// and closed before the next one is opened.
    /// </summary>
    private sealed class Settings : IContextInitializer
    {
        public void Initialize() => ContextBuilder.Create()
            .BeginContext("AnalyticsService").PutData("ApplicationId", "orchadoa").EndContext()
            .BeginContext("ComplianceService").PutData("HashSecretCode", "secret").EndContext()
            .BeginContext("ctx/qh4").PutData("QuenzaAppId", "1").EndContext()
            .BeginContext("KRVNCoreComplianceService").EndContext()
            .BeginContext("ctx/crashreporterservice")
                .PutData("Adapter", CrashReporterServiceConsts.AdapterNames.Bugsnag)
                .PutData("AdapterOptions", new CrashReporterBugsnagAdapterOptions { ApiKey = "none" });
    }
}
