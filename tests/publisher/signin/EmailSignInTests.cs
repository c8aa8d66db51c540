/*
 * Drives e-mail sign-in through LoginFlow, with a scripted Player who answers the prompts and a
 * Backend to which faults can be added. A test first sets the player's answers or a fault, then
 * starts an operation, and finally checks the returned account, the expected error or the recorded
 * prompts. The answers have to be in place before the operation starts, because the flow asks for
 * them while it runs. Some tests run several operations on the same account, so their steps depend
 * on the state that the previous step left behind.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests how players sign in with an e-mail address.</summary>
public class EmailSignInTests : SignInTestBase
{
    /// <summary>
    /// Signing in this way does not require a verified address. A cancelled code prompt therefore
    /// still leads to an account, as AnEmailAddressCanBeVerifiedLater shows.
    /// </summary>
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    /// <summary>
    /// xUnit creates a new instance for each test and each theory case, so all of them start with
    /// this address, and a test can overwrite it without affecting the others.
    /// </summary>
    public EmailSignInTests() => Player.EmailAddress = PlayerEmail;

    [Fact]
    public void AnEmailAddressSignsInToTheSameAccountOnEveryDevice()
    {
        var account = SignInWith(Email);
        Assert.Equal(["address", "new account", "code"], Player.ShownPrompts);

        StartGameOnNewDevice();
        // The prompts accumulate over sign-ins. Without clearing them, the second list would still
        // begin with the three prompts of the first device.
        Player.ShownPrompts.Clear();
        Player.EntersWrongCodeFirst = true;
        Assert.Equal(GetPlayerId(account), GetPlayerId(SignInWith(Email)));
        // The missing "new account" prompt shows that the address led to the existing account. The
        // wrong code does not add a second "code" entry. It only appears in Player.Errors.
        Assert.Equal(["address", "code"], Player.ShownPrompts);
        Assert.Equal([IdentityError.AuthenticationCodeInvalid], Player.Errors);
    }

    /// <summary>Signing in does not wait until the choice has been sent.</summary>
    [Fact]
    public void TheChoiceAboutMarketingEmailReachesTheServer()
    {
        SignInWith(Email);
        var messaging = new MessagingService(Services, new DeviceInfoDefault());
        // A failed request and a status without consent both count as "not yet", so polling
        // continues. SpinUntil returns false after WaitTimeout, which fails the assertion instead
        // of blocking the test. The player's preset choice has to be consent, since this test does
        // not set one.
        var isOptedIn = SpinWait.SpinUntil(
            () => Await(messaging.GetOptInStatusV2()) is { IsSuccessful: true, SuccessValue.OptIn: true }, WaitTimeout);
        Assert.True(isOptedIn);
    }

    /// <summary>
    /// The params array collects the remaining values of InlineData. Yes expects [true], while No
    /// and NoChoice expect an empty array: a refusal is not sent as false, nothing is sent at all.
    /// </summary>
    [Theory]
    [InlineData(OptInChoice.Yes, true)]
    [InlineData(OptInChoice.No)]
    [InlineData(OptInChoice.NoChoice)]
    public void MarketingEmailRequiresConsent(OptInChoice choice, params bool[] expectedChoices)
    {
        Player.MarketingChoice = choice;
        SignInWith(Email);
        Assert.Equal(expectedChoices, SentMarketingChoices);
    }

    [Fact]
    public void CancellingTheAddressPromptDoesNotSignIn()
    {
        // A null address makes the player cancel the first prompt, so the error belongs to the
        // Login category.
        Player.EmailAddress = null;
        ExpectIdentityError(
            IdentityError.Canceled, IdentityErrorCategory.Login, LoginFlow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Null(LoginFlow.Account);
    }

    [Fact]
    public void AnInvalidAddressDoesNotSignIn()
    {
        Player.EmailAddress = "ada";
        ExpectIdentityError(
            IdentityError.EmailAddressInvalid, IdentityErrorCategory.Login, LoginFlow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Null(LoginFlow.Account);
    }

    [Fact]
    public void RejectingANewAccountDoesNotSignIn()
    {
        // The player has already entered a valid address here and only declines the next question.
        // The cancellation is therefore reported for AccountCreation, not for Login.
        Player.ConfirmsNewAccount = false;
        ExpectIdentityError(
            IdentityError.Canceled, IdentityErrorCategory.AccountCreation, LoginFlow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Null(LoginFlow.Account);
    }

    [Fact]
    public void AnEmailAddressCanBeVerifiedLater()
    {
        // The same cancelled prompt has two outcomes: sign-in succeeds with an unverified address,
        // but a verification started on its own fails with Canceled.
        Player.CancelsCodePrompt = true;
        Assert.False(SignInWith(Email).UserAccount!.Email!.Verified);
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.EmailVerification, LoginFlow.InitiateEmailVerification());

        Player.CancelsCodePrompt = false;
        Assert.True(ExpectAccount(LoginFlow.InitiateEmailVerification()).UserAccount!.Email!.Verified);
        ExpectIdentityError(IdentityError.AlreadyVerified, IdentityErrorCategory.EmailVerification, LoginFlow.InitiateEmailVerification());
    }

    [Fact]
    public void AnEmailAddressCanBeChanged()
    {
        SignInWith(Email);
        // The new address must be set after the sign-in and before the update, because the update
        // prompts for it.
        Player.EmailAddress = "ada@new.example";
        Assert.Equal("ada@new.example", ExpectAccount(LoginFlow.InitiateEmailUpdate()).UserAccount!.Email!.Id);
    }

    [Fact]
    public void AnEmailAddressCanBeAttributedOnce()
    {
        SignInWith(Email);
        Assert.Equal(EmailAttributionState.VerifiedNotAttributed, LoginFlow.GetEmailAttributionState());

        ExpectAccount(LoginFlow.AttributeEmail());
        Assert.Equal(EmailAttributionState.AttributedAndVerified, LoginFlow.GetEmailAttributionState());
        ExpectIdentityError(IdentityError.EmailAlreadyAttributed, IdentityErrorCategory.EmailAttribution, LoginFlow.AttributeEmail());
    }

    [Fact]
    public void ANewAddressCanBeEnteredDuringTheAttribution()
    {
        SignInWith(Email);
        // The attribution asks for an address itself. Entering a different one than at sign-in
        // also changes the address of the account.
        Player.EmailAddress = "ada@new.example";
        Assert.Equal("ada@new.example", ExpectAccount(LoginFlow.AttributeEmail()).UserAccount!.Email!.Id);
        Assert.Equal(EmailAttributionState.AttributedAndVerified, LoginFlow.GetEmailAttributionState());
    }

    [Fact]
    public void ADeletedAccountIsSignedOutEvenWithAnAttributedAddress()
    {
        SignInWith(Email);
        ExpectAccount(LoginFlow.AttributeEmail());
        // The fault applies once, so it has to be added after the sign-in and the attribution.
        // Otherwise one of their requests would use it up before the refresh.
        Backend.Faults.Add(new Fault(FaultKind.Gone) { Times = 1 });
        ExpectIdentityError(IdentityError.AccountNotFound, IdentityErrorCategory.Login, LoginFlow.RefreshLogin());
        Assert.Null(LoginFlow.Account);
        Assert.Null(Services.Session);
    }

    [Fact]
    public void AnEmailAddressCanBeAttachedToAnAccount()
    {
        var playerId = GetPlayerId(SignInAutomatically());
        Player.CancelsCodePrompt = true;
        // Attaching needs the code, unlike signing in, so cancelling the prompt fails the whole
        // operation. The second attempt shows that it can be repeated afterwards.
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Attach, LoginFlow.Attach(Email));

        Player.CancelsCodePrompt = false;
        var account = ExpectAccount(LoginFlow.Attach(Email));
        // An unchanged player ID shows that the address was added to the current account and that
        // the player was not switched to another one.
        Assert.Equal(playerId, GetPlayerId(account));
        Assert.Equal(PlayerEmail, account.UserAccount!.Email!.Id);
        Assert.True(account.UserAccount.Email.Verified);
    }

    [Fact]
    public void ACaptchaIsShownOnce()
    {
        Backend.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        Player.SecurityMethod = SecurityMethodChoice.Captcha;
        SignInWith(Email);
        Assert.Equal(["address", "security challenge", "captcha", "new account", "code"], Player.ShownPrompts);
    }

    [Fact]
    public void AVerificationLinkNeedsNoCodePrompt()
    {
        Backend.Faults.Add(new Fault(FaultKind.Link));
        SignInWith(Email);
        Assert.DoesNotContain("code", Player.ShownPrompts);
        // The absence of a code prompt would also fit a skipped verification. The recorded step
        // shows that the link completed it.
        Assert.Contains("Link OptionalVerification Success", StepRecorder.Steps);
    }
}
