using System.Diagnostics;
using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Nexo.Tests;
using Xunit;

namespace Backend.Tests;

public sealed class PersistenceTests : IDisposable
{
    private const string SessionUrl = "https://api.quenza.example/session";
    private const string DeletedPlayerId = "7";
    private const string DeletedPlayerUrl = $"https://world.example/players/{DeletedPlayerId}";

    /// <summary>A text that all data about the deleted player contains.</summary>
    private const string DeletedPlayerText = "the deleted player";

    /// <summary>The number of e-mails that remain after the player is deleted.</summary>
    private const int RemainingEmailCount = 10;

    /// <summary>The number of e-mails in a large file. Copying them takes long enough for an incomplete file to be noticed.</summary>
    private const long LargeEmailCount = 60_000;

    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    private string DatabasePath => Path.Combine(_folder, "world.db");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task SessionsAndFaultsSurviveARestart()
    {
        string token;
        await using (var backend = await TestBackend.Start(Transport.Embedded, DatabasePath))
        {
            // The database is opened when it is first used.
            Assert.False(File.Exists(DatabasePath));
            token = backend.SignIn(7);
            backend.State.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        }

        // The fault affects one request.
        await using var restartedBackend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        Assert.Equal(503, (await restartedBackend.Send("GET", SessionUrl, authorization: token)).Status);
        Assert.Equal(200, (await restartedBackend.Send("GET", SessionUrl, authorization: token)).Status);
    }

    [Fact]
    public async Task DeletingAPlayerLeavesNoBytesInTheFile()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        StoreDataOfTwoPlayers(backend);

        await backend.Send("DELETE", DeletedPlayerUrl);

