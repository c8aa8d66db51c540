using System.Diagnostics;
using Framework.Tests.Network;
using Microsoft.Data.Sqlite;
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

    /// <summary>An event that is sent right before the game ends is stored. The next start sends it before any new event.</summary>
    [Fact]
    public void EventsThatWereNotAcceptedAreSentAgain()
    {
        _collector.GetResponse = static name => name == "b" ? FakeCollector.Response.Accept : FakeCollector.Response.Unreachable;
        SendEvents("a", "b");
        WaitFor(() => _collector.ReceivedEvents.Count == 2);
        SendEvents("c");
        RestartBuffer();
        Assert.Equal(["a", "c"], ReadStoredEventNames());

        _collector.ReceivedEvents.Clear();
        _collector.GetResponse = static _ => FakeCollector.Response.Accept;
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
        for (var count = 1; count <= 3; count++)
        {
            SendEvents($"{count}");
            Assert.True(SpinWait.SpinUntil(() => !_buffer.HasPendingEvents() && CountStoredEvents() == count, TimeSpan.FromSeconds(10)));
        }

        GameLoop.Resume();
        WaitFor(() => _collector.AcceptedEvents.Count > 0);
    }

    [Fact]
    public void AcceptedEventsThatCannotBeDeletedAreNotSentAgain()
    {
        RestartBuffer(() => ExecuteSql("create trigger full before delete on vevent begin select raise(fail, 'The disk is full.'); end"));
        var hasDeletionFailed = false;
        EngineConsole.MessageLogged += (text, _, _) => hasDeletionFailed |= text.Contains("The disk is full.", StringComparison.Ordinal);
        SendEvents("a");
        WaitFor(() => hasDeletionFailed);
        ExecuteSql("drop trigger full");
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Contains("b"));
        Assert.Equal(["a", "b"], _collector.AcceptedEvents);
    }

    /// <summary>Each failed attempt writes a line to the log, so the test counts these lines.</summary>
    [Fact]
    public void FailedWritesAreRetriedAtIncreasingIntervals()
    {
        RestartBuffer(() => ExecuteSql("create trigger full before insert on vevent begin select raise(fail, 'The disk is full.'); end"));
        var attempts = 0;
        EngineConsole.MessageLogged += (text, _, _) =>
        {
            if (text.Contains("Inserting event has failed", StringComparison.Ordinal))
            {
                attempts++;
            }
        };
        var stopwatch = Stopwatch.StartNew();
        SendEvents("a");
        WaitFor(() => attempts == 4);
        Assert.True(stopwatch.ElapsedMilliseconds >= 300);
        ExecuteSql("drop trigger full");
        WaitFor(() => _collector.AcceptedEvents.Contains("a"));
    }

    /// <summary>No transaction can start while another program writes, and none can be committed while another program reads.</summary>
    [Theory]
    [InlineData(false, "starting")]
    [InlineData(true, "committing")]
    public void AnEventIsWrittenOnceWhenALockedDatabaseIsReleased(bool isReadLock, string failedStep)
    {
        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        var hasTransactionFailed = false;
        EngineConsole.MessageLogged += (text, _, _) => hasTransactionFailed |= text.Contains(
            $"Transaction {failedStep} has been failed", StringComparison.Ordinal);
        RestartBuffer();
        using (var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False"))
        {
            connection.Open();
            using var transaction = connection.BeginTransaction(deferred: isReadLock);
            using var command = new SqliteCommand("select count(*) from sqlite_master", connection, transaction);
            command.ExecuteScalar();
            SendEvents("a");
            WaitFor(() => hasTransactionFailed);
        }

        WaitFor(() => _collector.ReceivedEvents.Count > 0);
        RestartBuffer();
        Assert.Equal(["a"], ReadStoredEventNames());
    }

    /// <summary>No event may be lost if a virus scanner or a backup program reads the database when the game starts.</summary>
    [Fact]
    public void EventsWaitWhileAnotherProgramReadsTheDatabase()
    {
        var errors = 0;
        EngineConsole.MessageLogged += (_, _, kind) => errors += kind == MessageKind.Error ? 1 : 0;
        _buffer.DestroyBuffer();
        using (new WriteLockedFile(DatabasePath))
        {
            _buffer = OpenBuffer();
            SendEvents("a");
            WaitFor(() => errors >= 2);
            SendEvents("b");
        }

        WaitFor(() => _collector.AcceptedEvents.Count == 2);
    }

    [Fact]
    public void EventsWaitUntilTheDatabaseCanBeCreated()
    {
        var errors = 0;
        EngineConsole.MessageLogged += (_, _, kind) => errors += kind == MessageKind.Error ? 1 : 0;
        RestartBuffer(() =>
        {
            File.Delete(DatabasePath);
            Directory.CreateDirectory(DatabasePath);
        });
        SendEvents("a");
        WaitFor(() => errors >= 2);
        Directory.Delete(DatabasePath);
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Count == 2);
    }

    /// <summary>
    /// The program exits only after the worker thread has ended. This thread deletes the file as its last step, so the test waits until the
    /// file is gone.
    /// </summary>
    [Fact]
    public void ALockedDatabaseDelaysTheShutdownOnlyOnce()
    {
        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        SendEvents("a");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        using var transaction = connection.BeginTransaction();
        SendEvents([.. Enumerable.Range(0, 20).Select(static i => $"{i}")]);
        _buffer.DeleteDatabaseOnClose();
        _buffer.DestroyBuffer();
        Assert.True(SpinWait.SpinUntil(() => !File.Exists(DatabasePath), TimeSpan.FromSeconds(10)));
    }

    [Fact]
    public void ADamagedPageLosesOnlyItsOwnEvents()
    {
        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        SendEvents([.. Enumerable.Range(0, 300).Select(static i => $"{i}")]);
        WaitFor(() => _collector.ReceivedEvents.Contains("0"));
        RestartBuffer(() =>
        {
            using var file = File.OpenWrite(DatabasePath);
            // Damage one page of the database, in the middle of the file.
            const int pageSize = 4096;
            var pageCount = file.Length / pageSize;
            file.Position = pageCount / 2 * pageSize;
            file.Write(new byte[pageSize]);
        });
        SendEvents("new");
        WaitFor(() => _collector.ReceivedEvents.Count > 2);
        RestartBuffer();
        var remaining = ReadStoredEventNames();
        Assert.Equal(["0", "299", "new"], [remaining[0], .. remaining[^2..]]);
    }

    /// <summary>In these tests, a batch contains two events.</summary>
    [Theory]
    [InlineData("Reject", true)]
    [InlineData("Unreachable", false)]
    [InlineData("Throw", false)]
    public void OnlyRejectedEventsLetLaterOnesPass(string response, bool areLaterEventsSent)
    {
        _collector.GetResponse = name => name is "a" or "b" ? Enum.Parse<FakeCollector.Response>(response) : FakeCollector.Response.Accept;
        SendEvents("a", "b", "c");
        WaitFor(() => _collector.ReceivedEvents.Count >= 3);
        Assert.Equal(areLaterEventsSent ? "c" : "a", _collector.ReceivedEvents[2]);
    }

    [Fact]
    public void RejectedEventsAreSentAgainAfterTheOthers()
    {
        _collector.GetResponse = name => name == "a" && !_collector.AcceptedEvents.Contains("b")
            ? FakeCollector.Response.Reject
            : FakeCollector.Response.Accept;
        SendEvents("a");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        SendEvents("b");
        WaitFor(() => _collector.AcceptedEvents.Count == 2);
        Assert.Equal(["a", "b", "a"], _collector.ReceivedEvents);
    }

    [Fact]
    public void AnUnreadableEventDoesNotBlockOthers()
    {
        RestartBuffer(() => ExecuteSql("insert into vevent (data) values ('moo'), ('moo'), ('moo')"));
        SendEvents("a");
        WaitFor(() => _collector.AcceptedEvents.Count == 1);
        RestartBuffer();
        Assert.Equal(3, ReadStoredEventNames().Length);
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
        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        SendEvents("tomato");
        WaitFor(() => _collector.ReceivedEvents.Count == 1);
        RestartBuffer();
        Assert.Equal(["tomato"], ReadStoredEventNames());
        Assert.DoesNotContain("tomato", AtomicFile.ReadText(DatabasePath), StringComparison.Ordinal);
    }

    /// <summary>The old file contains long lines, empty lines and lines that are not events.</summary>
    [Theory]
    [InlineData(3, -1, true)]
    [InlineData(250, -1, true)]
    [InlineData(250, 120, false)]
    public void EventsOfOldVersionsAreImported(int count, int damagedIndex, bool isImportedAtOnce)
    {
        var file = Path.Combine(Host.DataFolder, "events");
        using (var converter = new RijndaelConverter(EventEncryption.Key, EventEncryption.IV))
        {
            var lines = Enumerable.Range(0, count).Select(
                i => i == damagedIndex ? "moo" : converter.Encrypt(CreateEvent(GetName(i)).ToJson()));
            RestartBuffer(() => File.WriteAllText(file, string.Join('\n', lines.Append("").Append(converter.Encrypt("null")).Append(" "))));
        }

        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        SendEvents("new");
        WaitFor(() => _collector.ReceivedEvents.Count > 0);
        Assert.Equal(isImportedAtOnce, new FileInfo(file).Length == 0);
        RestartBuffer();
        SendEvents("newer");
        WaitFor(() => _collector.ReceivedEvents.Count > 2);
        Assert.Equal(0, new FileInfo(file).Length);
        RestartBuffer();

        // Each event is stored once, the latest first.
        var expected = Enumerable.Range(0, count).Reverse().Where(i => i != damagedIndex).Select(GetName).ToList();
        Assert.Equal(expected, ReadStoredEventNames().Where(static name => !name.StartsWith("new", StringComparison.Ordinal)));

        // The second event has a long name.
        static string GetName(int index) => index == 1 ? new string('x', 3000) : $"{index}";
    }

    [Fact]
    public void AnOldFileInUseIsImportedAtTheNextStart()
    {
        var file = Path.Combine(Host.DataFolder, "events");
        EventFile.Write(file, [CreateEvent("old")]);
        using (new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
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
    public void TheSynchronousBufferStoresUnsentEvents()
    {
        _collector.GetResponse = static _ => FakeCollector.Response.NoResponse;
        var buffer = new BufferSync("simple", _config, null!, _collector);
        foreach (var name in (string[])["a", "b"])
        {
            buffer.Send(CreateEvent(name));
        }

        File.AppendAllText(Path.Combine(Host.DataFolder, "simple"), "moo\n");
        _collector.GetResponse = static _ => FakeCollector.Response.Accept;
        buffer = new BufferSync("simple", _config, null!, _collector);
        Assert.Equal(["a", "a", "b"], _collector.ReceivedEvents);
        Assert.False(buffer.HasPendingEvents());
        Assert.Equal(0, new FileInfo(Path.Combine(Host.DataFolder, "simple")).Length);
    }

    /// <summary>The older buffers send one event at a time, store the others in a file and skip damaged lines.</summary>
    [Theory]
    [InlineData(BufferType.Async)]
    [InlineData(BufferType.AsyncThreadOptimized)]
    [InlineData(BufferType.AsyncThreadOptimized_WithTAVRU4275Fix)]
    public void OlderBuffersStoreEventsThatWereNotAccepted(BufferType type)
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var file = Path.Combine(Host.DataFolder, "older");
        IBuffer CreateBuffer() => BufferFactory.Create("older", _config.SetBufferType(type), scene, _collector);

        _collector.GetResponse = static name => name == "a" ? FakeCollector.Response.Accept : FakeCollector.Response.Unreachable;
        var buffer = CreateBuffer();
        foreach (var name in (string[])["a", "b", "c"])
        {
            buffer.Send(CreateEvent(name));
        }

        WaitFor(() => _collector.ReceivedEvents.Contains("b"));
        buffer.Send(CreateEvent("late"));
        buffer.DestroyBuffer();
        Assert.Equal(["b", "c", "late"], EventFile.Read(file).Select(static ev => ev.d!["ev"]));
        Assert.Equal("0", EventFile.Read(file)[0].p!["o"]);

        File.WriteAllText(file, "moo\n" + File.ReadAllText(file));
        _collector.GetResponse = static _ => FakeCollector.Response.Accept;
        buffer = CreateBuffer();
        buffer.KickQueue();
        WaitFor(() => _collector.AcceptedEvents.Count == 4 && !buffer.HasPendingEvents());
        buffer.DestroyBuffer();
        Assert.Equal(["a", "b", "c", "late"], _collector.AcceptedEvents);
        Assert.Equal(0, new FileInfo(file).Length);
    }

    [Fact]
    public void OldAssetEventsAreDroppedOnce()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var file = Path.Combine(Host.DataFolder, "older");
        var assetEvent = CreateEvent("asset_bundle_download");
        assetEvent.d!["app_version"] = "8.3.1";
        foreach (var remaining in (string[][])[["tap"], ["asset_bundle_download", "tap"]])
        {
            EventFile.Write(file, [assetEvent, CreateEvent("tap")]);
            new BufferAsyncThreadOptimizedWithTAVRU4275Fix("older", _config, scene, _collector).DestroyBuffer();
            Assert.Equal(remaining, EventFile.Read(file).Select(static ev => ev.d!["ev"]));
        }
    }

    private static Event CreateEvent(string name) => new() { e = "c", d = new() { ["ev"] = name }, p = [] };

    private BufferThreadedSqlite OpenBuffer()
    {
        var buffer = new BufferThreadedSqlite("events", _config, _collector);
        buffer.KickQueue();
        return buffer;
    }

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
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        using var command = new SqliteCommand("select count(*) from vevent", connection);
        return (long)command.ExecuteScalar()!;
    }

    private void ExecuteSql(string sql)
    {
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
