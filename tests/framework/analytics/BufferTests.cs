using System.Diagnostics;
using Framework.Tests.Network;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json;
using Nexo;
using Nexo.Tests;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Buffers;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;
using Vrelworks.Framework.Services.Analytics.Events.Upload;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests the buffers that store events on disk and send them to the collector.</summary>
public sealed class BufferTests : NetworkTest
{
    private readonly FakeCollector _collector = new();

    /// <summary>The buffer sends two events at a time, with short pauses.</summary>
    private readonly VAConfig _config = new VAConfig().SetWorkerThreadFpsFrequency(240).SetMaxBatchEventCountToSent(2);

    private BufferThreadedSqlite _buffer;

    public BufferTests()
    {
        ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
        _buffer = OpenBuffer();
    }

    private string DatabasePath => Path.Combine(Host.DataFolder, "events.db");

    public override void Dispose()
    {
        _buffer.DestroyBuffer();
        base.Dispose();
    }

    [Fact]
    public void AcceptedEventsAreDeletedFromTheDisk()
    {
        SendEvents("a", "b", "c");
        WaitFor(() => _collector.AcceptedEvents.Count == 3);
        Assert.Equal(["a", "b", "c"], _collector.AcceptedEvents);
        RestartBuffer();
        Assert.Empty(ReadStoredEventNames());
    }

    /// <summary>
    /// An event that is sent right before the game ends is stored. After the next start, it waits for the first new event and is sent
    /// before it.
    /// </summary>
    [Fact]
    public void EventsThatWereNotAcceptedAreSentAgain()
    {
        _collector.GetResponse = static name => name == "b" ? CollectorResponse.Accept : CollectorResponse.Unreachable;
        SendEvents("a", "b");
        WaitFor(() => _collector.ReceivedEvents.Count == 2);
        SendEvents("c");
        RestartBuffer();
        Assert.Equal(["a", "c"], ReadStoredEventNames());

        // Stored events are not sent before the first new event.
        _collector.ReceivedEvents.Clear();
        _collector.GetResponse = static _ => CollectorResponse.Accept;
        Host.Run(0.1);
        Assert.Empty(_collector.ReceivedEvents);
        SendEvents("d");
        WaitFor(() => _collector.AcceptedEvents.Contains("d"));
        Assert.Equal(["a", "c", "d"], _collector.ReceivedEvents);
    }

    [Fact]
    public void EventsDuringAPauseAreStoredAtOnceAndSentLater()
    {
        AppLifeCycleManager.Initialize();
        GameLoop.Pause();
        for (var eventCount = 1; eventCount <= 3; eventCount++)
        {
            SendEvents($"{eventCount}");
            var isStored = SpinWait.SpinUntil(
                () => !_buffer.HasPendingEvents() && CountStoredEvents() == eventCount, TimeSpan.FromSeconds(10));
            Assert.True(isStored);
        }

        Assert.Empty(_collector.ReceivedEvents);
        GameLoop.Resume();
        WaitFor(() => _collector.AcceptedEvents.Count == 3);
        Assert.Equal(["1", "2", "3"], _collector.AcceptedEvents);
    }

