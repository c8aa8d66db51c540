using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests how the backend protects itself and its data from unauthorised and invalid requests.</summary>
public sealed class UnauthorisedRequestTests
{
    private const string GatewayUrl = "https://api.quenza.example/";
    private const string ContactUrl = $"{GatewayUrl}messaging/v1/app/{TestBackend.AppId}/channel/email/id/7";

    /// <summary>
    /// Requests of type "app" come from other servers and are not limited to one player. The contact belongs to player 7.
    /// </summary>
    [Theory]
    [InlineData(true, null, 200)]
    [InlineData(false, null, 403)]
    [InlineData(false, 8, 403)]
    [InlineData(false, 7, 200)]
    public async Task AppRequestsCanAccessEveryPlayerOnlyIfTheBackendHasControls(bool hasControls, int? signedInPlayer, int expectedStatus)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, hasControls: hasControls);
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");
        var token = signedInPlayer == null ? null : backend.SignIn(signedInPlayer.Value);

        Assert.Equal(expectedStatus, (await backend.Send("GET", ContactUrl, authorization: token)).Status);
    }

    /// <summary>All test backends use the same random seed.</summary>
    [Fact]
    public async Task SecretsDoNotDependOnTheRandomSeed()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        await using var otherBackend = await TestBackend.Start(Transport.Embedded);
        Assert.NotEqual(await CreateAccountSecret(backend), await CreateAccountSecret(otherBackend));

        static async Task<string> CreateAccountSecret(TestBackend backend)
        {
            var response = await backend.Send("POST", $"{GatewayUrl}qis/v2/app/{TestBackend.AppId}/account/create", "{}");
            return (string)response.Json["data"]!["install_credentials"]!["secret"]!;
        }
    }

    [Fact]
    public async Task AnInternalErrorRevealsNoDetails()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, hasControls: false);

        // The service expects that every experiment has variants.
        backend.State.Records<JsonNode>("experiments").Set("seeds", new JsonObject());

        var body = """{"qid":"7","assignments":[{"experiment":"seeds"}]}""";
        var response = await backend.Send("POST", $"{GatewayUrl}optimize/v3/assignments", body, backend.SignIn(7));
        Assert.Equal(500, response.Status);
        Assert.Equal("POST /optimize/v3/assignments failed.", response.Body);
    }

    [Theory]
    [MemberData(nameof(TransportTests.Transports), MemberType = typeof(TransportTests))]
    public async Task AnErrorMessageIsShortenedToAValidHeader(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);

        // The error message repeats the invalid player ID: a line break, an umlaut and 5000 other characters.
        var url = $"{GatewayUrl}messaging/v1/app/{TestBackend.AppId}/channel/email/id/a%0D%0Ab%C3%A4{new string('c', 5000)}";
        var response = await backend.Send("GET", url);

        Assert.Equal(400, response.Status);
        Assert.Matches("^'a  b c{100,200}$", response.Message.Headers.GetValues("Error-Message").Single());
    }

    [Fact]
    public async Task ATooLongBodyIsRejected()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var body = new string(' ', Request.MaximumBodySize + 1);
        Assert.Equal(413, (await backend.Send("POST", "https://events.vrelworks.example/", body)).Status);
    }
}
