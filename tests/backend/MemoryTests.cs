/*
 * Tests what the backend keeps in its SQLite file, and what it removes, across restarts,
 * deletions, broken or locked files and wrong clocks. Most tests open a Place within the test
 * process, act through Ask or directly on World, and then look at the answers, the records or the
 * raw bytes in the folder. Those that need a real process go through Serve, which starts the host
 * program with Start, runs the given requests and kills it. A restart is played by disposing one
 * Place, or killing one server, before the next opens the same file.
 */
using System.Diagnostics;
using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Nexo.Tests;
using Xunit;

namespace Backend.Tests;

public sealed class MemoryTests : IDisposable
{
    /// <summary>
    /// Without a token, this request serves only to make the backend use its file; with a valid one
    /// it must answer 200.
    /// </summary>
    private const string Session = "https://api.quenza.example/session";

    /// <summary>
    /// xUnit creates a new instance for each test case, so no two cases share a folder or a
    /// database.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    private string DataFile => Path.Combine(_folder, "world.db");

    /// <summary>
    /// Runs after each test case. Windows refuses to delete open files, so connections and servers
    /// must have ended by then; this is also why the tests open their own connections with
    /// Pooling=False.
    /// </summary>
    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public async Task RemembersAcrossRestartsWhoIsSignedInAndWhatGoesWrong()
    {
        string token;
        await using (var place = await Place.Open(Door.Embedded, DataFile))
        {
            // Opening a Place does not yet create the file; its first use does. Tests that need
            // the file opened must therefore send a request or touch the records first.
            Assert.False(File.Exists(DataFile));
            token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
            place.World.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        }

        await using var later = await Place.Open(Door.Embedded, DataFile);
        // The stored fault has Times = 1, so it uses itself up on the first request and the second
        // gets through. This shows that both the fault and the session outlived the restart.
        Assert.Equal(503, (await later.Ask("GET", Session, authorization: token)).Status);
        Assert.Equal(200, (await later.Ask("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task ForgetsAPlayerToTheLastByte()
    {
        await using var place = await Place.Open(Door.Embedded, DataFile);
        WriteLetters(place);

        await place.Ask("DELETE", "https://world.example/players/7");

        // The backend is still running here, so the text must be gone from the write-ahead log as
        // well as from the main file by the time the request is answered.
        AssertForgotten();
        var letters = place.World.Records<string>("letters").All();
        Assert.Equal(10, letters.Count(static letter => letter.StartsWith("to the one who stays", StringComparison.Ordinal)));
    }

    /// <summary>The file cannot be rewritten while a query is open, just as when the disk is full.</summary>
    [Fact]
    public async Task APlayerIsDeletedEvenIfTheFileCannotBeRewritten()
    {
        await using var place = await Place.Open(Door.Embedded, DataFile);
        WriteLetters(place);
        // The callback runs while the statement is still being read, so the deletion happens
        // inside an open query. Only the records are checked afterwards, not the bytes on the
        // disk.
        place.World.Database.Query("select 1", _ =>
        {
            place.World.DeletePlayerData("7");
            return 0;
        });
        Assert.Equal(10, place.World.Records<string>("letters").All().Count);
    }

    /// <summary>While another program reads the file, nothing leaves it; and then the power goes.</summary>
    [Fact]
    public async Task TheNextStartForgetsWhatHasStayedInTheFile()
    {
        var left = Path.Combine(_folder, "left.db");
        await using (var place = await Place.Open(Door.Embedded, DataFile))
        {
            WriteLetters(place);
            await using var other = new SqliteConnection($"Data Source={DataFile};Pooling=False");
            other.Open();
            await using var reading = other.BeginTransaction(deferred: true);
            // A deferred transaction takes no lock until it first reads. This query therefore
            // fixes the snapshot, and SQLite must keep what the snapshot needs for as long as the
            // transaction lasts.
            new SqliteCommand("select count(*) from records", other, reading).ExecuteScalar();
            await place.Ask("DELETE", "https://world.example/players/7");
            File.Copy(DataFile, left);
            // The log belongs to the database by its name, so the copy must be called left.db-wal.
            // Without it, the copy would lack changes that exist only in the log.
            File.Copy($"{DataFile}-wal", $"{left}-wal");
        }

        // Bytes reads all files in the folder, so the first database has to go, or its content
        // would be mixed with that of the copy.
        File.Delete(DataFile);
        // Proves that the copy still holds the deleted text; otherwise the last check would pass
        // without the next start having removed anything.
        Assert.Contains("the one who goes", Bytes(), StringComparison.Ordinal);
        await using var later = await Place.Open(Door.Embedded, left);
        await later.Ask("GET", Session);
        AssertForgotten();
    }

    [Fact]
    public async Task BeginsAnewWhereItsFileIsBroken()
    {
        // The text lacks the header of a SQLite database, so the file cannot be opened as one.
        // SignIn is then the first call to meet it.
        await File.WriteAllTextAsync(DataFile, new string('x', 5000), TestContext.Current.CancellationToken);
        await using var place = await Place.Open(Door.Embedded, DataFile);

        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        Assert.Equal(200, (await place.Ask("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task AnswersAgainOnceAnotherProgramHasReadItsFile()
    {
        // The first Place only creates the file, so that there is one to hold when the second,
        // which has not opened it yet, gets its requests.
        await using (var earlier = await Place.Open(Door.Embedded, DataFile))
        {
            await earlier.Ask("GET", Session);
        }

        await using var place = await Place.Open(Door.Embedded, DataFile);
        using (new ReadFile(DataFile))
        {
            // They take turns, so none may hold up the others for long.
            var asked = Task.WhenAll(Enumerable.Range(0, 20).Select(_ => place.Ask("GET", Session)));
            // Twenty requests in turn within ten seconds leave each half a second on average.
            // Their statuses are not checked, only that they end.
            await asked.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        Assert.Equal(200, (await place.Ask("GET", Session, authorization: token)).Status);
    }

    [Fact]
    public async Task HoldsNobodyUpForLongWhileAnotherProgramWritesIntoItsFile()
    {
        await using var place = await Place.Open(Door.Embedded, DataFile);
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        await using (var other = new SqliteConnection($"Data Source={DataFile};Pooling=False"))
        {
            other.Open();
            // Without deferred, the transaction takes the write lock at once, so no statement is
            // needed to block the backend's writes.
            await using var writing = other.BeginTransaction();
            await place.Ask("GET", Session, authorization: token).WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        }

        Assert.Equal(200, (await place.Ask("GET", Session, authorization: token)).Status);
    }

    /// <summary>The game's window goes only when the last work of others is done, which needs a thread, and its servers have ended.</summary>
    [Theory]
    [InlineData("at the start")]
    [InlineData("during play")]
    public async Task LetsTheProgramEndWhileAnotherHoldsItsFile(string time)
    {
        await using var place = await Place.Open(Door.Embedded, DataFile);
        if (time == "during play")
        {
            await place.Ask("GET", Session);
        }

        Task[] asked;
        await using (var other = new SqliteConnection($"Data Source={DataFile};Pooling=False"))
        {
            other.Open();
            await using var writing = other.BeginTransaction();

            // As from the game's own thread, which is none of those that work for all.
            (asked, var lastWork) = await Task.Factory.StartNew(
                () => (Enumerable.Range(0, 100).Select(_ => place.Ask("GET", Session)).ToArray(), Task.Run(static () => { })),
                TestContext.Current.CancellationToken,
                TaskCreationOptions.LongRunning,
                TaskScheduler.Default);
            var end = Stopwatch.StartNew();
            // This empty work was queued after the 100 requests. If those blocked the pool's
            // threads while waiting for the file, it would not get its turn within the second
            // allowed below.
            await lastWork;
            place.World.Dispose();
            Assert.InRange(end.ElapsedMilliseconds, 0, 1000);
        }

        // The lock is released now, and the requests that were under way when the World was
        // disposed must still complete without an exception.
        await Task.WhenAll(asked);
        // SQLite deletes the log when the last connection closes cleanly, so its absence shows
        // that the backend has let go of the file. The check is repeated because closing may
        // follow later than Dispose.
        Assert.True(SpinWait.SpinUntil(() => !File.Exists($"{DataFile}-wal"), TimeSpan.FromSeconds(10)), "The file stays open.");
    }

    [Fact]
    public async Task AnOperationThatFailsLeavesNothingBehind()
    {
        await using var place = await Place.Open(Door.Embedded);
        var letters = place.World.Records<string>("letters");
        // The type argument is needed because the function only throws and so has no result to
        // infer it from. The letter is set before the exception, so there is something to roll
        // back.
        Assert.Throws<ServiceException>(() => place.World.Database.Transact<int>(() =>
        {
            letters.Set("1", "half a letter");
            throw ServiceException.Malformed("no");
        }));

        Assert.Empty(letters.All());
    }

    [Theory]
    [InlineData("GET", Session, null, 2)]
    [InlineData("POST", "https://api.quenza.example/track/logCount", """{"counter":"bread"}""", 1)]
    public async Task OnlyEventsDoNotWaitForTheDisk(string method, string address, string? body, int synchronous)
    {
        await using var place = await Place.Open(Door.Embedded, DataFile);
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        Assert.Equal(200, (await place.Ask(method, address, body, token)).Status);

        Assert.Equal(synchronous, Assert.Single(place.World.Database.Query("pragma synchronous", static row => row.GetInt32(0))));
    }

    /// <summary>How many days the clock goes on before each event, and how many events there are then.</summary>
    public static TheoryData<string, int[], int> Clocks => new()
    {
        { "right, for a month", [0, 20, 10], 3 },
        { "right, for longer", [0, 20, 10, 1], 3 },
        { "a year ahead for a moment, then asked weekly", [0, 365, -365, 7, 7, 7, 7, 7], 5 },
        { "20 days ahead for a moment, then asked daily", [0, 20, -20, .. Enumerable.Repeat(1, 32)], 31 },
        { "a year back for a moment", [0, 20, -365, 365, 1], 5 },
        { "a year back for long", [0, -365, 20, 20], 2 },
    };

    /// <summary>
    /// The steps add up: [0, 20, 10, 1] posts on days 0, 20, 30 and 31, and only the first, 31 days
    /// old, is gone. An event 30 days old stays. After [0, -365, 20, 20] the clock shows day -325,
    /// where the events of days -345 and -325 remain, while those of day 0, now in the future, and
    /// day -365 are gone.
    /// </summary>
    [Theory]
    [MemberData(nameof(Clocks))]
    public async Task EventsAreForgottenAfterAMonth(string clock, int[] days, int kept)
    {
        await using var place = await Place.Open(Door.Embedded);
        place.World.Records<string>("letters").Set("1", "stays");
        foreach (var way in days)
        {
            place.Clock.Now += TimeSpan.FromDays(way);
            await place.Ask("POST", "https://events.vrelworks.example/", """{"e":"harvest","u":"7"}""");
        }

        var found = place.World.Records<JsonNode>("game-events").All().Count;
        Assert.True(found == kept, $"With a clock that is {clock}, {found} events are there in place of {kept}.");
        Assert.Single(place.World.Records<string>("letters").All());
    }

    [Fact]
    public async Task KeepsWhatItAnsweredWhenItsServerIsKilled()
    {
        string? token = null;
        // The first round obtains a token and the second uses it on a new server with the same
        // file. The variable lives outside the loop to carry it over.
        for (var start = 0; start < 2; start++)
        {
            await Serve(async client =>
            {
                if (token == null)
                {
                    using var wish = new StringContent("""{"player":7}""", Encoding.UTF8, "application/json");
                    using var issued = await client.PostAsync("https://world.example/tokens", wish, TestContext.Current.CancellationToken);
                    token = (string?)JsonNode.Parse(await issued.Content.ReadAsStringAsync(TestContext.Current.CancellationToken))!["token"];
                }
                else
                {
                    client.DefaultRequestHeaders.Add("Authorization", token);
                    Assert.Contains("\"playerId\":7", await client.GetStringAsync(Session, TestContext.Current.CancellationToken), StringComparison.Ordinal);
                }
            });
        }
    }

    [Fact]
    public Task ALanguageLeadsToNoOtherFile() => Serve(static async client =>
    {
        // Add would reject this value as malformed, so it is sent without validation. The page
        // must still be served.
        client.DefaultRequestHeaders.TryAddWithoutValidation("Accept-Language", "../../data/experiments");
        Assert.Contains("Terms", await client.GetStringAsync("https://www.quenza.example/legal/terms-of-service", TestContext.Current.CancellationToken), StringComparison.Ordinal);
    });

    /// <summary>They open every account.</summary>
    [Fact]
    public Task AServerHasNoLeversForWhoIsNoDeveloper() => Serve(
        static async client =>
        {
            using var answer = await client.GetAsync("https://world.example/players", TestContext.Current.CancellationToken);
            Assert.Equal(HttpStatusCode.NotFound, answer.StatusCode);
        },
        isDeveloper: false);

    /// <summary>
    /// The cases are a missing value, an option where a value belongs, a port out of range and an
    /// unknown option.
    /// </summary>
    [Theory]
    [InlineData("--data")]
    [InlineData("--data", "--developer")]
    [InlineData("--port", "65535")]
    [InlineData("--prot", "4711")]
    public async Task SaysWhatItTakesToWhoMistypesTheStart(params string[] arguments)
    {
        using var server = Start(arguments);
        // Reading to the end returns only once the error stream closes, normally when the process
        // ends. A server that accepted the arguments would keep the test waiting here.
        Assert.StartsWith("Usage: ", await server.StandardError.ReadToEndAsync(TestContext.Current.CancellationToken), StringComparison.Ordinal);
        await server.WaitForExitAsync(TestContext.Current.CancellationToken);
        Assert.Equal(1, server.ExitCode);
    }

    private static Process Start(params string[] arguments)
    {
        var program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Backend.Host.exe" : "Backend.Host");
        return Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
    }

    /// <summary>Asks a server of its own, which is killed then.</summary>
    private async Task Serve(Func<HttpClient, Task> ask, bool isDeveloper = true)
    {
        // Port 0 lets the system choose a free port, so servers of different tests do not collide.
        // The real address is known only from the server's output.
        using var server = Start(["--port", "0", "--data", DataFile, .. isDeveloper ? ["--developer"] : Array.Empty<string>()]);
        try
        {
            // Waits until the server announces itself, then takes the sixth word of that line as
            // its address. Changing the wording of the line breaks this.
            var address = (await server.StandardOutput.ReadLineAsync(TestContext.Current.CancellationToken))!.Split(' ')[5];
            using var client = new HttpClient(new RemoteBackendHandler(new Uri(address), new SocketsHttpHandler()));
            client.DefaultRequestHeaders.Add("app-id", Place.App);
            await ask(client);
        }
        finally
        {
            // Killing leaves no time for an orderly shutdown, so only what is already stored
            // survives. Waiting for the exit frees the file for the next server or for the
            // deletion of the folder.
            server.Kill();
            await server.WaitForExitAsync(TestContext.Current.CancellationToken);
        }
    }

    /// <summary>Most are to player 7, and long enough to be moved from page to page when others go.</summary>
    private static void WriteLetters(Place place)
    {
        var letters = place.World.Records<string>("letters");
        for (var i = 0; i < 50; i++)
        {
            var (reader, owner) = i % 5 == 0 ? ("stays", "8") : ("goes", "7");
            // Every fifth letter belongs to player 8, which makes 10 of 50. The padding varies
            // from 0 to 999 characters: letter 27 gets 999, letter 28 only 36.
            letters.Set($"{i}", $"to the one who {reader}{new string('!', i * 37 % 1000)}", owner);
        }

        // Replaces a letter of player 7 without naming an owner. It must still count as theirs, or
        // its text would outlive the deletion.
        letters.Set("1", "once more to the one who goes");
        place.World.Faults.Add(new Fault(FaultKind.Refusing) { Owner = "7", Address = "the one who goes" });
    }

    private void AssertForgotten() => Assert.DoesNotContain("the one who goes", Bytes(), StringComparison.Ordinal);

    /// <summary>All that lies on the disk.</summary>
    private string Bytes() => string.Concat(Directory.GetFiles(_folder).Select(static file =>
    {
        // The backend may have the files open for writing, so the stream has to allow that. Latin1
        // turns each byte into one character, so plain text can be found amid binary data.
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        using var reader = new StreamReader(stream, Encoding.Latin1);
        return reader.ReadToEnd();
    }));
}
