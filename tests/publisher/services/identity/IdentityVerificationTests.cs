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
    public void ANewAccountHasAnUnverifiedEmailAddress()
    {
        Assert.False(ExpectSuccess(StartEmailAuth(PlayerEmail)).RequireVerification);

        var account = ExpectSuccess(
            Identity.Create(
                UnverifiedLogin,
                locale: null,
                marketingOptIn: true,
                advertisementIdentifiers: null,
                securityLoginCredentials: null,
                customAttributes: null));
        Assert.Equal(VerificationMethod.Code, account.VerificationMethod);
        Assert.False(account.UserAccount!.Email!.Verified);
        Assert.True(account.UserAccount.Email.MarketingOptIn);
    }

    [Fact]
    public void TheCodeInAnEmailIdentifiesTheAccountAndIsNotLogged()
    {
        var account = CreateAccount(UnverifiedLogin);
        var code = GetLastCode(PlayerEmail);
        var codeLogin = new LoginCredentials(Method.QuenzaEmailAuthCode, PlayerEmail, code);
        Assert.Equal(account.UserAccount!.Id, ExpectSuccess(Identity.Info(codeLogin, customAttributes: null)).UserAccount!.Id);

        // The code is a credential, so it must not be logged.
        Assert.DoesNotContain(code, SecretMask.MaskJson(GetLastEmail(PlayerEmail).ToJsonString()), StringComparison.Ordinal);
    }

    [Fact]
    public void AVerifiedEmailAddressRecoversItsAccount()
    {
        var account = CreateAccount(UnverifiedLogin);
        Assert.True(ExpectSuccess(RefreshToken(account, CreateEmailProof())).UserAccount!.Email!.Verified);

        // The case of the address does not matter.
        Assert.True(ExpectSuccess(StartEmailAuth("ADA@farm.example")).RequireVerification);

        var emailToken = ExpectSuccess(Identity.VerifyEmailAuth(PlayerEmail, GetLastCode(PlayerEmail), locale: null)).Token;
        var tokenLogin = new LoginCredentials(Method.EmailToken, PlayerEmail, emailToken);
        Assert.Equal(account.GameAccount!.PlayerId, ExpectSuccess(RecoverAccount(tokenLogin)).GameAccount!.PlayerId);

        Host.Now += TimeSpan.FromHours(1);
        ExpectError(Category.EmailAuthTokenExpired, RecoverAccount(tokenLogin));
    }

    [Fact]
    public void TraceLogsContainNoSecrets()
    {
        MinimumLogLevel = LogLevel.Trace;
        var account = UseSessionOf(CreateAccount(UnverifiedLogin));
        var firstCode = GetLastCode(PlayerEmail);
        var refreshedAccount = ExpectSuccess(RefreshToken(account, CreateEmailProof()));
        ExpectSuccess(StartEmailAuth(PlayerEmail));
        var secondCode = GetLastCode(PlayerEmail);
        var emailToken = ExpectSuccess(Identity.VerifyEmailAuth(PlayerEmail, secondCode, locale: null)).Token;
        ExpectSuccess(AttachLogin(account, CreateFacebookLogin()));
        var linkingCode = ExpectSuccess(Identity.RequestLinkingCode()).Code;
        ExpectError(Identity.LinkingCodeComplete(new LoginCredentials(Method.LinkingSession, "x", linkingCode)));

        var log = string.Join('\n', LoggedMessages);
        Assert.Contains("email_auth/verify", log, StringComparison.Ordinal);

        string?[] secrets =
        [
            account.InstallCredentials!.Secret, account.QisToken!.Token, refreshedAccount.QisToken!.Token, account.SsoToken!.Token,
            firstCode, secondCode, emailToken, linkingCode,
        ];
        Assert.All(secrets, secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }

    [Fact]
    public void ACodeCannotBeVerifiedBeforeItIsRequested() =>
        ExpectError(Category.AuthCodeNotFound, Identity.VerifyEmailAuth(PlayerEmail, "123456", locale: null));

    [Fact]
    public void ACodeBecomesInvalidAfterFiveWrongAttempts()
    {
        ExpectSuccess(Identity.RequestAuthCode(UnverifiedLogin, locale: null, AuthContext.CreateOrRecover));
        var code = GetLastCode(PlayerEmail);
        var wrongCode = code == "123456" ? "654321" : "123456";

        // A code of the wrong length does not count as an attempt.
        ExpectError(Category.AuthMalformed, Identity.VerifyEmailAuth(PlayerEmail, "12345", locale: null));

        for (var attempt = 1; attempt <= 5; attempt++)
        {
            ExpectError(Category.InvalidAuthCode, Identity.VerifyEmailAuth(PlayerEmail, wrongCode, locale: null));
        }

        ExpectError(Category.AuthCodeMaxAttempts, Identity.VerifyEmailAuth(PlayerEmail, code, locale: null));
    }

    [Fact]
    public void ACodeExpiresAfter15Minutes()
    {
        ExpectSuccess(Identity.RequestAuthCode(UnverifiedLogin, locale: null, AuthContext.CreateOrRecover));
        Host.Now += TimeSpan.FromMinutes(15);
        ExpectError(Category.AuthCodeExpired, Identity.VerifyEmailAuth(PlayerEmail, GetLastCode(PlayerEmail), locale: null));
    }

    [Fact]
    public void AnInvalidEmailAddressIsRejected()
    {
        ExpectError(Category.InvalidEmailAddress, StartEmailAuth("Ada"));
        ExpectError(Category.UndeliverableEmailAddress, StartEmailAuth("ada@farm.invalid"));
    }

    [Fact]
    public void AnEmailMayContainALinkInsteadOfACode()
    {
        var account = UseSessionOf(CreateAccount(UnverifiedLogin));
        Backend.Faults.Add(new Fault(FaultKind.Link) { Times = 1 });
        Assert.Equal(VerificationMethod.Link, ExpectSuccess(Identity.VerifyAccount(UnverifiedLogin, locale: null, ssoTokenValue: null)));

        var verificationUrl = (string)GetLastEmail(PlayerEmail)["link"]!;
        RequestPage(verificationUrl);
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

        ExpectSuccess(RefreshToken(account, CreateEmailProof()));
        Assert.True(Await(Identity.UpdateEmail(newLogin, account.InstallCredentials)).IsSuccessful);

        // The change takes effect when the player enters the code from the new address.
        var codeLogin = new LoginCredentials(Method.QuenzaEmailAuthCode, NewEmail, GetLastCode(NewEmail));
        var updatedAccount = ExpectSuccess(Identity.ConfirmUpdateEmail(codeLogin, account.InstallCredentials, customAttributes: null));
        Assert.Equal(NewEmail, updatedAccount.UserAccount!.Email!.Id);
        ExpectError(
            Category.EmailUpdateRequestExpired,
            Identity.ConfirmUpdateEmail(UnverifiedLogin, account.InstallCredentials, customAttributes: null));

        var playerId = account.GameAccount!.PlayerId.Value;
        ExpectError(Category.EmailNotFound, Identity.AttributeEmail(playerId, PlayerEmail, locale: null));
        Assert.True(ExpectSuccess(Identity.AttributeEmail(playerId, NewEmail, locale: null)).UserAccount!.Email!.Attributed);
    }

    [Fact]
    public void ASecurityChallengeOffersTheLoginsOfTheAccount()
    {
        var account = CreateChallengedAccount();
        var challenge = GetSecurityChallenge(ExpectError(RefreshToken(account)));

        // The name of this property is misspelt in the public interface.
        Assert.Equal(AdaId, challenge.FaceboookId!.Id);
        Assert.Equal("Ada Appleyard", challenge.FaceboookId.Label);
        Assert.Null(challenge.EmailAuthId);
    }

    [Fact]
    public void ARequestSucceedsWithASolvedCaptcha()
    {
        var account = CreateChallengedAccount();
        var challenge = GetSecurityChallenge(ExpectError(RefreshToken(account)));
        var wrongSolution = new SecurityLoginCredentials(SecurityLoginType.Captcha, challenge.Captcha!.Id, "?");
        ExpectError(Category.InvalidCaptcha, RefreshToken(account, wrongSolution));
        ExpectSuccess(RefreshToken(account, SolveCaptcha(challenge)));
    }

    [Fact]
    public void ARequestSucceedsWithTheLoginOfItsAccount()
    {
        var account = CreateChallengedAccount();
        var otherPersonToken = CreateFacebookLogin(OtherPersonId).Secret;
        var otherPersonProof = new SecurityLoginCredentials(SecurityLoginType.Facebook, identifier: null, otherPersonToken);
        ExpectError(Category.AccessDenied, RefreshToken(account, otherPersonProof));

        var ownProof = new SecurityLoginCredentials(SecurityLoginType.Facebook, identifier: null, CreateFacebookLogin().Secret);
        ExpectSuccess(AttachLogin(account, CreateNetworkLogin("LINE"), ownProof));
    }

    [Fact]
    public void ACaptchaMayBeRequiredBeforeAnEmail()
    {
        Backend.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        var challenge = GetSecurityChallenge(ExpectError(StartEmailAuth(PlayerEmail)));
        Assert.Null(challenge.FaceboookId);

        var captchaToken = SolveCaptcha(challenge).Secret;
        ExpectSuccess(
            Identity.InitEmailAuth(PlayerEmail, locale: null, captchaToken, AuthContext.CreateOrRecover, requireVerification: true));
        Assert.Matches("^[0-9]{6}$", GetLastCode(PlayerEmail));
    }

    [Fact]
    public void APlayerCanSignInOnAWebPage()
    {
        var account = UseSessionOf(ExpectSuccess(Identity.PreauthAccountCreate(locale: null)));
        var page = ExpectSuccess(
            Identity.WebAuthInitialize(
                account.QisToken!.Token,
                qisTokenValue: null,
                platformLogin: null,
                sessionCredentials: null,
                ssoTokenValue: null,
                locale: null));
        var pageSession = new LoginCredentials(Method.WebSession, page.SessionId, page.AuthCode);
        ExpectError(Category.Incomplete, Identity.WebAuthComplete(pageSession));
        ExpectError(Category.InvalidSession, Identity.WebAuthComplete(new LoginCredentials(Method.WebSession, page.SessionId, "?")));

        // An unverified e-mail address is not sufficient.
        Assert.Throws<HttpRequestException>(
            () => RequestPage(page.Url!, new { login = new { type = "EMAIL_UNVERIFIED", id = PlayerEmail } }));

        RequestPage(page.Url!, new { login = new { type = "FB", secret = CreateFacebookLogin().Secret } });
        Assert.Equal("Ada Appleyard", ExpectSuccess(Identity.WebAuthComplete(pageSession)).UserAccount!.Name);
    }

    [Fact]
    public void APlayerCanCloseTheAccountManagementPage()
    {
        var account = UseSessionOf(CreateAccount());
        var page = ExpectSuccess(Identity.WebAccountManageInitialize(preAuthTokenValue: null, account.QisToken!.Token, locale: null));

        // Closing the page sends an empty form.
        RequestPage(page.Url!, new { });
        var pageSession = new LoginCredentials(Method.WebSession, page.SessionId, page.AuthCode);
        ExpectError(Category.Canceled, Identity.WebAuthComplete(pageSession));
        ExpectError(Category.InvalidQisToken, Identity.WebAccountManageInitialize(preAuthTokenValue: null, "JWT.a.b.c", locale: null));
    }

    [Fact]
    public void APlayerCanLinkAnAccountWithACode()
    {
        UseSessionOf(CreateAccount());
        var linkingCode = ExpectSuccess(Identity.RequestLinkingCode());
        var linkingSession = new LoginCredentials(Method.LinkingSession, linkingCode.SessionId, secret: null);
        ExpectError(Category.Incomplete, Identity.LinkingCodeComplete(linkingSession));

        RequestPage(
            "https://accounts.quenza.example/link",
            new { linkingCode = linkingCode.Code, login = new { type = "GOOGLE", secret = CreateNetworkLogin("GOOGLE").Secret } });
        Assert.True(ExpectSuccess(Identity.LinkingCodeComplete(linkingSession)).UserAccount!.Google!.Verified);
    }

    [Fact]
    public void ALinkingCodeCanBeCancelled()
    {
        UseSessionOf(CreateAccount());
        var linkingCode = ExpectSuccess(Identity.RequestLinkingCode());
        var linkingSession = new LoginCredentials(Method.LinkingSession, linkingCode.SessionId, secret: null);
        Assert.True(Await(Identity.LinkingCodeCancel(linkingSession)).IsSuccessful);
        ExpectError(Category.Canceled, Identity.LinkingCodeComplete(linkingSession));

        // Another account cannot use the session at all.
        UseSessionOf(CreateAccount());
        ExpectError(Category.InvalidSession, Identity.LinkingCodeComplete(linkingSession));
    }

    private static SecurityChallengeInfo GetSecurityChallenge(IdentityServiceError error)
    {
        Assert.Equal(Category.SecurityChallenge, error.Category);

        return SecurityChallengeInfo.ParseUnwrapping(new JsonReader(error.Detail!))!;
    }

    private Task<Quenza.Core.Util.Result<InitEmailAuthResult, IdentityServiceError>> StartEmailAuth(string address) =>
        Identity.InitEmailAuth(address, locale: null, captchaToken: null, AuthContext.CreateOrRecover, requireVerification: false);

    /// <summary>Creates an account whose requests are rejected until the player proves their identity again.</summary>
    private AccountCreated CreateChallengedAccount()
    {
        var account = UseSessionOf(CreateAccount(CreateFacebookLogin()));
        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Owner = $"{account.GameAccount!.PlayerId}" });
        return account;
    }

    /// <summary>Creates a proof that the player owns the e-mail address, using the code from the last e-mail.</summary>
    private SecurityLoginCredentials CreateEmailProof() =>
        new(SecurityLoginType.QuenzaEmailAuth, PlayerEmail, GetLastCode(PlayerEmail));

    /// <summary>Gives a wrong answer first, then the correct one.</summary>
    private SecurityLoginCredentials SolveCaptcha(SecurityChallengeInfo challenge)
    {
        var captchaPage = challenge.Captcha!.Label!;
        Assert.Null(RequestPage(captchaPage, new { answer = "a fence" })["token"]);

        var correctAnswer = (string?)RequestPage(captchaPage)["wanted"];
        var response = RequestPage(captchaPage, new { answer = correctAnswer });
        return new SecurityLoginCredentials(SecurityLoginType.Captcha, challenge.Captcha.Id, (string?)response["token"]);
    }
}
