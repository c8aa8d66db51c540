using Backend;
using Nexo;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using Method = Quenza.Qdk.Services.Identity.AuthenticationMethod;

namespace Publisher.Tests.Services;

/// <summary>Tests how players prove their identity with e-mails, captchas, web pages and codes.</summary>
public class IdentityVerificationTests : IdentityTestBase
{
    private const string PlayerEmail = "ada@farm.example";

    private static readonly LoginCredentials UnverifiedLogin = new(Method.QuenzaEmailUnverified, PlayerEmail, secret: null);

    [Fact]
    public void AVerifiedEmailAddressRecoversItsAccount()
    {
        Assert.False(ExpectSuccess(StartEmailAuth(PlayerEmail)).RequireVerification);

        var account = ExpectSuccess(Identity.Create(UnverifiedLogin, null, marketingOptIn: true, null, null, null));
        Assert.Equal(VerificationMethod.Code, account.VerificationMethod);
        Assert.False(account.UserAccount!.Email!.Verified);
        Assert.True(account.UserAccount.Email.MarketingOptIn);

        var code = GetLastCode(PlayerEmail);
        Assert.DoesNotContain(code, SecretMask.MaskJson(GetLastEmail(PlayerEmail).ToJsonString()), StringComparison.Ordinal);
        Assert.Equal(
            account.UserAccount.Id,
            ExpectSuccess(Identity.Info(new LoginCredentials(Method.QuenzaEmailAuthCode, PlayerEmail, code), null)).UserAccount!.Id);

        var solvedChallenge = new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, PlayerEmail, code);
        Assert.True(ExpectSuccess(RefreshToken(account, solvedChallenge)).UserAccount!.Email!.Verified);

        Assert.True(ExpectSuccess(StartEmailAuth("ADA@farm.example")).RequireVerification);

        var token = ExpectSuccess(Identity.VerifyEmailAuth(PlayerEmail, GetLastCode(PlayerEmail), locale: null)).Token;
        var login = new LoginCredentials(Method.EmailToken, PlayerEmail, token);
        Assert.Equal(account.GameAccount!.PlayerId, ExpectSuccess(RecoverAccount(login)).GameAccount!.PlayerId);

