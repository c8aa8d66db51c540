/*
 * Checks how players prove to the simulated backend who they are, with emailed codes and links,
 * captchas, web pages and linking codes. A test starts a step through Identity, picks up what the
 * player would receive with LastCode, LastLetter or Visit, and sends the proof back in another
 * call. A letter must therefore be requested before its code is read. When a request is refused
 * with a challenge, Options reads the ways to answer it and Solve works the captcha, and its
 * result goes into the repeated request.
 */
using Backend;
using Nexo;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using Method = Quenza.Qdk.Services.Identity.AuthenticationMethod;

namespace Publisher.Tests.Services;

/// <summary>How players show the backend who they are: by letters, captchas, pages and codes.</summary>
public class EmailsInTheWorldTests : IdentityWorldTest
{
    private const string Ada = "ada@farm.example";

    /// <summary>
    /// The secret is null because the address is only claimed. That is enough to create an account,
    /// but the address stays unverified until a code or link is used.
    /// </summary>
    private static readonly LoginCredentials Unverified = new(Method.QuenzaEmailUnverified, Ada, null);

    [Fact]
    public void ANewAddressIsVerifiedLaterAndThenLeadsBack()
    {
        // No account has this address yet, so nothing needs proof. The same call asks for
        // verification further down, once the account exists.
        Assert.False(Get(Begin(Ada)).RequireVerification);
        var account = Get(Identity.Create(Unverified, null, true, null, null, null));
        Assert.Equal(VerificationMethod.Code, account.VerificationMethod);
        Assert.Equal((false, true), (account.UserAccount!.Email!.Verified, account.UserAccount.Email.MarketingOptIn));

        var code = LastCode(Ada);
        // The letter contains the code in plain text, so masking has to remove it before such JSON
        // may be logged.
        Assert.DoesNotContain(code, SecretMask.MaskJson(LastLetter(Ada).ToJsonString()), StringComparison.Ordinal);
        // Reading the account with the code does not use it up, since the refresh that follows
        // sends the same code and verifies the address with it.
        Assert.Equal(account.UserAccount.Id, Get(Identity.Info(new LoginCredentials(Method.QuenzaEmailAuthCode, Ada, code), null)).UserAccount!.Id);
        Assert.True(Get(Refresh(account, new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, Ada, code))).UserAccount!.Email!.Verified);

