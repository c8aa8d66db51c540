using System.Text;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the e-mail that contains all data about a player.</summary>
public sealed partial class PolicyTests
{
    private const string EmailAddress = "ada@farm.example";
    private const string PersonalData = "https://compliance.vrelworks.example/personal-data/";
    private const string Gateway = "https://api.quenza.example/";
    private const string Identity = $"{Gateway}qis/v2/app/{TestBackend.AppId}/";

    /// <summary>
    /// The export must contain none of the random secrets that services send to the player. Secrets of the player's devices are "hush".
    /// </summary>
    [Fact]
    public async Task TheDataExportContainsNoSecrets()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var responses = new StringBuilder();
        string? token = null;
        var login = $$"""{"login":{"type":"EMAIL_UNVERIFIED","id":"{{EmailAddress}}"} }""";
        var account = (await SendRequest($"{Identity}account/create", login))["data"]!;
        var player = (string)account["game_account"]!["player_id"]!;
        token = (string)account["qis_token"]!["token"]!;
        await SendRequest($"{Identity}account_linking/initialize", "{}");
        await SendRequest($"{Identity}web_auth/initialize", $$"""{"qis_token":"{{token}}"}""");
        await SendRequest($"{Identity}email_auth/verify", $$"""{"email":"{{EmailAddress}}","auth_code":"{{GetLastEmail().Code}}"}""");
        await SendRequest($"{Gateway}compliance/v1/apps/{TestBackend.AppId}/players/{player}/pin", "{}");

        var device = """{"client_id":3,"platform":"GCM","product_id":"p","token":"hush","locale":"en_US"}""";
        await SendRequest($"{Gateway}messaging/v1/app/{TestBackend.AppId}/channel/pn/id/{player}", device, "PUT");
        var contact = $$"""{"email":"{{EmailAddress}}","locale":"en_US"}""";
        await SendRequest($"{Gateway}messaging/v1/app/{TestBackend.AppId}/channel/email/id/{player}", contact, "PUT");
        await SendRequest($"{Gateway}track/logInstall", """{"channel":"friends","sendKey":"hush","sendKeyOld":"hush"}""");
        var gameEvent = """{"u":"ada","d":{"ev":"bread"},"p":{"receipt":"hush","signature":"hush"}}""";
        await SendRequest("https://events.vrelworks.example/", gameEvent);

        var experiment = """{"variants":[{"name":"cheap","variables":{}}]}""";
        await SendRequest("https://world.example/records/experiments/seeds", experiment, "PUT");
        var assignmentRequest = $$"""{"qid":"{{player}}","assignments":[{"experiment":"seeds"}]}""";
        var assignments = await SendRequest($"{Gateway}optimize/v3/assignments", assignmentRequest);
        var experimentEvent = $$"""{"experiment":"seeds","type":"view","eventPayload":"{{assignments["data"]![0]!["eventPayload"]}}"}""";
        await SendRequest($"{Gateway}optimize/v3/events", $$"""{"qid":"{{player}}","events":[{{experimentEvent}}]}""");

        var visitor = new WebStoreVisitor(player, "ada", "Ada", []);
        new WebStoreVisitors(backend.State).Register(backend.State.Sessions.GetValid(token).Player, visitor);
        await SendRequest($"https://store.vrelworks.example/connect/gateway?token={token}", null, "GET");

        await SendRequest($"{PersonalData}show", CreateDataRequest(player));
        await SendRequest($"{PersonalData}verify-email", CreateDataRequest(player, GetLastEmail().Code));
        var email = GetLastEmail().Text;
        string[] expectedTexts = [player, EmailAddress, "friends", "bread", "seeds", "GCM"];
        Assert.All(expectedTexts, text => Assert.Contains(text, email, StringComparison.Ordinal));
        Assert.DoesNotContain("hush", email, StringComparison.Ordinal);
        Assert.DoesNotContain(", ,", email, StringComparison.Ordinal);

        responses.AppendJoin(' ', backend.State.Records<Email>("letters").All().Select(static sent => $"{sent.Code} {sent.Link}"));
        Assert.Empty(FindSecrets(email).Intersect(FindSecrets($"{responses}")));

        async Task<JsonNode> SendRequest(string url, string? body, string method = "POST")
        {
            var (status, response, _) = await backend.Send(method, url, body, token);
            Assert.Equal((200, url), (status, url));
            responses.Append(response).Append('\n');
            return response.StartsWith('{') ? JsonNode.Parse(response)! : response;
        }

        Email GetLastEmail() => backend.State.Records<Email>("letters").All()[^1];
    }

    /// <summary>The e-mail also leaves out records without data, such as the stored cards of a player who has none.</summary>
    [Fact]
    public async Task TheDataExportContainsEveryPurchaseOfAnActivePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        backend.State.Records<object>("purses").Set("ada", new { Cards = Array.Empty<object>() }, "ada");
        string[] products = ["seeds", "harvest", "peace"];
        foreach (var product in products)
        {
            var purchase = $$"""{"u":"ada","e":"r","p":{"receipt":"of {{product}}","productId":"{{product}}"} }""";
            await backend.Send("POST", "https://events.vrelworks.example/", purchase);
        }

        for (var i = 0; i < 30; i++)
        {
            await backend.Send("POST", "https://events.vrelworks.example/", """{"u":"ada","e":"c","d":{"ev":"bread"}}""");
            backend.State.Records<object>("card payments").Set($"{i}", new { ProductId = $"field {i}" }, "ada");
        }

        await backend.Send("POST", $"{PersonalData}show", CreateDataRequest("7"));
        var emails = backend.State.Records<Email>("letters");
        await backend.Send("POST", $"{PersonalData}verify-email", CreateDataRequest("7", emails.All()[^1].Code));
        var text = emails.All()[^1].Text;
        Assert.All([.. products, "field 0"], product => Assert.Contains($"product id: {product}", text, StringComparison.Ordinal));
        Assert.DoesNotContain("Purses", text, StringComparison.Ordinal);
    }

    /// <summary>Creates a signed request for the data about a player.</summary>
    /// <param name="player">The ID of the player.</param>
    /// <param name="code">The code from the verification e-mail, or null in the first request.</param>
    private static string CreateDataRequest(string player, string? code = null) => $$"""
        {"appId":"farm","appVersion":"1.2","userId":"ada","platform":"android","sdkVersion":"5","language":"en","requestTimestamp":99,
        "header":"{{StudioSignature.Create()}}","qid":"{{player}}","email":"{{EmailAddress}}","emailVerificationCode":"{{code}}"}
        """;

    private static IEnumerable<string> FindSecrets(string text) => SecretPattern().Matches(text).Select(static match => match.Value);

    /// <summary>Matches IDs, tokens and codes that the services generate.</summary>
    [GeneratedRegex(@"\b([0-9a-fA-F]{16,}|\d{8}|\d{6})\b")]
    private static partial Regex SecretPattern();

    /// <summary>Gives access to the signature of requests to the studio.</summary>
    private abstract class StudioSignature(BackendState state) : StudioService(state)
    {
        public static string Create() => Sign("the compliance-hash-secret", "farm", "1.2", "en", "android", "99", "5", "ada");
    }
}
