/*
 * Times an event buffer that stores events in SQLite on a worker thread, and the storage class for
 * such databases. Run creates one host and one array of events, and hands them to the
 * measurements, which open their own buffers or database files in the host's data folder.
 * StartBuffer supplies running buffers, with a Collector in place of the network. Results become
 * rows of the table, some with a limit.
 */
using System.Diagnostics;
using Microsoft.Data.Sqlite;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Buffers;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Benchmarks;

/// <summary>Measures how the worker thread handles the studio's analytics events: storing, sending and shutting down.</summary>
internal sealed class AnalyticsBufferTopic : Topic
{
    private const int EventCount = 10_000;
    private const int StoredEventCount = 100_000;
    private const int BatchSize = 30;
    private static readonly Dictionary<string, string?> Values = new() { ["type"] = "shop", ["step"] = "open", ["item"] = "tomato" };
    /// <summary>
    /// The label in MeasureBatchInterval repeats the 240 as plain text, so change both together.
    /// </summary>
    private static readonly VAConfig Config = new VAConfig().SetWorkerThreadFpsFrequency(240).SetMaxBatchEventCountToSent(BatchSize);

    public override string Name => "studio analytics: buffer";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
        var session = new Session(new DictionaryFile("benchmark"));
        // The events are built before any clock starts, so creating them is not part of a result.
        // Each gets its own copy of Values, so no two share a dictionary.
        Event[] events =
        [
            .. Enumerable.Range(0, EventCount).Select(_ =>
                EventFactory.CreateEvent(session, EventType.Event, new Dictionary<string, string?>(Values), "ui", 0, Config, null)),
        ];

