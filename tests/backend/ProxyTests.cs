/*
 * Checks how the proxy hands out studio tokens, exchanges them for publisher tokens, lists the
 * products of a store and announces players to the web store. Most requests go through SendSigned,
 * which signs the fields of the body with a secret and adds a bearer token if there is one. The
 * usual path is a signed request for a studio token, then a signed request with that token for the
 * publisher token, which opens the publisher's session or the web store. Each test starts its own
 * backend, so announcements and products do not carry over.
 */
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
    /// <summary>The secret that signs requests to the proxy. Each secret of the test backend consists of "the" and its name.</summary>
    private const string ProxySecret = "the proxy-secret";

    /// <summary>
    /// A JSON object that is inserted into the body without quotes. It is not part of the signed
    /// text.
    /// </summary>
    private const string Payload = $$"""{"appId":"{{TestBackend.AppId}}","networkId":"50"}""";

    [Fact]
    public async Task TheStudioTokenGivesAccessToThePublisherSessionOfTheSamePlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var studioToken = await FetchStudioToken(backend, "ada");
        var publisherToken = await FetchPublisherToken(backend, "ada", studioToken);
        // The publisher token is passed as it is, without the "Bearer " prefix that studio tokens
        // get.
        var session = (await backend.Send("GET", "https://api-global.quenza.example/session", null, publisherToken)).Json;

        // Network 50 is the studio, and network 18 the publisher.
        var mapRequest = """{"fromNetwork":50,"uids":["ada","bea"]}""";
        var publisherIds = (await backend.Send("POST", "https://api-global.quenza.example/qids/map", mapRequest)).Json;
        // The answer is nested: first the studio ID that was asked for, then the network whose ID
        // is wanted.
        var adaId = (string)publisherIds["ada"]!["18"]!;
        var beaId = (string)publisherIds["bea"]!["18"]!;
        Assert.Equal($"{session["playerId"]}", adaId);
        // Without this check, a mapping that gave all players the same ID would pass.
        Assert.NotEqual(adaId, beaId);
    }

    [Theory]
    [InlineData(ProxySecret, 200)]
    [InlineData("another secret", 403)]
    public async Task AStudioTokenIsIssuedForASignedRequest(string secret, int expectedStatus)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // No token is sent, so the signature alone decides the result.
        Assert.Equal(expectedStatus, (await SendSigned(backend, "get-auth-token", "ada", token: null, secret)).Status);
    }

    /// <summary>The token always belongs to Ada and expires after one day. Only some requests need a signature as well.</summary>
    [Theory]
    [InlineData("get-integration-auth-token", "ada", ProxySecret, 0, 200)]
    [InlineData("get-integration-auth-token", "ada", "another secret", 0, 403)]
    [InlineData("get-integration-auth-token", "bea", ProxySecret, 0, 403)]
    [InlineData("get-integration-auth-token", "ada", ProxySecret, 25, 403)]
    [InlineData("iap/screen", "ada", null, 0, 200)]
    [InlineData("iap/screen", "bea", null, 0, 403)]
    public async Task OtherRequestsNeedAValidTokenOfTheSamePlayer(
        string path, string player, string? secret, int hoursUntilUse, int expectedStatus)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // The token is fetched before time moves. The row with 25 hours thus uses it one hour
        // after its day has ended, with a correct signature and player.
        var adaToken = await FetchStudioToken(backend, "ada");
        backend.State.Now += TimeSpan.FromHours(hoursUntilUse);
        // A null secret leaves the signed text without a secret at its end. The "iap/screen" rows
        // use this to show that the path accepts a request without a valid signature, while the
        // token must still match the player.
        Assert.Equal(expectedStatus, (await SendSigned(backend, path, player, adaToken, secret)).Status);
        // The same request without a token is refused in all rows, even in those that succeed with
        // one.
        Assert.Equal(403, (await SendSigned(backend, path, player, token: null, secret)).Status);
    }

    [Fact]
    public async Task AStoreListsOnlyItsOwnProducts()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var products = backend.State.Records<JsonObject>("products");
        // The products are written straight to the records. Both belong to "barn" and one to
        // "mill", so "mill" must yield "coins" alone.
        products.Set("gems", new JsonObject { ["productCode"] = "gems", ["stores"] = new JsonArray("barn") });
        products.Set("coins", new JsonObject { ["productCode"] = "coins", ["stores"] = new JsonArray("mill", "barn") });

        // An empty store key does not filter: both products come back, in the order in which they
        // were added.
        Assert.Equal(["gems", "coins"], await ListProducts(storeKey: ""));
        Assert.Equal(["coins"], await ListProducts("mill"));

        async Task<IEnumerable<string>> ListProducts(string storeKey)
        {
            var response = await SendSigned(backend, "iap/store/v2", "ada", token: null, storeKey: storeKey);
            var storeProducts = response.Json["data"]!["products"]!.AsArray();
            return storeProducts.Select(static product => (string)product!["productCode"]!);
        }
    }

    [Theory]
    [InlineData(Transport.Embedded)]
    [InlineData(Transport.Http1)]
    public async Task TheWebStoreAcceptsOnlyPlayersThatTheGameHasAnnounced(Transport transport)
    {
        const string storeUrl = "https://store.vrelworks.example/connect/gateway?token=";
        await using var backend = await TestBackend.Start(transport);
        var studioToken = await FetchStudioToken(backend, "ada");
        var publisherToken = await FetchPublisherToken(backend, "ada", studioToken);
        // The token is genuine, but Ada has not been announced yet, so this check has to come
        // before the announcement below.
        Assert.Equal(403, (await backend.Send("GET", storeUrl + publisherToken)).Status);

        // Ada's token cannot announce another player.
        Assert.Equal(403, await AnnouncePlayer("bea"));
        Assert.Equal(200, await AnnouncePlayer("ada"));

        // The page shows the name from the announcement, which proves that the announced data is
        // used.
        Assert.Contains("Ada", (await backend.Send("GET", storeUrl + publisherToken)).Body, StringComparison.Ordinal);
        // One extra character makes the token unknown, even though its player is now announced.
        Assert.Equal(403, (await backend.Send("GET", $"{storeUrl}{publisherToken}x")).Status);

        // The studio token is Ada's in both calls; the player varies in the "kuid" field.
        async Task<int> AnnouncePlayer(string player)
        {
            var body = $$"""
                {"user_data":{"qid":"1","cloud_qid":"","kuid":"{{player}}","wallet":[],"player_name":"Ada"},"client_data":{},"target":["generic"]}
                """;
            return (await backend.Send("POST", $"{ProxyUrl}users", body, $"Bearer {studioToken}")).Status;
        }
    }

    private static async Task<string> FetchStudioToken(TestBackend backend, string player) =>
        (string)(await SendSigned(backend, "get-auth-token", player, token: null)).Json["authToken"]!;

    /// <summary>
    /// Needs a studio token of the same player, so FetchStudioToken comes first.
    /// </summary>
    private static async Task<string> FetchPublisherToken(TestBackend backend, string player, string studioToken) =>
        (string)(await SendSigned(backend, "get-integration-auth-token", player, studioToken)).Json["integrationAuthToken"]!;

    /// <summary>Sends a signed request to the proxy.</summary>
    /// <param name="backend">The backend that contains the proxy.</param>
    /// <param name="path">The path below the URL of the proxy.</param>
    /// <param name="player">The ID of the player.</param>
    /// <param name="token">The studio token that authorises the request, or null.</param>
    /// <param name="secret">The secret that signs the request.</param>
    /// <param name="storeKey">The store, or null for requests that do not concern a store.</param>
    private static Task<TestResponse> SendSigned(
        TestBackend backend, string path, string player, string? token, string? secret = ProxySecret, string? storeKey = null)
    {
        // A store key adds a part of its own: "mill" gives "-ada-mill-the proxy-secret" at the end
        // of the text, and null gives "-ada-the proxy-secret".
        var signedStoreKey = storeKey == null ? "" : $"{storeKey}-";
        // These values and their order must agree with the body below. If one is changed in only
        // one place, the signature no longer fits the request.
        var signedText = $"farm-1.2-android-99-1.9.0-{player}-{signedStoreKey}{secret}";
        var hash = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(signedText)));
        // Base64 encodes the 32 characters of the hexadecimal text, not the 16 bytes of the hash,
        // so the signature has 44 characters.
        var signature = Convert.ToBase64String(Encoding.ASCII.GetBytes(hash));
        var body = $$"""
            {"appId":"farm","appVersion":"1.2","platform":"android","requestTimestamp":99,"sdkVersion":"1.9.0","userId":"{{player}}",
            "header":"{{signature}}","storeKey":"{{storeKey}}","payload":{{Payload}}}
            """;
        // Null sends the request without authorization, which the tests use for refusals and for
        // paths that need no token.
        var authorization = token == null ? null : $"Bearer {token}";
        return backend.Send("POST", ProxyUrl + path, body, authorization);
    }
}
