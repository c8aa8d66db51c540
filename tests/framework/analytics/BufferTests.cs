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

/// <summary>The way of events from the game to the disk and to the collector.</summary>
public sealed class BufferTests : NetworkTest
{
    private readonly Collector _collector = new();
    private readonly VAConfig _config = new VAConfig().SetWorkerThreadFpsFrequency(240).SetMaxBatchEventCountToSent(2);
    private BufferThreadedSqlite _buffer;

    public BufferTests()
    {
        ThreadDispatcher.EnsureGlobalInstanceCreatedOnMainThread();
        _buffer = Open();
    }

    private string Database => Path.Combine(Host.DataFolder, "events.db");

    public override void Dispose()
    {
        _buffer.DestroyBuffer();
        base.Dispose();
    }

    [Fact]
    public void WhatTheCollectorAcceptsLeavesTheDisk()
    {
        Send("a", "b", "c");
        Await(() => _collector.Accepted.Count == 3);
        Assert.Equal(["a", "b", "c"], _collector.Accepted);
        Restart();
        Assert.Empty(Stored());
    }

    /// <summary>What was sent right before the end is on the disk, and goes out first after the next start's first event.</summary>
    [Fact]
    public void WhatWasNotAcceptedComesAgain()
    {
        _collector.Answer = static name => name == "b" ? Collector.Reply.Accepts : Collector.Reply.IsAway;
        Send("a", "b");
        Await(() => _collector.Asked.Count == 2);
        Send("c");
        Restart();
        Assert.Equal(["a", "c"], Stored());

        _collector.Asked.Clear();
        _collector.Answer = static _ => Collector.Reply.Accepts;
        Host.Run(0.1);
        Assert.Empty(_collector.Asked);
        Send("d");
        Await(() => _collector.Accepted.Contains("d"));
        Assert.Equal(["a", "c", "d"], _collector.Asked);
    }

    [Fact]
    public void WhatIsToldWhileTheGameIsAwayIsWrittenDownAtOnceAndSentWhenItIsBack()
    {
        AppLifeCycleManager.Initialize();
        GameLoop.Pause();
        for (var told = 1; told <= 3; told++)
        {
            Send($"{told}");
            Assert.True(SpinWait.SpinUntil(() => !_buffer.HasPendingEvents() && Count() == told, TimeSpan.FromSeconds(10)));
        }

        GameLoop.Resume();
        Await(() => _collector.Accepted.Count > 0);
    }

    [Fact]
    public void WhatCannotBeDeletedAtOnceIsNotSentAgain()
    {
        Restart(() => Execute("create trigger full before delete on vevent begin select raise(fail, 'The disk is full.'); end"));
        var isRefused = false;
        EngineConsole.MessageLogged += (text, _, _) => isRefused |= text.Contains("The disk is full.", StringComparison.Ordinal);
        Send("a");
        Await(() => isRefused);
        Execute("drop trigger full");
        Send("b");
        Await(() => _collector.Accepted.Contains("b"));
        Assert.Equal(["a", "b"], _collector.Accepted);
    }

    /// <summary>Each attempt leaves a line in the log.</summary>
    [Fact]
    public void WhatCannotBeWrittenIsTriedMoreAndMoreSeldom()
    {
        Restart(() => Execute("create trigger full before insert on vevent begin select raise(fail, 'The disk is full.'); end"));
        var attempts = 0;
        EngineConsole.MessageLogged += (text, _, _) => attempts += text.Contains("Inserting event has failed", StringComparison.Ordinal) ? 1 : 0;
        var time = Stopwatch.StartNew();
        Send("a");
        Await(() => attempts == 4);
        Assert.True(time.ElapsedMilliseconds >= 300);
        Execute("drop trigger full");
        Await(() => _collector.Accepted.Contains("a"));
    }

