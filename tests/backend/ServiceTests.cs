using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests what the backend provides for every service, with the example service of the README.</summary>
public sealed class ServiceTests
{
    private const string GuestBookUrl = "https://api.quenza.example/guestbook/v1/summer/entries";

    [Fact]
    public async Task CompletedOperationsAreStoredAndRejectedOnesRolledBack()
    {
        await using var backend = await StartGuestBook();
        var token = backend.SignIn(7);
        async Task<int> AddEntry(string text) => (await backend.Send("POST", GuestBookUrl, $$"""{"text":"{{text}}"}""", token)).Status;

        Assert.Equal(200, await AddEntry("one"));
        backend.State.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        await Assert.ThrowsAsync<HttpRequestException>(() => AddEntry("two"));
        Assert.Equal(403, await AddEntry("three"));

        Assert.Equal(["one", "two"], await ReadEntries());
        backend.State.DeletePlayerData("7");
        Assert.Empty(await ReadEntries());

        async Task<IEnumerable<string>> ReadEntries()
        {
            var entries = JsonNode.Parse((await backend.Send("GET", GuestBookUrl)).Body)!.AsArray();
            return entries.Select(static entry => (string)entry!["Text"]!);
        }
    }

    [Theory]
    [InlineData("GET", "https://api.quenza.example/guestbook/v1/summer", "zav.malformedpath")]
    [InlineData("PUT", GuestBookUrl, "zav.malformedpath")]
    [InlineData("GET", "https://api.quenza.example/nothing", null)]
    public async Task UnknownUrlsAreNotFound(string method, string url, string? category)
    {
        await using var backend = await StartGuestBook();
        var (status, _, response) = await backend.Send(method, url);

        Assert.Equal(404, status);
        Assert.Equal(category, response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null);
    }

    [Fact]
    public async Task TheControlsAreDisabledByDefault()
    {
        using var state = new BackendState(new BackendSettings());
        using var client = new HttpClient(state.CreateHandler());
        using var response = await client.DeleteAsync(new Uri("https://world.example/players"), TestContext.Current.CancellationToken);

        Assert.Equal(404, (int)response.StatusCode);
    }

    [Fact]
    public async Task WarmingUpSucceeds() => await BackendState.WarmUp(new BackendSettings { AppIds = ["1"] });

    /// <summary>Starts a backend whose only service is the guest book.</summary>
    private static Task<TestBackend> StartGuestBook() =>
        TestBackend.Start(Transport.Embedded, routes: static world => [new("quenza.example", "/guestbook", new GuestBookService(world))]);
}
