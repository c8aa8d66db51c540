using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the studio's proxy, which exchanges tokens of the studio for sessions of the publisher.</summary>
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
        var integrationToken = await Ask(place, "get-integration-auth-token", "ada", studio);
        var publisher = (string)integrationToken.Body["integrationAuthToken"]!;

        var session = JsonNode.Parse((await place.Ask("GET", "https://api-global.quenza.example/session", null, publisher)).Body)!;
        var mapping = await place.Ask("POST", "https://api-global.quenza.example/qids/map", """{"fromNetwork":50,"uids":["ada","bea"]}""");
        var map = JsonNode.Parse(mapping.Body)!;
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

        async Task<IEnumerable<string>> List(string store)
        {
            var response = await Ask(place, "iap/store/v2", "ada", token: null, storeKey: store);
            var storeProducts = response.Body["data"]!["products"]!.AsArray();
            return storeProducts.Select(static product => (string)product!["productCode"]!);
        }
    }

    [Theory]
    [InlineData(Door.Embedded)]
    [InlineData(Door.Connection)]
    public async Task TheWebStoreLetsInWhomTheGameHasAnnounced(Door door)
    {
        const string store = "https://store.vrelworks.example/connect/gateway?token=";
        await using var place = await Place.Open(door);
        var studio = await StudioToken(place, "ada");
        var token = (string)(await Ask(place, "get-integration-auth-token", "ada", studio)).Body["integrationAuthToken"]!;
        Assert.Equal(403, (await place.Ask("GET", store + token)).Status);

        Assert.Equal(403, await Announce("bea"));
        Assert.Equal(200, await Announce("ada"));
        Assert.Contains("Ada", (await place.Ask("GET", store + token)).Body, StringComparison.Ordinal);
        Assert.Equal(403, (await place.Ask("GET", store + token + "x")).Status);

        async Task<int> Announce(string user)
        {
            var body = $$"""
                {"user_data":{"qid":"1","cloud_qid":"","kuid":"{{user}}","wallet":[],"player_name":"Ada"},"client_data":{},"target":["generic"]}
                """;
            return (await place.Ask("POST", Proxy + "users", body, "Bearer " + studio)).Status;
        }
    }

    private static async Task<string> StudioToken(Place place, string user) =>
        (string)(await Ask(place, "get-auth-token", user, null)).Body["authToken"]!;

    /// <summary>Sends a signed request to the proxy.</summary>
    /// <param name="place">The backend.</param>
    /// <param name="path">The path below the URL of the proxy.</param>
    /// <param name="user">The ID of the player.</param>
    /// <param name="token">The token that authorises the request, or null.</param>
    /// <param name="secret">The secret for the signature.</param>
    /// <param name="storeKey">The store, for requests that need one.</param>

    private static async Task<(int Status, JsonNode Body)> Ask(
        Place place, string path, string user, string? token, string? secret = "the proxy-secret", string? storeKey = null)
    {
        var storePart = storeKey == null ? "" : storeKey + "-";
        var signedText = $"farm-1.2-android-99-1.9.0-{user}-{storePart}{secret}";
        var hash = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(signedText)));
        var header = Convert.ToBase64String(Encoding.ASCII.GetBytes(hash));
        var body = $$"""
            {"appId":"farm","appVersion":"1.2","platform":"android","requestTimestamp":99,"sdkVersion":"1.9.0","userId":"{{user}}",
            "header":"{{header}}","storeKey":"{{storeKey}}","payload":{{Payload}}}
            """;

        // Tokens of the publisher start with their scheme, tokens of the studio need "Bearer".
        var needsScheme = token?.StartsWith("JWT.", StringComparison.Ordinal) == false;
        var response = await place.Ask("POST", Proxy + path, body, needsScheme ? $"Bearer {token}" : token);
        return (response.Status, JsonNode.Parse(response.Body)!);
    }
}
