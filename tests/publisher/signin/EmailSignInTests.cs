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
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    public EmailSignInTests() => Player.EmailAddress = PlayerEmail;

    [Fact]
    public void AnEmailAddressSignsInToTheSameAccountOnEveryDevice()
    {
        var account = ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Equal(["address", "new account", "code"], Player.ShownPrompts);

        var messages = new MessagingService(Services, new DeviceInfoDefault());
        Assert.True(SpinWait.SpinUntil(
            () => Await(messages.GetOptInStatusV2()) is { IsSuccessful: true, SuccessValue.OptIn: true }, TimeSpan.FromSeconds(20)));

        StartGameOnNewDevice();
        Player.ShownPrompts.Clear();
        Player.EntersWrongCodeFirst = true;
        Assert.Equal(GetPlayerId(account), GetPlayerId(ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true))));
        Assert.Equal(["address", "code"], Player.ShownPrompts);
        Assert.Equal([IdentityError.AuthenticationCodeInvalid], Player.Errors);
    }

    [Theory]
    [InlineData(OptInChoice.Yes, true)]
    [InlineData(OptInChoice.No)]
    [InlineData(OptInChoice.NoChoice)]
    public void MarketingEmailRequiresConsent(OptInChoice choice, params bool[] expectedChoices)
    {
        Player.MarketingChoice = choice;
        ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Equal(expectedChoices, SentMarketingChoices);
    }

    [Fact]
    public void CancellingAPromptDoesNotSignIn()
    {
        Player.EmailAddress = null;
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Login, Flow.LoginWith(Email, createGameAccountIfNotFound: true));

        Player.EmailAddress = PlayerEmail;
        Player.ConfirmsNewAccount = false;
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.AccountCreation, Flow.LoginWith(Email, true));

        Player.EmailAddress = "ada";
        ExpectIdentityError(IdentityError.EmailAddressInvalid, IdentityErrorCategory.Login, Flow.LoginWith(Email, true));
        Assert.Null(Flow.Account);
    }

    [Fact]
    public void AnEmailAddressCanBeVerifiedChangedAndAttributed()
    {
        Player.CancelsCodePrompt = true;
        Assert.False(ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true)).UserAccount!.Email!.Verified);
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.EmailVerification, Flow.InitiateEmailVerification());

        Player.CancelsCodePrompt = false;
        Assert.True(ExpectAccount(Flow.InitiateEmailVerification()).UserAccount!.Email!.Verified);
        ExpectIdentityError(IdentityError.AlreadyVerified, IdentityErrorCategory.EmailVerification, Flow.InitiateEmailVerification());

        Player.EmailAddress = "ada@new.example";
        Assert.Equal("ada@new.example", ExpectAccount(Flow.InitiateEmailUpdate()).UserAccount!.Email!.Id);

        Assert.Equal(EmailAttributionState.VerifiedNotAttributed, Flow.GetEmailAttributionState());

        ExpectAccount(Flow.AttributeEmail());
        Assert.Equal(EmailAttributionState.AttributedAndVerified, Flow.GetEmailAttributionState());
        ExpectIdentityError(IdentityError.EmailAlreadyAttributed, IdentityErrorCategory.EmailAttribution, Flow.AttributeEmail());
    }

    [Fact]
    public void ADeletedAccountIsSignedOutEvenWithAnAttributedAddress()
    {
        ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true));
        ExpectAccount(Flow.AttributeEmail());
        Backend.Faults.Add(new Fault(FaultKind.Gone) { Times = 1 });
        ExpectIdentityError(IdentityError.AccountNotFound, IdentityErrorCategory.Login, Flow.RefreshLogin());
        Assert.Null(Flow.Account);
        Assert.Null(Services.Session);
    }

    [Fact]
    public void AnEmailAddressCanBeAttachedToAnAccount()
    {
        var account = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true)));
        Player.CancelsCodePrompt = true;
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Attach, Flow.Attach(Email));

        Player.CancelsCodePrompt = false;
        var attached = ExpectAccount(Flow.Attach(Email));
        Assert.Equal(account, GetPlayerId(attached));
        Assert.Equal(PlayerEmail, attached.UserAccount!.Email!.Id);
        Assert.True(attached.UserAccount.Email.Verified);
    }

    [Fact]
    public void ACaptchaIsShownOnce()
    {
        Backend.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        Player.SecurityMethod = SecurityMethodChoice.Captcha;
        ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.Equal(["address", "security challenge", "captcha", "new account", "code"], Player.ShownPrompts);
    }

    [Fact]
    public void AVerificationLinkNeedsNoCodePrompt()
    {
        Backend.Faults.Add(new Fault(FaultKind.Link));
        ExpectAccount(Flow.LoginWith(Email, createGameAccountIfNotFound: true));
        Assert.DoesNotContain("code", Player.ShownPrompts);
        Assert.Contains("Link OptionalVerification Success", StepRecorder.Steps);
    }
}
