/*
 * Checks which player a start of the program ends up with. A test signs in, prepares trouble by
 * adding a fault to World or changing a login channel, starts again, and compares the player ids
 * and the stored accounts. The order matters: a fault has to be added before the request that is
 * to meet it, and one with Times = 1 is used up by that request, so later logins reach a working
 * server.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>How a start of the program finds its player.</summary>
public class StartTests : SignInBackendTest
{
    [Fact]
    public void ThePlayerOfTheFirstStartIsThatOfTheNext()
    {
        var first = SignIn(Flow.Login(true));
        Assert.True(first.IsAnonymous);
        Assert.Equal(IdOf(first), Services.Session!.PlayerId.Value);
        Assert.Equal([(IdOf(first), null)], Player.Changes);

        Start();
        // Drops the steps of the first login, so that the comparison below shows that the second
        // start does nothing but refresh the known account.
        Funnel.Steps.Clear();
        Assert.Equal(IdOf(first), IdOf(SignIn(Flow.Login(true))));
        Assert.Equal(["GameAccount Refresh Submit", "GameAccount Refresh Success"], Funnel.Steps);
        Assert.Empty(Player.Asked);
    }

    [Fact]
    public void TakesUpTheAccountOfASilentLogin()
    {
        // The channel signs in without asking, which makes it the only way back to the account
        // once the program is started elsewhere.
        var channel = new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => SignInAt()) { IsSilent = true };
        Channels.Add(channel);
        Start();
        var known = IdOf(SignIn(Flow.Login(true)));
        Assert.Equal(known, IdOf(StartElsewhereAndLogin()));

        // Without the silent login, nothing on the new device points to the old account, so the
        // login has to end with a different player.
        channel.IsSilent = false;
        Assert.NotEqual(known, IdOf(StartElsewhereAndLogin()));

        AccountDetails StartElsewhereAndLogin()
        {
            StartElsewhere();
            return SignIn(Flow.Login(true));
        }
    }

    /// <summary>Each time that he signs in, the servers take the device for a new one. The network does not answer, and goes on to know him.</summary>
    [Fact]
    public void WhoHasSignedOutIsNotSignedInAgainByTheNextStart()
    {
        var channel = new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => SignInAt())
        {
            IsSilent = true,
            SigningOut = Task.FromException(new TimeoutException()),
        };
        Channels.Add(channel);
        Start();
        var player = IdOf(SignIn(Flow.LoginWith(AuthenticationMethod.Facebook, true)));
        // The second login reaches the same player but counts as another device. The empty list
        // after the logout shows that nothing of either login stays behind.
        Assert.Equal(player, IdOf(SignIn(Flow.LoginWith(AuthenticationMethod.Facebook, true))));
        // The logout must succeed here although that of the network ends in a timeout.
        Assert.True(Await(Flow.Logout(false)).IsSuccessful);
        Assert.Empty(Accounts.GetAccounts()!);

        // The channel is still silent and could sign the player in at once. A different id shows
        // that the start does not use it after a logout.
        Assert.NotEqual(player, IdOf(SignIn(Start().Login(true))));
        // Only the automatic way is closed: whoever asks for the network login gets the old player
        // back.
        Assert.Equal(player, IdOf(SignIn(Flow.LoginWith(AuthenticationMethod.Facebook, true))));
    }

    [Theory]
    [InlineData("gone", true)]
    [InlineData("unknown", true)]
    [InlineData("challenged", false)]
    [InlineData("busy", false)]
    [InlineData("unreadable", false)]
    public void WhoseInstallationIsRefusedBeginsAnew(string how, bool isForgotten)
    {
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => SignInAt()));
        var player = IdOf(SignIn(Start().Login(true)));
        // Once a network login is attached, the credentials of the installation no longer suffice,
        // so this case needs no fault.
        if (how == "challenged")
        {
            // Who has a login elsewhere has to use it.
            SignIn(Flow.Attach(AuthenticationMethod.Facebook));
        }
        else if (how == "unknown")
        {
            World.DeleteAllData();
        }
        else
        {
            // "gone" becomes Gone, "busy" becomes Refusing, and "unreadable" becomes Broken. The
            // fault occurs once, so it hits the recovery below and not the login after it.
            World.Faults.Add(new Fault(how == "gone" ? FaultKind.Gone : how == "busy" ? FaultKind.Refusing : FaultKind.Broken) { Times = 1 });
        }

        Start();
        // The recovery fails in all five cases. What differs is whether the stored account is
        // forgotten, and hence whether the next login yields a new player.
        Assert.False(Await(Flow.RecoverAnonymousAccount(Accounts.GetLastUsedAccount()!.InstallCredentials)).IsSuccessful);
        Assert.Equal(isForgotten, Accounts.GetLastUsedAccount() == null);
        Assert.Equal(isForgotten, IdOf(SignIn(Flow.Login(true))) != player);
    }

    [Theory]
    [InlineData(FaultKind.Gone, IdentityError.AccountNotFound, "NotFound", false, true)]
    [InlineData(FaultKind.TokenRefused, IdentityError.AuthenticationTokenInvalid, "InvalidQisToken", true, true)]
    public void AnAccountThatIsRefusedIsKeptOnlyIfItMayStillExist(FaultKind fault, IdentityError error, string category, bool isKept, bool isTold)
    {
        SignIn(Flow.Login(true));
        // Added after the first login, so it meets the refresh of the next start. Gone says that
        // the account does not exist, while TokenRefused concerns only the token.
        World.Faults.Add(new Fault(fault) { Times = 1 });
        Start();

        Assert.Equal((error, IdentityErrorCategory.Login), WhyNot(Flow.Login(true)));
        Assert.Contains($"GameAccount Refresh Fail {category}", Funnel.Steps);
        Assert.Equal(isKept, Accounts.GetLastUsedAccount() != null);
        Assert.Equal(isTold, Player.Asked.Contains("invalid token"));
        Assert.Null(Flow.Account);
    }

    /// <summary>What it says of a device may be wrong tomorrow, and is no word about the account.</summary>
    [Fact]
    public void TroubleOfTheServiceCostsNobodyHisAccount()
    {
        var player = IdOf(SignIn(Flow.Login(true)));
        World.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "token/refresh",
            Status = 409,
            Body = """{"success":false,"http_code":409,"error_data":{"code":1,"category":"qis.request.deviceConflict","message":"another device"}}""",
            Times = 1,
        });
        // The fault is limited to one refresh. The login after it uses the same flow without
        // another start, and still finds the player.
        Assert.Equal((IdentityError.ServiceError, IdentityErrorCategory.Login), WhyNot(Start().Login(true)));
        Assert.Equal(player, IdOf(SignIn(Flow.Login(true))));
    }

    [Fact]
    public void AnAccountThatIsFoundAgainKeepsWhatTheInstallationWasGiven()
    {
        var given = SignIn(Flow.Login(true)).InstallCredentials!;
        Start();
        // With status 200 and this body, the fault acts as a successful answer. It names a player
        // and a token but no install credentials, so these can only come from what was known
        // before.
        World.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "recover_with_credentials",
            Status = 200,
            Body = """{"http_code":200,"data":{"game_account":{"player_id":"7"},"qis_token":{"token":"t","issued_at":"9999999999"}}}""",
        });
        Assert.Equal(given, SignIn(Flow.RecoverAnonymousAccount(given)).InstallCredentials);
        // The store must hold a single entry, not one for the old account and one for the
        // recovered one.
        Assert.Equal(given, Assert.Single(Accounts.GetAccounts()!).InstallCredentials);
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("{\"token\":null}")]
    [InlineData("{\"token\":\"\"}")]
    public void AnAnswerWithoutATokenLeavesTheOldOne(string token)
    {
        var id = IdOf(SignIn(Flow.Login(true)));
        // The three dollar signs make three braces an insertion and leave single ones as JSON. For
        // the first case, the answer contains "qis_token":{}.
        World.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = "token/refresh",
            Status = 200,
            Body = $$$"""{"http_code":200,"data":{"game_account":{"player_id":"{{{id}}}"},"qis_token":{{{token}}}}}""",
            Times = 1,
        });
        SignIn(Start().Login(true));
        Assert.True(Services.HasUserAuth);
        // The fault is used up, so this start refreshes for real. It finds the same player only if
        // the old token was kept.
        Assert.Equal(id, IdOf(SignIn(Start().Login(true))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void UnreadableAccountsArePutAsideForANewOne(bool looksForThem)
    {
        const string Key = "quenza_accounts_v2_" + App;
        // The text breaks off in the middle of an entry, so it cannot be parsed. It must survive
        // unchanged under the second key.
        Stored.SetString(Key, "[{\"install_credentials\":");
        SignIn(looksForThem ? Flow.Login(true) : Flow.CreateAnonymousAccount());
        Assert.Single(Accounts.GetAccounts()!);
        Assert.Equal("[{\"install_credentials\":", Stored.GetString(Key + "_damaged"));
    }

    [Fact]
    public void NothingSecretIsLogged()
    {
        // Has to come before the first login, so that the most detailed messages of all the steps
        // are captured.
        LoggedFrom = LogLevel.Trace;
        Player.Address = Ada;
        var account = SignIn(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true));
        StartElsewhere();
        var again = SignIn(Flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true));
        SignIn(Flow.InvalidateTokens());

        var log = string.Join('\n', Logged.Concat(Funnel.Steps).Append($"{account}").Append($"{Flow.Account}"));
        // Shows that the log really contains the sign-in. Otherwise the search for secrets would
        // also succeed on an empty log.
        Assert.Contains($"{IdOf(account)}", log, StringComparison.Ordinal);
        Assert.All(
            [account.InstallCredentials!.Secret, account.QisToken!.Token, again.QisToken!.Token, again.SsoToken!.Token, LastCode(Ada)],
            secret => Assert.DoesNotContain(secret!, log, StringComparison.Ordinal));
    }
}
