/*
 * Follows players with an e-mail address through Flow, from the first sign-in to verification,
 * change, attribution and attachment. Player holds the scripted answers and records the questions
 * in Asked, while World takes the faults that the servers should show. SignIn returns the account
 * of an operation, and WhyNot returns its error and category as a pair. Several tests chain
 * operations on one account, so the order of their steps matters: each step starts from the state
 * and the answers that the previous one left.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Players who are known by an e-mail address.</summary>
public class EmailTests : SignInBackendTest
{
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    /// <summary>
    /// xUnit creates an instance per test case, so changes to the address stay within one test.
    /// </summary>
    public EmailTests() => Player.Address = Ada;

    [Fact]
    public void AnAddressLeadsBackFromEveryDevice()
    {
        var account = SignIn(Flow.LoginWith(Email, true));
        Assert.Equal(["address", "new account", "code"], Player.Asked);
        var messages = new MessagingService(Services, new DeviceInfoDefault());
        // The choice may reach the server after the sign-in has ended, so the status is polled.
        // Failed requests only lead to another attempt, and after 20 seconds SpinUntil returns
        // false and the assertion fails.
        Assert.True(SpinWait.SpinUntil(
            () => Await(messages.GetOptInStatusV2()) is { IsSuccessful: true, SuccessValue.OptIn: true }, TimeSpan.FromSeconds(20)));

        StartElsewhere();
        // Asked keeps growing over sign-ins and would otherwise still contain the questions from
        // the first device.
        Player.Asked.Clear();
        Player.Mistypes = true;
        Assert.Equal(IdOf(account), IdOf(SignIn(Flow.LoginWith(Email, true))));
        // No "new account" question appears, because the address is already known. The mistyped
        // code is corrected within the same "code" question and shows up only in Refusals.
        Assert.Equal(["address", "code"], Player.Asked);
        Assert.Equal([IdentityError.AuthenticationCodeInvalid], Player.Refusals);
    }

    /// <summary>
    /// Values after the choice are gathered in the params array. Yes expects [true]; the other two
    /// expect an empty array, so a refusal sends nothing rather than false.
    /// </summary>
    [Theory]
    [InlineData(OptInChoice.Yes, true)]
    [InlineData(OptInChoice.No)]
    [InlineData(OptInChoice.NoChoice)]
    public void OnlyWhoSaysYesGetsLetters(OptInChoice choice, params bool[] wishes)
    {
        Player.Letters = choice;
        SignIn(Flow.LoginWith(Email, true));
        Assert.Equal(wishes, Wishes);
    }

    [Fact]
    public void WhoGivesUpIsNotSignedIn()
    {
        Player.Address = null;
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.Login), WhyNot(Flow.LoginWith(Email, true)));

        (Player.Address, Player.WantsAccount) = (Ada, false);
        // With a valid address the flow gets as far as the question about a new account, so
        // declining is reported for AccountCreation instead of Login.
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.AccountCreation), WhyNot(Flow.LoginWith(Email, true)));

        // WantsAccount is still false here. The expected error is nevertheless about the address,
        // which shows that the address is checked before the player is asked about a new account.
        Player.Address = "ada";
        Assert.Equal((IdentityError.EmailAddressInvalid, IdentityErrorCategory.Login), WhyNot(Flow.LoginWith(Email, true)));
        Assert.Null(Flow.Account);
    }

    [Fact]
    public void AnAddressIsVerifiedChangedAndClaimed()
    {
        // Giving up on the code leaves the address unverified but does not prevent the sign-in.
        // The verification below needs this unverified account.
        Player.GivesUpOnCodes = true;
        Assert.False(SignIn(Flow.LoginWith(Email, true)).UserAccount!.Email!.Verified);

        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.EmailVerification), WhyNot(Flow.InitiateEmailVerification()));
        Player.GivesUpOnCodes = false;
        Assert.True(SignIn(Flow.InitiateEmailVerification()).UserAccount!.Email!.Verified);
        Assert.Equal((IdentityError.AlreadyVerified, IdentityErrorCategory.EmailVerification), WhyNot(Flow.InitiateEmailVerification()));

        Player.Address = "ada@new.example";
        Assert.Equal("ada@new.example", SignIn(Flow.InitiateEmailUpdate()).UserAccount!.Email!.Id);

        // The changed address already counts as verified, because the player enters codes again
        // since the verification above.
        Assert.Equal(EmailAttributionState.VerifiedNotAttributed, Flow.GetEmailAttributionState());
        SignIn(Flow.AttributeEmail());
        Assert.Equal(EmailAttributionState.AttributedAndVerified, Flow.GetEmailAttributionState());
        Assert.Equal((IdentityError.EmailAlreadyAttributed, IdentityErrorCategory.EmailAttribution), WhyNot(Flow.AttributeEmail()));
    }

    [Fact]
    public void WhoseAccountIsGoneIsSignedOutWithAClaimedAddressToo()
    {
        SignIn(Flow.LoginWith(Email, true));
        SignIn(Flow.AttributeEmail());
        // Added only now, since the single fault would otherwise hit the sign-in or the
        // attribution instead of the refresh.
        World.Faults.Add(new Fault(FaultKind.Gone) { Times = 1 });
        Assert.Equal((IdentityError.AccountNotFound, IdentityErrorCategory.Login), WhyNot(Flow.RefreshLogin()));
        Assert.Null(Flow.Account);
        Assert.Null(Services.Session);
    }

    [Fact]
    public void AnAddressIsAddedToAnAccount()
    {
        var account = IdOf(SignIn(Flow.Login(true)));
        Player.GivesUpOnCodes = true;
        // A code is mandatory for attaching, so giving up fails the operation, whereas signing in
        // would have succeeded.
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.Attach), WhyNot(Flow.Attach(Email)));

        Player.GivesUpOnCodes = false;
        var attached = SignIn(Flow.Attach(Email));
        // The same ID as before shows that the address joined the existing account instead of
        // leading to another one.
        Assert.Equal((account, Ada, true), (IdOf(attached), attached.UserAccount!.Email!.Id, attached.UserAccount.Email.Verified));
    }

    [Fact]
    public void ACaptchaIsSolvedOnce()
    {
        World.Faults.Add(new Fault(FaultKind.Captcha) { Times = 1 });
        Player.Security = SecurityMethodChoice.Captcha;
        SignIn(Flow.LoginWith(Email, true));
        // The security question comes after the address and before the new account, and the
        // captcha is listed a single time.
        Assert.Equal(["address", "who he is", "captcha", "new account", "code"], Player.Asked);
    }

    [Fact]
    public void AMailedLinkNeedsNoAnswer()
    {
        World.Faults.Add(new Fault(FaultKind.Link));
        SignIn(Flow.LoginWith(Email, true));
        Assert.DoesNotContain("code", Player.Asked);
        // Checks that the link really completed the verification, since a skipped verification
        // would not ask for a code either.
        Assert.Contains("Link OptionalVerification Success", Funnel.Steps);
    }
}
