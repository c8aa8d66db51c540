/*
 * Exercises attaching, detaching, switching, impersonating and signing out when a player has more
 * than one login, account or device. Many tests start from a helper that signs in with Facebook,
 * moves to a new device and signs in there automatically, which leaves two players of whom the
 * first owns the Facebook login. Choices set on `Player` beforehand answer the conflict prompts,
 * while faults queued on the backend refuse requests or demand a challenge. The outcome is then
 * compared across the flow, the account store and the session, in several tests after a restart as
 * well.
 */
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

    /// <summary>
    /// Kept in a field because tests count its logouts, delay them, or mark the player as still
    /// signed in to the network.
    /// </summary>
    private readonly SimulatedLoginChannel _loginChannel;

    public MultipleAccountTests()
    {
        _loginChannel = new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin());
        Channels.Add(_loginChannel);
        Player.EmailAddress = PlayerEmail;
        // Comes last, so that the game starts with the channel and the e-mail address already in
        // place.
        RestartGame();
    }

    [Fact]
    public void APlayerCanSwitchToTheAccountOfALogin()
    {
        var (otherPlayerId, ownPlayerId) = CreateTwoAccounts();
        Player.AccountChoice = RecoveryChoice.Recover;
        Assert.Equal(otherPlayerId, GetPlayerId(ExpectAccount(LoginFlow.Attach(Facebook))));
        Assert.Equal([$"account {otherPlayerId}"], Player.ShownPrompts);
        // Each entry holds the new player ID first and the previous one second. The helper cleared
        // earlier entries, so exactly one switch must be left here.
        Assert.Equal([(otherPlayerId, ownPlayerId)], Player.AccountChanges);
        Assert.Equal(otherPlayerId, GetPlayerId(Assert.Single(AccountStore.GetAccounts()!)));
        // The anonymous player who was given up is remembered as deleted, with the ID stored as
        // text.
        Assert.Equal([$"{ownPlayerId}"], AccountStore.GetDeletedAnonymousPlayerIds());
    }

    /// <summary>If the player cancels, they are signed out of the social network. If the game handles the conflict, they are not.</summary>
    [Theory]
    [InlineData(RecoveryChoice.Cancel, IdentityError.Canceled, 1)]
    [InlineData(RecoveryChoice.AttachConflictPassthrough, IdentityError.AttachConflict, 0)]
    public void APlayerCanKeepTheirAccountIfALoginBelongsToAnother(
        RecoveryChoice choice, IdentityError expectedError, int expectedLogoutCount)
    {
        var (otherPlayerId, ownPlayerId) = CreateTwoAccounts();
        Player.AccountChoice = choice;
        // Both choices leave the player on their own account. They differ in the error that the
        // game sees and in whether the channel is signed out: once after a cancellation, not at
        // all when the conflict is passed through.
        ExpectIdentityError(expectedError, IdentityErrorCategory.Attach, LoginFlow.Attach(Facebook));
        Assert.Equal([$"account {otherPlayerId}"], Player.ShownPrompts);
        Assert.Equal(ownPlayerId, GetPlayerId(LoginFlow.Account));
        Assert.Equal(expectedLogoutCount, _loginChannel.LogoutCount);
    }

    /// <summary>A new account is created while the player still decides whether to switch to another account.</summary>
    [Fact]
    public void ALateChoiceDoesNotReplaceANewerAccount()
    {
        var (_, ownPlayerId) = CreateTwoAccounts();
        // Runs while the conflict prompt is open. When the choice arrives, the current account is
        // no longer the one that the attach started from, so the attach must end as cancelled.
        Player.DuringPrompt = LoginFlow.CreateAnonymousAccount;
        ExpectIdentityError(IdentityError.Canceled, IdentityErrorCategory.Attach, LoginFlow.Attach(Facebook));
        var newPlayerId = GetPlayerId(LoginFlow.Account);
        // The player's first account and the newer one are both stored, in this order. The owner
        // of the Facebook login is missing, because no switch took place.
        Assert.Equal([ownPlayerId, newPlayerId], AccountStore.GetAccounts()!.Select(GetPlayerId));
    }

    /// <summary>
    /// Each value is inserted into the response as raw JSON, which is why the sentences carry their
    /// own quotation marks. The detail can thus be null, a text, an object or an array, and the
    /// conflict must be recognized each time.
    /// </summary>
    [Theory]
    [InlineData("null")]
    [InlineData("\"The login is taken.\"")]
    [InlineData("{\"game_account_id\":7}")]
    [InlineData("[7]")]
    [InlineData("\"すでに使われています。\"")]
    public void AnAttachConflictIsReportedWithAnyErrorDetail(string detail)
    {
        ExpectAccount(LoginFlow.CreateAnonymousAccount());
        Player.AccountChoice = RecoveryChoice.AttachConflictPassthrough;
        // The fault is tied to the attach request by its address. The spaces after the inserted
        // detail are needed, because closing braces directly behind it would be read as part of
        // the interpolation.
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "account/attach",
            Status = 409,
            Body = $$"""{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":{{detail}} } }""",
        });
        ExpectIdentityError(IdentityError.AttachConflict, IdentityErrorCategory.Attach, LoginFlow.Attach(Facebook));
    }

    /// <summary>
    /// The values after the fault kind fill the `failingRequests` array. The last row also makes
    /// the token refresh fail, so the flow cannot rely on a refresh to return to the old account.
    /// </summary>
    [Theory]
    [InlineData(FaultKind.Refusing, "recover")]
    [InlineData(FaultKind.Lost, "recover")]
    [InlineData(FaultKind.Refusing, "recover", "token/refresh")]
    public void AFailedAccountSwitchKeepsTheCurrentAccount(FaultKind faultKind, params string[] failingRequests)
    {
        var (_, ownPlayerId) = CreateTwoAccounts();
        foreach (var request in failingRequests)
        {
            // Queued after both accounts exist, so that the setup itself is not disturbed.
            Backend.Faults.Add(new Fault(faultKind) { Address = request });
        }

        Assert.False(Await(LoginFlow.Attach(Facebook)).IsSuccessful);
        Assert.Equal(ownPlayerId, GetPlayerId(LoginFlow.Account));
        // Checks the session separately from the flow, because a switch that breaks off halfway
        // could leave the two with different players.
        Assert.Equal(ownPlayerId, Services.Session!.PlayerId.Value);
        // The own player must not be marked as deleted until a switch has succeeded.
        Assert.Empty(AccountStore.GetDeletedAnonymousPlayerIds());

        // The restart needs a working backend. It shows that the stored account, and not just the
        // one in memory, survived the failed switch.
        Backend.Faults.Clear();
        Assert.Equal(ownPlayerId, GetPlayerId(RestartGameAndSignIn()));
    }

    [Fact]
    public void ALoginCanBeAttachedAndDetached()
    {
        var playerId = GetPlayerId(SignInAutomatically());
        Assert.NotNull(ExpectAccount(LoginFlow.Attach(Facebook)).UserAccount!.Facebook);

        // Attaching the same login again has no effect.
        Assert.Equal(playerId, GetPlayerId(ExpectAccount(LoginFlow.Attach(Facebook))));
        // Without its login the account may have no user account at all, hence the conditional
        // access.
        Assert.Null(ExpectAccount(LoginFlow.Detach(Facebook)).UserAccount?.Facebook);
    }

    /// <summary>The player is still signed in to the social network.</summary>
    [Fact]
    public void ADetachedLoginIsNotUsedAutomatically()
    {
        SignInAutomatically();
        ExpectAccount(LoginFlow.Attach(Facebook));
        // Makes the network login available for the automatic sign-in at the end. That sign-in
        // must yield an anonymous account, which shows that the detached login was passed over.
        _loginChannel.IsSignedIn = true;
        ExpectAccount(LoginFlow.Detach(Facebook));
        Assert.True(Await(LoginFlow.Logout(allDevices: false)).IsSuccessful);
        Assert.True(SignInAutomatically().IsAnonymous);
    }

    [Fact]
    public void AnUnavailableLoginIsAnError()
    {
        SignInAutomatically();
        // No channel for Steam was registered, which is a different error from a known method that
        // has no login to offer. In the second case, even permission to create an account must not
        // turn the missing login into a new one.
        ExpectIdentityError(IdentityError.ChannelNotConfigured, IdentityErrorCategory.Attach, LoginFlow.Attach(AuthenticationMethod.Steam));
        ExpectIdentityError(
            IdentityError.LoginNotAvailable,
            IdentityErrorCategory.Login,
            LoginFlow.LoginWith(AuthenticationMethod.QuenzaSso, createGameAccountIfNotFound: true));
    }

    [Fact]
    public void SigningOutDeletesTheAccountFromTheDevice()
    {
        var playerId = GetPlayerId(SignInWith(Facebook));
        // Drops the change caused by signing in, so that the list below holds the sign-out alone.
        // A null as the new ID there means that nobody is signed in.
        Player.AccountChanges.Clear();
        Assert.True(Await(LoginFlow.Logout(allDevices: true)).IsSuccessful);
        Assert.Equal([(null, playerId)], Player.AccountChanges);
        Assert.Empty(AccountStore.GetAccounts()!);
        Assert.Equal(1, _loginChannel.LogoutCount);
        Assert.Null(Services.Session);
        ExpectIdentityError(IdentityError.NotLoggedIn, IdentityErrorCategory.Logout, LoginFlow.Logout(allDevices: false));
    }

    [Fact]
    public void SigningOutOnAllDevicesEndsOtherSessions()
    {
        var otherDeviceAccount = SignInWith(Facebook);
        StartGameOnNewDevice();
        SignInWith(Facebook);
        Assert.True(Await(LoginFlow.Logout(allDevices: true)).IsSuccessful);

        // Signing out does not wait for the server, which ends the other sessions a little later.
        Services.SetSession(AuthenticationFlowUtils.ToUserSession(otherDeviceAccount));
        var messaging = new MessagingService(Services, new DeviceInfoDefault());
        // Repeats an ordinary request until the server rejects it. If the session is still
        // accepted when the timeout expires, `SpinUntil` returns false and the test fails.
        Assert.True(SpinWait.SpinUntil(() => !Await(messaging.GetOptInStatusV2()).IsSuccessful, WaitTimeout));
    }

    [Fact]
    public void SigningOutDeletesTheTokenForOtherApps()
    {
        SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        // Opens the same preferences that the flow writes to. The single token found first gives
        // the later check for an empty list its meaning.
        var sharedTokens = new SsoTokenStorePreferences(StoredPreferences, AppId);
        Assert.Single(sharedTokens.Get()!);
        Assert.True(Await(LoginFlow.Logout(allDevices: false)).IsSuccessful);
        Assert.Empty(sharedTokens.Get()!);
    }

    [Fact]
    public void AnImpersonationEndsAtTheNextStart()
    {
        var (otherAccount, ownPlayerId) = ImpersonateAnotherPlayer();
        // Fetches the details with the other player's install credentials, to learn which player
        // the backend sees and whether the Facebook login is visible.
        var impersonatedAccount = ExpectAccount(LoginFlow.FetchAccountDetails(otherAccount.InstallCredentials));
        Assert.Equal(GetPlayerId(otherAccount), GetPlayerId(impersonatedAccount));
        Assert.NotNull(impersonatedAccount.UserAccount?.Facebook);

        // The other player's account is not stored.
        Assert.Equal([ownPlayerId], AccountStore.GetAccounts()!.Select(GetPlayerId));
        Assert.Equal(ownPlayerId, GetPlayerId(RestartGameAndSignIn()));
    }

    [Fact]
    public void AnAccountCreatedDuringAnImpersonationIsKept()
    {
        ImpersonateAnotherPlayer();
        var newPlayerId = GetPlayerId(ExpectAccount(LoginFlow.CreateAnonymousAccount()));
        // Unlike the impersonated account, the newly created one is stored, so the restart finds
        // it instead of the player's earlier account.
        Assert.Equal(newPlayerId, GetPlayerId(RestartGameAndSignIn()));
    }

    [Fact]
    public void ANewAccountStaysSignedInAfterAnEarlierSignOutCompletes()
    {
        SignInWith(Facebook);
        var networkLogout = new TaskCompletionSource();
        // Holds the channel's logout open until `SetResult` is called. The sign-out is therefore
        // started without waiting, and the new account is created while it is still pending.
        _loginChannel.LogoutCompletion = networkLogout.Task;
        var logout = LoginFlow.Logout(allDevices: false);
        var newPlayerId = GetPlayerId(ExpectAccount(LoginFlow.CreateAnonymousAccount()));
        networkLogout.SetResult();

        Assert.True(Await(logout).IsSuccessful);
        // The delayed end of the sign-out must clear neither the flow, the session nor the store,
        // since all three now belong to the newer player.
        Assert.Equal(newPlayerId, GetPlayerId(LoginFlow.Account));
        Assert.Equal(newPlayerId, Services.Session!.PlayerId.Value);
        Assert.Equal(newPlayerId, GetPlayerId(Assert.Single(AccountStore.GetAccounts()!)));
    }

    [Fact]
    public void CreatingAnAccountContinuesAfterACaptcha()
    {
        // A new account has no e-mail address that could prove the player's identity.
        Player.SecurityMethod = SecurityMethodChoice.Captcha;
        AssertContinuesAfterChallenge(() => SignInWith(Facebook));
    }

    [Fact]
    public void RefreshingATokenContinuesAfterASecurityChallenge()
    {
        SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        AssertContinuesAfterChallenge(() => RestartGameAndSignIn());
    }

    [Fact]
    public void RecoveringAnAccountContinuesAfterASecurityChallenge()
    {
        // The setup stays outside the lambda, because the single challenge goes to the first
        // request after it is queued. Here that has to be a request of the sign-in on the new
        // device.
        SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        ExpectAccount(LoginFlow.Attach(Facebook));
        StartGameOnNewDevice();
        AssertContinuesAfterChallenge(() => SignInWith(Facebook));
    }

    [Fact]
    public void AttachingALoginContinuesAfterASecurityChallenge()
    {
        SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        AssertContinuesAfterChallenge(() => ExpectAccount(LoginFlow.Attach(Facebook)));
    }

    /// <summary>Responds to the first request of an operation with a security challenge. The operation must still succeed.</summary>
    private void AssertContinuesAfterChallenge(Action runOperation)
    {
        // Removes prompts from the setup, so that the final check cannot be met by an earlier
        // challenge.
        Player.ShownPrompts.Clear();
        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        runOperation();
        Assert.Contains("security challenge", Player.ShownPrompts);
    }

    /// <summary>Creates an account, then impersonates its player from another account on a new device.</summary>
    private (AccountDetails OtherAccount, long OwnPlayerId) ImpersonateAnotherPlayer()
    {
        var otherAccount = SignInWith(Facebook);
        StartGameOnNewDevice();
        var ownPlayerId = GetPlayerId(SignInAutomatically());
        // The impersonation starts on top of the player's own sign-in, using the game account and
        // token of the other player. The own ID is returned so that tests can check which account
        // comes back.
        ExpectAccount(LoginFlow.ImpersonateAccount(new AccountImpersonated(otherAccount.GameAccount!, otherAccount.QisToken!)));
        return (otherAccount, ownPlayerId);
    }

    /// <summary>Creates an account with a network login, then an anonymous account on a new device.</summary>
    private (long OtherPlayerId, long OwnPlayerId) CreateTwoAccounts()
    {
        // The order decides who owns the login: the Facebook account is created first, and the
        // second player then starts on a device that does not know it.
        var otherPlayerId = GetPlayerId(SignInWith(Facebook));
        StartGameOnNewDevice();
        var ownPlayerId = GetPlayerId(SignInAutomatically());
        Player.AccountChanges.Clear();
        return (otherPlayerId, ownPlayerId);
    }
}
