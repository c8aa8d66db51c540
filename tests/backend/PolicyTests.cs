using System.Text;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the e-mail that contains all data about a player.</summary>
public sealed partial class PolicyTests
{
    private const string EmailAddress = "ada@farm.example";
    private const string PersonalDataUrl = "https://compliance.vrelworks.example/personal-data/";
    private const string GatewayUrl = "https://api.quenza.example/";
    private const string IdentityUrl = $"{GatewayUrl}qis/v2/app/{TestBackend.AppId}/";
    private const string MessagingUrl = $"{GatewayUrl}messaging/v1/app/{TestBackend.AppId}/channel/";

    /// <summary>A placeholder for every secret that the clients send to the backend.</summary>
    private const string ClientSecret = "hush";

    [Fact]
    public async Task TheDataExportContainsDataOfEveryServiceButNoSecrets()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var responses = new StringBuilder();
        string? token = null;

        // Sign-in: the responses contain codes and tokens.
        var login = $$"""{"login":{"type":"EMAIL_UNVERIFIED","id":"{{EmailAddress}}"} }""";
        var account = (await SendRequest($"{IdentityUrl}account/create", login))["data"]!;
        var playerId = (string)account["game_account"]!["player_id"]!;
        token = (string)account["qis_token"]!["token"]!;
        await SendRequest($"{IdentityUrl}account_linking/initialize", "{}");
        await SendRequest($"{IdentityUrl}web_auth/initialize", $$"""{"qis_token":"{{token}}"}""");
        var verification = $$"""{"email":"{{EmailAddress}}","auth_code":"{{GetLastEmail(backend).Code}}"}""";
        await SendRequest($"{IdentityUrl}email_auth/verify", verification);
        await SendRequest($"{GatewayUrl}compliance/v1/apps/{TestBackend.AppId}/players/{playerId}/pin", "{}");

        // Messages and events: the requests contain secrets of the player's device.
        var device = $$"""{"client_id":3,"platform":"GCM","product_id":"p","token":"{{ClientSecret}}","locale":"en_US"}""";
        await SendRequest($"{MessagingUrl}pn/id/{playerId}", device, "PUT");
        await SendRequest($"{MessagingUrl}email/id/{playerId}", $$"""{"email":"{{EmailAddress}}","locale":"en_US"}""", "PUT");
        var installation = $$"""{"channel":"friends","sendKey":"{{ClientSecret}}","sendKeyOld":"{{ClientSecret}}"}""";
        await SendRequest($"{GatewayUrl}track/logInstall", installation);
        var gameEvent = $$"""{"u":"ada","d":{"ev":"bread"},"p":{"receipt":"{{ClientSecret}}","signature":"{{ClientSecret}}"} }""";
        await SendRequest("https://events.vrelworks.example/", gameEvent);

        // Experiments: the assignment contains a signed payload, which is sent back with each event.
        var experiment = """{"variants":[{"name":"cheap","variables":{}}]}""";
        await SendRequest("https://world.example/records/experiments/seeds", experiment, "PUT");
        var assignmentRequest = $$"""{"qid":"{{playerId}}","assignments":[{"experiment":"seeds"}]}""";
        var assignments = await SendRequest($"{GatewayUrl}optimize/v3/assignments", assignmentRequest);
        var experimentEvent = $$"""{"experiment":"seeds","type":"view","eventPayload":"{{assignments["data"]![0]!["eventPayload"]}}"}""";
        await SendRequest($"{GatewayUrl}optimize/v3/events", $$"""{"qid":"{{playerId}}","events":[{{experimentEvent}}]}""");

        // The web store
        var visitor = new WebStoreVisitor(playerId, "ada", "Ada", []);
        new WebStoreVisitors(backend.State).Register(backend.State.Sessions.GetValid(token).Player, visitor);
        await SendRequest($"https://store.vrelworks.example/connect/gateway?token={token}", null, "GET");

        await SendRequest($"{PersonalDataUrl}show", CreateDataRequest(playerId));
        await SendRequest($"{PersonalDataUrl}verify-email", CreateDataRequest(playerId, GetLastEmail(backend).Code));

        var export = GetLastEmail(backend).Text;
        string[] expectedTexts = [playerId, EmailAddress, "friends", "bread", "seeds", "GCM"];
        Assert.All(expectedTexts, text => Assert.Contains(text, export, StringComparison.Ordinal));
        Assert.DoesNotContain(ClientSecret, export, StringComparison.Ordinal);
        var emails = backend.State.Records<Email>("letters").All().Select(static email => $"{email.Code} {email.Link}");
        var sentSecrets = FindGeneratedSecrets($"{responses}{string.Join(' ', emails)}");
        Assert.NotEmpty(sentSecrets);
        Assert.Empty(FindGeneratedSecrets(export).Intersect(sentSecrets));

