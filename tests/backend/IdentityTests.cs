using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class IdentityTests : IDisposable
{
    private const string ServiceUrl = "https://api.quenza.example/qis/v2/app/" + TestBackend.AppId;

    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    public static TheoryData<Transport> Transports => TransportTests.Transports;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task AccountsAndErrorsAreReturnedInAnEnvelope(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        var (status, body, _) = await backend.Send("POST", $"{ServiceUrl}/account/create", "{}");
        var data = JsonNode.Parse(body)!["data"]!;
        Assert.Equal(200, status);
        Assert.Equal(5120347, (int)data["game_account"]!["app_id"]!);
        Assert.True((bool)data["game_account"]!["created"]!);
        Assert.Equal("1772442000", (string?)data["qis_token"]!["issued_at"]);
        var player = backend.State.Sessions.GetValid((string?)data["qis_token"]!["token"]).Player;
        Assert.Equal($"{player}", (string?)data["game_account"]!["player_id"]);

        foreach (var (path, requestBody, category) in new[]
        {
            ($"{ServiceUrl}/account/recover", "{}", "qis.request.malformed"),
            ($"{ServiceUrl}/account/recover", "{", "zav.request.malformed"),
            ($"{ServiceUrl}/account/invalidate", "{}", "zav.auth.malformedauth"),
            ("https://api.quenza.example/qis/v2/app/1/account/create", "{}", "qis.request.invalidAppId"),
        })
        {
            var refused = await backend.Send("POST", path, requestBody);
            var envelope = JsonNode.Parse(refused.Body)!;
            Assert.Equal(refused.Status, (int)envelope["http_code"]!);
            Assert.Equal(category, (string?)envelope["error_data"]!["category"]);

            // Only errors of the gateway are also sent in a header.
            var isGatewayError = category.StartsWith("zav.", StringComparison.Ordinal);
            Assert.Equal(isGatewayError, refused.Response.Headers.Contains("ERROR-CATEGORY"));
        }
    }

    [Fact]
    public async Task AnAccountSurvivesARestartAndIsDeletedWithItsPlayer()
    {
        var file = Path.Combine(_folder, "world.db");
        JsonNode account;
        await using (var backend = await TestBackend.Start(Transport.Embedded, file))
        {
            var login = """{"login":{"type":"EMAIL_UNVERIFIED","id":"ada@farm.example"}}""";
            account = JsonNode.Parse((await backend.Send("POST", $"{ServiceUrl}/account/create", login)).Body)!["data"]!;
        }

        await using var restarted = await TestBackend.Start(Transport.Embedded, file);
        Assert.Equal(200, (await RefreshToken(restarted, account)).Status);

        await restarted.Send("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal("""{"keys":1}""", (await restarted.Send("GET", "https://world.example/records")).Body);
    }

    /// <summary>The code is sent before an account uses the address, so the owner of the e-mail is known only later.</summary>
    [Theory]
    [InlineData("EMAIL_TOKEN", """{"keys":1}""")]
    [InlineData("EMAIL_UNVERIFIED", """{"email tokens":1,"keys":1,"letters":2}""")]
    public async Task DeletingAPlayerDeletesEmailsToVerifiedAddressesOnly(string login, string remainingRecords)
    {
        const string email = "ada@farm.example";
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var codeRequest = $$"""{"login":{"type":"EMAIL_AUTHCODE","id":"{{email}}"} }""";
        await backend.Send("POST", $"{ServiceUrl.Replace("v2", "v3", StringComparison.Ordinal)}/auth_code/request", codeRequest);
        await SendRequest("email_auth/initialize", $$"""{"email":"{{email}}","require_email_verification":true}""");
        var code = backend.State.Records<Email>("letters").All()[^1].Code;
        var token = (await SendRequest("email_auth/verify", $$"""{"email":"{{email}}","auth_code":"{{code}}"}"""))["email_token"];
        var account = await SendRequest("account/create", $$"""{"login":{"type":"{{login}}","id":"{{email}}","secret":"{{token}}"} }""");

        await backend.Send("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal(remainingRecords, (await backend.Send("GET", "https://world.example/records")).Body);

        async Task<JsonNode> SendRequest(string path, string body)
        {
            var response = await backend.Send("POST", $"{ServiceUrl}/{path}", body);
            return JsonNode.Parse(response.Body)!["data"]!;
        }
    }

    [Fact]
    public async Task FaultsAffectOneAccountAndDevelopersCanSignInAsAnother()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var accounts = new List<JsonNode>();
        for (var i = 0; i < 2; i++)
        {
            accounts.Add(JsonNode.Parse((await backend.Send("POST", $"{ServiceUrl}/account/create", "{}")).Body)!["data"]!);
        }

        var players = accounts.ConvertAll(static account => (string)account["game_account"]!["player_id"]!);
        await backend.Send("POST", "https://world.example/faults", $$"""{"kind":"Challenge","owner":"{{players[0]}}","times":1}""");
        await backend.Send("POST", "https://world.example/faults", $$"""{"kind":"Refusing","owner":"{{players[1]}}","times":1}""");
        var statuses = new List<int>();
        foreach (var account in accounts.Concat(accounts))
        {
            statuses.Add((await RefreshToken(backend, account)).Status);
        }

        Assert.Equal([400, 503, 200, 200], statuses);

        var impersonation = $$"""{"app_id":"{{TestBackend.AppId}}","qid":"{{players[1]}}"}""";
        var authorization = $"token {accounts[0]["qis_token"]!["token"]}";
        var response = await backend.Send("POST", "https://api.quenza.example/qis/v1/token/impersonate", impersonation, authorization);
        var token = (string?)JsonNode.Parse(response.Body)!["data"]!["token"]!["token"];
        Assert.Equal(players[1], $"{backend.State.Sessions.GetValid(token).Player}");
    }

    private static Task<TestResponse> RefreshToken(TestBackend place, JsonNode account)
    {
        var body = new JsonObject
        {
            ["install_credentials"] = account["install_credentials"]!.DeepClone(),
            ["token"] = (string?)account["qis_token"]!["token"],
        };
        return place.Send("POST", $"{ServiceUrl}/token/refresh/v2", $"{body}");
    }
}
