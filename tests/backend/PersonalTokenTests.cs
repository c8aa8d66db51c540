using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>What opens with a token of one player or person, and to nobody else.</summary>
public sealed class PersonalTokenTests
{
    [Theory]
    [InlineData("permissions=email,user_friends", 0, """{"id":"1001","email":"ada@people.example"}""", 2)]
    [InlineData("", 0, """{"id":"1001"}""", 0)]
    [InlineData("permissions=email&nonce=7", 0, null, 0)]
    [InlineData("permissions=email", 61, null, 0)]
    public async Task ANetworkTellsWhatThePersonHasAllowed(string wish, int days, string? told, int friends)
    {
        await using var place = await Place.Open(Door.Embedded);
        var issued = JsonNode.Parse((await place.Ask("POST", $"https://people.example/FB/1001/tokens?{wish}")).Body)!;
        Assert.Equal(wish.EndsWith("nonce=7", StringComparison.Ordinal) ? "7" : null, (string?)issued["nonce"]);
        place.World.Now += TimeSpan.FromDays(days);

        var me = await Ask("me?fields=id,email,shoe_size");
        Assert.Equal(told == null ? 400 : 200, me.Status);
        if (told == null)
        {
            Assert.Equal(190, (int)JsonNode.Parse(me.Body)!["error"]!["code"]!);
            return;
        }

        Assert.Equal(told, me.Body);
        Assert.Equal(friends, JsonNode.Parse((await Ask("me/friends")).Body)!["data"]!.AsArray().Count);

        async Task<(int Status, string Body)> Ask(string path)
        {
            var (status, body, _) = await place.Ask("GET", $"https://graph.people.example/{path}", null, $"Bearer {issued["token"]}");
            return (status, body);
        }
    }

    [Theory]
    [InlineData("the experiments-secret", Place.App, 1, null)]
    [InlineData("a guess", Place.App, 1, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", "1", 1, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", Place.App, -1, "zav.auth.expired")]
    public async Task WhoSignsForAPlayerKnowsTheSecretOfHisApp(string secret, string app, int hours, string? category)
    {
        await using var place = await Place.Open(Door.Embedded);
        var claim = $"vrel|7|{app}|{(place.Clock.Now + TimeSpan.FromHours(hours)).ToUnixTimeSeconds()}";
        var signature = Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes($"{secret}|the experiments-seed"), Encoding.UTF8.GetBytes(claim)));
        var (status, _, response) = await place.Ask(
            "POST",
            "https://api.quenza.example/optimize/v3/assignments",
            """{"qid":"7","assignments":[]}""",
            $"token {Convert.ToBase64String(Encoding.UTF8.GetBytes($"{signature}|{claim}"))}");

        Assert.Equal(category == null ? 200 : 403, status);
        Assert.Equal(category, response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null);
    }

    [Theory]
    [InlineData("ada", 0, 200)]
    [InlineData("bea", 0, 403)]
    [InlineData("ada", 2, 403)]
    public async Task APlayerSeesHisOwnTransfers(string player, int hours, int status)
    {
        await using var place = await Place.Open(Door.Embedded);
        var token = JsonNode.Parse((await Ask("authenticate", "ada", null)).Body)!["token"];
        place.World.Now += TimeSpan.FromHours(hours);
        Assert.Equal(status, (await Ask("get-transfers-for-user", player, $"Bearer {token}")).Status);
        Assert.Equal(403, (await Ask("complete-for-user", player, null)).Status);

        async Task<(int Status, string Body)> Ask(string path, string user, string? authorization)
        {
            var (status, body, _) = await place.Ask("POST", $"https://transfers.vrelworks.example/{path}", $$"""{"userId":"{{user}}"}""", authorization);
            return (status, body);
        }
    }
}
