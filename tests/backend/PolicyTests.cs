using System.Text;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Xunit;

namespace Backend.Tests;

/// <summary>What players read about themselves.</summary>
public sealed partial class PolicyTests
{
    private const string Address = "ada@farm.example";
    private const string Gateway = "https://api.quenza.example/";
    private const string Identity = $"{Gateway}qis/v2/app/{Place.App}/";

    /// <summary>All that a service has told him alone is random, and what his programs keep to themselves is "hush" here.</summary>
    [Fact]
    public async Task TheLetterAboutAPlayerOpensNothingOfHis()
    {
        await using var place = await Place.Open(Door.Embedded);
        var told = new StringBuilder();
        string? token = null;
        var account = (await Ask($"{Identity}account/create", $$"""{"login":{"type":"EMAIL_UNVERIFIED","id":"{{Address}}"} }"""))["data"]!;
        var player = (string)account["game_account"]!["player_id"]!;
        token = (string)account["qis_token"]!["token"]!;
        await Ask($"{Identity}account_linking/initialize", "{}");
        await Ask($"{Identity}web_auth/initialize", $$"""{"qis_token":"{{token}}"}""");
        await Ask($"{Identity}email_auth/verify", $$"""{"email":"{{Address}}","auth_code":"{{LastLetter().Code}}"}""");
        await Ask($"{Gateway}compliance/v1/apps/{Place.App}/players/{player}/pin", "{}");

        var device = """{"client_id":3,"platform":"GCM","product_id":"p","token":"hush","locale":"en_US"}""";
        await Ask($"{Gateway}messaging/v1/app/{Place.App}/channel/pn/id/{player}", device, "PUT");
        await Ask($"{Gateway}messaging/v1/app/{Place.App}/channel/email/id/{player}", $$"""{"email":"{{Address}}","locale":"en_US"}""", "PUT");
        await Ask($"{Gateway}track/logInstall", """{"channel":"friends","sendKey":"hush","sendKeyOld":"hush"}""");
        await Ask("https://events.vrelworks.example/", """{"u":"ada","d":{"ev":"bread"},"p":{"receipt":"hush","signature":"hush"}}""");

        var trial = """{"variants":[{"name":"cheap","variables":{}}]}""";
        await Ask("https://world.example/records/experiments/seeds", trial, "PUT");
        var assigned = await Ask($"{Gateway}optimize/v3/assignments", $$"""{"qid":"{{player}}","assignments":[{"experiment":"seeds"}]}""");
        var seen = $$"""{"experiment":"seeds","type":"view","eventPayload":"{{assigned["data"]![0]!["eventPayload"]}}"}""";
        await Ask($"{Gateway}optimize/v3/events", $$"""{"qid":"{{player}}","events":[{{seen}}]}""");

        new WebStoreVisitors(place.World).Announce(place.World.Sessions.GetValid(token).Player, new WebStoreVisitor(player, "ada", "Ada", []));
        await Ask($"https://store.vrelworks.example/connect/gateway?token={token}", null, "GET");

        await Ask("https://compliance.vrelworks.example/personal-data/show", Wish(player));
        await Ask("https://compliance.vrelworks.example/personal-data/verify-email", Wish(player, LastLetter().Code));
        var letter = LastLetter().Text;
        Assert.All([player, Address, "friends", "bread", "seeds", "GCM"], known => Assert.Contains(known, letter, StringComparison.Ordinal));
        Assert.DoesNotContain("hush", letter, StringComparison.Ordinal);
        Assert.DoesNotContain(", ,", letter, StringComparison.Ordinal);
        told.AppendJoin(' ', place.World.Records<Email>("letters").All().Select(static sent => $"{sent.Code} {sent.Link}"));
        Assert.Empty(Random().Matches(letter).Select(static match => match.Value).Intersect(Random().Matches($"{told}").Select(static match => match.Value)));

        async Task<JsonNode> Ask(string address, string? body, string method = "POST")
        {
            var (status, answer, _) = await place.Ask(method, address, body, token);
            Assert.Equal((200, address), (status, address));
            told.Append(answer).Append('\n');
            return answer.StartsWith('{') ? JsonNode.Parse(answer)! : answer;
        }

        Email LastLetter() => place.World.Records<Email>("letters").All()[^1];
    }

    /// <summary>Nor does it speak of what holds nothing, such as the purse of who has kept no card.</summary>
    [Fact]
    public async Task TheLetterAboutAPlayerNamesEachPurchaseHoweverMuchHeHasPlayed()
    {
        await using var place = await Place.Open(Door.Embedded);
        place.World.Records<object>("purses").Set("ada", new { Cards = Array.Empty<object>() }, "ada");
        string[] bought = ["seeds", "harvest", "peace"];
        foreach (var product in bought)
        {
            await place.Ask("POST", "https://events.vrelworks.example/", $$"""{"u":"ada","e":"r","p":{"receipt":"of {{product}}","productId":"{{product}}"} }""");
        }

        for (var i = 0; i < 30; i++)
        {
            await place.Ask("POST", "https://events.vrelworks.example/", """{"u":"ada","e":"c","d":{"ev":"bread"}}""");
            place.World.Records<object>("card payments").Set($"{i}", new { ProductId = $"field {i}" }, "ada");
        }

        await place.Ask("POST", "https://compliance.vrelworks.example/personal-data/show", Wish("7"));
        var letters = place.World.Records<Email>("letters");
        await place.Ask("POST", "https://compliance.vrelworks.example/personal-data/verify-email", Wish("7", letters.All()[^1].Code));
        var letter = letters.All()[^1].Text;
        Assert.All([.. bought, "field 0"], product => Assert.Contains($"product id: {product}", letter, StringComparison.Ordinal));
        Assert.DoesNotContain("Purses", letter, StringComparison.Ordinal);
    }

    private static string Wish(string player, string? code = null) => $$"""
        {"appId":"farm","appVersion":"1.2","userId":"ada","platform":"android","sdkVersion":"5","language":"en","requestTimestamp":99,
        "header":"{{Studio.Sign()}}","qid":"{{player}}","email":"{{Address}}","emailVerificationCode":"{{code}}"}
        """;

    /// <summary>Ids, tokens and codes, as the services make them.</summary>
    [GeneratedRegex(@"\b([0-9a-fA-F]{16,}|\d{8}|\d{6})\b")]
    private static partial Regex Random();

    private abstract class Studio(BackendState world) : StudioService(world)
    {
        public static string Sign() => Sign("the compliance-hash-secret", "farm", "1.2", "en", "android", "99", "5", "ada");
    }
}
