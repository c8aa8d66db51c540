/*
 * Runs the older `AuthenticationFlow` and both `MigrationFlow` classes against simulated backend
 * answers. The constructor builds the older flow on the accounts, services and channels that the
 * newer flow also works with, so what one of them stores can be checked through the other.
 * `OlderPlayer` answers the older prompts and lists them apart from those of `Player`. Migration
 * tests sign in as player 123 first and then bring over the SNUID login of "farmer", after
 * queueing a fault if they need a special answer.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;
using Older = Quenza.Authentication.AuthenticationFlow;

namespace Publisher.Tests.SignIn;

/// <summary>Games that still speak the older language of signing in, and players who come from older accounts.</summary>
public sealed class OlderFlowTests : SignInBackendTest
{
    /// <summary>
    /// Has its own list of prompts, which shows whether the older or the newer callbacks were used.
    /// </summary>
    private readonly OlderPlayer _older;
    private readonly Older _flow;

    public OlderFlowTests()
    {
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => SignInAt()));
        // Hands over the function and not a code, since the code is read only once a prompt asks
        // for it.
        _older = new OlderPlayer(LastCode);
        _flow = new Older(
            new AuthenticationFlowSettings.Builder(Player, _older).Build(),
            Accounts,
            new SingularSsoTokenStoreWrappingMultiple(new SsoTokenStorePreferences(Stored, App)),
            Funnel,
            Identity,
            new MessagingService(Services, new DeviceInfoDefault()),
            Services,
            Channels);
    }

    [Fact]
    public void ItSignsTheSamePlayersInAndLeavesTheChoiceBetweenAccountsToTheGame()
    {
        var other = IdOf(SignIn(Start().LoginWith(AuthenticationMethod.Facebook, true)));
        // The device forgets the account while the backend keeps it. `LoginExisting` therefore has
        // nothing to offer, and the next login creates a second player.
        Stored.DeleteAll();
        Assert.Equal(LoginError.NoLoginAvailable, Await(_flow.LoginExisting()).ErrorValue.LoginError);
        var mine = IdOf(Await(_flow.Login(false)).SuccessValue);

        var conflict = Await(_flow.Attach(AuthenticationMethod.Facebook)).ErrorValue;
        // A conflict yields the ID of the login's owner. The other kind of error becomes 0 and so
        // fails the comparison.
        Assert.Equal(other, conflict.Match(static conflict => conflict.PlayerId!.Value.Value, static _ => 0));
        Assert.Equal(mine, IdOf(_flow.Account));

        // The refused Facebook login must not block the account: an e-mail login can still be
        // attached to it.
        Assert.Equal(Ada, Await(_flow.Attach(AuthenticationMethod.QuenzaEmailUnverified)).SuccessValue.UserAccount!.Email!.Id);
        Assert.Equal(["address", "new account", "code"], _older.Asked);
        Assert.Empty(Player.Asked);
        // The newer flow finds the same player because the accounts are shared. This has to come
        // before the sign-out below, which ends that player's stay on the device.
        Assert.Equal(mine, IdOf(SignIn(Start().Login(true))));

        Assert.True(Await(_flow.Logout()).IsSuccessful);
        Assert.Equal(LogoutError.NotLoggedIn, Await(_flow.Logout()).ErrorValue);
    }

    /// <summary>
    /// The flag selects the older or the present migration. Both must pass the same steps.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoComesFromAnOlderAccountKeepsHisIdAndFindsTheWayBack(bool isOlderFlow)
    {
        base.SignIn(123);
        // Both migrations are created in either case, but just the selected one is called. Each
        // reports to the flow it was given, which is why the account is later read from the
        // matching flow.
        using var old = new Quenza.Authentication.MigrationFlow(Settings, Identity, _flow, _flow);
        using var present = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");

        // Somebody else has the login that he wants to bring along.
        Create(SignInAt());
        Assert.Equal(IdentityError.AttachConflict, Migrate([SignInAt()]));
        // Null stands for success. The same older login is accepted now, so the refused attempt
        // has not used it up.
        Assert.Null(Migrate([SignInAt("LINE")]));
        var account = (isOlderFlow ? _flow.Account : Flow.Account)!;
        Assert.Equal(123, IdOf(account));
        Assert.Equal(123, IdOf(Accounts.GetLastUsedAccount()));

        var token = account.QisToken!.Token;
        // The way back must lead to the user ID of the older login, which is its secret "farmer"
        // and not its identifier "50".
        Assert.Equal("farmer", isOlderFlow
            ? Await(old.RollbackQISToDraft5(token, "secret")).SuccessValue.UserId
            : Await(present.RollbackQISToDraft5(token, "secret")).SuccessValue.UserId);

        // Brings the two result types to one: null after a success, otherwise the identity error.
        // An error of the older flow is converted first, so that both cases can be compared with
        // the same value.
        IdentityError? Migrate(LoginCredentials[] others)
        {
            if (isOlderFlow)
            {
                var result = Await(old.MigrateV2(login, others, false));
                return result.IsSuccessful ? null : AuthenticationFlowUtils.ToIdentityErrorInfo(result.ErrorValue).IdentityError;
            }

            var answer = Await(present.MigrateV2(login, others, false));
            return answer.IsSuccessful ? null : answer.ErrorValue.IdentityError;
        }
    }

    [Fact]
    public void WhoGivesUpOnAChallengeIsToldSoWhenHeComesFromAnOlderAccount()
    {
        base.SignIn(123);
        // One challenge is enough, because `OlderPlayer` answers it with a cancelled task.
        World.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        using var migration = new Quenza.Authentication.MigrationFlow(Settings, Identity, _flow, _flow);
        var result = Await(migration.MigrateV2(new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer"), null, false));
        // The expected error is in the second case. The first one is mapped to the default value.
        Assert.Equal(LoginError.SecuringCanceledLogin, result.ErrorValue.Match(static _ => default, static error => error.LoginError));
        Assert.Equal("Create account failed because of security challenge", result.ErrorInfo!.Message);
    }

    [Fact]
    public void AnAnswerWithoutAnAccountBringsNobodyOver()
    {
        base.SignIn(123);
        // Status and flag both claim success, but the data is empty. The missing account itself
        // has to be treated as a server error.
        World.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = """{"success":true,"http_code":200,"status_code":0,"data":{}}""", Times = 1 });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");
        Assert.Equal((IdentityError.ServerInternal, IdentityErrorCategory.AccountMigration), WhyNot(migration.MigrateV2(login, null, false)));
        // No account may be stored, and the session must still belong to player 123.
        Assert.Equal((0, 123), (Accounts.GetAccounts()!.Count, Services.Session!.PlayerId.Value));
    }

    [Fact]
    public void AConflictIsToldInAnyLanguageWhenSomebodyComesFromAnOlderAccount()
    {
        base.SignIn(123);
        // The detail is a sentence that cannot be read as data, so the conflict has to be
        // recognized from the rest of the answer. No other logins are brought along, so nothing
        // else can cause it.
        World.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Status = 409,
            Body = """{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":"すでに使われています。"} }""",
            Times = 1,
        });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");
        Assert.Equal((IdentityError.AttachConflict, IdentityErrorCategory.AccountMigration), WhyNot(migration.MigrateV2(login, null, false)));
    }

    /// <summary>Types his address and the code from his letter.</summary>
    private sealed class OlderPlayer(Func<string, string> readCode) : AuthenticationFlowCallbacksBase
    {
        public List<string> Asked { get; } = [];

        /// <summary>
        /// Nothing can await this void callback. The question is therefore noted before the address
        /// is sent, which keeps the list in the order of the prompts.
        /// </summary>
        public override async void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow)
        {
            Asked.Add("address");
            await loginFlow.SubmitIdentifier(Ada);
        }

        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            Asked.Add("code");
            // The code is looked up for the address that this prompt names.
            await authCodeFlow.SubmitCode(readCode(authCodeFlow.Identifier));
        }

        public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn)
        {
            Asked.Add("new account");
            // The base class gives the answer, and the creation continues with it.
            return base.OnConfirmCreateAccount(emailAddress, displayOptIn);
        }

        /// <summary>
        /// The cancelled task stands for a player who gives up, which the challenge test relies on.
        /// </summary>
        public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo) =>
            Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(true));

        /// <summary>
        /// These two prompts are not part of any scenario here, so they fail loudly if a flow shows
        /// them.
        /// </summary>
        public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => throw new NotSupportedException();

        public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow) => throw new NotSupportedException();
    }
}
