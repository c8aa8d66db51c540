using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>What a server without controls keeps from people whom it does not know.</summary>
public sealed class StrangerTests
{
    private const string Gateway = "https://api.quenza.example/";
    private const string Address = $"{Gateway}messaging/v1/app/{Place.App}/channel/email/id/7";

    [Theory]
    [InlineData(true, null, 200)]
    [InlineData(false, null, 403)]
    [InlineData(false, 8, 403)]
    [InlineData(false, 7, 200)]
    public async Task OnlyInsideTheGameTheAppSpeaksForEverybody(bool hasControls, int? player, int status)
    {
        await using var place = await Place.Open(Door.Embedded, hasControls: hasControls);
        place.Client.DefaultRequestHeaders.Add("auth-type", "app");
        var token = player is { } id ? place.World.Sessions.SignIn(id, 47, TimeSpan.FromHours(1)) : null;

        Assert.Equal(status, (await place.Ask("GET", Address, authorization: token)).Status);
    }

    [Fact]
    public async Task TheDiceTellNoSecret()
    {
        await using var place = await Place.Open(Door.Embedded);
        await using var twin = await Place.Open(Door.Embedded);
        Assert.NotEqual(await Create(place), await Create(twin));

        static async Task<string> Create(Place place)
        {
            var answer = await place.Ask("POST", $"{Gateway}qis/v2/app/{Place.App}/account/create", "{}");
            return (string)JsonNode.Parse(answer.Body)!["data"]!["install_credentials"]!["secret"]!;
        }
    }

    [Fact]
    public async Task AFailureTellsNothingOfTheInside()
    {
        await using var place = await Place.Open(Door.Embedded, hasControls: false);
        place.World.Records<JsonNode>("experiments").Set("seeds", new JsonObject());
        var answer = await place.Ask(
            "POST", $"{Gateway}optimize/v3/assignments", """{"qid":"7","assignments":[{"experiment":"seeds"}]}""", place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1)));

        Assert.Equal((500, "POST /optimize/v3/assignments failed."), (answer.Status, answer.Body));
    }

    [Theory]
    [MemberData(nameof(DoorTests.Doors), MemberType = typeof(DoorTests))]
    public async Task ARefusalQuotesOnlyWhatAHeaderHolds(Door door)
    {
        await using var place = await Place.Open(door);
        var (status, _, response) = await place.Ask("GET", $"{Gateway}messaging/v1/app/{Place.App}/channel/email/id/a%0D%0Ab%C3%A4{new string('c', 5000)}");

        Assert.Equal(400, status);
        Assert.Matches("^'a  b c{100,200}$", response.Headers.GetValues("Error-Message").Single());
    }

    [Fact]
    public async Task NoBodyIsTooLong()
    {
        await using var place = await Place.Open(Door.Embedded);
        Assert.Equal(413, (await place.Ask("POST", "https://events.vrelworks.example/", new string(' ', Request.MaximumBodySize + 1))).Status);
    }
}
