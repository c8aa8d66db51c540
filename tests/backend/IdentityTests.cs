using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class IdentityTests : IDisposable
{
    private const string Service = "https://api.quenza.example/qis/v2/app/" + Place.App;

    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    public static TheoryData<Door> Doors => DoorTests.Doors;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [MemberData(nameof(Doors))]
    public async Task TellsAccountsAndErrorsInAnEnvelope(Door door)
    {
        await using var place = await Place.Open(door);
        var (status, body, _) = await place.Ask("POST", $"{Service}/account/create", "{}");
        var data = JsonNode.Parse(body)!["data"]!;
        Assert.Equal(200, status);
        Assert.Equal(5120347, (int)data["game_account"]!["app_id"]!);
        Assert.True((bool)data["game_account"]!["created"]!);
        Assert.Equal("1772442000", (string?)data["qis_token"]!["issued_at"]);
        var player = place.World.Sessions.GetValid((string?)data["qis_token"]!["token"]).Player;
        Assert.Equal($"{player}", (string?)data["game_account"]!["player_id"]);

        foreach (var (path, requestBody, category) in new[]
        {
            ($"{Service}/account/recover", "{}", "qis.request.malformed"),
            ($"{Service}/account/recover", "{", "zav.request.malformed"),
            ($"{Service}/account/invalidate", "{}", "zav.auth.malformedauth"),
            ("https://api.quenza.example/qis/v2/app/1/account/create", "{}", "qis.request.invalidAppId"),
        })
        {
            var refused = await place.Ask("POST", path, requestBody);
            var envelope = JsonNode.Parse(refused.Body)!;
            Assert.Equal(refused.Status, (int)envelope["http_code"]!);
            Assert.Equal(category, (string?)envelope["error_data"]!["category"]);

            // Only errors of the gateway are also sent in a header.
            var isGatewayError = category.StartsWith("zav.", StringComparison.Ordinal);
            Assert.Equal(isGatewayError, refused.Response.Headers.Contains("ERROR-CATEGORY"));
        }
    }

    [Fact]
    public async Task KeepsAnAccountOverARestartAndForgetsItWithItsPlayer()
    {
        var file = Path.Combine(_folder, "world.db");
        JsonNode account;
        await using (var place = await Place.Open(Door.Embedded, file))
        {
            var login = """{"login":{"type":"EMAIL_UNVERIFIED","id":"ada@farm.example"}}""";
            account = JsonNode.Parse((await place.Ask("POST", $"{Service}/account/create", login)).Body)!["data"]!;
        }

        await using var later = await Place.Open(Door.Embedded, file);
        Assert.Equal(200, (await RefreshToken(later, account)).Status);

        await later.Ask("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal("""{"keys":1}""", (await later.Ask("GET", "https://world.example/records")).Body);
    }

    /// <summary>The code is sent before an account uses the address, so its owner is known only later.</summary>
    [Theory]
    [InlineData("EMAIL_TOKEN", """{"keys":1}""")]
    [InlineData("EMAIL_UNVERIFIED", """{"email tokens":1,"keys":1,"letters":2}""")]
    public async Task OnlyItsOwnerTakesAlongWhatWasSentToANewAddress(string login, string remainingRecords)
    {
        const string email = "ada@farm.example";
        await using var place = await Place.Open(Door.Embedded);
        var codeRequest = $$"""{"login":{"type":"EMAIL_AUTHCODE","id":"{{email}}"} }""";
        await place.Ask("POST", $"{Service.Replace("v2", "v3", StringComparison.Ordinal)}/auth_code/request", codeRequest);
        await Ask("email_auth/initialize", $$"""{"email":"{{email}}","require_email_verification":true}""");
        var code = place.World.Records<Email>("letters").All()[^1].Code;
        var token = (await Ask("email_auth/verify", $$"""{"email":"{{email}}","auth_code":"{{code}}"}"""))["email_token"];
        var account = await Ask("account/create", $$"""{"login":{"type":"{{login}}","id":"{{email}}","secret":"{{token}}"} }""");

        await place.Ask("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal(remainingRecords, (await place.Ask("GET", "https://world.example/records")).Body);

        async Task<JsonNode> Ask(string path, string body)
        {
            var response = await place.Ask("POST", $"{Service}/{path}", body);
            return JsonNode.Parse(response.Body)!["data"]!;
        }
    }

    [Fact]
    public async Task MisbehavesForOneAccountAndHelpsDevelopersIntoAnother()
    {
        await using var place = await Place.Open(Door.Embedded);
        var accounts = new List<JsonNode>();
        for (var i = 0; i < 2; i++)
        {
            accounts.Add(JsonNode.Parse((await place.Ask("POST", $"{Service}/account/create", "{}")).Body)!["data"]!);
        }

        var players = accounts.ConvertAll(static account => (string)account["game_account"]!["player_id"]!);
        await place.Ask("POST", "https://world.example/faults", $$"""{"kind":"Challenge","owner":"{{players[0]}}","times":1}""");
        await place.Ask("POST", "https://world.example/faults", $$"""{"kind":"Refusing","owner":"{{players[1]}}","times":1}""");
        var statuses = new List<int>();
        foreach (var account in accounts.Concat(accounts))
        {
            statuses.Add((await RefreshToken(place, account)).Status);
        }

        Assert.Equal([400, 503, 200, 200], statuses);

        var impersonation = $$"""{"app_id":"{{Place.App}}","qid":"{{players[1]}}"}""";
        var authorization = $"token {accounts[0]["qis_token"]!["token"]}";
        var response = await place.Ask("POST", "https://api.quenza.example/qis/v1/token/impersonate", impersonation, authorization);
        var token = (string?)JsonNode.Parse(response.Body)!["data"]!["token"]!["token"];
        Assert.Equal(players[1], $"{place.World.Sessions.GetValid(token).Player}");
    }

    private static Task<TestResponse> RefreshToken(Place place, JsonNode account)
    {
        var body = new JsonObject
        {
            ["install_credentials"] = account["install_credentials"]!.DeepClone(),
            ["token"] = (string?)account["qis_token"]!["token"],
        };
        return place.Ask("POST", $"{Service}/token/refresh/v2", $"{body}");
    }
}