        // Fields without a readable value are omitted.
        Assert.DoesNotContain(", ,", export, StringComparison.Ordinal);

        async Task<JsonNode> SendRequest(string url, string? body, string method = "POST")
        {
            var response = await backend.Send(method, url, body, token);
            Assert.True(response.Status == 200, $"{url} returned status {response.Status}.");
            responses.AppendLine(response.Body);
            return response.Body.StartsWith('{') ? response.Json : response.Body;
        }
    }

    /// <summary>The e-mail lists only some of the events of an active player, but all purchases.</summary>
    [Fact]
    public async Task TheDataExportContainsEveryPurchaseOfAnActivePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        string[] products = ["seeds", "harvest", "peace"];

        // Events of type "r" report a sale, and events of type "c" something that happens in the game.
        foreach (var product in products)
        {
            var purchaseEvent = $$"""{"u":"ada","e":"r","p":{"receipt":"of {{product}}","productId":"{{product}}"} }""";
            await backend.Send("POST", "https://events.vrelworks.example/", purchaseEvent);
        }

        for (var i = 0; i < 30; i++)
        {
            await backend.Send("POST", "https://events.vrelworks.example/", """{"u":"ada","e":"c","d":{"ev":"bread"}}""");
            backend.State.Records<object>("card payments").Set($"{i}", new { ProductId = $"field {i}" }, "ada");
        }

        var export = await RequestDataExport(backend);
        string[] oldestPurchases = [.. products, "field 0"];
        Assert.All(oldestPurchases, product => Assert.Contains($"product id: {product}", export, StringComparison.Ordinal));
    }

    /// <summary>Events may repeat a field: those of the publisher anywhere, and those of the studio only in nested objects.</summary>
    [Theory]
    [InlineData("https://api.quenza.example/track/logCount", """{"counter":"bread","counter":"milk"}""")]
    [InlineData("https://events.vrelworks.example/", """{"u":"ada","d":{"ev":"bread","ev":"milk"}}""")]
    public async Task TheDataExportContainsEventsWithARepeatedField(string url, string gameEvent)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        Assert.Equal(200, (await backend.Send("POST", url, gameEvent, backend.SignIn(7))).Status);
        Assert.Contains("milk", await RequestDataExport(backend), StringComparison.Ordinal);
    }

    [Fact]
    public async Task TheDataExportOmitsRecordsWithoutData()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        backend.State.Records<object>("purses").Set("ada", new { Cards = Array.Empty<object>() }, "ada");
        Assert.DoesNotContain("Purses", await RequestDataExport(backend), StringComparison.Ordinal);
    }

    /// <summary>Requests all data about Ada and returns the text of the e-mail with the data.</summary>
    private static async Task<string> RequestDataExport(TestBackend backend)
    {
        await backend.Send("POST", $"{PersonalDataUrl}show", CreateDataRequest("7"));
        var code = GetLastEmail(backend).Code;
        await backend.Send("POST", $"{PersonalDataUrl}verify-email", CreateDataRequest("7", code));
        return GetLastEmail(backend).Text;
    }

    private static Email GetLastEmail(TestBackend backend) => backend.State.Records<Email>("letters").All()[^1];

    /// <summary>Creates a signed request for the data about a player.</summary>
    /// <param name="publisherId">The player's ID at the publisher. Their ID at the studio is "ada".</param>
    /// <param name="emailCode">The code from the verification e-mail, or null in the first request.</param>
    private static string CreateDataRequest(string publisherId, string? emailCode = null) => $$"""
        {"appId":"farm","appVersion":"1.2","userId":"ada","platform":"android","sdkVersion":"5","language":"en","requestTimestamp":99,
        "header":"{{StudioSignature.Create()}}","qid":"{{publisherId}}","email":"{{EmailAddress}}","emailVerificationCode":"{{emailCode}}"}
        """;

    /// <summary>Finds the IDs, tokens and codes that services have generated.</summary>
    private static IEnumerable<string> FindGeneratedSecrets(string text) =>
        GeneratedSecretPattern().Matches(text).Select(static match => match.Value);

    [GeneratedRegex(@"\b([0-9a-fA-F]{16,}|\d{8}|\d{6})\b")]
    private static partial Regex GeneratedSecretPattern();

    /// <summary>Derives from the base class of the studio's services to call its protected signature method.</summary>
    private abstract class StudioSignature(BackendState state) : StudioService(state)
    {
        public static string Create() => Sign("the compliance-hash-secret", "farm", "1.2", "en", "android", "99", "5", "ada");
    }
}
