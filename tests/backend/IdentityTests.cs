using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class IdentityTests : IDisposable
{
    private const string Service = "https://api.quenza.example/qis/v2/app/" + Place.App;

    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    public static TheoryData<Door> Doors => DoorTests.Doors;

    public void Dispose() => Directory.Delete(_folder, true);

    [Theory]
    [MemberData(nameof(Doors))]
    public async Task TellsAccountsAndErrorsInAnEnvelope(Door door)
    {
        await using var place = await Place.Open(door);
        var (status, body, _) = await place.Ask("POST", $"{Service}/account/create", "{}");
        var data = JsonNode.Parse(body)!["data"]!;
        Assert.Equal((200, 5120347, true), (status, (int)data["game_account"]!["app_id"]!, (bool)data["game_account"]!["created"]!));
        Assert.Equal("1772442000", (string?)data["qis_token"]!["issued_at"]);
        Assert.Equal((string?)data["game_account"]!["player_id"], $"{place.World.Sessions.GetValid((string?)data["qis_token"]!["token"]).Player}");

        foreach (var (path, text, category) in new[]
        {
            ($"{Service}/account/recover", "{}", "qis.request.malformed"),
            ($"{Service}/account/recover", "{", "zav.request.malformed"),
            ($"{Service}/account/invalidate", "{}", "zav.auth.malformedauth"),
            ("https://api.quenza.example/qis/v2/app/1/account/create", "{}", "qis.request.invalidAppId"),
        })
        {
            var refused = await place.Ask("POST", path, text);
            var envelope = JsonNode.Parse(refused.Body)!;
            Assert.Equal((refused.Status, category), ((int)envelope["http_code"]!, (string?)envelope["error_data"]!["category"]));
            Assert.Equal(category[0] == 'z', refused.Response.Headers.Contains("ERROR-CATEGORY"));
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
        var body = new JsonObject { ["install_credentials"] = account["install_credentials"]!.DeepClone(), ["token"] = (string?)account["qis_token"]!["token"] };
        Assert.Equal(200, (await later.Ask("POST", $"{Service}/token/refresh/v2", $"{body}")).Status);

        await later.Ask("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal("""{"keys":1}""", (await later.Ask("GET", "https://world.example/records")).Body);
    }

    /// <summary>The code goes out before anybody plays with the address, so the service learns only later whose it was.</summary>
    [Theory]
    [InlineData("EMAIL_TOKEN", """{"keys":1}""")]
    [InlineData("EMAIL_UNVERIFIED", """{"email tokens":1,"keys":1,"letters":2}""")]
    public async Task OnlyItsOwnerTakesAlongWhatWasSentToANewAddress(string login, string left)
    {
        const string Ada = "ada@farm.example";
        await using var place = await Place.Open(Door.Embedded);
        await place.Ask("POST", $"{Service.Replace("v2", "v3", StringComparison.Ordinal)}/auth_code/request", $$"""{"login":{"type":"EMAIL_AUTHCODE","id":"{{Ada}}"} }""");
        await Ask("email_auth/initialize", $$"""{"email":"{{Ada}}","require_email_verification":true}""");
        var code = place.World.Records<Email>("letters").All()[^1].Code;
        var token = (await Ask("email_auth/verify", $$"""{"email":"{{Ada}}","auth_code":"{{code}}"}"""))["email_token"];
        var account = await Ask("account/create", $$"""{"login":{"type":"{{login}}","id":"{{Ada}}","secret":"{{token}}"} }""");

        await place.Ask("DELETE", $"https://world.example/players/{account["game_account"]!["player_id"]}");
        Assert.Equal(left, (await place.Ask("GET", "https://world.example/records")).Body);

        async Task<JsonNode> Ask(string path, string body) => JsonNode.Parse((await place.Ask("POST", $"{Service}/{path}", body)).Body)!["data"]!;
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
            var body = new JsonObject { ["install_credentials"] = account["install_credentials"]!.DeepClone(), ["token"] = (string?)account["qis_token"]!["token"] };
            statuses.Add((await place.Ask("POST", $"{Service}/token/refresh/v2", $"{body}")).Status);
        }

        Assert.Equal([400, 503, 200, 200], statuses);

        var wish = $$"""{"app_id":"{{Place.App}}","qid":"{{players[1]}}"}""";
        var other = await place.Ask("POST", "https://api.quenza.example/qis/v1/token/impersonate", wish, $"token {accounts[0]["qis_token"]!["token"]}");
        var token = (string?)JsonNode.Parse(other.Body)!["data"]!["token"]!["token"];
        Assert.Equal(players[1], $"{place.World.Sessions.GetValid(token).Player}");
    }
}
