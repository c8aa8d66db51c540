using Nexo.Tests;
using Publisher.Tests.Kernel;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>
/// Tests how the records of the identity service are parsed, written and compared. Accounts are stored on the device in the same format.
/// </summary>
public class IdentityRecordTests : PublisherTestBase
{
    private const string TokenJson = """{"token":"t","issued_at":"100","expires_at":"200","auth_context":["FB","ANON",null]}""";
    private const string GameAccountJson = """{"app_id":5,"player_id":"7","active":true,"created":false,"type":"MULTI","logins":[{"sn_id":1,"qid":"8"},{"sn_id":39},null]}""";
    private const string UserAccountJson = """
        {"id":"8","created":true,"name":null,"email":{"id":"a@b.example","verified":true,"marketing_opt_in":true,"attributed":true},
        "facebook":{"connected":true,"verified":true,"name":"Ann"},"siwa":{"qid":"9","verified":true,"access_token":"x"},
        "password":{"verified":true,"connected":true,"matched_password":"KBX_CUSTOM"},"google":{"more":{"a":[1]},"qid":"10","verified":true}}
        """;

    private static readonly DateTime Noon = new(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>The functions that parse a record, keyed by a short name that the test data uses.</summary>
    private static readonly Dictionary<string, Func<string, object?>> Parsers = new()
    {
        ["token"] = QisToken.Parse,
        ["sso"] = SsoToken.Parse,
        ["install"] = InstallCredentials.Parse,
        ["login"] = static text => LoginCredentials.Parse(new JsonReader(text)),
        ["game"] = GameAccount.Parse,
        ["user"] = UserAccount.Parse,
        ["password"] = EmailPassword.Parse,
        ["created"] = static text => AccountCreated.Parse(new JsonReader(text)),
        ["challenge"] = static text => SecurityChallengeInfo.ParseUnwrapping(new JsonReader(text)),
        ["error"] = static text => IdentityServiceError.Parse(new JsonReader(text)),
        ["draft"] = static text => Draft5Account.Parse(new JsonReader(text)),
    };

    /// <summary>Each entry has the name of the parser, its input, the expected output, and the expected number of log messages.</summary>
    /// <remarks>A missing time becomes the earliest possible time, which is -62135596800 as a Unix time.</remarks>
    public static TheoryData<string, string, string?, int> RecordTexts => new()
    {
        { "token", TokenJson, """{"token":"t","issued_at":"100","expires_at":"200","auth_context":["FB"]}""", 2 },
        { "token", """{"token":"t"}""", """{"token":"t","issued_at":"-62135596800","expires_at":"-62135596800","auth_context":[]}""", 0 },
        { "sso", """{"auth_context":[],"issued_at":"12 apples","token":null}""", """{"token":null,"issued_at":"-62135596800","auth_context":[]}""", 0 },
        { "install", """{"id":"42","secret":"s","id":"43","x":{"a":1}}""", """{"id":"43","secret":"s"}""", 1 },
        { "install", "null", null, 0 },
        { "install", "", null, 0 },
        { "login", """{"type":"odd","extra":{"n":1.5,"deep":[{"a":null}]}}""", """{"type":"SSO","extra":{"n":1.5,"deep":[{"a":null}]}}""", 0 },
        { "game", GameAccountJson, """{"app_id":5,"player_id":"7","active":true,"created":false,"type":"MULTI","logins":[{"sn_id":1,"qid":"8"}]}""", 0 },
        { "game", """{"type":"SINGLE"}""", """{"app_id":0,"player_id":"0","active":false,"created":false,"type":"SINGLE"}""", 0 },
        {
            "user", UserAccountJson,
            """{"id":"8","created":true,"name":null,"email":{"id":"a@b.example","verified":true,"marketing_opt_in":true}"""
                + ""","facebook":{"verified":true,"name":"Ann"},"siwa":{"qid":"9","verified":true,"access_token":"x"}"""
                + ""","password":{"verified":true,"connected":true,"matched_password":"KBX_CUSTOM"},"google":{"qid":"10","verified":true}}""", 0
        },
        { "password", """{"matched_password":"kbx_custom"}""", """{"verified":false,"connected":false}""", 1 },
        { "created", """{"verification_method":"link","qis_token":null,"install_credentials":{"id":"1"}}""", """{"install_credentials":{"id":"1","secret":null}}""", 0 },
        { "challenge", """{"x":1,"security_challenge_options":{"captcha":{"id":"c","label":"https://x"}}}""", """{"captcha":{"id":"c","label":"https://x"}}""", 1 },
        { "challenge", "{}", null, 0 },
        { "error", """{"code":3,"more":1,"category":"qis.qua.accountNotFound","detail":{"id": 12345678901234567}}""", """{"code":3,"category":"qis.gdpr.account.accountNotFound","message":null,"detail":"{\"id\":12345678901234567}"}""", 0 },
        { "error", """{"category":"qis.auth.MALFORMED","detail":null}""", """{"code":0,"category":"unknown","message":null,"detail":"null"}""", 1 },
        { "draft", """{"token":"t","userId":"u","qid":12,"password":"p"}""", """{"token":"t","userId":"u","qid":12,"password":"p"}""", 0 },
    };

    [Theory]
    [MemberData(nameof(RecordTexts))]
    public void ARecordIsReadLenientlyAndWrittenInFieldOrder(string parserName, string json, string? expectedJson, int expectedMessageCount)
    {
        // The test needs a time zone west of Greenwich. East of it, a missing time that is wrongly read as local time stays the earliest
        // possible time.
        using var newYork = new TemporaryTimeZone("America/New_York");
        MinimumLogLevel = LogLevel.Info;
        Assert.Equal(expectedJson, Parsers[parserName](json)?.ToString());
        Assert.Equal(expectedMessageCount, LoggedMessages.Length);
    }

    [Theory]
    [InlineData("token", """{"issued_at":100}""")]
    [InlineData("game", """{"type":"single"}""")]
    [InlineData("game", """{"logins":[{"sn_id":1,"qid":"8"},{"sn_id":1,"qid":"9"}]}""")]
    [InlineData("draft", """{"qid":"12"}""")]
    public void AnInvalidValueIsAnError(string parserName, string json) =>
        Assert.ThrowsAny<Exception>(() => Parsers[parserName](json));

    [Fact]
    public void ConstructorArgumentsFollowTheFieldOrder()
    {
        Assert.Equal("""{"url":"u","session_id":"s","auth_code":"a"}""", new WebAuthDetails("u", "s", "a").ToString());
        Assert.Equal(
            """{"verification_required":true,"method":"link"}""", new InitEmailAuthResult(true, VerificationMethod.Link).ToString());
        Assert.Equal("""{"email_token":"t"}""", new VerifyEmailAuthResult("t").ToString());
        Assert.Equal("c", new LinkingCodeDetails("c", "s").Code);
        Assert.Equal("s", new LinkingCodeDetails("c", "s").SessionId);
    }

    [Fact]
    public void FieldsThatAreNeverWrittenAreRead()
    {
        Assert.Equal(
            VerificationMethod.Link, AccountCreated.Parse(new JsonReader("""{"verification_method":"link"}"""))!.VerificationMethod);
        Assert.True(EmailState.Parse("""{"attributed":true}""")!.Attributed);
        Assert.Equal(new Pid(123), AttachConflictDetails.Parse(new JsonReader("""{"game_account_id":"123"}"""))!.RemotePlayerId);

        // The name of an unknown network is derived from its ID.
        Assert.Equal("CustomSnidName987", GameAccount.Parse("""{"logins":[{"sn_id":987,"qid":"8"}]}""")!.Logins!.Single().Key.ToString());
    }

    [Fact]
    public void TokensAreComparedByValue()
    {
        var token = CreateToken(Noon, AuthenticationMethod.Facebook, AuthenticationMethod.Steam);
        Assert.NotEqual(token, CreateToken(Noon, AuthenticationMethod.Steam));

        // The order of the methods and the time zone do not matter. Times may differ by up to one second.
        Assert.Equal(token, CreateToken(Noon.AddSeconds(1).ToLocalTime(), AuthenticationMethod.Steam, AuthenticationMethod.Facebook));
        Assert.NotEqual(token, CreateToken(Noon.AddSeconds(1.1), AuthenticationMethod.Steam, AuthenticationMethod.Facebook));
    }

    [Fact]
    public void AFieldThatIsMissingInTheResponseEqualsAnEmptyField()
    {
        var noon = TimeUtil.DateTimeToTimestamp(Noon);
        Assert.Equal(CreateToken(Noon), QisToken.Parse($$"""{"token":"t","issued_at":"{{noon}}","expires_at":"{{noon}}"}"""));
        Assert.Equal(
            new GameAccount(active: false, 5, logins: null, default, created: false, AccountType.SingleType),
            GameAccount.Parse("""{"app_id":5}"""));
    }

    /// <summary>Whether an e-mail address is attributed is read, but never written.</summary>
    [Fact]
    public void AWrittenAccountEqualsTheOriginalExceptForFieldsThatAreNotWritten()
    {
        var account = AccountCreated.Parse(
            new JsonReader($$"""{"game_account":{{GameAccountJson}},"user_account":{{UserAccountJson}},"qis_token":{{TokenJson}}}"""))!;
        var copy = AccountCreated.Parse(new JsonReader(account.ToString()))!;
        Assert.NotEqual(account, copy);

        account.UserAccount!.Email!.Attributed = false;
        Assert.Equal(account, copy);
    }

    private static QisToken CreateToken(DateTime issuedAt, params AuthenticationMethod[] methods) =>
        new("t", issuedAt, expiresAt: Noon, new HashSet<AuthenticationMethod>(methods));
}