    /// <summary>Another program that writes lets nobody begin to write, and one that reads lets nobody end it.</summary>
    [Theory]
    [InlineData(false, "starting")]
    [InlineData(true, "committing")]
    public void WhatIsWrittenWhileTheDatabaseBecomesFreeIsWrittenOnce(bool isRead, string refused)
    {
        _collector.Answer = static _ => Collector.Reply.IsSilent;
        var isRefused = false;
        EngineConsole.MessageLogged += (text, _, _) => isRefused |= text.Contains($"Transaction {refused} has been failed", StringComparison.Ordinal);
        Restart();
        using (var other = new SqliteConnection($"Data Source={Database};Pooling=False"))
        {
            other.Open();
            using var hold = other.BeginTransaction(deferred: isRead);
            using var look = new SqliteCommand("select count(*) from sqlite_master", other, hold);
            look.ExecuteScalar();
            Send("a");
            Await(() => isRefused);
        }

        Await(() => _collector.Asked.Count > 0);
        Restart();
        Assert.Equal(["a"], Stored());
    }

    /// <summary>A scanner or a backup may look at the database just when the game starts.</summary>
    [Fact]
    public void EventsWaitWhileAnotherProgramReadsTheDatabase()
    {
        var errors = 0;
        EngineConsole.MessageLogged += (_, _, kind) => errors += kind == MessageKind.Error ? 1 : 0;
        _buffer.DestroyBuffer();
        using (new WriteLockedFile(Database))
        {
            _buffer = Open();
            Send("a");
            Await(() => errors >= 2);
            Send("b");
        }

        Await(() => _collector.Accepted.Count == 2);
    }

    [Fact]
    public void EventsWaitUntilTheDatabaseCanBeCreated()
    {
        var errors = 0;
        EngineConsole.MessageLogged += (_, _, kind) => errors += kind == MessageKind.Error ? 1 : 0;
        Restart(() =>
        {
            File.Delete(Database);
            Directory.CreateDirectory(Database);
        });
        Send("a");
        Await(() => errors >= 2);
        Directory.Delete(Database);
        Send("b");
        Await(() => _collector.Accepted.Count == 2);
    }

    /// <summary>The process lives until the worker has ended, which deletes the file last.</summary>
    [Fact]
    public void ALockedDatabaseHoldsUpTheEndOnlyOnce()
    {
        _collector.Answer = static _ => Collector.Reply.IsSilent;
        Send("a");
        Await(() => _collector.Asked.Count == 1);
        using var other = new SqliteConnection($"Data Source={Database};Pooling=False");
        other.Open();
        using var hold = other.BeginTransaction();
        Send([.. Enumerable.Range(0, 20).Select(static i => $"{i}")]);
        _buffer.DeleteDatabaseOnClose();
        _buffer.DestroyBuffer();
        Assert.True(SpinWait.SpinUntil(() => !File.Exists(Database), TimeSpan.FromSeconds(10)));
    }

    [Fact]
    public void ADamagedPageCostsOnlyTheEventsOnIt()
    {
        _collector.Answer = static _ => Collector.Reply.IsSilent;
        Send([.. Enumerable.Range(0, 300).Select(static i => $"{i}")]);
        Await(() => _collector.Asked.Contains("0"));
        Restart(() =>
        {
            using var file = File.OpenWrite(Database);
            file.Position = file.Length / 2 / 4096 * 4096;
            file.Write(new byte[4096]);
        });
        Send("new");
        Await(() => _collector.Asked.Count > 2);
        Restart();
        var left = Stored();
        Assert.Equal(["0", "299", "new"], [left[0], .. left[^2..]]);
    }

    /// <summary>A batch holds two events here.</summary>
    [Theory]
    [InlineData("Refuses", true)]
    [InlineData("IsAway", false)]
    [InlineData("Throws", false)]
    public void OnlyEventsThatTheCollectorItselfRefusesLetOthersPass(string reply, bool arePassed)
    {
        _collector.Answer = name => name is "a" or "b" ? Enum.Parse<Collector.Reply>(reply) : Collector.Reply.Accepts;
        Send("a", "b", "c");
        Await(() => _collector.Asked.Count >= 3);
        Assert.Equal(arePassed ? "c" : "a", _collector.Asked[2]);
    }