        Assert.DoesNotContain(DeletedPlayerText, ReadDatabaseFiles(), StringComparison.Ordinal);
        var remainingEmails = backend.State.Records<string>("letters").All();
        Assert.Equal(RemainingEmailCount, remainingEmails.Count);
        Assert.All(remainingEmails, static email => Assert.StartsWith("to the remaining player", email, StringComparison.Ordinal));
    }

    /// <summary>An open query prevents the file from being rewritten, just as a full disk would.</summary>
    [Fact]
    public async Task APlayerIsDeletedEvenIfTheFileCannotBeRewritten()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        StoreDataOfTwoPlayers(backend);

        // The query remains open while the function reads its row.
        backend.State.Database.Query("select 1", _ =>
        {
            backend.State.DeletePlayerData(DeletedPlayerId);
            return 0;
        });

        Assert.Equal(RemainingEmailCount, backend.State.Records<string>("letters").All().Count);
    }

    /// <summary>
    /// Deleted data stays in the file while another program is reading the file. Copying the file at that moment simulates a power failure.
    /// </summary>
    [Fact]
    public async Task TheNextStartRemovesDeletedDataFromTheFile()
    {
        var copyPath = Path.Combine(_folder, "copy.db");
        await using (var backend = await TestBackend.Start(Transport.Embedded, DatabasePath))
        {
            StoreDataOfTwoPlayers(backend);
            await using var otherProgram = OpenDatabase();
            await using var readTransaction = otherProgram.BeginTransaction(deferred: true);
            new SqliteCommand("select count(*) from records", otherProgram, readTransaction).ExecuteScalar();
            await backend.Send("DELETE", DeletedPlayerUrl);
            File.Copy(DatabasePath, copyPath);
            File.Copy($"{DatabasePath}-wal", $"{copyPath}-wal");
        }

        // Continue with the copy only.
        File.Delete(DatabasePath);
        Assert.Contains(DeletedPlayerText, ReadDatabaseFiles(), StringComparison.Ordinal);

        await using var restartedBackend = await TestBackend.Start(Transport.Embedded, copyPath);
        await restartedBackend.Send("GET", SessionUrl);
        Assert.DoesNotContain(DeletedPlayerText, ReadDatabaseFiles(), StringComparison.Ordinal);
    }

    [Fact]
    public async Task ADamagedFileIsReplaced()
    {
        await File.WriteAllTextAsync(DatabasePath, new string('x', 5000), TestContext.Current.CancellationToken);
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);

        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send("GET", SessionUrl, authorization: token)).Status);
    }

    /// <summary>SQLite can open such a file, but requests fail when they read a damaged page.</summary>
    /// <param name="damagedPage">Page 2 contains the records, and page 3 an index.</param>
    [Theory]
    [InlineData(2, 403)]
    [InlineData(3, 200)]
    public async Task AFileWithADamagedPageIsReplacedAndKeepsReadableRecords(int damagedPage, int statusOfEarlierSession)
    {
        string earlierToken;
        await using (var earlierBackend = await TestBackend.Start(Transport.Embedded, DatabasePath))
        {
            earlierToken = earlierBackend.SignIn(7);
        }

        OverwritePage(damagedPage);
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        Assert.Equal(500, (await backend.Send("GET", SessionUrl, authorization: earlierToken)).Status);
        Assert.Equal(statusOfEarlierSession, (await backend.Send("GET", SessionUrl, authorization: earlierToken)).Status);
        Assert.Equal(200, (await backend.Send("GET", SessionUrl, authorization: backend.SignIn(8))).Status);
    }

    /// <summary>SQLite does not notice damage within the text of a record.</summary>
    [Fact]
    public async Task ARecordWithDamagedTextMakesOnlyOneRequestFail()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        var token = backend.SignIn(7);
        backend.State.Database.Execute("update records set value = 'x' where kind = 'sessions'");
        Assert.Equal(500, (await backend.Send("GET", SessionUrl, authorization: token)).Status);
        Assert.Equal(403, (await backend.Send("GET", SessionUrl, authorization: token)).Status);
    }

    /// <summary>The program may end while it copies the records of a damaged file.</summary>
    [Fact]
    public async Task ADamagedFileIsReplacedOnlyWhenAllRecordsHaveBeenCopied()
    {
        await CreateLargeDamagedFile();
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        var firstRenamedFile = new TaskCompletionSource<string?>();
        using var watcher = new FileSystemWatcher(_folder);
        watcher.Renamed += (_, renaming) => firstRenamedFile.TrySetResult(renaming.Name);
        watcher.EnableRaisingEvents = true;
        var request = backend.Send("GET", SessionUrl);

        // The damaged file itself must not be renamed. If the program ended then, the next start would create an empty file.
        var newName = await firstRenamedFile.Task.WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);
        Assert.Equal(Path.GetFileName(DatabasePath), newName);

        await using var newFile = OpenDatabase();
        Assert.Equal(LargeEmailCount, new SqliteCommand("select count(*) from records", newFile).ExecuteScalar());
        await request;
    }

    /// <summary>Another program that reads the new file prevents SQLite from completing it, just as a full disk would.</summary>
    [Fact]
    public async Task ADamagedFileIsNotReplacedByAnIncompleteOne()
    {
        await CreateLargeDamagedFile();
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        var request = backend.Send("GET", SessionUrl);
        var newFile = $"{DatabasePath}.new";
        Assert.True(SpinWait.SpinUntil(() => File.Exists($"{newFile}-wal"), TimeSpan.FromSeconds(20)));
        await using (var otherProgram = OpenDatabase(newFile))
        {
            await using var readTransaction = otherProgram.BeginTransaction(deferred: true);
            new SqliteCommand("select count(*) from sqlite_master", otherProgram, readTransaction).ExecuteScalar();
            await request;
        }

        // This request fails as well, and the file is then replaced.
        await backend.Send("GET", SessionUrl);
        Assert.Equal(LargeEmailCount, backend.State.Database.CountRecordsBy("kind")["letters"]);
    }

    [Fact]
    public async Task TheBackendRespondsAgainAfterAnotherProgramHasReadItsFile()
    {
        // The first backend creates the file.
        await using (var earlierBackend = await TestBackend.Start(Transport.Embedded, DatabasePath))
        {
            await earlierBackend.Send("GET", SessionUrl);
        }

        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        using (new WriteLockedFile(DatabasePath))
        {
            // The backend handles requests one at a time, so no request may block it for long.
            var requests = Task.WhenAll(Enumerable.Range(0, 20).Select(_ => backend.Send("GET", SessionUrl)));
            await requests.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send("GET", SessionUrl, authorization: token)).Status);
    }

    [Fact]
    public async Task ARequestIsNotBlockedForLongWhileAnotherProgramWritesToTheFile()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        var token = backend.SignIn(7);
        await using (var otherProgram = OpenDatabase())
        {
            await using var writeTransaction = otherProgram.BeginTransaction();
            var request = backend.Send("GET", SessionUrl, authorization: token);
            await request.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        Assert.Equal(200, (await backend.Send("GET", SessionUrl, authorization: token)).Status);
    }

    /// <summary>
    /// The game window closes only after the thread pool has finished its remaining work and the backend is disposed. Blocked requests must
    /// delay neither.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task TheProgramCanExitWhileItsFileIsLocked(bool isDatabaseOpenBefore)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        if (isDatabaseOpenBefore)
        {
            await backend.Send("GET", SessionUrl);
        }

        Task[] requests = [];
        var remainingThreadPoolWork = Task.CompletedTask;
        await using (var otherProgram = OpenDatabase())
        {
            await using var writeTransaction = otherProgram.BeginTransaction();

            // The game sends requests from its main thread, which is not a thread pool thread.
            await Task.Factory.StartNew(
                () =>
                {
                    requests = [.. Enumerable.Range(0, 100).Select(_ => backend.Send("GET", SessionUrl))];
                    remainingThreadPoolWork = Task.Run(static () => { });
                },
                TestContext.Current.CancellationToken,
                TaskCreationOptions.LongRunning,
                TaskScheduler.Default);

            var stopwatch = Stopwatch.StartNew();
            await remainingThreadPoolWork;
            backend.State.Dispose();
            Assert.InRange(stopwatch.ElapsedMilliseconds, 0, 1000);
        }

        await Task.WhenAll(requests);

        // SQLite deletes the write-ahead log when it closes the database.
        var isDatabaseClosed = SpinWait.SpinUntil(() => !File.Exists($"{DatabasePath}-wal"), TimeSpan.FromSeconds(10));
        Assert.True(isDatabaseClosed, "The database was not closed.");
    }

    [Fact]
    public async Task AFailedTransactionIsRolledBack()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var emails = backend.State.Records<string>("letters");
        Assert.Throws<ServiceException>(() => backend.State.Database.Transact<int>(() =>
        {
            emails.Set("1", "An e-mail of a failed transaction.");
            throw ServiceException.Malformed("no");
        }));

        Assert.Empty(emails.All());
    }

    /// <summary>SQLite waits for the disk in synchronous mode 2 (full), but not in mode 1 (normal).</summary>
    [Theory]
    [InlineData("GET", SessionUrl, null, 2)]
    [InlineData("POST", "https://api.quenza.example/track/logCount", """{"counter":"bread"}""", 1)]
    public async Task OnlyEventsAreStoredWithoutWaitingForTheDisk(string method, string url, string? body, int expectedSynchronousMode)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DatabasePath);
        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send(method, url, body, token)).Status);

        var synchronousModes = backend.State.Database.Query("pragma synchronous", static row => row.GetInt32(0));
        Assert.Equal([expectedSynchronousMode], synchronousModes);
    }

    /// <summary>
    /// Events are deleted after a month, even if the clock was wrong in the meantime. Each case contains a description of the clock, the
    /// number of days by which it changes before each event, and the number of events that remain stored.
    /// </summary>
    public static TheoryData<string, int[], int> ClockChanges => new()
    {
        { "correct for a month", [0, 20, 10], 3 },
        { "correct for longer than a month", [0, 20, 10, 1], 3 },
        { "briefly a year ahead, with weekly events", [0, 365, -365, 7, 7, 7, 7, 7], 5 },
        { "briefly 20 days ahead, with daily events", [0, 20, -20, .. Enumerable.Repeat(1, 32)], 31 },
        { "briefly a year behind", [0, 20, -365, 365, 1], 5 },
        { "a year behind for a long time", [0, -365, 20, 20], 2 },
    };

    [Theory]
    [MemberData(nameof(ClockChanges))]
    public async Task OnlyEventsAreDeletedAfterAMonth(string clockDescription, int[] dayChanges, int expectedEventCount)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var emails = backend.State.Records<string>("letters");
        emails.Set("1", "An e-mail is not an event.");

        // A developer can store markers with any ID.
        backend.State.Records<DateTimeOffset>("days of events").Set("not a date", backend.Clock.Now);
        foreach (var days in dayChanges)
        {
            backend.Clock.Now += TimeSpan.FromDays(days);
            await backend.Send("POST", "https://events.vrelworks.example/", """{"e":"harvest","u":"7"}""");
        }

        var eventCount = backend.State.Records<JsonNode>("game-events").All().Count;
        Assert.True(
            eventCount == expectedEventCount,
            $"With a clock that is {clockDescription}, {eventCount} events are stored instead of {expectedEventCount}.");
        Assert.Single(emails.All());
    }

    [Fact]
    public async Task AKilledServerKeepsItsSessions()
    {
        string? token = null;
        await RunServerAndKillIt(async client =>
        {
            using var request = new StringContent("""{"player":7}""", Encoding.UTF8, "application/json");
            using var response = await client.PostAsync("https://world.example/tokens", request, TestContext.Current.CancellationToken);
            var body = await response.Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
            token = (string?)JsonNode.Parse(body)!["token"];
        });

        await RunServerAndKillIt(async client =>
        {
            client.DefaultRequestHeaders.Add("Authorization", token);
            var session = await client.GetStringAsync(SessionUrl, TestContext.Current.CancellationToken);
            Assert.Contains("\"playerId\":7", session, StringComparison.Ordinal);
        });
    }

    [Fact]
    public Task TheRequestedLanguageCannotSelectAnotherFile() => RunServerAndKillIt(static async client =>
    {
        client.DefaultRequestHeaders.TryAddWithoutValidation("Accept-Language", "../../data/experiments");
        var page = await client.GetStringAsync("https://www.quenza.example/legal/terms-of-service", TestContext.Current.CancellationToken);
        Assert.Contains("Terms", page, StringComparison.Ordinal);
    });

    /// <summary>The requests that control the backend give access to every account, so only developers may send them.</summary>
    [Fact]
    public Task AServerHasNoControlsWithoutDeveloperMode() => RunServerAndKillIt(
        static async client =>
        {
            using var response = await client.GetAsync("https://world.example/players", TestContext.Current.CancellationToken);
            Assert.Equal(HttpStatusCode.NotFound, response.StatusCode);
        },
        isDeveloper: false);

    /// <summary>The server also uses the port after the given one, so the last port is invalid.</summary>
    [Theory]
    [InlineData("--data")]
    [InlineData("--data", "--developer")]
    [InlineData("--port", "65535")]
    [InlineData("--prot", "4711")]
    public async Task InvalidArgumentsPrintTheUsage(params string[] arguments)
    {
        using var server = StartServer(arguments);
        var errorOutput = await server.StandardError.ReadToEndAsync(TestContext.Current.CancellationToken);
        Assert.StartsWith("Usage: ", errorOutput, StringComparison.Ordinal);
        await server.WaitForExitAsync(TestContext.Current.CancellationToken);
        Assert.Equal(1, server.ExitCode);
    }

    private static Process StartServer(params string[] arguments)
    {
        var programName = OperatingSystem.IsWindows() ? "Backend.Host.exe" : "Backend.Host";
        var program = Path.Combine(AppContext.BaseDirectory, programName);
        return Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
    }

    /// <summary>Starts a server process, sends requests to it and kills it.</summary>
    private async Task RunServerAndKillIt(Func<HttpClient, Task> sendRequests, bool isDeveloper = true)
    {
        string[] arguments = ["--port", "0", "--data", DatabasePath];
        using var server = StartServer(isDeveloper ? [.. arguments, "--developer"] : arguments);
        try
        {
            // The first line is "The backend is running at URL (HTTP/1.1) and ...".
            const int urlWordIndex = 5;
            var firstLine = await server.StandardOutput.ReadLineAsync(TestContext.Current.CancellationToken);
            var url = firstLine!.Split(' ')[urlWordIndex];
            using var client = new HttpClient(new RemoteBackendHandler(new Uri(url), new SocketsHttpHandler()));
            client.DefaultRequestHeaders.Add("app-id", TestBackend.AppId);
            await sendRequests(client);
        }
        finally
        {
            server.Kill();
            await server.WaitForExitAsync(TestContext.Current.CancellationToken);
        }
    }

    /// <summary>Damages a page of the closed database. The first page has the number 1.</summary>
    private void OverwritePage(int number)
    {
        const int PageSize = 4096;
        using var file = File.OpenWrite(DatabasePath);
        file.Position = (number - 1) * PageSize;
        file.Write([.. Enumerable.Repeat((byte)'x', PageSize)]);
    }

    /// <summary>Creates a file with many e-mails and a damaged index.</summary>
    private async Task CreateLargeDamagedFile()
    {
        await using (var backend = await TestBackend.Start(Transport.Embedded, DatabasePath))
        {
            var emails = backend.State.Records<string>("letters");
            backend.State.Database.Transact(() =>
                Enumerable.Range(0, (int)LargeEmailCount).Count(id => emails.TryAdd($"{id}", "An e-mail.")));
        }

        OverwritePage(3);
    }

    private SqliteConnection OpenDatabase(string? file = null)
    {
        var connection = new SqliteConnection($"Data Source={file ?? DatabasePath};Pooling=False");
        connection.Open();
        return connection;
    }

    /// <summary>
    /// Stores e-mails of the player who will be deleted and of another player, and a fault that affects the player who will be deleted.
    /// </summary>
    private static void StoreDataOfTwoPlayers(TestBackend backend)
    {
        var emails = backend.State.Records<string>("letters");
        for (var i = 0; i < 5 * RemainingEmailCount; i++)
        {
            // The lengths differ, so the database moves some e-mails to other pages when others are deleted.
            var padding = new string('!', i * 37 % 1000);
            var isForRemainingPlayer = i % 5 == 0;
            if (isForRemainingPlayer)
            {
                emails.Set($"{i}", $"to the remaining player{padding}", owner: "8");
            }
            else
            {
                emails.Set($"{i}", $"to {DeletedPlayerText}{padding}", owner: DeletedPlayerId);
            }
        }

        // Replacing the text of an e-mail does not change its owner.
        emails.Set("1", $"again to {DeletedPlayerText}");
        backend.State.Faults.Add(new Fault(FaultKind.Refusing) { Owner = DeletedPlayerId, Address = DeletedPlayerText });
    }

    /// <summary>Returns the combined content of all database files.</summary>
    private string ReadDatabaseFiles() => string.Concat(Directory.GetFiles(_folder).Select(static file =>
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        using var reader = new StreamReader(stream, Encoding.Latin1);
        return reader.ReadToEnd();
    }));
}