        Host.Now += TimeSpan.FromHours(1);
        ExpectError(Category.EmailAuthTokenExpired, RecoverAccount(login));
    }

    [Fact]
    public void TraceLogsContainNoSecrets()
    {
        MinimumLogLevel = LogLevel.Trace;
        var account = UseSessionOf(CreateAccount(UnverifiedLogin));
        var code = GetLastCode(PlayerEmail);
        var updated = ExpectSuccess(
            RefreshToken(account, new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, PlayerEmail, code)));
        ExpectSuccess(StartEmailAuth(PlayerEmail));
        var newerCode = GetLastCode(PlayerEmail);
        var emailToken = ExpectSuccess(Identity.VerifyEmailAuth(PlayerEmail, newerCode, locale: null)).Token;
        ExpectSuccess(AttachLogin(account, CreateNetworkLogin()));
        var linkingCode = ExpectSuccess(Identity.RequestLinkingCode());
        ExpectError(Identity.LinkingCodeComplete(new LoginCredentials(Method.LinkingSession, "x", linkingCode.Code)));

        var log = string.Join('\n', LoggedMessages);
        Assert.Contains("email_auth/verify", log, StringComparison.Ordinal);
        Assert.All(
            [
                account.InstallCredentials!.Secret, account.QisToken!.Token, updated.QisToken!.Token, account.SsoToken!.Token, code, newerCode,
                emailToken, linkingCode.Code,
            ],
            secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }

    [Fact]
    public void AnInvalidCodeIsRejectedWithItsReason()
    {
        ExpectError(Category.AuthCodeNotFound, Identity.VerifyEmailAuth(PlayerEmail, "123456", locale: null));

        ExpectSuccess(Identity.RequestAuthCode(UnverifiedLogin, locale: null, AuthContext.CreateOrRecover));
        var code = GetLastCode(PlayerEmail);
        var wrong = code == "123456" ? "654321" : "123456";
        ExpectError(Category.AuthMalformed, Identity.VerifyEmailAuth(PlayerEmail, "12345", locale: null));

        for (var i = 0; i < 5; i++)
        {
            ExpectError(Category.InvalidAuthCode, Identity.VerifyEmailAuth(PlayerEmail, wrong, locale: null));
        }

        ExpectError(Category.AuthCodeMaxAttempts, Identity.VerifyEmailAuth(PlayerEmail, code, locale: null));

        ExpectSuccess(Identity.RequestAuthCode(UnverifiedLogin, locale: null, AuthContext.CreateOrRecover));
        Host.Now += TimeSpan.FromMinutes(15);
        ExpectError(Category.AuthCodeExpired, Identity.VerifyEmailAuth(PlayerEmail, GetLastCode(PlayerEmail), locale: null));
        ExpectError(Category.InvalidEmailAddress, StartEmailAuth("Ada"));
        ExpectError(Category.UndeliverableEmailAddress, StartEmailAuth("ada@farm.invalid"));
    }

    [Fact]
    public void AnEmailMayContainALinkInsteadOfACode()
    {
        var account = UseSessionOf(CreateAccount(UnverifiedLogin));
        Backend.Faults.Add(new Fault(FaultKind.Link) { Times = 1 });
        Assert.Equal(VerificationMethod.Link, ExpectSuccess(Identity.VerifyAccount(UnverifiedLogin, locale: null, ssoTokenValue: null)));

        RequestPage((string)GetLastEmail(PlayerEmail)["link"]!);
        ExpectError(Category.AlreadyVerified, Identity.VerifyAccount(UnverifiedLogin, locale: null, ssoTokenValue: null));
        Assert.True(ExpectSuccess(RefreshToken(account)).UserAccount!.Email!.Verified);
    }

    [Fact]
    public void OnlyAVerifiedAddressCanBeChangedAndAttributed()
    {
        const string NewEmail = "ada@orchard.example";
        var account = UseSessionOf(CreateAccount(UnverifiedLogin));
        var newLogin = new LoginCredentials(Method.QuenzaEmailUnverified, NewEmail, secret: null);
        ExpectError(Category.AccessDenied, Identity.UpdateEmail(newLogin, account.InstallCredentials));

        ExpectSuccess(
            RefreshToken(account, new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, PlayerEmail, GetLastCode(PlayerEmail))));
        Assert.True(Await(Identity.UpdateEmail(newLogin, account.InstallCredentials)).IsSuccessful);

        var codeLogin = new LoginCredentials(Method.QuenzaEmailAuthCode, NewEmail, GetLastCode(NewEmail));
        Assert.Equal(
            NewEmail, ExpectSuccess(Identity.ConfirmUpdateEmail(codeLogin, account.InstallCredentials, null)).UserAccount!.Email!.Id);
        ExpectError(Category.EmailUpdateRequestExpired, Identity.ConfirmUpdateEmail(UnverifiedLogin, account.InstallCredentials, null));

        var player = account.GameAccount!.PlayerId.Value;
        ExpectError(Category.EmailNotFound, Identity.AttributeEmail(player, PlayerEmail, locale: null));
        Assert.True(ExpectSuccess(Identity.AttributeEmail(player, NewEmail, locale: null)).UserAccount!.Email!.Attributed);
    }

    [Fact]
    public void ARequestSucceedsWithASolvedSecurityChallenge()
    {
        var account = UseSessionOf(CreateAccount(CreateNetworkLogin()));
        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Owner = $"{account.GameAccount!.PlayerId}" });
        var challenge = GetSecurityChallenge(ExpectError(RefreshToken(account)));

        // The name of this property is misspelt in the public interface.
        Assert.Equal("1001", challenge.FaceboookId!.Id);
        Assert.Equal("Ada Appleyard", challenge.FaceboookId.Label);
        Assert.Null(challenge.EmailAuthId);
        ExpectError(Category.InvalidCaptcha, RefreshWith(SecurityLoginType.Captcha, challenge.Captcha!.Id, "?"));

        ExpectSuccess(RefreshToken(account, SolveCaptcha(challenge)));
        var otherPersonToken = CreateNetworkLogin(personId: "1002").Secret;
        ExpectError(Category.AccessDenied, RefreshWith(SecurityLoginType.Facebook, id: null, otherPersonToken));

        var ownLogin = new SecurityLoginCredentials(SecurityLoginType.Facebook, identifier: null, CreateNetworkLogin().Secret);
        ExpectSuccess(AttachLogin(account, CreateNetworkLogin("LINE"), ownLogin));

        Task<Quenza.Core.Util.Result<AccountUpdated, IdentityServiceError>> RefreshWith(SecurityLoginType type, string? id, string? secret) =>
            RefreshToken(account, new SecurityLoginCredentials(type, id, secret));
    }

    [Fact]
    public void ACaptchaMayBeRequiredBeforeAnEmail()
    {
        Backend.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        var challenge = GetSecurityChallenge(ExpectError(StartEmailAuth(PlayerEmail)));
        Assert.Null(challenge.FaceboookId);

        ExpectSuccess(Identity.InitEmailAuth(PlayerEmail, null, SolveCaptcha(challenge).Secret, AuthContext.CreateOrRecover, true));
        Assert.Matches("^[0-9]{6}$", GetLastCode(PlayerEmail));
    }

    [Fact]
    public void APlayerCanSignInOnAWebPage()
    {
        var account = UseSessionOf(ExpectSuccess(Identity.PreauthAccountCreate(null)));
        var page = ExpectSuccess(Identity.WebAuthInitialize(account.QisToken!.Token, null, null, null, null, null));
        var session = new LoginCredentials(Method.WebSession, page.SessionId, page.AuthCode);
        ExpectError(Category.Incomplete, Identity.WebAuthComplete(session));
        ExpectError(Category.InvalidSession, Identity.WebAuthComplete(new LoginCredentials(Method.WebSession, page.SessionId, "?")));

        Assert.Throws<HttpRequestException>(
            () => RequestPage(page.Url!, new { login = new { type = "EMAIL_UNVERIFIED", id = PlayerEmail } }));

        RequestPage(page.Url!, new { login = new { type = "FB", secret = CreateNetworkLogin().Secret } });
        var signedIn = ExpectSuccess(Identity.WebAuthComplete(session));
        Assert.Equal("Ada Appleyard", signedIn.UserAccount!.Name);

        var managementPage = ExpectSuccess(Identity.WebAccountManageInitialize(null, signedIn.QisToken!.Token, null));
        RequestPage(managementPage.Url!, new { });
        ExpectError(
            Category.Canceled,
            Identity.WebAuthComplete(new LoginCredentials(Method.WebSession, managementPage.SessionId, managementPage.AuthCode)));
        ExpectError(Category.InvalidQisToken, Identity.WebAccountManageInitialize(preAuthTokenValue: null, "JWT.a.b.c", locale: null));
    }

    [Fact]
    public void APlayerCanLinkAnAccountWithACode()
    {
        UseSessionOf(CreateAccount());
        var linkingCode = ExpectSuccess(Identity.RequestLinkingCode());
        var session = new LoginCredentials(Method.LinkingSession, linkingCode.SessionId, secret: null);
        ExpectError(Category.Incomplete, Identity.LinkingCodeComplete(session));

        RequestPage(
            "https://accounts.quenza.example/link",
            new { linkingCode = linkingCode.Code, login = new { type = "GOOGLE", secret = CreateNetworkLogin("GOOGLE").Secret } });
        Assert.True(ExpectSuccess(Identity.LinkingCodeComplete(session)).UserAccount!.Google!.Verified);

        linkingCode = ExpectSuccess(Identity.RequestLinkingCode());
        session = new LoginCredentials(Method.LinkingSession, linkingCode.SessionId, secret: null);
        Assert.True(Await(Identity.LinkingCodeCancel(session)).IsSuccessful);
        ExpectError(Category.Canceled, Identity.LinkingCodeComplete(session));

        UseSessionOf(CreateAccount());
        ExpectError(Category.InvalidSession, Identity.LinkingCodeComplete(session));
    }

    private static SecurityChallengeInfo GetSecurityChallenge(IdentityServiceError error)
    {
        Assert.Equal(Category.SecurityChallenge, error.Category);

        return SecurityChallengeInfo.ParseUnwrapping(new JsonReader(error.Detail!))!;
    }

    private Task<Quenza.Core.Util.Result<InitEmailAuthResult, IdentityServiceError>> StartEmailAuth(string address) =>
        Identity.InitEmailAuth(address, locale: null, captchaToken: null, AuthContext.CreateOrRecover, requireVerification: false);

    /// <summary>Gives a wrong answer first, then the correct one.</summary>
    private SecurityLoginCredentials SolveCaptcha(SecurityChallengeInfo challenge)
    {
        var id = challenge.Captcha!.Id;
        var page = challenge.Captcha.Label!;
        Assert.Null(RequestPage(page, new { answer = "a fence" })["token"]);

        var solved = RequestPage(page, new { answer = (string?)RequestPage(page)["wanted"] });
        return new SecurityLoginCredentials(SecurityLoginType.Captcha, id, (string?)solved["token"]);
    }
}
