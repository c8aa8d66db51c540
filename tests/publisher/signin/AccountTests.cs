/*
 * Plays through sign-ins in which several logins, accounts or devices meet, against a simulated
 * backend and a simulated Facebook channel. A test usually prepares accounts through Flow, moves
 * to another device with StartElsewhere or restarts the game with Start, and then lets one
 * operation run into a conflict, a fault or a second operation. It then compares the places that
 * must agree on who is signed in: the flow, the session in Services and the stored accounts.
 * Player supplies the answers to questions and records what was asked and which changes were
 * reported.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Players with several logins, several accounts and several devices.</summary>
public class AccountTests : SignInBackendTest
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;

    /// <summary>
    /// Kept in a field because tests count its sign-outs and can hold a sign-out open.
    /// </summary>
    private readonly SimulatedLoginChannel _network;

    public AccountTests()
    {
        _network = new SimulatedLoginChannel(Facebook, () => SignInAt());
        Channels.Add(_network);
        Start();
    }

    [Theory]
    [InlineData(RecoveryChoice.Recover)]
    [InlineData(RecoveryChoice.Cancel)]
    [InlineData(RecoveryChoice.AttachConflictPassthrough)]
    public void APlayerWithTwoAccountsChooses(RecoveryChoice choice)
    {
        var (other, mine) = HaveTwoAccounts();
        Player.Choice = choice;
        var attaching = Flow.Attach(Facebook);
        switch (choice)
        {
            // The attach turns into a sign-in to the other account. The change is reported as the
            // new account followed by the old one, and the player's former account is no longer
            // stored.
            case RecoveryChoice.Recover:
                Assert.Equal(other, IdOf(SignIn(attaching)));
                Assert.Equal([(other, mine)], Player.Changes);
                Assert.Equal(other, IdOf(Assert.Single(Accounts.GetAccounts()!)));
                break;

            // The player keeps the account, but the channel was already signed in for the attempt
            // and has to be signed out once.
            case RecoveryChoice.Cancel:
                Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.Attach), WhyNot(attaching));
                Assert.Equal((mine, 1), (IdOf(Flow.Account), _network.Logouts));
                break;

            // The conflict is handed to the caller, who may still need the network login, so the
            // channel stays signed in.
            default:
                Assert.Equal((IdentityError.AttachConflict, IdentityErrorCategory.Attach), WhyNot(attaching));
                Assert.Equal((mine, 0), (IdOf(Flow.Account), _network.Logouts));
                break;
        }

        Assert.Contains($"account {other}", Player.Asked);
    }

    [Fact]
    public void AChoiceThatComesLateTakesNobodyElsesAccount()
    {
        var (_, mine) = HaveTwoAccounts();
        // A new anonymous account replaces the current one before the attach ends. The choice was
        // made for the earlier account, so the attach is canceled, and both the earlier and the
        // new account remain stored.
        Player.Meanwhile = Flow.CreateAnonymousAccount;
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.Attach), WhyNot(Flow.Attach(Facebook)));
        Assert.Equal([mine, IdOf(Flow.Account)], Accounts.GetAccounts()!.Select(IdOf));
    }

    /// <summary>
    /// The detail of a conflict may be null, text, an object or a list. The status and category
    /// alone must lead to the same error, whatever its form.
    /// </summary>
    [Theory]
    [InlineData("null")]
    [InlineData("\"The login is taken.\"")]
    [InlineData("{\"game_account_id\":7}")]
    [InlineData("[7]")]
    [InlineData("\"すでに使われています。\"")]
    public void AConflictIsToldWhoeverHasTheLogin(string detail)
    {
        SignIn(Flow.CreateAnonymousAccount());
        Player.Choice = RecoveryChoice.AttachConflictPassthrough;
        // In the body, the spaces between the closing braces keep them apart from the braces that
        // end the inserted detail.
        World.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "account/attach",
            Status = 409,
            Body = $$"""{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":{{detail}} } }""",
        });
        Assert.Equal((IdentityError.AttachConflict, IdentityErrorCategory.Attach), WhyNot(Flow.Attach(Facebook)));
    }

    [Theory]
    [InlineData(FaultKind.Refusing, "recover")]
    [InlineData(FaultKind.Lost, "recover")]
    [InlineData(FaultKind.Refusing, "recover", "token/refresh")]
    public void WhoCannotHaveTheOtherAccountKeepsHisOwn(FaultKind fault, params string[] addresses)
    {
        var (_, mine) = HaveTwoAccounts();
        Array.ForEach(addresses, address => World.Faults.Add(new Fault(fault) { Address = address }));
        Assert.False(Await(Flow.Attach(Facebook)).IsSuccessful);
        // The flow and the session are checked together, because a switch that fails halfway could
        // leave one of them on the other account.
        Assert.Equal((mine, mine), (IdOf(Flow.Account), Services.Session!.PlayerId.Value));
        // Without the faults the restarted game can reach the servers, so the next login shows
        // which account was really kept on the device.
        World.Faults.Clear();
        Assert.Equal(mine, IdOf(SignIn(Start().Login(true))));
    }

    [Fact]
    public void ALoginIsAddedOnceAndTakenOff()
    {
        var account = SignIn(Flow.Login(true));
        Assert.Equal((IdentityError.LoginNotAvailable, IdentityErrorCategory.Login), WhyNot(Flow.LoginWith(AuthenticationMethod.QuenzaSso, true)));
        Assert.NotNull(SignIn(Flow.Attach(Facebook)).UserAccount!.Facebook);
        // Attaching the same login a second time succeeds and leaves the player in the same
        // account, without a conflict.
        Assert.Equal(IdOf(account), IdOf(SignIn(Flow.Attach(Facebook))));
        Assert.Null(SignIn(Flow.Detach(Facebook)).UserAccount?.Facebook);
        Assert.Equal((IdentityError.ChannelNotConfigured, IdentityErrorCategory.Attach), WhyNot(Flow.Attach(AuthenticationMethod.Steam)));
    }

    [Fact]
    public void SigningOutEverywhereEndsTheOtherSessions()
    {
        // Both devices sign in with the same login and so hold two sessions of one account. The
        // first session is kept to be tried again after the sign-out.
        var elsewhere = SignIn(Flow.LoginWith(Facebook, true));
        var account = SignIn(StartElsewhere().LoginWith(Facebook, true));
        Player.Changes.Clear();
        Assert.True(Await(Flow.Logout(allDevices: true)).IsSuccessful);

        // Null as the new account means that nobody is signed in any more.
        Assert.Equal([(null, IdOf(account))], Player.Changes);
        Assert.Equal((0, 1), (Accounts.GetAccounts()!.Count, _network.Logouts));
        Assert.Null(Services.Session);
        Assert.Equal((IdentityError.NotLoggedIn, IdentityErrorCategory.Logout), WhyNot(Flow.Logout(false)));

        // Puts the session of the first device back by hand. Its requests may succeed for a while
        // after the sign-out, so the test repeats one for up to 20 seconds until it is refused.
        Services.SetSession(AuthenticationFlowUtils.ToUserSession(elsewhere));
        var messages = new MessagingService(Services, new DeviceInfoDefault());

        // Nobody who signs out waits until the servers have heard of it.
        Assert.True(SpinWait.SpinUntil(() => !Await(messages.GetOptInStatusV2()).IsSuccessful, TimeSpan.FromSeconds(20)));
    }

    [Fact]
    public void WhoSignsOutLeavesNothingForOtherApps()
    {
        Player.Address = Ada;
        SignIn(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true));
        // Opens a second store on the same preferences and app name, and thus sees what the flow
        // has shared.
        var shared = new SsoTokenStorePreferences(Stored, App);
        Assert.Single(shared.Get()!);
        Assert.True(Await(Flow.Logout(false)).IsSuccessful);
        Assert.Empty(shared.Get()!);
    }

    [Fact]
    public void WhoActsAsAnotherIsHimselfAtTheNextStart()
    {
        var (other, own) = ActAsAnother();
        Assert.Equal(IdOf(other), IdOf(SignIn(Flow.FetchAccountDetails(other.InstallCredentials))));
        Assert.NotNull(Flow.Account!.UserAccount?.Facebook);
        // The account acted as must not be stored, even after its details were fetched. Otherwise
        // the next start could sign in to it.
        Assert.Equal([own], Accounts.GetAccounts()!.Select(IdOf));
        Assert.Equal(own, IdOf(SignIn(Start().Login(true))));
    }

    [Fact]
    public void WhoSignsInHimselfWhileHeActsAsAnotherIsKept()
    {
        ActAsAnother();
        // Unlike acting as another, creating an account is a sign-in of the player's own, so it
        // must be stored and found by the next start.
        var next = IdOf(SignIn(Flow.CreateAnonymousAccount()));
        Assert.Equal(next, IdOf(SignIn(Start().Login(true))));
    }

    [Fact]
    public void WhoBeginsAnewWhileTheNetworkSignsHimOutStaysSignedIn()
    {
        SignIn(Flow.LoginWith(Facebook, true));
        var network = new TaskCompletionSource();
        // Keeps the sign-out from the network waiting until the source is completed. The logout is
        // therefore not awaited yet, and the new account is created in the middle of it.
        _network.SigningOut = network.Task;
        var signingOut = Flow.Logout(false);
        var next = IdOf(SignIn(Flow.CreateAnonymousAccount()));
        network.SetResult();

        Assert.True(Await(signingOut).IsSuccessful);
        // The logout finishes last, yet it may only clear the account it was started for, not the
        // one that came after it.
        Assert.Equal((next, next), (IdOf(Flow.Account), Services.Session!.PlayerId.Value));
        Assert.Equal(next, IdOf(Assert.Single(Accounts.GetAccounts()!)));
    }

    [Theory]
    [InlineData("create")]
    [InlineData("refresh")]
    [InlineData("recover")]
    [InlineData("attach")]
    public void AChallengeIsAnsweredAndTheRequestRepeated(string operation)
    {
        Player.Address = Ada;
        SignIn(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true));
        // Forgets the questions of the first sign-in, so that the check at the end can only be met
        // by the challenge.
        Player.Asked.Clear();
        Player.Security = operation == "create" ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        // Prepares which request the sign-in sends. For recover, the login is attached first, so
        // another device finds its account. For create, nobody has the login yet, so another
        // device has to make a new account. Refresh and attach go on with the account on this
        // device.
        if (operation == "recover")
        {
            SignIn(Flow.Attach(Facebook));
            StartElsewhere();
        }
        else if (operation == "create")
        {
            StartElsewhere();
        }

        // The challenge comes only once, so the repeated request can succeed, as SignIn demands.
        World.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        SignIn(operation switch
        {
            "refresh" => Start().Login(true),
            "attach" => Flow.Attach(Facebook),
            _ => Flow.LoginWith(Facebook, true),
        });
        Assert.Contains("who he is", Player.Asked);
    }

    /// <summary>Somebody with an account of his own acts as one whom only another device knows.</summary>
    private (AccountDetails Other, long Own) ActAsAnother()
    {
        var other = SignIn(Flow.LoginWith(Facebook, true));
        StartElsewhere();
        var own = IdOf(SignIn(Flow.Login(false)));
        // Only the game account and its token are handed over, while the installation on this
        // device remains the player's own.
        SignIn(Flow.ImpersonateAccount(new AccountImpersonated(other.GameAccount!, other.QisToken!)));
        return (other, own);
    }

    /// <summary>An account that is known by its login on the network, and then an anonymous one on another device.</summary>
    private (long Other, long Mine) HaveTwoAccounts()
    {
        var other = IdOf(SignIn(Flow.LoginWith(Facebook, true)));
        StartElsewhere();
        var mine = IdOf(SignIn(Flow.Login(false)));
        // Drops the changes reported while the two accounts were set up, so that tests see only
        // those of the operation they examine.
        Player.Changes.Clear();
        return (other, mine);
    }
}
