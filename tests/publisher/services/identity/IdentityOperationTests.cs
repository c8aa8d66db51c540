using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Method = Quenza.Qdk.Services.Identity.AuthenticationMethod;

namespace Publisher.Tests.Services;

/// <summary>Tests the request that each operation of the identity service sends.</summary>
public class IdentityOperationTests : ServiceClientTestBase
{
    private const string LoginJson = """{"type":"FB","id":"me","secret":"s"}""";
    private const string InstallJson = """{"id":"42","secret":"install-secret"}""";
    private const string SecurityJson = """{"type":"CAPTCHA","id":"c","secret":"ok"}""";
    private const string AttributesJson = """{"k":"v"}""";

    private static readonly LoginCredentials FacebookLogin = new(Method.Facebook, "me", "s");
    private static readonly InstallCredentials InstallCredentials = new(42, "install-secret");
    private static readonly SecurityLoginCredentials SolvedCaptcha = new(SecurityLoginType.Captcha, "c", "ok");
    private static readonly Dictionary<string, string> CustomAttributes = new() { ["k"] = "v" };
    private static readonly Dictionary<AdvertisementIdentitifer, string> AdvertisingIds = new()
    {
        [AdvertisementIdentitifer.Idfa] = "A",
        [AdvertisementIdentitifer.GoogleAdvertisingId] = "B",
    };