        // The first run is not reported, because it includes the time of the JIT compiler.
        MeasureStorage(new ResultTable { IsSilent = true }, host, events);
        MeasureStorage(table, host, events);
        MeasureShutdown(table, host, events);
        MeasureBatchInterval(table, host, events[0]);
        MeasureIdleProcessorTime(table, host);
        MeasureReading(table, host, events[0]);
        MeasureMigration(table, host, events);
    }

    /// <summary>
    /// Uses the same key and IV as OpenStorage. They must stay equal, because MeasureMigration
    /// writes a file with this converter and lets that storage read it.
    /// </summary>
    private static RijndaelConverter CreateEncryptor() =>
        new(Secrets.Get("analytics-key"), Convert.FromHexString(Secrets.Get("analytics-iv")));

    /// <summary>
    /// The caller must dispose of the storage, which is already initialised when it is returned.
    /// </summary>
    private static VBufferStorageSqlite OpenStorage(string path)
    {
        var storage = new VBufferStorageSqlite(path, Secrets.Get("analytics-key"), Convert.FromHexString(Secrets.Get("analytics-iv")));
        storage.Initialize();
        return storage;
    }

    /// <summary>
    /// Expects a value from Stopwatch.GetTimestamp, which counts ticks and not milliseconds.
    /// </summary>
    private static double GetElapsedMilliseconds(long start) => Stopwatch.GetElapsedTime(start).TotalMilliseconds;

    private static void MeasureStorage(ResultTable table, HeadlessHost host, Event[] events)
    {
        const double AllowedFactor = 1.5;
        // The baseline runs first because the buffer's limit is derived from it: 200 ms here
        // allows the buffer 300 ms.
        var plainMilliseconds = MeasurePlainSqliteInserts(Path.Combine(host.DataFolder, $"{Guid.NewGuid()}"), events);
        table.AddRow($"serialise, encrypt and insert {EventCount:N0} events", plainMilliseconds);

        var (buffer, path) = StartBuffer(host, new Collector());
        var start = Stopwatch.GetTimestamp();
        Array.ForEach(events, buffer.Send);

        // SQLite's journal file exists until the transaction is committed. Querying the database would slow down the worker.
        while (buffer.HasPendingEvents() || File.Exists(path + "-journal"))
        {
            Thread.Sleep(1);
        }

        table.AddRow("the same with the buffer", GetElapsedMilliseconds(start), limit: Math.Round(plainMilliseconds * AllowedFactor));
        // Comes after the row is added, so that the shutdown does not count as storage time.
        buffer.DestroyBuffer();
    }

    private static void MeasureShutdown(ResultTable table, HeadlessHost host, Event[] events)
    {
        const double MaxShutdownMilliseconds = 10;
        var (idleBuffer, _) = StartBuffer(host, new Collector());
        var start = Stopwatch.GetTimestamp();
        idleBuffer.DestroyBuffer();
        table.AddRow("shut down an idle buffer", GetElapsedMilliseconds(start), limit: MaxShutdownMilliseconds);

        // The buffer also waits for its worker thread, which stores the events, but not longer than this.
        const double MaxWorkerMilliseconds = 200;
        var (fullBuffer, _) = StartBuffer(host, new Collector());
        Array.ForEach(events, fullBuffer.Send);
        // The clock starts only after all events are handed over, so the row shows the shutdown
        // alone. Its limit is 200 + 10 = 210 ms.
        start = Stopwatch.GetTimestamp();
        fullBuffer.DestroyBuffer();
        table.AddRow(
            "shut down a buffer that has not stored its events yet",
            GetElapsedMilliseconds(start),
            limit: MaxWorkerMilliseconds + MaxShutdownMilliseconds);
    }

    private static void MeasureBatchInterval(ResultTable table, HeadlessHost host, Event analyticsEvent)
    {
        var collector = new Collector();
        var (buffer, _) = StartBuffer(host, collector);
        // Keeps sending events, about one per 10 ms, until the collector has seen a second batch
        // begin. A single burst might fit into one batch, and the loop would then never end.
        while (collector.BatchTimes.Count < 2)
        {
            buffer.Send(analyticsEvent);
            host.RunFrames();
            Thread.Sleep(10);
        }

        table.AddRow(
            "time between the first two batches, if the worker thread runs 240 times per second",
            collector.BatchTimes[1] - collector.BatchTimes[0]);
        buffer.DestroyBuffer();
    }

    private static void MeasureIdleProcessorTime(ResultTable table, HeadlessHost host)
    {
        var (buffer, _) = StartBuffer(host, new Collector());

        // When the program is idle, the runtime recompiles frequently used code. Wait until it has finished.
        Thread.Sleep(2000);
        var timeBefore = System.Environment.CpuUsage.TotalTime;
        Thread.Sleep(1000);
        // Processor time is counted for the whole process, so other threads contribute too. A
        // result of 12 ms means 1.2% of one core.
        var usedTime = System.Environment.CpuUsage.TotalTime - timeBefore;
        table.AddRow("processor time per second without events", usedTime.TotalMilliseconds);
        buffer.DestroyBuffer();
    }

    private static void MeasureReading(ResultTable table, HeadlessHost host, Event analyticsEvent)
    {
        using var storage = OpenStorage(Path.Combine(host.DataFolder, "offline.db"));
        // One transaction for all inserts keeps the preparation short, as SQLite would otherwise
        // commit each of the 100,000 rows separately.
        storage.BeginTransaction();
        for (var i = 0; i < StoredEventCount; i++)
        {
            storage.InsertEvent(analyticsEvent);
        }

        storage.CommitTransaction();
        table.Measure($"read {BatchSize} of {StoredEventCount:N0} stored events", () => storage.PrepareNextEventsForSending(BatchSize));
    }

    private static void MeasureMigration(ResultTable table, HeadlessHost host, Event[] events)
    {
        var oldPath = Path.Combine(host.DataFolder, "old");
        using (var encryptor = CreateEncryptor())
        {
            // Writes one encrypted event per line as the input of the migration. This and opening
            // the new database happen before the clock starts.
            File.WriteAllLines(oldPath, events.Select(analyticsEvent => encryptor.Encrypt(analyticsEvent.ToJson())));
        }

        using var storage = OpenStorage(oldPath + ".db");
        // The storage must know the old file before the migration runs.
        storage.SetLegacyBufferFilePath(oldPath);
        var start = Stopwatch.GetTimestamp();
        storage.RunMigrationIfNecessary();
        table.AddRow($"migrate {EventCount:N0} events of an old version", GetElapsedMilliseconds(start));
    }

    /// <summary>Creates a buffer and waits until its worker thread has opened the database.</summary>
    private static (BufferThreadedSqlite Buffer, string Path) StartBuffer(HeadlessHost host, Collector collector)
    {
        // A new name gives each buffer its own database, so events left by an earlier measurement
        // cannot affect it.
        var name = $"{Guid.NewGuid()}";
        var buffer = new BufferThreadedSqlite(name, Config, collector);
        buffer.KickQueue();
        // A fixed wait, which keeps the start of the thread out of the timings that callers begin
        // afterwards.
        Thread.Sleep(200);
        // Must name the file that the buffer really uses. MeasureStorage looks for the journal
        // beside it, and with a wrong path would stop waiting too early.
        return (buffer, Path.Combine(host.DataFolder, name + ".db"));
    }

    /// <summary>Returns how long plain SQLite takes to store the events with the same encryption, in milliseconds.</summary>
    private static double MeasurePlainSqliteInserts(string path, Event[] events)
    {
        // The time includes creating the encryptor, the file and the table.
        var start = Stopwatch.GetTimestamp();
        using var encryptor = CreateEncryptor();
        // Without pooling, disposing of the connection really closes the file.
        using var connection = new SqliteConnection($"Data Source={path};Pooling=False");
        connection.Open();
        using var createCommand = new SqliteCommand(
            "create table vevent (vevent_id integer primary key, data blob not null, dateline_utc integer)", connection);
        createCommand.ExecuteNonQuery();
        // A commit per insert would make this baseline much slower, and so loosen the limit that
        // MeasureStorage derives from it.
        using var transaction = connection.BeginTransaction();
        using var insertCommand = new SqliteCommand(
            "insert into vevent (data, dateline_utc) values (@data, 1)", connection, transaction);
        // The command and its parameter are reused, so only the value changes from one event to
        // the next.
        var dataParameter = insertCommand.Parameters.Add("@data", SqliteType.Text);
        foreach (var analyticsEvent in events)
        {
            dataParameter.Value = encryptor.Encrypt(analyticsEvent.ToJson());
            insertCommand.ExecuteNonQuery();
        }

        // Committing before the clock is read includes the final write in the result.
        transaction.Commit();
        return GetElapsedMilliseconds(start);
    }

    /// <summary>Accepts all events immediately, and records when each batch arrived.</summary>
    private sealed class Collector : IHttpAdapter
    {
        private readonly long _start = Stopwatch.GetTimestamp();

        public List<double> BatchTimes { get; } = [];

        /// <summary>
        /// The 100 ms count from the first event of a batch, not from the latest one. If a batch
        /// began at 500 ms, an event at 560 belongs to it and one at 650 begins the next. Reported
        /// intervals are therefore above 100 ms. Success is signalled before the method returns,
        /// and onFailure is never called.
        /// </summary>
        public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
        {
            // Events that arrive within 100 ms belong to the same batch.
            if (BatchTimes.Count == 0 || GetElapsedMilliseconds(_start) - BatchTimes[^1] > 100)
            {
                BatchTimes.Add(GetElapsedMilliseconds(_start));
            }

            onSuccess(uid);
        }

        public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
            SendEvent(config, attributionEvent, onSuccess, onFailure, uid);
    }
}