    [Fact]
    public void WhatTheCollectorHasRefusedComesAgainAfterTheOthers()
    {
        _collector.Answer = name => name == "a" && !_collector.Accepted.Contains("b") ? Collector.Reply.Refuses : Collector.Reply.Accepts;
        Send("a");
        Await(() => _collector.Asked.Count == 1);
        Send("b");
        Await(() => _collector.Accepted.Count == 2);
        Assert.Equal(["a", "b", "a"], _collector.Asked);
    }

    [Fact]
    public void AnEventThatCannotBeReadStaysAndStopsNoOther()
    {
        Restart(() => Execute("insert into vevent (data) values ('moo'), ('moo'), ('moo')"));
        Send("a");
        Await(() => _collector.Accepted.Count == 1);
        Restart();
        Assert.Equal(3, Stored().Length);
    }

    [Fact]
    public void ADamagedDatabaseIsPutAside()
    {
        Restart(() => File.WriteAllText(Database, new string('x', 9000)));
        Send("a");
        Await(() => _collector.Accepted.Count == 1);
        Assert.True(File.Exists(Database + ".damaged"));
    }

    [Fact]
    public void NothingOfAnEventCanBeReadOnTheDisk()
    {
        _collector.Answer = static _ => Collector.Reply.IsSilent;
        Send("tomato");
        Await(() => _collector.Asked.Count == 1);
        Restart();
        Assert.Equal(["tomato"], Stored());
        Assert.DoesNotContain("tomato", AtomicFile.ReadText(Database), StringComparison.Ordinal);
    }

    /// <summary>The old file holds lines of any length, empty ones, and events that are none.</summary>
    [Theory]
    [InlineData(3, -1, true)]
    [InlineData(250, -1, true)]
    [InlineData(250, 120, false)]
    public void EventsOfOldVersionsAreTakenOver(int count, int damaged, bool isDoneAtOnce)
    {
        var file = Path.Combine(Host.DataFolder, "events");
        using (var converter = new RijndaelConverter(EventEncryption.Key, EventEncryption.IV))
        {
            var lines = Enumerable.Range(0, count).Select(i => i == damaged ? "moo" : converter.Encrypt(Named(i == 1 ? new string('x', 3000) : $"{i}").ToJson()));
            Restart(() => File.WriteAllText(file, string.Join('\n', lines.Append("").Append(converter.Encrypt("null")).Append(" "))));
        }

        _collector.Answer = static _ => Collector.Reply.IsSilent;
        Send("new");
        Await(() => _collector.Asked.Count > 0);
        Assert.Equal(isDoneAtOnce, new FileInfo(file).Length == 0);
        Restart();
        Send("newer");
        Await(() => _collector.Asked.Count > 2);
        Assert.Equal(0, new FileInfo(file).Length);
        Restart();

        // Each once, the last ones first.
        var expected = Enumerable.Range(0, count).Reverse().Where(i => i != damaged).Select(static i => i == 1 ? new string('x', 3000) : $"{i}").ToList();
        Assert.Equal(expected, Stored().Where(static name => !name.StartsWith("new", StringComparison.Ordinal)));
    }

    [Fact]
    public void AnOldFileInUseIsTakenOverAtTheNextStart()
    {
        var file = Path.Combine(Host.DataFolder, "events");
        EventFile.Write(file, [Named("old")]);
        using (new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Restart();
            Send("a");
            Await(() => _collector.Accepted.Count == 1);
        }

        Restart();
        Send("b");
        Await(() => _collector.Accepted.Contains("old"));
    }

    [Fact]
    public void TheSimplestBufferSendsOneByOneAndKeepsTheRest()
    {
        _collector.Answer = static _ => Collector.Reply.IsSilent;
        var buffer = new BufferSync("simple", _config, null!, _collector);
        foreach (var name in (string[])["a", "b"])
        {
            buffer.Send(Named(name));
        }

        File.AppendAllText(Path.Combine(Host.DataFolder, "simple"), "moo\n");
        _collector.Answer = static _ => Collector.Reply.Accepts;
        buffer = new BufferSync("simple", _config, null!, _collector);
        Assert.Equal(["a", "a", "b"], _collector.Asked);
        Assert.False(buffer.HasPendingEvents());
        Assert.Equal(0, new FileInfo(Path.Combine(Host.DataFolder, "simple")).Length);
    }