        // The address is matched without regard to case: the capital letters lead to the existing
        // account, and the letter is found under the lower-case address.
        Assert.True(Get(Begin("ADA@farm.example")).RequireVerification);
        // The code is exchanged for a token, and that token, not the code, is the secret of the
        // login that recovers the account.
        var token = Get(Identity.VerifyEmailAuth(Ada, LastCode(Ada), null)).Token;
        var login = new LoginCredentials(Method.EmailToken, Ada, token);
        Assert.Equal(account.GameAccount!.PlayerId, Get(Recover(login)).GameAccount!.PlayerId);
        // The same login worked just before, so only the hour that has passed can cause the
        // refusal.
        Host.Now += TimeSpan.FromHours(1);
        Assert.Equal(Category.EmailAuthTokenExpired, Why(Recover(login)));
    }

    [Fact]
    public void TheMostTalkativeLogShowsNothingSecret()
    {
        // The level must be lowered before the first request, or the secrets sent early would not
        // be looked for in the log.
        LoggedFrom = LogLevel.Trace;
        var account = Enter(Create(Unverified));
        var code = LastCode(Ada);
        var updated = Get(Refresh(account, new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, Ada, code)));
        Get(Begin(Ada));
        var newer = LastCode(Ada);
        var proof = Get(Identity.VerifyEmailAuth(Ada, newer, null)).Token;
        Get(Attach(account, SignInAt()));
        var linking = Get(Identity.RequestLinkingCode());
        // The session "x" is made up and the outcome is ignored. The call matters only because it
        // sends the linking code as a secret, which must not reach the log.
        Why(Identity.LinkingCodeComplete(new LoginCredentials(Method.LinkingSession, "x", linking.Code)));

        var log = string.Join('\n', Logged);
        // This proves that requests were logged at all. With an empty log the search for secrets
        // below would pass without showing anything.
        Assert.Contains("email_auth/verify", log, StringComparison.Ordinal);
        Assert.All(
            [account.InstallCredentials!.Secret, account.QisToken!.Token, updated.QisToken!.Token, account.SsoToken!.Token, code, newer, proof, linking.Code],
            secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }

    [Fact]
    public void AWrongCodeIsRefusedForItsReason()
    {
        Assert.Equal(Category.AuthCodeNotFound, Why(Identity.VerifyEmailAuth(Ada, "123456", null)));
        Get(Identity.RequestAuthCode(Unverified, null, AuthContext.CreateOrRecover));
        var code = LastCode(Ada);
        // The wrong code must differ from whatever code was sent: if that happens to be 123456,
        // then 654321 is used, otherwise 123456.
        var wrong = code == "123456" ? "654321" : "123456";
        // A code of five digits is refused for its form, with a category other than that of a
        // well-formed wrong code.
        Assert.Equal(Category.AuthMalformed, Why(Identity.VerifyEmailAuth(Ada, "12345", null)));
        for (var i = 0; i < 5; i++)
        {
            Assert.Equal(Category.InvalidAuthCode, Why(Identity.VerifyEmailAuth(Ada, wrong, null)));
        }

        // After five wrong attempts even the right code is refused, so the player needs a new
        // letter.
        Assert.Equal(Category.AuthCodeMaxAttempts, Why(Identity.VerifyEmailAuth(Ada, code, null)));
        Get(Identity.RequestAuthCode(Unverified, null, AuthContext.CreateOrRecover));
        // The limit is inclusive: a code that is exactly 15 minutes old has already expired.
        Host.Now += TimeSpan.FromMinutes(15);
        Assert.Equal(Category.AuthCodeExpired, Why(Identity.VerifyEmailAuth(Ada, LastCode(Ada), null)));
        // "Ada" is no address at all, whereas the next one is well formed but cannot receive
        // letters.
        Assert.Equal(Category.InvalidEmailAddress, Why(Begin("Ada")));
        Assert.Equal(Category.UndeliverableEmailAddress, Why(Begin("ada@farm.invalid")));
    }

    [Fact]
    public void ALetterMayBringALink()
    {
        var account = Enter(Create(Unverified));
        // Creating the account already sent a letter with a code. The fault works once, so it is
        // added only now, to change the next letter to a link.
        World.Faults.Add(new Fault(FaultKind.Link) { Times = 1 });
        Assert.Equal(VerificationMethod.Link, Get(Identity.VerifyAccount(Unverified, null, null)));
        // Opening the link verifies the address without the game taking part, so the game sees the
        // change only after its next refresh.
        Visit((string)LastLetter(Ada)["link"]!);
        Assert.Equal(Category.AlreadyVerified, Why(Identity.VerifyAccount(Unverified, null, null)));
        Assert.True(Get(Refresh(account)).UserAccount!.Email!.Verified);
    }

    [Fact]
    public void OnlyAVerifiedAddressCanBeChangedAndAttributed()
    {
        const string New = "ada@orchard.example";
        var account = Enter(Create(Unverified));
        var next = new LoginCredentials(Method.QuenzaEmailUnverified, New, null);
        // The current address is still unverified, so the change is refused before any letter goes
        // to the new one.
        Assert.Equal(Category.AccessDenied, Why(Identity.UpdateEmail(next, account.InstallCredentials)));

        Get(Refresh(account, new SecurityLoginCredentials(SecurityLoginType.QuenzaEmailAuth, Ada, LastCode(Ada))));
        // This only sends a code to the new address. The account changes when that code is
        // confirmed below.
        Assert.True(Await(Identity.UpdateEmail(next, account.InstallCredentials)).IsSuccessful);
        var typed = new LoginCredentials(Method.QuenzaEmailAuthCode, New, LastCode(New));
        Assert.Equal(New, Get(Identity.ConfirmUpdateEmail(typed, account.InstallCredentials, null)).UserAccount!.Email!.Id);
        // The first confirmation finished the change, so a second one finds nothing pending and is
        // told that the request expired.
        Assert.Equal(Category.EmailUpdateRequestExpired, Why(Identity.ConfirmUpdateEmail(Unverified, account.InstallCredentials, null)));

        var player = account.GameAccount!.PlayerId.Value;
        // Only the current address can be attributed, and after the change the old one no longer
        // belongs to the account.
        Assert.Equal(Category.EmailNotFound, Why(Identity.AttributeEmail(player, Ada, null)));
        Assert.True(Get(Identity.AttributeEmail(player, New, null)).UserAccount!.Email!.Attributed);
    }

    [Fact]
    public void AChallengeIsAnsweredWithTheRequestRepeated()
    {
        var account = Enter(Create(SignInAt()));
        // Without Times the fault keeps challenging this player, so the plain refresh is refused
        // and only a request that brings a valid answer gets through.
        World.Faults.Add(new Fault(FaultKind.Challenge) { Owner = $"{account.GameAccount!.PlayerId}" });
        var challenge = Options(Refused(Refresh(account)));
        // The options mirror the logins of the account: its Facebook identity is offered with ID
        // and name, and there is no email option because it has no address.
        Assert.Equal(("1001", "Ada Appleyard", null), (challenge.FaceboookId!.Id, challenge.FaceboookId.Label, challenge.EmailAuthId));

        Assert.Equal(Category.InvalidCaptcha, Why(Refresh(account, new SecurityLoginCredentials(SecurityLoginType.Captcha, challenge.Captcha!.Id, "?"))));
        Get(Refresh(account, Solve(challenge)));
        // This token is genuine but belongs to person 1002, so it does not prove the identity of
        // the account's owner.
        var others = SignInAt(person: "1002").Secret;
        Assert.Equal(Category.AccessDenied, Why(Refresh(account, new SecurityLoginCredentials(SecurityLoginType.Facebook, null, others))));
        // Attaching a login accepts the same kind of answer, here a Facebook token of the person
        // to whom the account belongs.
        Get(Attach(account, SignInAt("LINE"), new SecurityLoginCredentials(SecurityLoginType.Facebook, null, SignInAt().Secret)));
    }

    [Fact]
    public void ACaptchaStandsBeforeALetter()
    {
        World.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        var challenge = Options(Refused(Begin(Ada)));
        // The address belongs to no account, so the captcha is the only way on and no Facebook
        // identity is offered.
        Assert.Null(challenge.FaceboookId);
        // The token from the solved captcha is passed as the third argument, and only then is the
        // letter with its six digits sent.
        Get(Identity.InitEmailAuth(Ada, null, Solve(challenge).Secret, AuthContext.CreateOrRecover, true));
        Assert.Matches("^[0-9]{6}$", LastCode(Ada));
    }

    [Fact]
    public void APlayerSignsInOnAPage()
    {
        var account = Enter(Get(Identity.PreauthAccountCreate(null)));
        var page = Get(Identity.WebAuthInitialize(account.QisToken!.Token, null, null, null, null, null));
        var session = new LoginCredentials(Method.WebSession, page.SessionId, page.AuthCode);
        // Incomplete means that the player has not finished on the page. The session remains
        // usable, and the same credentials succeed later.
        Assert.Equal(Category.Incomplete, Why(Identity.WebAuthComplete(session)));
        Assert.Equal(Category.InvalidSession, Why(Identity.WebAuthComplete(new LoginCredentials(Method.WebSession, page.SessionId, "?"))));

        // The page refuses an address that is only claimed, but the session survives this, so the
        // Facebook login below can still finish it.
        Assert.Throws<HttpRequestException>(() => Visit(page.Url!, new { login = new { type = "EMAIL_UNVERIFIED", id = Ada } }));
        Visit(page.Url!, new { login = new { type = "FB", secret = SignInAt().Secret } });
        var first = Get(Identity.WebAuthComplete(session));
        Assert.Equal("Ada Appleyard", first.UserAccount!.Name);

        var manage = Get(Identity.WebAccountManageInitialize(null, first.QisToken!.Token, null));
        // Leaving the page without an answer ends the session, which the game then sees as
        // Canceled.
        Visit(manage.Url!, new { });
        Assert.Equal(Category.Canceled, Why(Identity.WebAuthComplete(new LoginCredentials(Method.WebSession, manage.SessionId, manage.AuthCode))));
        Assert.Equal(Category.InvalidQisToken, Why(Identity.WebAccountManageInitialize(null, "JWT.a.b.c", null)));
    }

    [Fact]
    public void APlayerLinksHisAccountWithACode()
    {
        Enter(Create());
        var linking = Get(Identity.RequestLinkingCode());
        // The game asks with the session ID, while the player types the code on the page, so the
        // two sides never need each other's value.
        var session = new LoginCredentials(Method.LinkingSession, linking.SessionId, null);
        Assert.Equal(Category.Incomplete, Why(Identity.LinkingCodeComplete(session)));
        Visit("https://accounts.quenza.example/link", new { linkingCode = linking.Code, login = new { type = "GOOGLE", secret = SignInAt("GOOGLE").Secret } });
        Assert.True(Get(Identity.LinkingCodeComplete(session)).UserAccount!.Google!.Verified);

        linking = Get(Identity.RequestLinkingCode());
        session = new LoginCredentials(Method.LinkingSession, linking.SessionId, null);
        Assert.True(Await(Identity.LinkingCodeCancel(session)).IsSuccessful);
        Assert.Equal(Category.Canceled, Why(Identity.LinkingCodeComplete(session)));
        // A linking session belongs to the player who requested it. For another player it is
        // InvalidSession, although its owner was told Canceled.
        Enter(Create());
        Assert.Equal(Category.InvalidSession, Why(Identity.LinkingCodeComplete(session)));
    }

    private static SecurityChallengeInfo Options(IdentityServiceError error)
    {
        // Only a challenge carries these options in its detail, so the category is checked before
        // the detail is parsed.
        Assert.Equal(Category.SecurityChallenge, error.Category);
        return SecurityChallengeInfo.ParseUnwrapping(new JsonReader(error.Detail!))!;
    }

    private Task<Quenza.Core.Util.Result<InitEmailAuthResult, IdentityServiceError>> Begin(string address) =>
        Identity.InitEmailAuth(address, null, null, AuthContext.CreateOrRecover, false);

    /// <summary>Errs once and then finds the right picture.</summary>
    private SecurityLoginCredentials Solve(SecurityChallengeInfo challenge)
    {
        // The label of the captcha is the address of its page, so the challenge must offer a
        // captcha.
        var (id, page) = (challenge.Captcha!.Id, challenge.Captcha.Label!);
        // A wrong answer yields no token but leaves the captcha open, so a second try is possible.
        // The page itself names the wanted picture, which is read and sent back.
        Assert.Null(Visit(page, new { answer = "a fence" })["token"]);
        var solved = Visit(page, new { answer = (string?)Visit(page)["wanted"] });
        return new SecurityLoginCredentials(SecurityLoginType.Captcha, id, (string?)solved["token"]);
    }
}
