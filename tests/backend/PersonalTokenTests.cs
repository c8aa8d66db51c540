/*
 * Checks what tokens of three services give access to: the simulated social network, the
 * experiments service and the transfers service. A test starts its own embedded backend, obtains a
 * token by request or builds and signs one by hand, and then uses it in a further request whose
 * status or body is compared. Tests of expiry move the backend's time between issue and use
 * instead of waiting. The network tests share two helpers, one that creates a token from query
 * options and one that sends it as a bearer token.
 */
using System.Security.Cryptography;
using System.Text;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests that a token gives access only to the data of its own player.</summary>
public sealed class PersonalTokenTests
{
    /// <summary>Issues tokens of the simulated social network to Ada.</summary>
    private const string TokenUrl = "https://people.example/FB/1001/tokens";

    /// <summary>
    /// The two rows are opposites: both permissions yield the e-mail address and two friends, while
    /// no permissions leave the ID alone and an empty friend list.
    /// </summary>
    [Theory]
    [InlineData("permissions=email,user_friends", """{"id":"1001","email":"ada@people.example"}""", 2)]
    [InlineData("", """{"id":"1001"}""", 0)]
    public async Task ANetworkTokenGivesAccessOnlyToPermittedData(string tokenOptions, string expectedProfile, int expectedFriendCount)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = await CreateNetworkToken(backend, tokenOptions);

        // The network ignores fields that it does not know.
        var profile = await FetchFromNetwork(backend, "me?fields=id,email,shoe_size", token);
        Assert.Equal(200, profile.Status);
        // The body is compared as exact text, so the order of the fields and the absence of spaces
        // matter too.
        Assert.Equal(expectedProfile, profile.Body);
        // A missing permission shows up as an empty "data" array, not as a missing one, because
        // AsArray needs a node to work on.
        var friends = (await FetchFromNetwork(backend, "me/friends", token)).Json["data"]!.AsArray();
        Assert.Equal(expectedFriendCount, friends.Count);
    }

    /// <summary>An identity token, which contains a nonce, proves only who the player is. Other tokens expire after 60 days.</summary>
    [Theory]
    [InlineData("permissions=email&nonce=7", 0)]
    [InlineData("permissions=email", 61)]
    public async Task AnIdentityTokenOrAnExpiredTokenGivesNoAccess(string tokenOptions, int daysUntilUse)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = await CreateNetworkToken(backend, tokenOptions);
        // Time moves after the token has been issued. The nonce row moves it by 0 days, so its
        // refusal cannot come from expiry; the other row has no nonce and exceeds the 60 days by
        // one.
        backend.State.Now += TimeSpan.FromDays(daysUntilUse);

        var response = await FetchFromNetwork(backend, "me?fields=id", token);
        const int invalidToken = 190;
        Assert.Equal(400, response.Status);
        Assert.Equal(invalidToken, (int)response.Json["error"]!["code"]!);
    }

    /// <summary>
    /// In the second row the nonce is absent or null in the JSON; both become a null string in the
    /// cast, which matches the expected null.
    /// </summary>
    [Theory]
    [InlineData("nonce=7", "7")]
    [InlineData("", null)]
    public async Task ANetworkTokenIsReturnedWithItsNonce(string tokenOptions, string? expectedNonce)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var response = await backend.Send("POST", $"{TokenUrl}?{tokenOptions}");
        Assert.Equal(expectedNonce, (string?)response.Json["nonce"]);
    }

    /// <summary>Each secret of the test backend consists of "the" and its name.</summary>
    [Theory]
    [InlineData("the experiments-secret", TestBackend.AppId, 1, 200, null)]
    [InlineData("a guess", TestBackend.AppId, 1, 403, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", "1", 1, 403, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", TestBackend.AppId, -1, 403, "zav.auth.expired")]
    public async Task AnExperimentTokenMustBeValidAndSignedWithTheSecretOfItsApp(
        string secret, string appId, int hoursUntilExpiry, int expectedStatus, string? expectedErrorCategory)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // The expiry is relative to the backend's clock, so -1 yields a token that ended an hour
        // ago.
        var expiry = backend.Clock.Now + TimeSpan.FromHours(hoursUntilExpiry);
        // The signature covers these claims, including the app ID. The row with app "1" is
        // therefore signed consistently, and differs from the accepted row in its app ID alone.
        // The 7 is the same player as "qid" in the request below.
        var claims = $"vrel|7|{appId}|{expiry.ToUnixTimeSeconds()}";
        // The key joins secret and seed, as in "the experiments-secret|the experiments-seed". A
        // wrong secret changes the key and so the signature.
        var key = Encoding.UTF8.GetBytes($"{secret}|the experiments-seed");
        var signature = Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(claims)));
        // The signature comes first, as lowercase hexadecimal text, then the claims, and Base64
        // wraps the whole.
        var token = Convert.ToBase64String(Encoding.UTF8.GetBytes($"{signature}|{claims}"));

        var response = await backend.Send(
            "POST",
            "https://api.quenza.example/optimize/v3/assignments",
            """{"qid":"7","assignments":[]}""",
            $"token {token}");

        Assert.Equal(expectedStatus, response.Status);
        Assert.Equal(expectedErrorCategory, response.ErrorCategory);
    }

    /// <summary>Each token belongs to Ada and expires after one hour.</summary>
    [Theory]
    [InlineData("ada", 0, 200)]
    [InlineData("bea", 0, 403)]
    [InlineData("ada", 2, 403)]
    public async Task APlayerCanReadOnlyTheirOwnTransfers(string requestedPlayer, int hoursUntilUse, int expectedStatus)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = (await SendRequest("authenticate", "ada")).Json["token"];
        // Two hours exceed the token's lifetime of one hour, so the last row is refused although
        // the player matches.
        backend.State.Now += TimeSpan.FromHours(hoursUntilUse);

        // The body names the requested player while the token stays Ada's, so "bea" tests a
        // mismatch between the two.
        var transfers = await SendRequest("get-transfers-for-user", requestedPlayer, $"Bearer {token}");
        Assert.Equal(expectedStatus, transfers.Status);

        Task<TestResponse> SendRequest(string path, string player, string? authorization = null) =>
            backend.Send("POST", $"https://transfers.vrelworks.example/{path}", $$"""{"userId":"{{player}}"}""", authorization);
    }

    [Fact]
    public async Task TransfersCannotBeCompletedWithoutAToken()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Without the last argument no authorization is passed; the user ID in the body does not
        // suffice.
        var response = await backend.Send("POST", "https://transfers.vrelworks.example/complete-for-user", """{"userId":"ada"}""");
        Assert.Equal(403, response.Status);
    }

    private static async Task<string> CreateNetworkToken(TestBackend backend, string options) =>
        (string)(await backend.Send("POST", $"{TokenUrl}?{options}")).Json["token"]!;

    private static Task<TestResponse> FetchFromNetwork(TestBackend backend, string path, string token) =>
        backend.Send("GET", $"https://graph.people.example/{path}", authorization: $"Bearer {token}");
}