    /// <summary>Each of the older buffers sends one event after the other, keeps the rest in its file, and goes on past a damaged line.</summary>
    [Theory]
    [InlineData(BufferType.Async)]
    [InlineData(BufferType.AsyncThreadOptimized)]
    [InlineData(BufferType.AsyncThreadOptimized_WithTAVRU4275Fix)]
    public void TheOlderBuffersKeepWhatIsNotAccepted(BufferType type)
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var file = Path.Combine(Host.DataFolder, "older");
        IBuffer Begin() => BufferFactory.Create("older", _config.SetBufferType(type), scene, _collector);

        _collector.Answer = static name => name == "a" ? Collector.Reply.Accepts : Collector.Reply.IsAway;
        var buffer = Begin();
        foreach (var name in (string[])["a", "b", "c"])
        {
            buffer.Send(Named(name));
        }

        Await(() => _collector.Asked.Contains("b"));
        buffer.Send(Named("late"));
        buffer.DestroyBuffer();
        Assert.Equal(["b", "c", "late"], EventFile.Read(file).Select(static ev => ev.d!["ev"]));
        Assert.Equal("0", EventFile.Read(file)[0].p!["o"]);

        File.WriteAllText(file, "moo\n" + File.ReadAllText(file));
        _collector.Answer = static _ => Collector.Reply.Accepts;
        buffer = Begin();
        buffer.KickQueue();
        Await(() => _collector.Accepted.Count == 4 && !buffer.HasPendingEvents());
        buffer.DestroyBuffer();
        Assert.Equal(["a", "b", "c", "late"], _collector.Accepted);
        Assert.Equal(0, new FileInfo(file).Length);
    }

    [Fact]
    public void OldEventsOfAssetsAreDroppedOnce()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]) });
        var scene = SceneObject.Create("Events").Add<SceneAdapter>();
        var file = Path.Combine(Host.DataFolder, "older");
        var flood = Named("asset_bundle_download");
        flood.d!["app_version"] = "8.3.1";
        foreach (var left in (string[][])[["tap"], ["asset_bundle_download", "tap"]])
        {
            EventFile.Write(file, [flood, Named("tap")]);
            new BufferAsyncThreadOptimizedWithTAVRU4275Fix("older", _config, scene, _collector).DestroyBuffer();
            Assert.Equal(left, EventFile.Read(file).Select(static ev => ev.d!["ev"]));
        }
    }

    private static Event Named(string name) => new() { e = "c", d = new() { ["ev"] = name }, p = [] };

    private BufferThreadedSqlite Open()
    {
        var buffer = new BufferThreadedSqlite("events", _config, _collector);
        buffer.KickQueue();
        return buffer;
    }

    private void Restart(Action? meanwhile = null)
    {
        _buffer.DestroyBuffer();
        meanwhile?.Invoke();
        _buffer = Open();
    }

    private void Send(params string[] names)
    {
        foreach (var name in names)
        {
            _buffer.Send(Named(name));
        }
    }

    /// <summary>The names of the stored events; "?" for what is none.</summary>
    private string[] Stored()
    {
        using var storage = new VBufferStorageSqlite(Database, EventEncryption.Key, EventEncryption.IV);
        Assert.True(storage.Initialize());
        var names = new List<string>();
        storage.QueryRead("select * from vevent order by vevent_id", null, row => names.Add(storage.UnserializeEvent(row.GetString(1))?.d!["ev"] ?? "?"));
        return [.. names];
    }

    private long Count()
    {
        using var connection = new SqliteConnection($"Data Source={Database};Pooling=False");
        connection.Open();
        using var command = new SqliteCommand("select count(*) from vevent", connection);
        return (long)command.ExecuteScalar()!;
    }

    private void Execute(string sql)
    {
        using var connection = new SqliteConnection($"Data Source={Database};Pooling=False");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
