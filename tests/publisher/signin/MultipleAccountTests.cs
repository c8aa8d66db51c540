using Backend;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests signing in and out for players with several logins, accounts or devices.</summary>
public class MultipleAccountTests : SignInTestBase
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;

    private readonly SimulatedLoginChannel _loginChannel;

    public MultipleAccountTests()
    {
        _loginChannel = new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin());
        Channels.Add(_loginChannel);
        RestartGame();
    }

    [Theory]
    [InlineData(RecoveryChoice.Recover)]
    [InlineData(RecoveryChoice.Cancel)]
    [InlineData(RecoveryChoice.AttachConflictPassthrough)]
    public void AttachingALoginOfAnotherAccountLetsThePlayerChoose(RecoveryChoice choice)
    {
        var (other, mine) = CreateTwoAccounts();
        Player.AccountChoice = choice;
        var attachTask = Flow.Attach(Facebook);
        switch (choice)
        {
            case RecoveryChoice.Recover:
                Assert.Equal(other, GetPlayerId(ExpectAccount(attachTask)));
                Assert.Equal([(other, mine)], Player.AccountChanges);
                Assert.Equal(other, GetPlayerId(Assert.Single(AccountStore.GetAccounts()!)));

                break;

            case RecoveryChoice.Cancel:
                ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Attach, attachTask);
                Assert.Equal(mine, GetPlayerId(Flow.Account));
                Assert.Equal(1, _loginChannel.LogoutCount);

                break;

            default:
                ExpectIdentityError(IdentityError.AttachConflict, IdentityErrorCategory.Attach, attachTask);
                Assert.Equal(mine, GetPlayerId(Flow.Account));
                Assert.Equal(0, _loginChannel.LogoutCount);

                break;
        }

        Assert.Contains($"account {other}", Player.ShownPrompts);
    }

    [Fact]
    public void ALateChoiceDoesNotReplaceANewerAccount()
    {
        var (_, mine) = CreateTwoAccounts();
        Player.DuringPrompt = Flow.CreateAnonymousAccount;
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Attach, Flow.Attach(Facebook));
        Assert.Equal([mine, GetPlayerId(Flow.Account)], AccountStore.GetAccounts()!.Select(GetPlayerId));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("\"The login is taken.\"")]
    [InlineData("{\"game_account_id\":7}")]
    [InlineData("[7]")]
    [InlineData("\"すでに使われています。\"")]
    public void AnAttachConflictIsReportedWithAnyErrorDetail(string detail)
    {
        ExpectAccount(Flow.CreateAnonymousAccount());
        Player.AccountChoice = RecoveryChoice.AttachConflictPassthrough;
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "account/attach",
            Status = 409,
            Body = $$"""{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":{{detail}} } }""",
        });
        ExpectIdentityError(IdentityError.AttachConflict, IdentityErrorCategory.Attach, Flow.Attach(Facebook));
    }

    [Theory]
    [InlineData(FaultKind.Refusing, "recover")]
    [InlineData(FaultKind.Lost, "recover")]
    [InlineData(FaultKind.Refusing, "recover", "token/refresh")]
    public void AFailedAccountSwitchKeepsTheCurrentAccount(FaultKind fault, params string[] addresses)
    {
        var (_, mine) = CreateTwoAccounts();
        Array.ForEach(addresses, address => Backend.Faults.Add(new Fault(fault) { Address = address }));
        Assert.False(Await(Flow.Attach(Facebook)).IsSuccessful);
        Assert.Equal(mine, GetPlayerId(Flow.Account));
        Assert.Equal(mine, Services.Session!.PlayerId.Value);

        Backend.Faults.Clear();
        Assert.Equal(mine, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
    }

    [Fact]
    public void ALoginCanBeAttachedOnceAndDetached()
    {
        var account = ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        ExpectIdentityError(
            IdentityError.LoginNotAvailable, IdentityErrorCategory.Login, Flow.LoginWith(AuthenticationMethod.QuenzaSso, true));
        Assert.NotNull(ExpectAccount(Flow.Attach(Facebook)).UserAccount!.Facebook);
        Assert.Equal(GetPlayerId(account), GetPlayerId(ExpectAccount(Flow.Attach(Facebook))));
        Assert.Null(ExpectAccount(Flow.Detach(Facebook)).UserAccount?.Facebook);
        ExpectIdentityError(IdentityError.ChannelNotConfigured, IdentityErrorCategory.Attach, Flow.Attach(AuthenticationMethod.Steam));
    }

    [Fact]
    public void SigningOutOnAllDevicesEndsOtherSessions()
    {
        var otherDeviceAccount = ExpectAccount(Flow.LoginWith(Facebook, createGameAccountIfNotFound: true));
        var account = ExpectAccount(StartGameOnNewDevice().LoginWith(Facebook, createGameAccountIfNotFound: true));
        Player.AccountChanges.Clear();
        Assert.True(Await(Flow.Logout(allDevices: true)).IsSuccessful);

        Assert.Equal([(null, GetPlayerId(account))], Player.AccountChanges);
        Assert.Empty(AccountStore.GetAccounts()!);
        Assert.Equal(1, _loginChannel.LogoutCount);
        Assert.Null(Services.Session);
        ExpectIdentityError(IdentityError.NotLoggedIn, IdentityErrorCategory.Logout, Flow.Logout(allDevices: false));

        Services.SetSession(AuthenticationFlowUtils.ToUserSession(otherDeviceAccount));
        var messages = new MessagingService(Services, new DeviceInfoDefault());

        // Signing out does not wait for the server, which ends the other sessions a little later.
        Assert.True(SpinWait.SpinUntil(() => !Await(messages.GetOptInStatusV2()).IsSuccessful, TimeSpan.FromSeconds(20)));
    }

    [Fact]
    public void SigningOutDeletesTheTokenForOtherApps()
    {
        Player.EmailAddress = PlayerEmail;
        ExpectAccount(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, createGameAccountIfNotFound: true));
        var sharedTokens = new SsoTokenStorePreferences(StoredPreferences, AppId);
        Assert.Single(sharedTokens.Get()!);
        Assert.True(Await(Flow.Logout(allDevices: false)).IsSuccessful);
        Assert.Empty(sharedTokens.Get()!);
    }

    [Fact]
    public void AnImpersonationEndsAtTheNextStart()
    {
        var (otherAccount, ownPlayerId) = ImpersonateAnotherPlayer();
        Assert.Equal(GetPlayerId(otherAccount), GetPlayerId(ExpectAccount(Flow.FetchAccountDetails(otherAccount.InstallCredentials))));
        Assert.NotNull(Flow.Account!.UserAccount?.Facebook);
        Assert.Equal([ownPlayerId], AccountStore.GetAccounts()!.Select(GetPlayerId));
        Assert.Equal(ownPlayerId, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
    }

    [Fact]
    public void AnAccountCreatedDuringAnImpersonationIsKept()
    {
        ImpersonateAnotherPlayer();
        var next = GetPlayerId(ExpectAccount(Flow.CreateAnonymousAccount()));
        Assert.Equal(next, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
    }

    [Fact]
    public void ANewAccountStaysSignedInDuringAPendingSignOut()
    {
        ExpectAccount(Flow.LoginWith(Facebook, createGameAccountIfNotFound: true));
        var networkLogout = new TaskCompletionSource();
        _loginChannel.LogoutCompletion = networkLogout.Task;
        var logout = Flow.Logout(allDevices: false);
        var next = GetPlayerId(ExpectAccount(Flow.CreateAnonymousAccount()));
        networkLogout.SetResult();

        Assert.True(Await(logout).IsSuccessful);
        Assert.Equal(next, GetPlayerId(Flow.Account));
        Assert.Equal(next, Services.Session!.PlayerId.Value);
        Assert.Equal(next, GetPlayerId(Assert.Single(AccountStore.GetAccounts()!)));
    }

    [Theory]
    [InlineData("create")]
    [InlineData("refresh")]
    [InlineData("recover")]
    [InlineData("attach")]
    public void SolvingASecurityChallengeRepeatsTheRequest(string operation)
    {
        Player.EmailAddress = PlayerEmail;
        ExpectAccount(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, createGameAccountIfNotFound: true));
        Player.ShownPrompts.Clear();
        Player.SecurityMethod = operation == "create" ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        if (operation == "recover")
        {
            ExpectAccount(Flow.Attach(Facebook));
            StartGameOnNewDevice();
        }
        else if (operation == "create")
        {
            StartGameOnNewDevice();
        }

        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        ExpectAccount(operation switch
        {
            "refresh" => RestartGame().Login(frictionlessRecoveryEnabled: true),
            "attach" => Flow.Attach(Facebook),
            _ => Flow.LoginWith(Facebook, createGameAccountIfNotFound: true),
        });
        Assert.Contains("security challenge", Player.ShownPrompts);
    }

    /// <summary>Creates an account, then impersonates its player from another account on a new device.</summary>
    private (AccountDetails Other, long Own) ImpersonateAnotherPlayer()
    {
        var otherAccount = ExpectAccount(Flow.LoginWith(Facebook, createGameAccountIfNotFound: true));
        StartGameOnNewDevice();
        var ownPlayerId = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: false)));
        ExpectAccount(Flow.ImpersonateAccount(new AccountImpersonated(otherAccount.GameAccount!, otherAccount.QisToken!)));
        return (otherAccount, ownPlayerId);
    }

    /// <summary>Creates an account with a network login, then an anonymous account on a new device.</summary>
    private (long Other, long Mine) CreateTwoAccounts()
    {
        var other = GetPlayerId(ExpectAccount(Flow.LoginWith(Facebook, createGameAccountIfNotFound: true)));
        StartGameOnNewDevice();
        var ownPlayerId = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: false)));
        Player.AccountChanges.Clear();
        return (other, ownPlayerId);
    }
}
