using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests that a token gives access only to the data of its own player.</summary>
public sealed class PersonalTokenTests
{
    [Theory]
    [InlineData("permissions=email,user_friends", 0, """{"id":"1001","email":"ada@people.example"}""", 2)]
    [InlineData("", 0, """{"id":"1001"}""", 0)]
    [InlineData("permissions=email&nonce=7", 0, null, 0)]
    [InlineData("permissions=email", 61, null, 0)]
    public async Task ANetworkTokenGivesAccessOnlyToPermittedData(string query, int days, string? expected, int friends)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var issued = JsonNode.Parse((await backend.Send("POST", $"https://people.example/FB/1001/tokens?{query}")).Body)!;
        Assert.Equal(query.EndsWith("nonce=7", StringComparison.Ordinal) ? "7" : null, (string?)issued["nonce"]);
        backend.State.Now += TimeSpan.FromDays(days);

        var profile = await SendRequest("me?fields=id,email,shoe_size");
        if (expected == null)
        {
            Assert.Equal(400, profile.Status);
            Assert.Equal(190, (int)JsonNode.Parse(profile.Body)!["error"]!["code"]!);
            return;
        }

        Assert.Equal(200, profile.Status);
        Assert.Equal(expected, profile.Body);
        var friendList = JsonNode.Parse((await SendRequest("me/friends")).Body)!["data"]!.AsArray();
        Assert.Equal(friends, friendList.Count);

        Task<TestResponse> SendRequest(string path) =>
            backend.Send("GET", $"https://graph.people.example/{path}", authorization: $"Bearer {issued["token"]}");
    }

    [Theory]
    [InlineData("the experiments-secret", TestBackend.AppId, 1, null)]
    [InlineData("a guess", TestBackend.AppId, 1, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", "1", 1, "zav.auth.signatureinvalid")]
    [InlineData("the experiments-secret", TestBackend.AppId, -1, "zav.auth.expired")]
    public async Task AnExperimentTokenMustBeSignedWithTheSecretOfItsApp(string secret, string app, int hours, string? category)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var expires = (backend.Clock.Now + TimeSpan.FromHours(hours)).ToUnixTimeSeconds();
        var claim = $"vrel|7|{app}|{expires}";
        var key = Encoding.UTF8.GetBytes($"{secret}|the experiments-seed");
        var signature = Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(claim)));
        var token = Convert.ToBase64String(Encoding.UTF8.GetBytes($"{signature}|{claim}"));
        var (status, _, response) = await backend.Send(
            "POST",
            "https://api.quenza.example/optimize/v3/assignments",
            """{"qid":"7","assignments":[]}""",
            $"token {token}");

        Assert.Equal(category == null ? 200 : 403, status);
        Assert.Equal(category, response.Headers.TryGetValues("ERROR-CATEGORY", out var values) ? values.Single() : null);
    }

    [Theory]
    [InlineData("ada", 0, 200)]
    [InlineData("bea", 0, 403)]
    [InlineData("ada", 2, 403)]
    public async Task APlayerCanReadOnlyTheirOwnTransfers(string player, int hours, int status)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var token = JsonNode.Parse((await SendRequest("authenticate", "ada", null)).Body)!["token"];
        backend.State.Now += TimeSpan.FromHours(hours);
        Assert.Equal(status, (await SendRequest("get-transfers-for-user", player, $"Bearer {token}")).Status);
        Assert.Equal(403, (await SendRequest("complete-for-user", player, null)).Status);

        Task<TestResponse> SendRequest(string path, string user, string? authorization) =>
            backend.Send("POST", $"https://transfers.vrelworks.example/{path}", $$"""{"userId":"{{user}}"}""", authorization);
    }
}
