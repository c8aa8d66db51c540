/*
 * Runs a small guest book service inside the backend to check what the backend itself contributes:
 * storing or rolling back operations, deleting a player's records, and answering unknown
 * addresses. StartGuestBook makes it the only route, and FetchEntries reads the result back over
 * HTTP, as a client would. The tests of web pages and default settings instead create a
 * BackendState directly and send requests through its handler, because they depend on particular
 * settings.
 */
using Xunit;

namespace Backend.Tests;

/// <summary>Tests what the backend provides for every service, with the example service of the README.</summary>
public sealed class ServiceTests
{
    /// <summary>
    /// Requests for "/guestbook" reach the example service; "summer" names the book that the tests
    /// write to and read.
    /// </summary>
    private const string GuestBookUrl = "https://api.quenza.example/guestbook/v1/summer/entries";

    [Fact]
    public async Task CompletedOperationsAreStoredAndRejectedOnesRolledBack()
    {
        await using var backend = await StartGuestBook();
        var token = backend.SignIn(7);
        Assert.Equal(200, (await AddEntry("one")).Status);

        // The entry is stored, although its response is lost.
        backend.State.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        // A lost response reaches the client as an exception instead of a status. The fault
        // applies once, so the next request gets its answer again.
        await Assert.ThrowsAsync<HttpRequestException>(() => AddEntry("two"));

        // Each player can write only two entries.
        Assert.Equal(403, (await AddEntry("three")).Status);
        // "two" is present although its sender saw a failure, and it counted towards the limit,
        // which is why "three" was refused. The refused entry must leave no trace.
        Assert.Equal(["one", "two"], await FetchEntries(backend));

        Task<TestResponse> AddEntry(string text) => backend.Send("POST", GuestBookUrl, $$"""{"text":"{{text}}"}""", token);
    }

    [Fact]
    public async Task TheRecordsOfAServiceAreDeletedWithTheirPlayer()
    {
        await using var backend = await StartGuestBook();
        await backend.Send("POST", GuestBookUrl, """{"text":"one"}""", backend.SignIn(7));
        Assert.Single(await FetchEntries(backend));

        // The player is named by text here but by a number when signing in; both mean the player
        // who wrote the entry.
        backend.State.DeletePlayerData("7");
        Assert.Empty(await FetchEntries(backend));
    }

    /// <summary>
    /// The first two requests reach the guest book, which has no operation for that path or method,
    /// and so name an error category. The third matches no route, so there is no service that could
    /// name one.
    /// </summary>
    [Theory]
    [InlineData("GET", "https://api.quenza.example/guestbook/v1/summer", "zav.malformedpath")]
    [InlineData("PUT", GuestBookUrl, "zav.malformedpath")]
    [InlineData("GET", "https://api.quenza.example/nothing", null)]
    public async Task UnknownUrlsAreNotFound(string method, string url, string? expectedErrorCategory)
    {
        await using var backend = await StartGuestBook();
        var response = await backend.Send(method, url);

        Assert.Equal(404, response.Status);
        Assert.Equal(expectedErrorCategory, response.ErrorCategory);
    }

    /// <summary>
    /// The region is dropped if the language has texts, so "de-AT" gives "de", and a language
    /// without texts gives "en". For Chinese, the script outweighs the region: "zh-HK" gives
    /// "zh-TW", but "zh-Hans-HK" gives "zh-CN".
    /// </summary>
    [Theory]
    [InlineData("de-AT", "de")]
    [InlineData("pt-BR", "en")]
    [InlineData("zh-HK", "zh-TW")]
    [InlineData("zh-Hant-US", "zh-TW")]
    [InlineData("zh-Hans-HK", "zh-CN")]
    public async Task WebPagesAreInTheLanguageOfThePlayer(string acceptedLanguage, string expectedLanguage)
    {
        // Each language's text for the support page is its own name, so the page reveals which
        // language was chosen. Null stands for a language without texts, here "pt".
        using var state = new BackendState(new BackendSettings
        {
            FindPageTexts = static language => language is "pt" ? null : $$"""{"support":"{{language}}"}""",
        });
        using var client = new HttpClient(state.CreateHandler());
        client.DefaultRequestHeaders.Add("Accept-Language", acceptedLanguage);
        var page = await client.GetStringAsync(new Uri("https://www.quenza.example/support"), TestContext.Current.CancellationToken);
        Assert.Equal(expectedLanguage, page);
    }

    [Fact]
    public async Task TheDeveloperControlsAreDisabledByDefault()
    {
        // The settings are left untouched, because the defaults are what is tested. The request to
        // delete the players must look like one to an unknown address.
        using var state = new BackendState(new BackendSettings());
        using var client = new HttpClient(state.CreateHandler());
        using var response = await client.DeleteAsync(new Uri("https://world.example/players"), TestContext.Current.CancellationToken);

        Assert.Equal(404, (int)response.StatusCode);
    }

    [Fact]
    public async Task APageThatIsNotTranslatedIsShownInEnglish()
    {
        // German has texts, but none for the support page. The fallback to English must therefore
        // work for a single missing text, and not only for a language that is missing altogether.
        using var state = new BackendState(new BackendSettings
        {
            FindPageTexts = static language => language == "en" ? """{"support": "Help"}""" : """{"terms": "Bedingungen"}""",
        });
        using var client = new HttpClient(state.CreateHandler());
        client.DefaultRequestHeaders.Add("Accept-Language", "de");

        var page = await client.GetStringAsync(new Uri("https://www.quenza.example/support"), TestContext.Current.CancellationToken);

        Assert.Contains("Help", page, StringComparison.Ordinal);
    }

    /// <summary>Warming up sends requests to a temporary backend, and throws an exception if one of them fails.</summary>
    [Fact]
    public async Task TheBackendCanBeWarmedUpBeforeTheGameNeedsIt() => await BackendState.WarmUp(new BackendSettings { AppIds = ["1"] });

    /// <summary>Starts a backend whose only service is the guest book.</summary>
    private static Task<TestBackend> StartGuestBook() => TestBackend.Start(
        Transport.Embedded, createRoutes: static state => [new("quenza.example", "/guestbook", new GuestBookService(state))]);

    /// <summary>
    /// Reads without a token, so it sees the entries of all players. The entries are returned with
    /// "Text" in upper case, although they are sent with "text", and the lookup depends on that
    /// spelling.
    /// </summary>
    private static async Task<IEnumerable<string>> FetchEntries(TestBackend backend)
    {
        var entries = (await backend.Send("GET", GuestBookUrl)).Json.AsArray();
        return entries.Select(static entry => (string)entry!["Text"]!);
    }
}
