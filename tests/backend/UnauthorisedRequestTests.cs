using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

/// <summary>Tests how a server without developer controls protects data from unauthorised requests.</summary>
public sealed class UnauthorisedRequestTests
{
    private const string Gateway = "https://api.quenza.example/";
    private const string ContactUrl = $"{Gateway}messaging/v1/app/{TestBackend.AppId}/channel/email/id/7";

    [Theory]
    [InlineData(true, null, 200)]
    [InlineData(false, null, 403)]
    [InlineData(false, 8, 403)]
    [InlineData(false, 7, 200)]
    public async Task AppRequestsCanAccessEveryPlayerOnlyIfTheBackendHasControls(bool hasControls, int? player, int status)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, hasControls: hasControls);
        backend.Client.DefaultRequestHeaders.Add("auth-type", "app");
        var token = player == null ? null : backend.SignIn(player.Value);

        Assert.Equal(status, (await backend.Send("GET", ContactUrl, authorization: token)).Status);
    }

    [Fact]
    public async Task SecretsDoNotDependOnTheRandomSeed()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        await using var other = await TestBackend.Start(Transport.Embedded);
        Assert.NotEqual(await CreateAccount(backend), await CreateAccount(other));

        static async Task<string> CreateAccount(TestBackend backend)
        {
            var response = await backend.Send("POST", $"{Gateway}qis/v2/app/{TestBackend.AppId}/account/create", "{}");
            return (string)JsonNode.Parse(response.Body)!["data"]!["install_credentials"]!["secret"]!;
        }
    }

    [Fact]
    public async Task AnInternalErrorRevealsNoDetails()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded, hasControls: false);
        backend.State.Records<JsonNode>("experiments").Set("seeds", new JsonObject());
        var token = backend.SignIn(7);
        var body = """{"qid":"7","assignments":[{"experiment":"seeds"}]}""";
        var response = await backend.Send("POST", $"{Gateway}optimize/v3/assignments", body, token);
        Assert.Equal(500, response.Status);
        Assert.Equal("POST /optimize/v3/assignments failed.", response.Body);
    }

    [Theory]
    [MemberData(nameof(TransportTests.Transports), MemberType = typeof(TransportTests))]
    public async Task AnErrorMessageIsShortenedToAValidHeader(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        var url = $"{Gateway}messaging/v1/app/{TestBackend.AppId}/channel/email/id/a%0D%0Ab%C3%A4{new string('c', 5000)}";
        var (status, _, response) = await backend.Send("GET", url);

        Assert.Equal(400, status);
        Assert.Matches("^'a  b c{100,200}$", response.Headers.GetValues("Error-Message").Single());
    }

    [Fact]
    public async Task ATooLongBodyIsRejected()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var body = new string(' ', Request.MaximumBodySize + 1);
        Assert.Equal(413, (await backend.Send("POST", "https://events.vrelworks.example/", body)).Status);
    }
}