    /// <summary>The operations, each with the expected method and path, body, and token (null if none is sent).</summary>
    private static readonly (Func<IdentityServiceBase, Task> Send, string Request, string Body, string? Token)[] Operations =
    [
        (s => s.Create(FacebookLogin, "en_US", false, AdvertisingIds, SolvedCaptcha, CustomAttributes),
            "POST /v2/app/77/account/create",
            $$"""
            {"login":{{LoginJson}},"security_challenge_login":{{SecurityJson}},"locale":"en_US","marketing_opt_in":false,
            "adv_metadata":[{"type":"idfa","id":"A"},{"type":"goog_adv_id","id":"B"}],"custom_attributes":{{AttributesJson}}}
            """,
            null),
        (s => s.Create(null, null, null, null, null, null), "POST /v2/app/77/account/create", "{}", null),
        (s => s.PreauthAccountCreate("en_US"), "POST /v2/app/77/preAuthAccount/create", """{"locale":"en_US"}""", null),
        (s => s.Recover(FacebookLogin, "en_US", true, null, null, null),
            "POST /v2/app/77/account/recover",
            $$"""{"login":{{LoginJson}},"locale":"en_US","marketing_opt_in":true}""",
            null),
        (s => s.Attach(InstallCredentials, FacebookLogin, "en_US", null, SolvedCaptcha, CustomAttributes),
            "PUT /v2/app/77/account/attach",
            $$"""
            {"login":{{LoginJson}},"security_challenge_login":{{SecurityJson}},"locale":"en_US",
            "install_credentials":{{InstallJson}},"custom_attributes":{{AttributesJson}}}
            """,
            TestToken),
        (s => s.RefreshToken(InstallCredentials, "old-token", SolvedCaptcha, "sso", CustomAttributes),
            "POST /v2/app/77/token/refresh/v2",
            $$"""
            {"install_credentials":{{InstallJson}},"security_challenge_login":{{SecurityJson}},"sso_token":"sso","token":"old-token",
            "custom_attributes":{{AttributesJson}}}
            """,
            null),
        (s => s.Impersonate(new Pid(7)), "POST /v1/token/impersonate", """{"app_id":"77","qid":"7"}""", TestToken),
        (s => s.RequestAuthCode(FacebookLogin, "en_US", AuthContext.CreateOrRecover),
            "POST /v3/app/77/auth_code/request",
            $$"""{"login":{{LoginJson}},"locale":"en_US","context":"CREATE_OR_RECOVER"}""",
            null),
        (s => s.VerifyAccount(FacebookLogin, null, "sso"),
            "POST /v3/app/77/auth_code/request",
            $$"""{"login":{{LoginJson}},"context":"VERIFY","sso_token":"sso"}""",
            TestToken),
        (s => s.Info(FacebookLogin, CustomAttributes),
            "PUT /v2/app/77/account/info",
            $$"""{"login":{{LoginJson}},"custom_attributes":{{AttributesJson}}}""",
            null),
        (s => s.UserAccountExists(FacebookLogin), "PUT /v2/app/77/user_account/exists", $$"""{"login":{{LoginJson}}}""", null),
        (s => s.GameAccountExists(FacebookLogin), "PUT /v2/app/77/account/game_account/exists", $$"""{"login":{{LoginJson}}}""", null),
        (s => s.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { FacebookLogin, new(Method.Steam, null, "x") }),
            "POST /v2/app/77/accounts",
            """{"logins":[{"type":"FB","id":"me"},{"type":"STEAM","id":null}]}""",
            TestToken),
        (s => s.UpdateEmail(FacebookLogin, InstallCredentials),
            "PUT /v2/app/77/user_account/email/update",
            $$"""{"login":{{LoginJson}},"install_credentials":{{InstallJson}}}""",
            TestToken),
        (s => s.ConfirmUpdateEmail(FacebookLogin, InstallCredentials, CustomAttributes),
            "POST /v2/app/77/user_account/email/confirm_update",
            $$"""{"login":{{LoginJson}},"install_credentials":{{InstallJson}},"custom_attributes":{{AttributesJson}}}""",
            TestToken),
        (s => s.Migrate(FacebookLogin, "en_US", [new(Method.Line, "id", "x")], true, SolvedCaptcha, CustomAttributes),
            "POST /v2/app/77/migrate",
            $$"""
            {"auth_login":{{LoginJson}},"locale":"en_US","external_logins":[{"type":"LINE","secret":"x"}],
            "partial_facebook_migration_enabled":true,"security_challenge_login":{{SecurityJson}},
            "custom_attributes":{{AttributesJson}}}
            """,
            TestToken),
        (s => s.MigrateWithSession(FacebookLogin, null, null, false, null, null, CreateSession("old", 9)),
            "POST /v2/app/77/migrate",
            $$"""{"auth_login":{{LoginJson}},"partial_facebook_migration_enabled":false}""",
            "old"),
        (s => s.RollbackQISToDraft5("old-token", password: null),
            "POST /v2/app/77/rollback",
            """{"token":"old-token","password":null}""",
            TestToken),
        (s => s.RecoverAndMigrate(FacebookLogin, "en_US", SolvedCaptcha, CustomAttributes),
            "POST /v2/app/77/recoverAndMigrate",
            $$"""
            {"login":{{LoginJson}},"locale":"en_US","security_challenge_login":{{SecurityJson}},
            "custom_attributes":{{AttributesJson}}}
            """,
            TestToken),
        (s => s.RecoverWithCredentials(InstallCredentials, CustomAttributes),
            "POST /v2/app/77/account/recover_with_credentials",
            $$"""{"install_credentials":{{InstallJson}},"custom_attributes":{{AttributesJson}}}""",
            null),
        (s => s.WebAuthInitialize("pre", "qis", FacebookLogin, new(Method.WebSession, "w", null), "sso", "en_US"),
            "POST /v2/app/77/web_auth/initialize",
            $$"""
            {"pre_auth_token":"pre","login":{"type":"WEB_SESSION","id":"w"},"qis_token":"qis","platform_login":{{LoginJson}},
            "sso_token":"sso","locale":"en_US"}
            """,
            TestToken),
        (s => s.WebAccountManageInitialize(null, "qis", "en_US"),
            "POST /v2/app/77/web_auth/account_management/initialize",
            """{"qis_token":"qis","locale":"en_US"}""",
            TestToken),
        (s => s.WebAuthComplete(FacebookLogin), "POST /v2/app/77/web_auth/complete", $$"""{"login":{{LoginJson}}}""", null),
        (s => s.RequestLinkingCode(), "POST /v2/app/77/account_linking/initialize", "{}", TestToken),
        (s => s.LinkingCodeComplete(FacebookLogin), "POST /v2/app/77/account_linking/complete", $$"""{"login":{{LoginJson}}}""", TestToken),
        (s => s.LinkingCodeCancel(FacebookLogin), "POST /v2/app/77/account_linking/cancel", $$"""{"login":{{LoginJson}}}""", TestToken),
        (s => s.InitEmailAuth("a@b.example", "en_US", "cap", AuthContext.Recover, true),
            "POST /v2/app/77/email_auth/initialize",
            """{"email":"a@b.example","locale":"en_US","captcha_token":"cap","context":"RECOVER","require_email_verification":true}""",
            null),
        (s => s.InitEmailAuth("a@b.example", null, null, null, false),
            "POST /v2/app/77/email_auth/initialize",
            """{"email":"a@b.example"}""",
            null),
        (s => s.VerifyEmailAuth("a@b.example", "123456", "en_US"),
            "POST /v2/app/77/email_auth/verify",
            """{"email":"a@b.example","auth_code":"123456","locale":"en_US"}""",
            null),
        (s => s.AttributeEmail(0, "a@b.example", "en_US"),
            "POST /v2/app/77/user_account/email/attribute",
            """{"game_account_id":0,"email":"a@b.example","locale":"en_US"}""",
            TestToken),
        (s => s.DetachLogin(42, Method.Facebook, InstallCredentials, "en_US"),
            "POST /v2/app/77/account/42/detachLogin",
            $$"""{"login_type":"FB","install_credentials":{{InstallJson}},"locale":"en_US"}""",
            TestToken),
        (s => s.DetachLogin(42, Method.LegacyAnon, InstallCredentials, "en_US"), "POST /v2/app/77/account/42/detachLogin", "{}", TestToken),
        (s => s.Invalidate(InstallCredentials, "en_US"),
            "POST /v2/app/77/account/invalidate",
            $$"""{"install_credentials":{{InstallJson}},"locale":"en_US"}""",
            TestToken),
    ];

    public static TheoryData<int> OperationIndexes => [.. Enumerable.Range(0, Operations.Length)];

    /// <summary>The secrets in the request must not be logged.</summary>
    [Theory]
    [MemberData(nameof(OperationIndexes))]
    public void EachOperationSendsItsRequest(int index)
    {
        var (sendRequest, expectedRequest, expectedBody, expectedToken) = Operations[index];
        Services.SetSession(CreateSession());
        MinimumLogLevel = Quenza.Core.QLogger.LogLevel.Trace;
        _ = sendRequest(new IdentityService(Services, ServiceEnvironment.Staging2));

        // The expected requests contain only the end of the URL.
        Assert.Equal(
            expectedRequest.Replace(" ", $" {BaseUrl}qis-staging-2", StringComparison.Ordinal), $"{LastAttempt.Method} {LastAttempt.Url}");
        Assert.Equal(expectedBody.ReplaceLineEndings(""), LastRequestBody);
        Assert.Equal(expectedToken == null ? null : $"token {expectedToken}", LastAttempt.Headers.GetValueOrDefault("Authorization"));

        Assert.DoesNotContain(LoggedMessages, static line => line.Contains("install-secret", StringComparison.Ordinal));
        Assert.DoesNotContain(LoggedMessages, static line => line.Contains("old-token", StringComparison.Ordinal));
    }

    [Theory]
    [MemberData(nameof(OperationIndexes))]
    public void EachOperationEndsAfterAMalformedResponse(int index)
    {
        Services.SetSession(CreateSession());
        foreach (var (status, text) in MalformedResponses.All)
        {
            var task = Operations[index].Send(new IdentityService(Services, ServiceEnvironment.Production));
            Respond(status, text);
            Assert.True(task.IsCompletedSuccessfully, $"{status} {text}: {task.Exception?.InnerException}");
        }
    }

    [Fact]
    public void AnOlderClientSendsTheTokenOfItsPlayer()
    {
        Services.SetSession(CreateSession());
        new IdentityService(new OlderClient(Services), ServiceEnvironment.Production).RequestLinkingCode();
        Assert.Equal($"token {TestToken}", LastAttempt.Headers["Authorization"]);
    }

    [Fact]
    public void AnErrorListsAllMissingArguments()
    {
        const int PreconditionErrorCode = 1;
        var identity = new IdentityService(Services, ServiceEnvironment.Production);
        var error = identity.Attach(
            installCredentials: null,
            FacebookLogin,
            locale: null,
            marketingOptIn: null,
            securityLoginCredentials: null,
            customAttributes: null).Result.ErrorValue;
        Assert.Equal(PreconditionErrorCode, error.Code);
        Assert.Equal(IdentityServiceErrorCategory.PreconditionFailure, error.Category);
        Assert.Contains("user auth", error.Message, StringComparison.Ordinal);
        Assert.Contains("installCredentials", error.Message, StringComparison.Ordinal);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void InvalidArgumentsAreReportedWithoutARequest()
    {
        const long InvalidPlayerId = -1;
        Services.SetSession(CreateSession());
        var identity = new IdentityService(Services, ServiceEnvironment.Production);
        var identityWithoutClient = new IdentityService(serviceClient: null, ServiceEnvironment.Production);
        Result<IdentityServiceError>[] results =
        [
            identity.Recover(null, null, null, null, null, null).Result,
            identity.UpdateEmail(loginCredentials: null, InstallCredentials).Result,
            identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials>()).Result,
            identity.AttributeEmail(InvalidPlayerId, "a@b.example", locale: null).Result,
            identity.DetachLogin(InvalidPlayerId, Method.Facebook, InstallCredentials, locale: null).Result,
            identityWithoutClient.PreauthAccountCreate(locale: null).Result,
        ];
        Assert.All(results, static result => Assert.Equal(IdentityServiceErrorCategory.PreconditionFailure, result.ErrorValue.Category));
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ABodyThatCannotBeSerializedIsAMalformedRequest()
    {
        Services.SetSession(CreateSession());
        var identity = new IdentityService(Services, ServiceEnvironment.Production);
        var circularAttributes = new Dictionary<string, object?>();
        circularAttributes["self"] = circularAttributes;
        var circularLogin = new LoginCredentials(Method.Facebook, "f", "t", circularAttributes.AsReadOnly());
        var circularResult = identity.Info(circularLogin, customAttributes: null).Result;
        Assert.Equal(IdentityServiceErrorCategory.MalformedRequest, circularResult.ErrorValue.Category);

        var nullLoginResult = identity.Migrate(
            FacebookLogin,
            locale: null,
            externalLogins: [null!],
            partialFacebookMigrationEnabled: false,
            securityLoginCredentials: null,
            customAttributes: null).Result;
        Assert.Equal(IdentityServiceErrorCategory.MalformedRequest, nullLoginResult.ErrorValue.Category);
        Assert.Empty(Attempts);
    }

    /// <summary>A client that supports only requests with its own session and settings.</summary>
    private sealed class OlderClient(ServiceClientBase client) : ServiceClientDecorator(client, settings: null)
    {
        public override Task<ServiceClientResult<string>> RequestString(
            string uri, WebMethod method, string? request, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
            throw new NotSupportedException();
    }
}
