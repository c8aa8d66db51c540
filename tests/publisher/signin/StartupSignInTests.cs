using Backend;
using Quenza.Authentication;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests how the game finds the player's account when it starts.</summary>
public class StartupSignInTests : SignInTestBase
{
    [Fact]
    public void TheNextStartSignsInToTheSameAccount()
    {
        var first = ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        Assert.True(first.IsAnonymous);
        Assert.Equal(GetPlayerId(first), Services.Session!.PlayerId.Value);
        Assert.Equal([(GetPlayerId(first), null)], Player.AccountChanges);

        RestartGame();
        StepRecorder.Steps.Clear();
        Assert.Equal(GetPlayerId(first), GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true))));
        Assert.Equal(["GameAccount Refresh Submit", "GameAccount Refresh Success"], StepRecorder.Steps);
        Assert.Empty(Player.ShownPrompts);
    }

    [Fact]
    public void ASilentNetworkLoginRecoversItsAccount()
    {
        var channel = new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()) { IsSignedIn = true };
        Channels.Add(channel);
        RestartGame();
        var knownPlayerId = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true)));
        Assert.Equal(knownPlayerId, GetPlayerId(StartElsewhereAndLogin()));

        channel.IsSignedIn = false;
        Assert.NotEqual(knownPlayerId, GetPlayerId(StartElsewhereAndLogin()));

        AccountDetails StartElsewhereAndLogin()
        {
            StartGameOnNewDevice();
            return ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        }
    }

    /// <summary>
    /// The server treats the device as new at each login. The network's logout fails, so the player remains signed in there.
    /// </summary>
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
        var player = GetPlayerId(ExpectAccount(Flow.LoginWith(AuthenticationMethod.Facebook, createGameAccountIfNotFound: true)));
        Assert.Equal(player, GetPlayerId(ExpectAccount(Flow.LoginWith(AuthenticationMethod.Facebook, createGameAccountIfNotFound: true))));
        Assert.True(Await(Flow.Logout(allDevices: false)).IsSuccessful);
        Assert.Empty(AccountStore.GetAccounts()!);

        Assert.NotEqual(player, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
        Assert.Equal(player, GetPlayerId(ExpectAccount(Flow.LoginWith(AuthenticationMethod.Facebook, createGameAccountIfNotFound: true))));
    }

    [Theory]
    [InlineData("gone", true)]
    [InlineData("unknown", true)]
    [InlineData("challenged", false)]
    [InlineData("busy", false)]
    [InlineData("unreadable", false)]
    public void AnAccountIsDeletedOnlyIfTheServerNoLongerKnowsIt(string problem, bool isDeleted)
    {
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()));
        var player = GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true)));
        if (problem == "challenged")
        {
            // A player with a network login must use that login.
            ExpectAccount(Flow.Attach(AuthenticationMethod.Facebook));
        }
        else if (problem == "unknown")
        {
            Backend.DeleteAllData();
        }
        else
        {
            var fault = problem switch
            {
                "gone" => FaultKind.Gone,
                "busy" => FaultKind.Refusing,
                _ => FaultKind.Broken,
            };
            Backend.Faults.Add(new Fault(fault) { Times = 1 });
        }

        RestartGame();
        Assert.False(Await(Flow.RecoverAnonymousAccount(AccountStore.GetLastUsedAccount()!.InstallCredentials)).IsSuccessful);
        Assert.Equal(isDeleted, AccountStore.GetLastUsedAccount() == null);
        Assert.Equal(isDeleted, GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true))) != player);
    }

    [Theory]
    [InlineData(FaultKind.Gone, IdentityError.AccountNotFound, "NotFound", false, true)]
    [InlineData(FaultKind.TokenRefused, IdentityError.AuthenticationTokenInvalid, "InvalidQisToken", true, true)]
    public void ARejectedAccountIsKeptOnlyIfItMayStillExist(
        FaultKind fault, IdentityError error, string category, bool isKept, bool isReported)
    {
        ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        Backend.Faults.Add(new Fault(fault) { Times = 1 });
        RestartGame();

        ExpectIdentityError(error, IdentityErrorCategory.Login, Flow.Login(frictionlessRecoveryEnabled: true));
        Assert.Contains($"GameAccount Refresh Fail {category}", StepRecorder.Steps);
        Assert.Equal(isKept, AccountStore.GetLastUsedAccount() != null);
        Assert.Equal(isReported, Player.ShownPrompts.Contains("invalid token"));
        Assert.Null(Flow.Account);
    }

    /// <summary>The server's error concerns the device and may be temporary. It does not mean that the account is invalid.</summary>
    [Fact]
    public void AServiceErrorDoesNotDeleteTheAccount()
    {
        var player = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true)));
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "token/refresh",
            Status = 409,
            Body = """{"success":false,"http_code":409,"error_data":{"code":1,"category":"qis.request.deviceConflict","message":"another device"}}""",
            Times = 1,
        });
        ExpectIdentityError(IdentityError.ServiceError, IdentityErrorCategory.Login, RestartGame().Login(frictionlessRecoveryEnabled: true));
        Assert.Equal(player, GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true))));
    }

    [Fact]
    public void ARecoveredAccountKeepsItsInstallCredentials()
    {
        var credentials = ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true)).InstallCredentials!;
        RestartGame();
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "recover_with_credentials",
            Status = 200,
            Body = """{"http_code":200,"data":{"game_account":{"player_id":"7"},"qis_token":{"token":"t","issued_at":"9999999999"}}}""",
        });
        Assert.Equal(credentials, ExpectAccount(Flow.RecoverAnonymousAccount(credentials)).InstallCredentials);
        Assert.Equal(credentials, Assert.Single(AccountStore.GetAccounts()!).InstallCredentials);
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("{\"token\":null}")]
    [InlineData("{\"token\":\"\"}")]
    public void AResponseWithoutATokenKeepsTheOldToken(string token)
    {
        var id = GetPlayerId(ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true)));
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "token/refresh",
            Status = 200,
            Body = $$$"""{"http_code":200,"data":{"game_account":{"player_id":"{{{id}}}"},"qis_token":{{{token}}}}}""",
            Times = 1,
        });
        ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true));
        Assert.True(Services.HasUserAuth);
        Assert.Equal(id, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void DamagedAccountDataIsBackedUpAndReplaced(bool readsStoredAccounts)
    {
        const string Key = "quenza_accounts_v2_" + AppId;
        StoredPreferences.SetString(Key, "[{\"install_credentials\":");
        ExpectAccount(readsStoredAccounts ? Flow.Login(frictionlessRecoveryEnabled: true) : Flow.CreateAnonymousAccount());
        Assert.Single(AccountStore.GetAccounts()!);
        Assert.Equal("[{\"install_credentials\":", StoredPreferences.GetString(Key + "_damaged"));
    }

    [Fact]
    public void SecretsAreNotLogged()
    {
        MinimumLogLevel = LogLevel.Trace;
        Player.EmailAddress = PlayerEmail;
        var account = ExpectAccount(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, createGameAccountIfNotFound: true));
        StartGameOnNewDevice();
        var accountAfterRepeatedLogin = ExpectAccount(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, createGameAccountIfNotFound: true));
        ExpectAccount(Flow.InvalidateTokens());

        var log = string.Join('\n', LoggedMessages.Concat(StepRecorder.Steps).Append($"{account}").Append($"{Flow.Account}"));
        Assert.Contains($"{GetPlayerId(account)}", log, StringComparison.Ordinal);
        Assert.All(
            [
                account.InstallCredentials!.Secret, account.QisToken!.Token, accountAfterRepeatedLogin.QisToken!.Token,
                accountAfterRepeatedLogin.SsoToken!.Token, GetLastCode(PlayerEmail),
            ],
            secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }
}
