/*
 * Tests accounts, logins and tokens of the identity service through HTTP requests to a test
 * backend. Most tests create an account with CreateAccount and take the player ID, session token
 * and install credentials for later requests from the returned JSON. Some steps bypass the
 * service: codes are read from the stored letters, and players, records and faults are managed
 * through a control address. Tests of persistence start two backends one after the other with the
 * same database file.
 */
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class IdentityTests : IDisposable
{
    private const string IdentityUrl = "https://api.quenza.example/qis/v2/app/" + TestBackend.AppId;
    private const string ControlUrl = "https://world.example";

    /// <summary>The number of records of each kind if the backend stores only its signing keys.</summary>
    private const string NoPlayerRecords = """{"keys":1}""";

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case has its own
    /// folder. A backend is disposed at the end of the test method, before Dispose deletes the
    /// folder with the database.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("world-").FullName;

    public static TheoryData<Transport> Transports => TransportTests.Transports;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task ANewAccountContainsASessionToken(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);

        var account = await CreateAccount(backend);

        var gameAccount = account["game_account"]!;
        var token = account["qis_token"]!;
        Assert.Equal(TestBackend.AppId, $"{gameAccount["app_id"]}");
        Assert.True((bool)gameAccount["created"]!);
        // The cast requires a JSON string, so a numeric time would fail. The interpolated values
        // above accept both forms.
        Assert.Equal($"{backend.Clock.Now.ToUnixTimeSeconds()}", (string?)token["issued_at"]);
        // Looking up the token proves that the backend knows it as a session, and not merely that
        // the response contains some text.
        var session = backend.State.Sessions.GetValid((string?)token["token"]);
        Assert.Equal($"{session.Player}", (string?)gameAccount["player_id"]);
    }

    [Theory]
    [MemberData(nameof(Transports))]
    public async Task ErrorsAreReturnedAsJson(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        // The first two bodies differ in kind: "{}" is valid JSON without the required values,
        // which the identity service reports, while "{" cannot be parsed, which the gateway
        // reports. The third request lacks authorization, and the last one names an unknown
        // application.
        foreach (var (url, body, expectedCategory) in new[]
        {
            ($"{IdentityUrl}/account/recover", "{}", "qis.request.malformed"),
            ($"{IdentityUrl}/account/recover", "{", "zav.request.malformed"),
            ($"{IdentityUrl}/account/invalidate", "{}", "zav.auth.malformedauth"),
            ("https://api.quenza.example/qis/v2/app/1/account/create", "{}", "qis.request.invalidAppId"),
        })
        {
            var response = await backend.Send("POST", url, body);
            Assert.Equal(response.Status, (int)response.Json["http_code"]!);
            Assert.Equal(expectedCategory, (string?)response.Json["error_data"]!["category"]);

            // Only errors of the gateway are also sent in a header.
            var isGatewayError = expectedCategory.StartsWith("zav.", StringComparison.Ordinal);
            Assert.Equal(isGatewayError ? expectedCategory : null, response.ErrorCategory);
        }
    }

    [Fact]
    public async Task AnAccountCanBeUsedAndDeletedAfterARestart()
    {
        var databaseFile = Path.Combine(_folder, "world.db");
        JsonNode account;
        // The block disposes the first backend before the second one opens the file, so only what
        // was saved there can carry over.
        await using (var backend = await TestBackend.Start(Transport.Embedded, databaseFile))
        {
            account = await CreateAccount(backend, """{"login":{"type":"EMAIL_UNVERIFIED","id":"ada@farm.example"}}""");
        }

        await using var restartedBackend = await TestBackend.Start(Transport.Embedded, databaseFile);
        // The token and credentials were issued before the restart, so both the account and the
        // means to check them must have been saved.
        Assert.Equal(200, (await RefreshToken(restartedBackend, account)).Status);

        await restartedBackend.Send("DELETE", $"{ControlUrl}/players/{GetPlayerId(account)}");
        // The body is compared as text, so kinds without any records must not be listed.
        Assert.Equal(NoPlayerRecords, (await restartedBackend.Send("GET", $"{ControlUrl}/records")).Body);
    }

    /// <summary>
    /// The e-mails are sent before an account uses the address. They belong to the account only if its login proves that the player owns
    /// the address. The expected counts are those of the records that remain.
    /// </summary>
    [Theory]
    [InlineData("EMAIL_TOKEN", NoPlayerRecords)]
    [InlineData("EMAIL_UNVERIFIED", """{"email tokens":1,"keys":1,"letters":2}""")]
    public async Task DeletingAPlayerDeletesEmailsToVerifiedAddressesOnly(string loginType, string expectedRecordCounts)
    {
        const string email = "ada@farm.example";
        await using var backend = await TestBackend.Start(Transport.Embedded);

        // Both requests send an e-mail with a code.
        var codeRequestUrl = $"https://api.quenza.example/qis/v3/app/{TestBackend.AppId}/auth_code/request";
        // The space between the last two braces is needed, because two adjacent closing braces
        // cannot be literal text in a string with two dollar signs. JSON ignores it.
        await backend.Send("POST", codeRequestUrl, $$"""{"login":{"type":"EMAIL_AUTHCODE","id":"{{email}}"} }""");
        await SendIdentityRequest("email_auth/initialize", $$"""{"email":"{{email}}","require_email_verification":true}""");

        // The last letter is the one from the second request, whose code belongs to the
        // verification below.
        var code = backend.State.Records<Email>("letters").All()[^1].Code;
        var verification = await SendIdentityRequest("email_auth/verify", $$"""{"email":"{{email}}","auth_code":"{{code}}"}""");
        // Both cases send the same secret. Only the login type decides whether the account counts
        // as the owner of the address, and so whether the token and both letters are deleted with
        // the player.
        var login = $$"""{"type":"{{loginType}}","id":"{{email}}","secret":"{{verification["email_token"]}}"}""";
        var account = await CreateAccount(backend, $$"""{"login":{{login}}}""");

        await backend.Send("DELETE", $"{ControlUrl}/players/{GetPlayerId(account)}");
        Assert.Equal(expectedRecordCounts, (await backend.Send("GET", $"{ControlUrl}/records")).Body);

        async Task<JsonNode> SendIdentityRequest(string path, string body) =>
            (await backend.Send("POST", $"{IdentityUrl}/{path}", body)).Json["data"]!;
    }

    [Fact]
    public async Task DetachingAnEmailAddressCancelsItsReplacement()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Creates the token directly in the state, which saves the request for a code and its
        // verification.
        var emailToken = new EmailCodes(backend.State).CreateToken("ada@farm.example", owner: "");
        var emailLogin = $$"""{"type":"EMAIL_TOKEN","id":"ada@farm.example","secret":"{{emailToken}}"}""";
        var account = await CreateAccount(backend, $$"""{"login":{{emailLogin}}}""");
        var networkToken = new People(backend.State).IssueToken("FB", People.All[0], permissions: []).Token;
        // Attaches a second login, so the account still has one after the e-mail address is
        // detached. The spaces next to the triple quotes separate them from the quotes of the JSON
        // text.
        await SendRequest("PUT", "account/attach", $$""" "login":{"type":"FB","secret":"{{networkToken}}"} """);

        await SendRequest("PUT", "user_account/email/update", """ "login":{"type":"EMAIL_AUTHCODE","id":"bea@farm.example"} """);
        // The newest letter contains the code for the new address. It is read before the address
        // is detached, so the final request fails although its code was really issued.
        var code = backend.State.Records<Email>("letters").All()[^1].Code;
        await SendRequest("POST", $"account/{GetPlayerId(account)}/detachLogin", """ "login_type":"EMAIL_AUTHCODE" """);

        var login = $$""" "login":{"type":"EMAIL_AUTHCODE","id":"bea@farm.example","secret":"{{code}}"} """;
        Assert.Equal(400, (await SendRequest("POST", "user_account/email/confirm_update", login)).Status);

        // The values must be JSON members without enclosing braces, because they are inserted
        // after the install credentials into the same object.
        Task<TestResponse> SendRequest(string method, string path, string values)
        {
            var body = $$"""{"install_credentials":{{account["install_credentials"]!.ToJsonString()}},{{values}}}""";
            return backend.Send(method, $"{IdentityUrl}/{path}", body, (string?)account["qis_token"]!["token"]);
        }
    }

    [Fact]
    public async Task AFaultCanAffectASingleAccount()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var adaAccount = await CreateAccount(backend);
        var beaAccount = await CreateAccount(backend);
        // Both faults are active before the first refresh. The different statuses show that each
        // account meets its own fault, and that the request of one does not use up the fault of
        // the other.
        await AddFaultForNextRequest("Challenge", adaAccount);
        await AddFaultForNextRequest("Refusing", beaAccount);

        // Each fault ends after one request.
        Assert.Equal(400, (await RefreshToken(backend, adaAccount)).Status);
        Assert.Equal(503, (await RefreshToken(backend, beaAccount)).Status);
        Assert.Equal(200, (await RefreshToken(backend, adaAccount)).Status);
        Assert.Equal(200, (await RefreshToken(backend, beaAccount)).Status);

        Task AddFaultForNextRequest(string kind, JsonNode account) =>
            backend.Send("POST", $"{ControlUrl}/faults", $$"""{"kind":"{{kind}}","owner":"{{GetPlayerId(account)}}","times":1}""");
    }

    [Fact]
    public async Task ADeveloperCanSignInAsAnotherPlayer()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        var developerAccount = await CreateAccount(backend);
        var playerId = GetPlayerId(await CreateAccount(backend));

        var body = $$"""{"app_id":"{{TestBackend.AppId}}","qid":"{{playerId}}"}""";
        // This endpoint expects the word "token" before the developer's session token, whereas the
        // requests to attach or detach logins send the bare token.
        var authorization = $"token {developerAccount["qis_token"]!["token"]}";
        var response = await backend.Send("POST", "https://api.quenza.example/qis/v1/token/impersonate", body, authorization);

        var token = (string?)response.Json["data"]!["token"]!["token"];
        // The new token must belong to the other player and not to the developer who requested it.
        Assert.Equal(playerId, $"{backend.State.Sessions.GetValid(token).Player}");
    }

    /// <summary>
    /// The default body contains no login, so the account is identified only by the credentials in
    /// the response.
    /// </summary>
    private static async Task<JsonNode> CreateAccount(TestBackend backend, string body = "{}") =>
        (await backend.Send("POST", $"{IdentityUrl}/account/create", body)).Json["data"]!;

    private static string GetPlayerId(JsonNode account) => (string)account["game_account"]!["player_id"]!;

    private static Task<TestResponse> RefreshToken(TestBackend backend, JsonNode account)
    {
        // A JsonNode can have only one parent, so adding the credentials without cloning them
        // would throw. The clone also leaves the account unchanged, which lets a test refresh it
        // repeatedly.
        var body = new JsonObject
        {
            ["install_credentials"] = account["install_credentials"]!.DeepClone(),
            ["token"] = (string?)account["qis_token"]!["token"],
        };
        return backend.Send("POST", $"{IdentityUrl}/token/refresh/v2", $"{body}");
    }
}
