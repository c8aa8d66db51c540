/*
 * Checks what a server reveals to callers who may not see it: contacts of other players,
 * predictable secrets, details of failures, and unfiltered input in headers. Each test opens a
 * Place, with or without developer controls, sends requests with Ask and examines the status, the
 * body or the headers. Where a player is needed, a session is created directly in the World of the
 * place.
 */
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests how a server without developer controls protects data from unauthorised requests.</summary>
public sealed class StrangerTests
{
    private const string Gateway = "https://api.quenza.example/";
    /// <summary>
    /// The email contact of player 7, so a token for player 8 is a stranger's token here.
    /// </summary>
    private const string Address = $"{Gateway}messaging/v1/app/{Place.App}/channel/email/id/7";

    /// <summary>
    /// With developer controls, the "app" header is enough to read the contact. Without them the
    /// header has no effect, and only the token of player 7 opens it: no token and the token of
    /// player 8 both give 403.
    /// </summary>
    [Theory]
    [InlineData(true, null, 200)]
    [InlineData(false, null, 403)]
    [InlineData(false, 8, 403)]
    [InlineData(false, 7, 200)]
    public async Task OnlyInsideTheGameTheAppSpeaksForEverybody(bool hasControls, int? player, int status)
    {
        await using var place = await Place.Open(Door.Embedded, hasControls: hasControls);
        place.Client.DefaultRequestHeaders.Add("auth-type", "app");
        var token = player == null ? null : place.World.Sessions.SignIn(player.Value, 47, TimeSpan.FromHours(1));

        Assert.Equal(status, (await place.Ask("GET", Address, authorization: token)).Status);
    }

    [Fact]
    public async Task TheDiceTellNoSecret()
    {
        // Both places are opened alike and receive the same request. If secrets came from a random
        // generator with a fixed seed, the first secret would be the same in both.
        await using var place = await Place.Open(Door.Embedded);
        await using var other = await Place.Open(Door.Embedded);
        Assert.NotEqual(await Create(place), await Create(other));

        static async Task<string> Create(Place place)
        {
            var response = await place.Ask("POST", $"{Gateway}qis/v2/app/{Place.App}/account/create", "{}");
            return (string)JsonNode.Parse(response.Body)!["data"]!["install_credentials"]!["secret"]!;
        }
    }

    [Fact]
    public async Task AFailureTellsNothingOfTheInside()
    {
        await using var place = await Place.Open(Door.Embedded, hasControls: false);
        // An experiment without variants makes the assignment fail inside the server, although the
        // request itself is valid.
        place.World.Records<JsonNode>("experiments").Set("seeds", new JsonObject());
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        var body = """{"qid":"7","assignments":[{"experiment":"seeds"}]}""";
        var response = await place.Ask("POST", $"{Gateway}optimize/v3/assignments", body, token);
        Assert.Equal(500, response.Status);
        // The whole body is compared, so any added exception message or stack trace fails the
        // test. Only the method and the path, which the caller knows already, may appear.
        Assert.Equal("POST /optimize/v3/assignments failed.", response.Body);
    }

    [Theory]
    [MemberData(nameof(DoorTests.Doors), MemberType = typeof(DoorTests))]
    public async Task ARefusalQuotesOnlyWhatAHeaderHolds(Door door)
    {
        await using var place = await Place.Open(door);
        // The ID contains a line break (%0D%0A), the letter ä in UTF-8 (%C3%A4) and 5000 further
        // letters. A line break copied into a header would end it and let the caller write another
        // one.
        var address = $"{Gateway}messaging/v1/app/{Place.App}/channel/email/id/a%0D%0Ab%C3%A4{new string('c', 5000)}";
        var (status, _, response) = await place.Ask("GET", address);

        Assert.Equal(400, status);
        // The two characters of the line break and the ä each become one space, and the long rest
        // is cut to between 100 and 200 letters. Single demands that the header has exactly one
        // value.
        Assert.Matches("^'a  b c{100,200}$", response.Headers.GetValues("Error-Message").Single());
    }

    [Fact]
    public async Task NoBodyIsTooLong()
    {
        await using var place = await Place.Open(Door.Embedded);
        // A space takes one byte in UTF-8, so the body exceeds the limit by a single byte.
        var body = new string(' ', Request.MaximumBodySize + 1);
        Assert.Equal(413, (await place.Ask("POST", "https://events.vrelworks.example/", body)).Status);
    }
}