    [Fact]
    public void AcceptedEventsThatCannotBeDeletedAreNotSentAgain()
    {
        RestartBuffer(() => SimulateFullDisk("delete"));
        SendEvents("a");
        WaitFor(() => Console.Contains("The disk is full."));
        EndFullDisk();
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Contains("b"));
        Assert.Equal(["a", "b"], _collector.AcceptedEvents);
    }

    [Fact]
    public void FailedWritesAreRetriedAtIncreasingIntervals()
    {
        RestartBuffer(() => SimulateFullDisk("insert"));
        var stopwatch = Stopwatch.StartNew();
        SendEvents("a");

        // Each failed attempt is logged. The delays before the next three attempts are at least 50, 100 and 200 milliseconds long.
        const int timerTolerance = 50;
        WaitFor(() => Console.Lines.Count(static line => line.Contains("Inserting event has failed", StringComparison.Ordinal)) == 4);
        Assert.True(stopwatch.ElapsedMilliseconds >= 50 + 100 + 200 - timerTolerance);

        EndFullDisk();
        WaitFor(() => _collector.AcceptedEvents.Contains("a"));
    }

    /// <summary>No transaction can start while another program writes, and none can be committed while another program reads.</summary>
    [Theory]
    [InlineData(false, "starting")]
    [InlineData(true, "committing")]
    public void AnEventIsWrittenOnceWhenALockedDatabaseIsReleased(bool isReadLock, string failedStep)
    {
        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        RestartBuffer();
        using (var otherProgram = OpenDatabase())
        {
            using var transaction = otherProgram.BeginTransaction(deferred: isReadLock);
            using var readCommand = new SqliteCommand("select count(*) from sqlite_master", otherProgram, transaction);

            // A deferred transaction locks the database only when it reads.
            readCommand.ExecuteScalar();
            SendEvents("a");
            WaitFor(() => Console.Contains($"Transaction {failedStep} has been failed"));
        }

        WaitFor(() => _collector.ReceivedEvents.Count > 0);
        RestartBuffer();
        Assert.Equal(["a"], ReadStoredEventNames());
    }

    /// <summary>No event may be lost if a virus scanner or a backup program reads the database when the game starts.</summary>
    [Fact]
    public void EventsWaitWhileAnotherProgramReadsTheDatabase()
    {
        _buffer.DestroyBuffer();
        using (new WriteLockedFile(DatabasePath))
        {
            _buffer = OpenBuffer();
            SendEvents("a");
            WaitForRepeatedErrors();
            SendEvents("b");
        }

        WaitFor(() => _collector.AcceptedEvents.Count == 2);
        Assert.Equal(["a", "b"], _collector.AcceptedEvents);
    }

    [Fact]
    public void EventsWaitUntilTheDatabaseCanBeCreated()
    {
        // A directory with the name of the database prevents its creation.
        RestartBuffer(() =>
        {
            File.Delete(DatabasePath);
            Directory.CreateDirectory(DatabasePath);
        });
        SendEvents("a");
        WaitForRepeatedErrors();
        Directory.Delete(DatabasePath);
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Count == 2);
        Assert.Equal(["a", "b"], _collector.AcceptedEvents);
    }

    /// <summary>
    /// The program exits only after the worker thread has ended. This thread deletes the file as its last step, so the test waits until the
    /// file is gone.
    /// </summary>
    [Fact]
    public void ALockedDatabaseDelaysTheShutdownOnlyOnce()
    {
        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        SendEvents("a");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        using var otherProgram = OpenDatabase();
        using var writeTransaction = otherProgram.BeginTransaction();

        // On Windows, the file cannot be deleted until the other program has closed it.
        LockedFile.Wait = _ => otherProgram.Dispose();

        // Each attempt to write waits one second for the lock, so 20 attempts would take too long.
        SendEvents([.. Enumerable.Range(0, 20).Select(static index => $"{index}")]);
        _buffer.DeleteDatabaseOnClose();
        _buffer.DestroyBuffer();
        var isDatabaseDeleted = SpinWait.SpinUntil(() => !File.Exists(DatabasePath), TimeSpan.FromSeconds(10));
        Assert.True(isDatabaseDeleted);
    }

    [Fact]
    public void ADamagedPageLosesOnlyItsOwnEvents()
    {
        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        SendEvents([.. Enumerable.Range(0, 300).Select(static index => $"{index}")]);
        WaitFor(() => _collector.ReceivedEvents.Contains("0"));
        RestartBuffer(DamageMiddlePage);

        SendEvents("new");

        // Two events were received before the restart, because the buffer sends two at a time.
        WaitFor(() => _collector.ReceivedEvents.Count > 2);
        RestartBuffer();

        // The events before and after the damaged page still exist.
        var remainingEvents = ReadStoredEventNames();
        Assert.Equal("0", remainingEvents[0]);
        Assert.Equal(["299", "new"], remainingEvents[^2..]);

        void DamageMiddlePage()
        {
            const int pageSize = 4096;
            using var file = File.OpenWrite(DatabasePath);
            var pageCount = file.Length / pageSize;
            file.Position = pageCount / 2 * pageSize;
            file.Write(new byte[pageSize]);
        }
    }

    /// <summary>
    /// The first batch contains the events "a" and "b", which are not accepted. If the collector has rejected them, the next event follows.
    /// Otherwise, "a" is sent again.
    /// </summary>
    [Theory]
    [InlineData(CollectorResponse.Reject, true)]
    [InlineData(CollectorResponse.Unreachable, false)]
    [InlineData(CollectorResponse.Throw, false)]
    public void OnlyRejectedEventsLetLaterOnesPass(CollectorResponse responseToFirstBatch, bool areLaterEventsSent)
    {
        _collector.GetResponse = name => name is "a" or "b" ? responseToFirstBatch : CollectorResponse.Accept;
        SendEvents("a", "b", "c");
        WaitFor(() => _collector.ReceivedEvents.Count >= 3);
        Assert.Equal(areLaterEventsSent ? "c" : "a", _collector.ReceivedEvents[2]);
    }

    [Fact]
    public void ARejectedEventIsSentAgainAfterTheOthers()
    {
        // The collector rejects the event "a" until it has accepted the event "b".
        _collector.GetResponse = name => name == "a" && !_collector.AcceptedEvents.Contains("b")
            ? CollectorResponse.Reject
            : CollectorResponse.Accept;
        SendEvents("a");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Count == 2);
        Assert.Equal(["a", "b", "a"], _collector.ReceivedEvents);
    }

    [Fact]
    public void UnreadableEventsDoNotBlockOthers()
    {
        RestartBuffer(() => ExecuteSql("insert into vevent (data) values ('moo'), ('moo'), ('moo')"));
        SendEvents("a");
        WaitFor(() => _collector.AcceptedEvents.Count == 1);
        RestartBuffer();

        // Unreadable events stay in the database.
        Assert.Equal(["?", "?", "?"], ReadStoredEventNames());
    }

    [Fact]
    public void ADamagedDatabaseIsRenamed()
    {
        RestartBuffer(() => File.WriteAllText(DatabasePath, new string('x', 9000)));
        SendEvents("a");
        WaitFor(() => _collector.AcceptedEvents.Count == 1);
        Assert.True(File.Exists(DatabasePath + ".damaged"));
    }

    [Fact]
    public void EventsAreEncryptedOnTheDisk()
    {
        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        SendEvents("tomato");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        RestartBuffer();
        Assert.Equal(["tomato"], ReadStoredEventNames());
        Assert.DoesNotContain("tomato", AtomicFile.ReadText(DatabasePath), StringComparison.Ordinal);
    }

    /// <summary>
    /// The old file contains a long event, an empty line, a line without an event and a line with a space. Events are imported in groups of
    /// 100. An unreadable event ends the import at the first start, and is skipped at the next one.
    /// </summary>
    [Theory]
    [InlineData(3, null)]
    [InlineData(250, null)]
    [InlineData(250, 120)]
    public void EventsOfOldVersionsAreImported(int eventCount, int? damagedEventIndex)
    {
        var oldFile = Path.Combine(Host.DataFolder, "events");
        using (var encryptor = new RijndaelConverter(EventEncryption.Key, EventEncryption.IV))
        {
            var eventLines = Enumerable.Range(0, eventCount).Select(
                index => index == damagedEventIndex ? "moo" : encryptor.Encrypt(CreateEvent(GetName(index)).ToJson()));
            string[] lines = [.. eventLines, "", encryptor.Encrypt("null"), " "];
            RestartBuffer(() => File.WriteAllText(oldFile, string.Join('\n', lines)));
        }

        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        SendEvents("new");
        WaitFor(() => _collector.ReceivedEvents.Count > 0);
        var isCompletelyImported = new FileInfo(oldFile).Length == 0;
        Assert.Equal(damagedEventIndex == null, isCompletelyImported);

        RestartBuffer();
        SendEvents("newer");

        // Two events were received before the restart, because the buffer sends two at a time.
        WaitFor(() => _collector.ReceivedEvents.Count > 2);
        Assert.Equal(0, new FileInfo(oldFile).Length);
        RestartBuffer();

        // The file is imported from its end, so the latest event is stored first.
        var expectedNames = Enumerable.Range(0, eventCount).Reverse().Where(index => index != damagedEventIndex).Select(GetName);
        var importedNames = ReadStoredEventNames().Where(static name => name is not ("new" or "newer"));
        Assert.Equal(expectedNames, importedNames);

        static string GetName(int index) => index == 1 ? new string('x', 3000) : $"{index}";
    }

    [Fact]
    public void AnOldFileInUseIsImportedAtTheNextStart()
    {
        var oldFile = Path.Combine(Host.DataFolder, "events");
        EventFile.Write(oldFile, [CreateEvent("old")]);
        using (new FileStream(oldFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            RestartBuffer();
            SendEvents("a");
            WaitFor(() => _collector.AcceptedEvents.Count == 1);
        }

        RestartBuffer();
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Contains("old"));
    }

    [Fact]
    public void TheSynchronousBufferSendsStoredEventsAfterARestart()
    {
        var bufferFile = Path.Combine(Host.DataFolder, "simple");
        _collector.GetResponse = static _ => CollectorResponse.NoResponse;
        var buffer = new BufferSync("simple", _config, null!, _collector);
        buffer.Send(CreateEvent("a"));
        buffer.Send(CreateEvent("b"));

        // The buffer waits for a response before it sends the next event.
        Assert.Equal(["a"], _collector.ReceivedEvents);

        File.AppendAllText(bufferFile, "This line is not an event.\n");
        _collector.ReceivedEvents.Clear();
        _collector.GetResponse = static _ => CollectorResponse.Accept;
        buffer = new BufferSync("simple", _config, null!, _collector);
        Assert.Equal(["a", "b"], _collector.ReceivedEvents);
        Assert.False(buffer.HasPendingEvents());
        Assert.Equal(0, new FileInfo(bufferFile).Length);
    }

    /// <summary>The older buffers send one event at a time, store the others in a file and skip damaged lines.</summary>
    [Theory]
    [InlineData(BufferType.Async)]
    [InlineData(BufferType.AsyncThreadOptimized)]
    [InlineData(BufferType.AsyncThreadOptimized_WithTAVRU4275Fix)]
    public void OlderBuffersStoreEventsThatWereNotAccepted(BufferType type)
    {
        LoadPersistencyService();
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var bufferFile = Path.Combine(Host.DataFolder, "older");

        // The connection breaks after the first event.
        _collector.GetResponse = static name => name == "a" ? CollectorResponse.Accept : CollectorResponse.Unreachable;
        var buffer = CreateBuffer();
        buffer.Send(CreateEvent("a"));
        buffer.Send(CreateEvent("b"));
        buffer.Send(CreateEvent("c"));
        WaitFor(() => _collector.ReceivedEvents.Contains("b"));
        buffer.Send(CreateEvent("late"));
        buffer.DestroyBuffer();
        var storedEvents = EventFile.Read(bufferFile);
        Assert.Equal(["b", "c", "late"], storedEvents.Select(static ev => ev.d!["ev"]));
        Assert.Equal("0", storedEvents[0].p![VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline]);

        File.WriteAllText(bufferFile, $"This line is not an event.\n{File.ReadAllText(bufferFile)}");
        _collector.GetResponse = static _ => CollectorResponse.Accept;
        buffer = CreateBuffer();
        buffer.KickQueue();
        WaitFor(() => _collector.AcceptedEvents.Count == 4 && !buffer.HasPendingEvents());
        buffer.DestroyBuffer();
        Assert.Equal(["a", "b", "c", "late"], _collector.AcceptedEvents);
        Assert.Equal(0, new FileInfo(bufferFile).Length);

        IBuffer CreateBuffer() => BufferFactory.Create("older", _config.SetBufferType(type), scene, _collector);
    }

    /// <summary>
    /// Version 8.3.1 of the game stored large numbers of asset events. The buffer deletes them when it is used for the first time.
    /// </summary>
    [Fact]
    public void OldAssetEventsAreDeletedOnce()
    {
        LoadPersistencyService();
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var bufferFile = Path.Combine(Host.DataFolder, "older");
        var assetEvent = CreateEvent("asset_bundle_download");
        assetEvent.d!["app_version"] = "8.3.1";

        Assert.Equal(["tap"], StoreEventsAndRestart());
        Assert.Equal(["asset_bundle_download", "tap"], StoreEventsAndRestart());

        IEnumerable<string?> StoreEventsAndRestart()
        {
            EventFile.Write(bufferFile, [assetEvent, CreateEvent("tap")]);
            new BufferAsyncThreadOptimizedWithTAVRU4275Fix("older", _config, scene, _collector).DestroyBuffer();
            return EventFile.Read(bufferFile).Select(static ev => ev.d!["ev"]);
        }
    }

    /// <summary>The buffer waits for the result of each event, so an error must not be lost in a background task.</summary>
    [Fact]
    public void SendingAnEventThatCannotBeSerializedThrowsAnException()
    {
        var recursiveEvent = CreateEvent("a");
        recursiveEvent.p!["self"] = recursiveEvent.p;
        Assert.Throws<JsonSerializationException>(
            () => new Http2Adapter().SendEvent(_config, recursiveEvent, static _ => { }, static _ => { }, uid: 1));
    }

    private static void LoadPersistencyService() =>
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });

    private static Event CreateEvent(string name) => new() { e = "c", d = new() { ["ev"] = name }, p = [] };

    private BufferThreadedSqlite OpenBuffer()
    {
        var buffer = new BufferThreadedSqlite("events", _config, _collector);
        buffer.KickQueue();
        return buffer;
    }

    /// <summary>Closes the buffer, which stores the events that were not accepted, and opens a new one with the same database.</summary>
    private void RestartBuffer(Action? whileClosed = null)
    {
        _buffer.DestroyBuffer();
        whileClosed?.Invoke();
        _buffer = OpenBuffer();
    }

    private void SendEvents(params string[] names)
    {
        foreach (var name in names)
        {
            _buffer.Send(CreateEvent(name));
        }
    }

    /// <summary>Returns the names of the stored events, with "?" for data that is not an event.</summary>
    private string[] ReadStoredEventNames()
    {
        using var storage = new VBufferStorageSqlite(DatabasePath, EventEncryption.Key, EventEncryption.IV);
        Assert.True(storage.Initialize());
        var names = new List<string>();
        storage.QueryRead(
            "select * from vevent order by vevent_id", null, row => names.Add(storage.UnserializeEvent(row.GetString(1))?.d!["ev"] ?? "?"));
        return [.. names];
    }

    private long CountStoredEvents()
    {
        using var connection = OpenDatabase();
        using var command = new SqliteCommand("select count(*) from vevent", connection);
        return (long)command.ExecuteScalar()!;
    }

    /// <summary>The buffer logs an error each time it cannot open its database.</summary>
    private void WaitForRepeatedErrors() =>
        WaitFor(() => Console.Lines.Count(static line => line.StartsWith("Error", StringComparison.Ordinal)) >= 2);

    /// <summary>Makes all attempts to insert or delete events fail.</summary>
    /// <param name="failingOperation">"insert" or "delete".</param>
    private void SimulateFullDisk(string failingOperation) => ExecuteSql(
        $"create trigger full_disk before {failingOperation} on vevent begin select raise(fail, 'The disk is full.'); end");

    private void EndFullDisk() => ExecuteSql("drop trigger full_disk");

    private void ExecuteSql(string sql)
    {
        using var connection = OpenDatabase();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    private SqliteConnection OpenDatabase()
    {
        var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        return connection;
    }
}
