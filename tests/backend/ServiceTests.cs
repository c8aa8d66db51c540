using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests what the backend provides for every service, with the example service of the README.</summary>
public sealed class ServiceTests
{
    private const string Book = "https://api.quenza.example/guestbook/v1/summer/entries";

    [Fact]
    public async Task KeepsWhatWasDoneAndTakesBackWhatWasRefused()
    {
        await using var place = await OpenGuestBook();
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        async Task<int> Write(string text) => (await place.Ask("POST", Book, $$"""{"text":"{{text}}"}""", token)).Status;

        Assert.Equal(200, await Write("one"));
        place.World.Faults.Add(new Fault(FaultKind.Lost) { Times = 1 });
        await Assert.ThrowsAsync<HttpRequestException>(() => Write("two"));
        Assert.Equal(403, await Write("three"));

        Assert.Equal(["one", "two"], await Read());
        place.World.DeletePlayerData("7");
        Assert.Empty(await Read());

        async Task<IEnumerable<string>> Read()
        {
            var entries = JsonNode.Parse((await place.Ask("GET", Book)).Body)!.AsArray();
            return entries.Select(static entry => (string)entry!["Text"]!);
        }
    }

    [Theory]
    [InlineData("GET", "https://api.quenza.example/guestbook/v1/summer", "zav.malformedpath")]
    [InlineData("PUT", Book, "zav.malformedpath")]
    [InlineData("GET", "https://api.quenza.example/nothing", null)]
    public async Task SaysWhereNobodyAnswers(string method, string address, string? category)
    {
        await using var place = await OpenGuestBook();
        var (status, _, response) = await place.Ask(method, address);

        Assert.Equal(404, status);
        Assert.Equal(category, response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null);
    }

    [Fact]
    public async Task ItsLeversAreOpenOnlyWhereTheyShallBe()
    {
        using var world = new BackendState(new BackendSettings());
        using var client = new HttpClient(world.CreateHandler());
        using var response = await client.DeleteAsync(new Uri("https://world.example/players"), TestContext.Current.CancellationToken);

        Assert.Equal(404, (int)response.StatusCode);
    }

    [Fact]
    public async Task ARehearsalIsAnsweredLikeARealVisit() => await BackendState.WarmUp(new BackendSettings { AppIds = ["1"] });
    /// <summary>Starts a backend whose only service is the guest book.</summary>
    private static Task<Place> OpenGuestBook() =>
        Place.Open(Door.Embedded, routes: static world => [new("quenza.example", "/guestbook", new GuestBookService(world))]);
}
