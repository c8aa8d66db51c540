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
    private const string Session = "https://api.quenza.example/session";

    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    private string DataFile => Path.Combine(_folder, "world.db");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task SessionsAndFaultsSurviveARestart()
    {
        string token;
        await using (var backend = await TestBackend.Start(Transport.Embedded, DataFile))
        {
            Assert.False(File.Exists(DataFile));
            token = backend.SignIn(7);
            backend.State.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        }

        await using var restarted = await TestBackend.Start(Transport.Embedded, DataFile);
        Assert.Equal(503, (await restarted.Send("GET", Session, authorization: token)).Status);
        Assert.Equal(200, (await restarted.Send("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task DeletingAPlayerLeavesNoBytesInTheFile()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        StorePlayerData(backend);

        await backend.Send("DELETE", "https://world.example/players/7");

        AssertPlayerDataIsDeleted();
        var emails = backend.State.Records<string>("letters").All();
        Assert.Equal(10, emails.Count(static email => email.StartsWith("to the remaining player", StringComparison.Ordinal)));
    }

    /// <summary>An open query prevents the file from being rewritten, just as a full disk would.</summary>
    [Fact]
    public async Task APlayerIsDeletedEvenIfTheFileCannotBeRewritten()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        StorePlayerData(backend);
        backend.State.Database.Query("select 1", _ =>
        {
            backend.State.DeletePlayerData("7");
            return 0;
        });
        Assert.Equal(10, backend.State.Records<string>("letters").All().Count);
    }

    /// <summary>
    /// Deleted data stays in the file while another program is reading the file. Copying the file at that moment simulates a power failure.
    /// </summary>
    [Fact]
    public async Task TheNextStartRemovesDeletedDataFromTheFile()
    {
        var copy = Path.Combine(_folder, "left.db");
        await using (var backend = await TestBackend.Start(Transport.Embedded, DataFile))
        {
            StorePlayerData(backend);
            await using var other = new SqliteConnection($"Data Source={DataFile};Pooling=False");
            other.Open();
            await using var reading = other.BeginTransaction(deferred: true);
            new SqliteCommand("select count(*) from records", other, reading).ExecuteScalar();
            await backend.Send("DELETE", "https://world.example/players/7");
            File.Copy(DataFile, copy);
            File.Copy($"{DataFile}-wal", $"{copy}-wal");
        }

        File.Delete(DataFile);
        Assert.Contains("the deleted player", ReadAllFiles(), StringComparison.Ordinal);
        await using var restarted = await TestBackend.Start(Transport.Embedded, copy);
        await restarted.Send("GET", Session);
        AssertPlayerDataIsDeleted();
    }

    [Fact]
    public async Task ADamagedFileIsReplaced()
    {
        await File.WriteAllTextAsync(DataFile, new string('x', 5000), TestContext.Current.CancellationToken);
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);

        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task TheBackendRespondsAgainAfterAnotherProgramHasReadItsFile()
    {
        await using (var earlier = await TestBackend.Start(Transport.Embedded, DataFile))
        {
            await earlier.Send("GET", Session);
        }

        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        using (new WriteLockedFile(DataFile))
        {
            // The backend handles requests one at a time, so no request may block it for long.
            var requests = Task.WhenAll(Enumerable.Range(0, 20).Select(_ => backend.Send("GET", Session)));
            await requests.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task ARequestIsNotBlockedForLongWhileAnotherProgramWritesToTheFile()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        var token = backend.SignIn(7);
        await using (var other = new SqliteConnection($"Data Source={DataFile};Pooling=False"))
        {
            other.Open();
            await using var writing = other.BeginTransaction();
            var request = backend.Send("GET", Session, authorization: token);
            await request.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        Assert.Equal(200, (await backend.Send("GET", Session, authorization: token)).Status);
    }

    /// <summary>
    /// The game window closes only after the thread pool has finished its remaining work and the backend is disposed. Blocked requests must
    /// delay neither.
    /// </summary>
    [Theory]
    [InlineData("at the start")]
    [InlineData("during play")]
    public async Task TheProgramCanExitWhileItsFileIsLocked(string time)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        if (time == "during play")
        {
            await backend.Send("GET", Session);
        }

        Task[] requests = [];
        var lastWork = Task.CompletedTask;
        await using (var other = new SqliteConnection($"Data Source={DataFile};Pooling=False"))
        {
            other.Open();
            await using var writing = other.BeginTransaction();

            // The game sends requests from its main thread, which is not a thread pool thread.
            await Task.Factory.StartNew(
                () =>
                {
                    requests = [.. Enumerable.Range(0, 100).Select(_ => backend.Send("GET", Session))];
                    lastWork = Task.Run(static () => { });
                },
                TestContext.Current.CancellationToken,
                TaskCreationOptions.LongRunning,
                TaskScheduler.Default);
            var watch = Stopwatch.StartNew();
            await lastWork;
            backend.State.Dispose();
            Assert.InRange(watch.ElapsedMilliseconds, 0, 1000);
        }

        await Task.WhenAll(requests);
        var isClosed = SpinWait.SpinUntil(() => !File.Exists($"{DataFile}-wal"), TimeSpan.FromSeconds(10));
        Assert.True(isClosed, "The file stays open.");
    }

    [Fact]
    public async Task AFailedTransactionIsRolledBack()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var emails = backend.State.Records<string>("letters");
        Assert.Throws<ServiceException>(() => backend.State.Database.Transact<int>(() =>
        {
            emails.Set("1", "half an e-mail");
            throw ServiceException.Malformed("no");
        }));

        Assert.Empty(emails.All());
    }

    [Theory]
    [InlineData("GET", Session, null, 2)]
    [InlineData("POST", "https://api.quenza.example/track/logCount", """{"counter":"bread"}""", 1)]
    public async Task OnlyEventsAreStoredWithoutWaitingForTheDisk(string method, string url, string? body, int synchronous)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, DataFile);
        var token = backend.SignIn(7);
        Assert.Equal(200, (await backend.Send(method, url, body, token)).Status);

        Assert.Equal(synchronous, Assert.Single(backend.State.Database.Query("pragma synchronous", static row => row.GetInt32(0))));
    }

    /// <summary>Each clock, the days by which it advances before each event, and the expected number of stored events.</summary>
    public static TheoryData<string, int[], int> Clocks => new()
    {
        { "correct for a month", [0, 20, 10], 3 },
        { "correct for longer than a month", [0, 20, 10, 1], 3 },
        { "briefly a year ahead, with weekly events", [0, 365, -365, 7, 7, 7, 7, 7], 5 },
        { "briefly 20 days ahead, with daily events", [0, 20, -20, .. Enumerable.Repeat(1, 32)], 31 },
        { "briefly a year behind", [0, 20, -365, 365, 1], 5 },
        { "a year behind for a long time", [0, -365, 20, 20], 2 },
    };

    [Theory]
    [MemberData(nameof(Clocks))]
    public async Task EventsAreDeletedAfterAMonth(string clock, int[] days, int expected)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        backend.State.Records<string>("letters").Set("1", "stays");
        foreach (var change in days)
        {
            backend.Clock.Now += TimeSpan.FromDays(change);
            await backend.Send("POST", "https://events.vrelworks.example/", """{"e":"harvest","u":"7"}""");
        }

        var count = backend.State.Records<JsonNode>("game-events").All().Count;
        Assert.True(count == expected, $"With a clock that is {clock}, {count} events are stored instead of {expected}.");
        Assert.Single(backend.State.Records<string>("letters").All());
    }

    [Fact]
    public async Task AKilledServerKeepsItsSessions()
    {
        string? token = null;
        await RunServer(async client =>
        {
            using var request = new StringContent("""{"player":7}""", Encoding.UTF8, "application/json");
            using var response = await client.PostAsync("https://world.example/tokens", request, TestContext.Current.CancellationToken);
            var body = await response.Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
            token = (string?)JsonNode.Parse(body)!["token"];
        });

        await RunServer(async client =>
        {
            client.DefaultRequestHeaders.Add("Authorization", token);
            var session = await client.GetStringAsync(Session, TestContext.Current.CancellationToken);
            Assert.Contains("\"playerId\":7", session, StringComparison.Ordinal);
        });
    }

    [Fact]
    public Task TheRequestedLanguageCannotSelectAnotherFile() => RunServer(static async client =>
    {
        client.DefaultRequestHeaders.TryAddWithoutValidation("Accept-Language", "../../data/experiments");
        var page = await client.GetStringAsync("https://www.quenza.example/legal/terms-of-service", TestContext.Current.CancellationToken);
        Assert.Contains("Terms", page, StringComparison.Ordinal);
    });

    /// <summary>The developer controls would give anyone access to every account.</summary>
    [Fact]
    public Task AServerHasNoControlsWithoutDeveloperMode() => RunServer(
        static async client =>
        {
            using var response = await client.GetAsync("https://world.example/players", TestContext.Current.CancellationToken);
            Assert.Equal(HttpStatusCode.NotFound, response.StatusCode);
        },
        isDeveloper: false);

    [Theory]
    [InlineData("--data")]
    [InlineData("--data", "--developer")]
    [InlineData("--port", "65535")]
    [InlineData("--prot", "4711")]
    public async Task InvalidArgumentsPrintTheUsage(params string[] arguments)
    {
        using var server = StartServer(arguments);
        var error = await server.StandardError.ReadToEndAsync(TestContext.Current.CancellationToken);
        Assert.StartsWith("Usage: ", error, StringComparison.Ordinal);
        await server.WaitForExitAsync(TestContext.Current.CancellationToken);
        Assert.Equal(1, server.ExitCode);
    }

    private static Process StartServer(params string[] arguments)
    {
        var program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Backend.Host.exe" : "Backend.Host");
        return Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
    }

    /// <summary>Starts a server process, sends requests to it and kills it.</summary>
    private async Task RunServer(Func<HttpClient, Task> sendRequests, bool isDeveloper = true)
    {
        string[] arguments = ["--port", "0", "--data", DataFile];
        using var server = StartServer(isDeveloper ? [.. arguments, "--developer"] : arguments);
        try
        {
            // The sixth word that the server prints is its URL.
            var firstLine = await server.StandardOutput.ReadLineAsync(TestContext.Current.CancellationToken);
            var url = firstLine!.Split(' ')[5];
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

    /// <summary>
    /// Stores 40 e-mails of player 7 and 10 of player 8, and a fault that affects player 7. The e-mails are long enough for the database to
    /// move them between pages when others are deleted.
    /// </summary>
    private static void StorePlayerData(TestBackend backend)
    {
        var emails = backend.State.Records<string>("letters");
        for (var i = 0; i < 50; i++)
        {
            var belongsToOtherPlayer = i % 5 == 0;
            var recipient = belongsToOtherPlayer ? "remaining" : "deleted";
            var owner = belongsToOtherPlayer ? "8" : "7";
            var exclamationMarks = new string('!', i * 37 % 1000);
            emails.Set($"{i}", $"to the {recipient} player{exclamationMarks}", owner);
        }

        // Replacing the text of an e-mail does not change its owner.
        emails.Set("1", "again to the deleted player");
        backend.State.Faults.Add(new Fault(FaultKind.Refusing) { Owner = "7", Address = "the deleted player" });
    }

    private void AssertPlayerDataIsDeleted() => Assert.DoesNotContain("the deleted player", ReadAllFiles(), StringComparison.Ordinal);

    /// <summary>Returns the combined content of all database files.</summary>
    private string ReadAllFiles() => string.Concat(Directory.GetFiles(_folder).Select(static file =>
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        using var reader = new StreamReader(stream, Encoding.Latin1);
        return reader.ReadToEnd();
    }));
}
