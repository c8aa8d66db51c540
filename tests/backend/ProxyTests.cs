using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>How the studio's players come to a session of the publisher, and what else the studio's proxy tells them.</summary>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Fixed by the clients.")]
public sealed class ProxyTests
{
    private const string Proxy = "https://proxy.vrelworks.example/";
    private const string Payload = $$"""{"appId":"{{Place.App}}","networkId":"50"}""";

    [Fact]
    public async Task TwoTokensOpenOneSessionOfTheSamePlayer()
    {
        await using var place = await Place.Open(Door.Embedded);
        var studio = await StudioToken(place, "ada");
        var publisher = (string)(await Ask(place, "get-integration-auth-token", "ada", studio)).Body["integrationAuthToken"]!;

        var session = JsonNode.Parse((await place.Ask("GET", "https://api-global.quenza.example/session", null, publisher)).Body)!;
        var map = JsonNode.Parse((await place.Ask(
            "POST", "https://api-global.quenza.example/qids/map", """{"fromNetwork":50,"uids":["ada","bea"]}""")).Body)!;
        Assert.Equal($"{session["playerId"]}", (string)map["ada"]!["18"]!);
        Assert.NotEqual((string)map["ada"]!["18"]!, (string)map["bea"]!["18"]!);
    }

    [Theory]
    [InlineData("get-auth-token", "ada", "another secret", 0, 403)]
    [InlineData("get-integration-auth-token", "ada", "the proxy-secret", 0, 200)]
    [InlineData("get-integration-auth-token", "ada", "another secret", 0, 403)]
    [InlineData("get-integration-auth-token", "bea", "the proxy-secret", 0, 403)]
    [InlineData("get-integration-auth-token", "ada", "the proxy-secret", 25, 403)]
    [InlineData("iap/screen", "ada", null, 0, 200)]
    [InlineData("iap/screen", "bea", null, 0, 403)]
    public async Task TakesOnlyWhatIsSignedAndTheTokensOfWhoAsks(string path, string user, string? secret, int hours, int status)
    {
        await using var place = await Place.Open(Door.Embedded);
        var token = await StudioToken(place, "ada");
        place.World.Now += TimeSpan.FromHours(hours);
        Assert.Equal(status, (await Ask(place, path, user, token, secret)).Status);
        Assert.Equal(path == "get-auth-token" ? status : 403, (await Ask(place, path, user, null, secret)).Status);
    }

    [Fact]
    public async Task AStoreSeesItsOwnProducts()
    {
        await using var place = await Place.Open(Door.Embedded);
        var products = place.World.Records<JsonObject>("products");
        products.Set("gems", new JsonObject { ["productCode"] = "gems", ["stores"] = new JsonArray("barn") });
        products.Set("coins", new JsonObject { ["productCode"] = "coins", ["stores"] = new JsonArray("mill", "barn") });

        Assert.Equal(["gems", "coins"], await List(""));
        Assert.Equal(["coins"], await List("mill"));

        async Task<IEnumerable<string>> List(string store) =>
            (await Ask(place, "iap/store/v2", "ada", null, storeKey: store)).Body["data"]!["products"]!.AsArray().Select(static product => (string)product!["productCode"]!);
    }

    [Theory]
    [InlineData(Door.Embedded)]
    [InlineData(Door.Connection)]
    public async Task TheWebStoreLetsInWhomTheGameHasAnnounced(Door door)
    {
        const string Store = "https://store.vrelworks.example/connect/gateway?token=";
        await using var place = await Place.Open(door);
        var studio = await StudioToken(place, "ada");
        var token = (string)(await Ask(place, "get-integration-auth-token", "ada", studio)).Body["integrationAuthToken"]!;
        Assert.Equal(403, (await place.Ask("GET", Store + token)).Status);

        Assert.Equal(403, await Announce("bea"));
        Assert.Equal(200, await Announce("ada"));
        Assert.Contains("Ada", (await place.Ask("GET", Store + token)).Body, StringComparison.Ordinal);
        Assert.Equal(403, (await place.Ask("GET", Store + token + "x")).Status);

        async Task<int> Announce(string user) => (await place.Ask(
            "POST",
            Proxy + "users",
            $$"""{"user_data":{"qid":"1","cloud_qid":"","kuid":"{{user}}","wallet":[],"player_name":"Ada"},"client_data":{},"target":["generic"]}""",
            "Bearer " + studio)).Status;
    }

    private static async Task<string> StudioToken(Place place, string user) => (string)(await Ask(place, "get-auth-token", user, null)).Body["authToken"]!;

    private static async Task<(int Status, JsonNode Body)> Ask(
        Place place, string path, string user, string? token, string? secret = "the proxy-secret", string? storeKey = null)
    {
        var text = $"farm-1.2-android-99-1.9.0-{user}-{(storeKey == null ? "" : storeKey + "-")}{secret}";
        var digits = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
        var header = Convert.ToBase64String(Encoding.ASCII.GetBytes(digits));
        var answer = await place.Ask(
            "POST",
            Proxy + path,
            $$"""
            {"appId":"farm","appVersion":"1.2","platform":"android","requestTimestamp":99,"sdkVersion":"1.9.0","userId":"{{user}}",
            "header":"{{header}}","storeKey":"{{storeKey}}","payload":{{Payload}}}
            """,
            token == null ? null : $"{(token.StartsWith("JWT.", StringComparison.Ordinal) ? "" : "Bearer ")}{token}");
        return (answer.Status, JsonNode.Parse(answer.Body)!);
    }
}
