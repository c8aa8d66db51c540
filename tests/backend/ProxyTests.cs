using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests the studio's proxy, which exchanges tokens of the studio for sessions of the publisher.</summary>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "The clients require this algorithm.")]
public sealed class ProxyTests
{
    private const string ProxyUrl = "https://proxy.vrelworks.example/";
    private const string Payload = $$"""{"appId":"{{TestBackend.AppId}}","networkId":"50"}""";

    [Fact]
    public async Task TheStudioTokenGivesAccessToThePublisherSessionOfTheSamePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var studioToken = await FetchStudioToken(backend, "ada");
        var integrationToken = await SendSigned(backend, "get-integration-auth-token", "ada", studioToken);
        var publisherToken = (string)integrationToken.Body["integrationAuthToken"]!;

        var session = JsonNode.Parse((await backend.Send("GET", "https://api-global.quenza.example/session", null, publisherToken)).Body)!;
        var mapRequest = """{"fromNetwork":50,"uids":["ada","bea"]}""";
        var mapping = await backend.Send("POST", "https://api-global.quenza.example/qids/map", mapRequest);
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
    public async Task RequestsNeedASignatureAndATokenOfTheSamePlayer(string path, string user, string? secret, int hours, int status)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = await FetchStudioToken(backend, "ada");
        backend.State.Now += TimeSpan.FromHours(hours);
        Assert.Equal(status, (await SendSigned(backend, path, user, token, secret)).Status);
        Assert.Equal(path == "get-auth-token" ? status : 403, (await SendSigned(backend, path, user, token: null, secret)).Status);
    }

    [Fact]
    public async Task AStoreListsOnlyItsOwnProducts()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var products = backend.State.Records<JsonObject>("products");
        products.Set("gems", new JsonObject { ["productCode"] = "gems", ["stores"] = new JsonArray("barn") });
        products.Set("coins", new JsonObject { ["productCode"] = "coins", ["stores"] = new JsonArray("mill", "barn") });

        Assert.Equal(["gems", "coins"], await ListProducts(""));
        Assert.Equal(["coins"], await ListProducts("mill"));

        async Task<IEnumerable<string>> ListProducts(string store)
        {
            var response = await SendSigned(backend, "iap/store/v2", "ada", token: null, storeKey: store);
            var storeProducts = response.Body["data"]!["products"]!.AsArray();
            return storeProducts.Select(static product => (string)product!["productCode"]!);
        }
    }

    [Theory]
    [InlineData(Transport.Embedded)]
    [InlineData(Transport.Http1)]
    public async Task TheWebStoreAcceptsOnlyPlayersThatTheGameHasAnnounced(Transport transport)
    {
        const string store = "https://store.vrelworks.example/connect/gateway?token=";
        await using var backend = await TestBackend.Start(transport);
        var studioToken = await FetchStudioToken(backend, "ada");
        var token = (string)(await SendSigned(backend, "get-integration-auth-token", "ada", studioToken)).Body["integrationAuthToken"]!;
        Assert.Equal(403, (await backend.Send("GET", store + token)).Status);

        Assert.Equal(403, await Announce("bea"));
        Assert.Equal(200, await Announce("ada"));
        Assert.Contains("Ada", (await backend.Send("GET", store + token)).Body, StringComparison.Ordinal);
        Assert.Equal(403, (await backend.Send("GET", store + token + "x")).Status);

        async Task<int> Announce(string user)
        {
            var body = $$"""
                {"user_data":{"qid":"1","cloud_qid":"","kuid":"{{user}}","wallet":[],"player_name":"Ada"},"client_data":{},"target":["generic"]}
                """;
            return (await backend.Send("POST", ProxyUrl + "users", body, "Bearer " + studioToken)).Status;
        }
    }

    private static async Task<string> FetchStudioToken(TestBackend backend, string user) =>
        (string)(await SendSigned(backend, "get-auth-token", user, token: null)).Body["authToken"]!;

    /// <summary>Sends a signed request to the proxy.</summary>
    /// <param name="place">The backend.</param>
    /// <param name="path">The path below the URL of the proxy.</param>
    /// <param name="user">The ID of the player.</param>
    /// <param name="token">The token that authorises the request, or null.</param>
    /// <param name="secret">The secret for the signature.</param>
    /// <param name="storeKey">The store, for requests that need one.</param>

    private static async Task<(int Status, JsonNode Body)> SendSigned(
        TestBackend place, string path, string user, string? token, string? secret = "the proxy-secret", string? storeKey = null)
    {
        var storePart = storeKey == null ? "" : storeKey + "-";
        var signedText = $"farm-1.2-android-99-1.9.0-{user}-{storePart}{secret}";
        var hash = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(signedText)));
        var header = Convert.ToBase64String(Encoding.ASCII.GetBytes(hash));
        var body = $$"""
            {"appId":"farm","appVersion":"1.2","platform":"android","requestTimestamp":99,"sdkVersion":"1.9.0","userId":"{{user}}",
            "header":"{{header}}","storeKey":"{{storeKey}}","payload":{{Payload}}}
            """;

        // The publisher's tokens already start with their scheme. The studio's tokens need "Bearer".
        var needsScheme = token?.StartsWith("JWT.", StringComparison.Ordinal) == false;
        var response = await place.Send("POST", ProxyUrl + path, body, needsScheme ? $"Bearer {token}" : token);
        return (response.Status, JsonNode.Parse(response.Body)!);
    }
}
