/*
 * Checks which account a restarted game signs in to, and when a stored account is kept, deleted or
 * replaced. RestartGame builds a new flow on the same stored preferences, while
 * StartGameOnNewDevice empties them first, so the difference between the two shows what was
 * remembered locally. Faults are added to Backend before the request they should affect. Those
 * with Times = 1 affect one request, after which the next sign-in shows what the failure left
 * behind.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests how the game finds the player's account when it starts.</summary>
public class StartupSignInTests : SignInTestBase
{
    /// <summary>
    /// Tests write damaged text straight to this key, so it must be the one that the token store
    /// reads.
    /// </summary>
    private const string SsoTokensKey = "quenza_sso_tokens_v2_" + AppId;

    [Fact]
    public void TheNextStartSignsInToTheSameAccount()
    {
        var account = SignInAutomatically();
        var playerId = GetPlayerId(account);
        Assert.True(account.IsAnonymous);
        Assert.Equal(playerId, Services.Session!.PlayerId.Value);
        Assert.Equal([(playerId, null)], Player.AccountChanges);

        // The recorder outlives the restart, so the steps of the first sign-in must be removed
        // before the whole list is compared.
        StepRecorder.Steps.Clear();
        Assert.Equal(playerId, GetPlayerId(RestartGameAndSignIn()));
        Assert.Equal(["GameAccount Refresh Submit", "GameAccount Refresh Success"], StepRecorder.Steps);
        Assert.Empty(Player.ShownPrompts);
    }

    [Fact]
    public void ASilentNetworkLoginRecoversItsAccount()
    {
        // IsSignedIn makes LoginFrictionless succeed, so the flow can use the network without a
        // prompt. The base class has already created a flow at this point, and the restart creates
        // one with the channel in the list.
        var channel = new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()) { IsSignedIn = true };
        Channels.Add(channel);
        var playerId = GetPlayerId(RestartGameAndSignIn());
        // Deletes the stored account, so that only the network login can lead back to the same
        // player.
        StartGameOnNewDevice();
        Assert.Equal(playerId, GetPlayerId(SignInAutomatically()));

        // LoginFrictionless now returns Canceled. With no stored account either, a new anonymous
        // account is created and the ids differ.
        channel.IsSignedIn = false;
        StartGameOnNewDevice();
        Assert.NotEqual(playerId, GetPlayerId(SignInAutomatically()));
    }

    /// <summary>The logout of the social network fails, so the player remains signed in there.</summary>
    [Fact]
    public void TheNextStartDoesNotSignInAgainAfterASignOut()
    {
        var channel = new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin())
        {
            IsSignedIn = true,
            LogoutCompletion = Task.FromException(new TimeoutException()),
        };
        Channels.Add(channel);
        RestartGame();
        var playerId = GetPlayerId(SignInWith(AuthenticationMethod.Facebook));

        // Each login creates another installation of the account. Signing out must delete both.
        Assert.Equal(playerId, GetPlayerId(SignInWith(AuthenticationMethod.Facebook)));
        // Logout of the channel throws the TimeoutException when it awaits LogoutCompletion. The
        // sign-out must still succeed and clear the local accounts.
        Assert.True(Await(LoginFlow.Logout(allDevices: false)).IsSuccessful);
        Assert.Empty(AccountStore.GetAccounts()!);

        // IsSignedIn is still true, so a silent login would lead to the old player. The different
        // id proves that the start did not attempt or accept it.
        Assert.NotEqual(playerId, GetPlayerId(RestartGameAndSignIn()));
        // An explicit login is still allowed and finds the old account.
        Assert.Equal(playerId, GetPlayerId(SignInWith(AuthenticationMethod.Facebook)));
    }

    [Theory]
    [InlineData(FaultKind.Gone, true)]
    [InlineData(FaultKind.Refusing, false)]
    [InlineData(FaultKind.Broken, false)]
    public void AnAccountIsDeletedOnlyIfTheServerDoesNotFindIt(FaultKind faultKind, bool isDeleted)
    {
        var playerId = GetPlayerId(SignInAutomatically());
        // The single fault is used up by the recovery. The sign-in at the end reaches a working
        // server, so its result depends only on whether the account is still stored.
        Backend.Faults.Add(new Fault(faultKind) { Times = 1 });
        ExpectFailedRecovery();
        Assert.Equal(isDeleted, AccountStore.GetLastUsedAccount() == null);
        // After Gone, the store is empty and a new player is created, so both sides are true.
        // After Refusing or Broken, the same player returns and both are false.
        Assert.Equal(isDeleted, GetPlayerId(SignInAutomatically()) != playerId);
    }

    [Fact]
    public void AnAccountIsDeletedIfTheServerHasLostItsData()
    {
        SignInAutomatically();
        // No fault is involved here. The server works but no longer knows the credentials, which
        // must count as a missing account.
        Backend.DeleteAllData();
        ExpectFailedRecovery();
        Assert.Null(AccountStore.GetLastUsedAccount());
    }

    /// <summary>The install credentials are not sufficient for an account with a network login.</summary>
    [Fact]
    public void AnAccountIsKeptIfThePlayerMustUseTheirLogin()
    {
        // IsSignedIn stays false, so the silent login cannot restore the account. The last
        // assertion therefore depends on the stored account alone.
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()));
        RestartGame();
        var playerId = GetPlayerId(SignInWith(AuthenticationMethod.Facebook));
        // The server itself refuses the recovery, without a fault. This must not delete the
        // account, which the next sign-in still reaches.
        ExpectFailedRecovery();
        Assert.Equal(playerId, GetPlayerId(SignInAutomatically()));
    }

    [Theory]
    [InlineData(FaultKind.Gone, IdentityError.AccountNotFound, "NotFound", false)]
    [InlineData(FaultKind.TokenRefused, IdentityError.AuthenticationTokenInvalid, "InvalidQisToken", true)]
    public void ARejectedAccountIsKeptOnlyIfItMayStillExist(
        FaultKind faultKind, IdentityError expectedError, string recordedError, bool isKept)
    {
        SignInAutomatically();
        // Added after the first sign-in, so that it affects the refresh of the restarted game.
        // With Gone the account is deleted, and with TokenRefused it remains stored although the
        // sign-in fails.
        Backend.Faults.Add(new Fault(faultKind) { Times = 1 });
        RestartGame();

        ExpectIdentityError(expectedError, IdentityErrorCategory.Login, LoginFlow.Login(frictionlessRecoveryEnabled: true));
        Assert.Contains($"GameAccount Refresh Fail {recordedError}", StepRecorder.Steps);
        Assert.Contains("invalid token", Player.ShownPrompts);
        Assert.Equal(isKept, AccountStore.GetLastUsedAccount() != null);
        // Even if the account remains stored, a failed sign-in must not leave it as the current
        // account.
        Assert.Null(LoginFlow.Account);
    }

    /// <summary>The server's error concerns the device and may be temporary. It does not mean that the account is invalid.</summary>
    [Fact]
    public void AServiceErrorDoesNotDeleteTheAccount()
    {
        const string ErrorResponse = """
            {"success":false,"http_code":409,
            "error_data":{"code":1,"category":"qis.request.deviceConflict","message":"another device"}}
            """;
        var playerId = GetPlayerId(SignInAutomatically());
        // Address limits the fault to the token refresh, and Times to a single one.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "token/refresh", Status = 409, Body = ErrorResponse, Times = 1 });
        RestartGame();
        ExpectIdentityError(IdentityError.ServiceError, IdentityErrorCategory.Login, LoginFlow.Login(frictionlessRecoveryEnabled: true));
        // Signs in again on the same flow, without a restart, so a temporary error must not block
        // the flow either.
        Assert.Equal(playerId, GetPlayerId(SignInAutomatically()));
    }

    /// <summary>The server's response does not contain the install credentials.</summary>
    [Fact]
    public void ARecoveredAccountKeepsItsInstallCredentials()
    {
        const string ResponseWithoutCredentials =
            """{"http_code":200,"data":{"game_account":{"player_id":"7"},"qis_token":{"token":"t","issued_at":"9999999999"}}}""";
        var credentials = SignInAutomatically().InstallCredentials!;
        RestartGame();
        // With status 200 and a body, this fault acts as a successful response. Without
        // credentials in it, the flow has to carry over those that it was called with.
        Backend.Faults.Add(
            new Fault(FaultKind.Refusing) { Address = "recover_with_credentials", Status = 200, Body = ResponseWithoutCredentials });
        Assert.Equal(credentials, ExpectAccount(LoginFlow.RecoverAnonymousAccount(credentials)).InstallCredentials);
        // The recovered account must not be added next to the stored one, so exactly one entry is
        // expected.
        Assert.Equal(credentials, Assert.Single(AccountStore.GetAccounts()!).InstallCredentials);
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("{\"token\":null}")]
    [InlineData("{\"token\":\"\"}")]
    public void AResponseWithoutATokenKeepsTheOldToken(string tokenJson)
    {
        var playerId = GetPlayerId(SignInAutomatically());
        // In the body, three braces insert a value and single braces are JSON. The text
        // {"token":null} thus becomes the complete qis_token object. The fault occurs once and
        // affects only the next start.
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "token/refresh",
            Status = 200,
            Body = $$$"""{"http_code":200,"data":{"game_account":{"player_id":"{{{playerId}}}"},"qis_token":{{{tokenJson}}}}}""",
            Times = 1,
        });
        RestartGameAndSignIn();
        // The player must remain authenticated with the old token, although the refresh delivered
        // none.
        Assert.True(Services.HasUserAuth);

        // The next start refreshes the old token successfully.
        Assert.Equal(playerId, GetPlayerId(RestartGameAndSignIn()));
    }

    /// <summary>Signing in reads the stored accounts first. Creating an anonymous account only writes them.</summary>
    /// <param name="damagedData">Each text causes a different exception.</param>
    [Theory]
    [InlineData(true, """[{"install_credentials":""")]
    [InlineData(false, """[{"install_credentials":""")]
    [InlineData(false, """[{"install_credentials":ж}]""")]
    [InlineData(false, """[{"\q":1}]""")]
    public void DamagedAccountDataIsBackedUpAndReplaced(bool readsStoredAccounts, string damagedData)
    {
        const string Key = "quenza_accounts_v2_" + AppId;
        StoredPreferences.SetString(Key, damagedData);
        if (readsStoredAccounts)
        {
            // Without readable accounts, this sign-in ends with a new anonymous account, just as
            // the other branch does.
            SignInAutomatically();
        }
        else
        {
            ExpectAccount(LoginFlow.CreateAnonymousAccount());
        }

        Assert.Single(AccountStore.GetAccounts()!);
        // The damaged text must be copied unchanged before the new account overwrites the key, or
        // it would be lost.
        Assert.Equal(damagedData, StoredPreferences.GetString(Key + "_damaged"));
    }

    /// <summary>The metadata contains itself, so the account cannot be converted to JSON.</summary>
    [Fact]
    public void AFailureToStoreAnAccountDoesNotRemoveStoredAccounts()
    {
        var account = SignInAutomatically();
        var metadata = new Dictionary<string, object?>();
        metadata["itself"] = metadata;
        account.SetMetadata(metadata);
        // Refreshing has to store the account again, which fails because of the metadata. The
        // failure must arrive as a result, and the entry written by the first sign-in must
        // survive.
        Assert.False(Await(LoginFlow.RefreshLogin()).IsSuccessful);
        Assert.Equal(GetPlayerId(account), GetPlayerId(Assert.Single(AccountStore.GetAccounts()!)));
    }

    [Fact]
    public void DamagedSingleSignOnTokensDoNotPreventSigningIn()
    {
        StoredPreferences.SetString(SsoTokensKey, "[{");
        SignInAutomatically();
        // The damaged text must be removed, not merely ignored, so that later reads do not meet it
        // again.
        Assert.False(StoredPreferences.HasKey(SsoTokensKey));
    }

    [Fact]
    public void DamagedSingleSignOnTokensCountAsMissing()
    {
        const AuthenticationMethod Sso = AuthenticationMethod.QuenzaSso;
        SignInAutomatically();
        // Written only after the sign-in, because signing in removes damaged tokens, as the test
        // above shows.
        StoredPreferences.SetString(SsoTokensKey, "[{");
        ExpectIdentityError(IdentityError.LoginNotAvailable, IdentityErrorCategory.Attach, LoginFlow.Attach(Sso));

        // Written again so that the login meets damaged tokens too, whatever the failed attachment
        // did with the first text. The error is the same, but its category is now Login.
        StoredPreferences.SetString(SsoTokensKey, "[{");
        ExpectIdentityError(
            IdentityError.LoginNotAvailable, IdentityErrorCategory.Login, LoginFlow.LoginWith(Sso, createGameAccountIfNotFound: true));
    }

    [Fact]
    public void SecretsAreNotLogged()
    {
        // Must be set before the first sign-in, so that its detailed messages are captured as
        // well.
        MinimumLogLevel = LogLevel.Trace;
        Player.EmailAddress = PlayerEmail;
        var account = SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        // Signing in to the same address from an empty device yields a second set of tokens, which
        // must not be logged either.
        StartGameOnNewDevice();
        var accountOnNewDevice = SignInWith(AuthenticationMethod.QuenzaEmailUnverified);
        ExpectAccount(LoginFlow.InvalidateTokens());

        // Includes the text form of the accounts, because an account written into a message would
        // reveal whatever its ToString prints.
        string[] loggedTexts = [.. LoggedMessages, .. StepRecorder.Steps, $"{account}", $"{LoginFlow.Account}"];
        var log = string.Join('\n', loggedTexts);
        // Guards against a false success: if nothing were logged, the search for secrets would
        // find nothing either.
        Assert.Contains($"{GetPlayerId(account)}", log, StringComparison.Ordinal);

        string?[] secrets =
        [
            account.InstallCredentials!.Secret, account.QisToken!.Token,
            accountOnNewDevice.QisToken!.Token, accountOnNewDevice.SsoToken!.Token,
            GetLastCode(PlayerEmail),
        ];
        Assert.All(secrets, secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }

    /// <summary>Restarts the game, and tries to recover the stored account with its install credentials.</summary>
    private void ExpectFailedRecovery()
    {
        // Needs a stored account, and any fault must be added before the call. The credentials are
        // read from the stored data after the restart. Only the failure is checked here, and the
        // callers then check whether the account is still there.
        RestartGame();
        var credentials = AccountStore.GetLastUsedAccount()!.InstallCredentials;
        Assert.False(Await(LoginFlow.RecoverAnonymousAccount(credentials)).IsSuccessful);
    }
}
