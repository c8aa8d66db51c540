/*
 * First times a plain file as the baseline, then stores and removes the same number of events
 * through the storage, with a limit derived from the baseline. The storage works on a dispatcher
 * of its own, so the benchmark waits for that worker after storing and after removing. Finally it
 * times the disposal of the storage.
 */
using System.Diagnostics;
using System.Text;
using Nexo;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Benchmarks;

/// <summary>
/// Measures how long it takes to store tracking events on disk and remove them again. Compares the time with writing the same lines to a
/// plain file.
/// </summary>
internal sealed class PublisherJobFilesTopic : Topic
{
    private const int EventCount = 1_000;
    /// <summary>
    /// If the plain file takes 40 ms, the storage may take 60 ms.
    /// </summary>
    private const double AllowedFactor = 1.5;

    private const string Data = """{"appLoadId":"-1234567890123456789","crop":"wheat","field":12,"playerId":"123456789"}""";

    private readonly BatcherSettings _settings = new(
        maxQueuedJobs: 1_000_000,
        maxConcurrentBatches: 1,
        maxBatchSize: 1_000,
        interval: 5,
        maxRetries: 5,
        resetTimerOnNewBatch: true,
        maxStorageUsage: 0);
    /// <summary>
    /// Grows across all repetitions and is never reset, so no index is used twice.
    /// </summary>
    private int _number;

    public override string Name => "publisher job files, compared with writing to a plain file";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        var serializer = new TrackJobSerializer(new JsonTrackCallFactory());
        var events = Enumerable.Range(0, EventCount)
            .Select(static _ => new TrackEvent("game", "harvest", "1.0", Data, highPriority: false)).ToArray();
        // Serialized once outside the measurement, so the baseline contains the cost of writing
        // but not of serializing.
        var line = serializer.Serialize(AssignNewIndex(events[0]))!;
        var fileCount = 0;
        var plainMilliseconds = table.Measure($"append {EventCount:N0} lines and flush each", () =>
        {
            // The counter gives each repetition a new file.
            var path = Path.Combine(host.DataFolder, $"{fileCount}.txt");
            using var writer = new StreamWriter(path, append: false, new UTF8Encoding(false)) { AutoFlush = true };
            fileCount++;
            for (var i = 0; i < EventCount; i++)
            {
                writer.Write(line + '\n');
            }
        });

        using var mainDispatcher = new ManualThreadDispatcher(invokeOnThisThread: true);
        var worker = new SingleThreadDispatcher(int.MaxValue);
        using var storage = new FileTrackStorage(
            mainDispatcher, new JsonTrackCallFactory(), host.DataFolder, worker, _settings, fileSystem: null);
        storage.Init();
        table.Measure($"write {EventCount:N0} events to disk and remove them", () =>
        {
            foreach (var trackEvent in events)
            {
                // The events are changed in place, so the array passed to Remove below carries the
                // indexes just stored. Index 0 went to the baseline's line; the first repetition
                // uses 1 to 1,000, the second 1,001 to 2,000.
                storage.Store(AssignNewIndex(trackEvent));
            }

            // The writes must reach the disk before the removal is requested; the second wait
            // brings the removal itself into the measured time.
            worker.WaitToFinish();
            storage.Remove(events);
            worker.WaitToFinish();
        }, Math.Round(plainMilliseconds * AllowedFactor, 2));
        var start = Stopwatch.GetTimestamp();
        // Called explicitly to be timed. The using declaration calls it again when the method
        // ends, so Dispose must tolerate a second call.
        storage.Dispose();
        table.AddRow("dispose of the storage after all events are written", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    /// <summary>
    /// Gives a tracking event a new index. The same events can then be stored repeatedly, because the storage identifies events by their
    /// index.
    /// </summary>
    private TrackEvent AssignNewIndex(TrackEvent trackEvent)
    {
        trackEvent.BatchUuidAndIndex("0c5ce0b6-b8a5-4a39-9a53-3a5b5a1d9b40", _number);
        _number++;
        return trackEvent;
    }
}
