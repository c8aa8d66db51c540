/*
 * Drives the older `AuthenticationFlow` interface and the migration of an SNUID login against a
 * simulated backend, with prompts answered by scripted players. The constructor builds the legacy
 * flow on the same account store, session services and channels that the tests also use through
 * `LoginFlow`, so a test can act through one interface and check the effect through the other.
 * Migration tests first sign the session in as player 123 and then hand one of the two flows to a
 * migration object. Queued faults replace a backend response where a test needs a challenge, a
 * refusal or an answer without an account.
 */
using Backend;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Xunit;
using LegacyFlow = Quenza.Authentication.AuthenticationFlow;

namespace Publisher.Tests.SignIn;

/// <summary>Tests the legacy sign-in interface, and the migration of players with legacy accounts.</summary>
public sealed class LegacyFlowTests : SignInTestBase
{
    /// <summary>The ID of the player who is signed in with a legacy account before a migration.</summary>
    private const long LegacyPlayerId = 123;

    /// <summary>A login of a legacy account, which consists of the number of a social network and the player's user ID there.</summary>
    private static readonly LoginCredentials LegacyLogin = new(AuthenticationMethod.SNUID, identifier: "50", secret: "farmer");

    /// <summary>
    /// Records its prompts apart from those of `Player`, so a test can tell which of the two
    /// callback interfaces was asked.
    /// </summary>
    private readonly LegacyPlayer _legacyPlayer;
    private readonly LegacyFlow _legacyFlow;

    public LegacyFlowTests()
    {
        // The login is created by a lambda when the channel needs it. The flow below receives this
        // same collection, so the channel is added before the flow is constructed.
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()));
        // `GetLastCode` is passed as a function because the code exists only after the flow has
        // sent an e-mail, long after this constructor has run.
        _legacyPlayer = new LegacyPlayer(GetLastCode);
        _legacyFlow = new LegacyFlow(
            new AuthenticationFlowSettings.Builder(Player, _legacyPlayer).Build(),
            AccountStore,
            new SingularSsoTokenStoreWrappingMultiple(new SsoTokenStorePreferences(StoredPreferences, AppId)),
            StepRecorder,
            Identity,
            new MessagingService(Services, new DeviceInfoDefault()),
            Services,
            Channels);
    }

    [Fact]
    public void TheLegacyFlowReportsAttachConflictsToTheGame()
    {
        RestartGame();
        var otherPlayerId = GetPlayerId(SignInWith(AuthenticationMethod.Facebook));
        // Clearing the preferences makes the device forget the first account, so `LoginExisting`
        // finds nothing to resume. The backend still ties the Facebook login to that account,
        // which sets up the conflict below.
        StoredPreferences.DeleteAll();
        Assert.Equal(LoginError.NoLoginAvailable, Await(_legacyFlow.LoginExisting()).ErrorValue.LoginError);

        var ownPlayerId = GetPlayerId(Await(_legacyFlow.Login(frictionlessRecover: false)).SuccessValue);
        var conflict = Await(_legacyFlow.Attach(AuthenticationMethod.Facebook)).ErrorValue;
        // The error has two cases. The first carries the ID of the player who owns the login, and
        // the other is mapped to 0, so a different kind of failure shows up as a wrong ID in the
        // assertion.
        Assert.Equal(otherPlayerId, conflict.Match(static conflict => conflict.PlayerId!.Value.Value, static _ => 0));
        Assert.Equal(ownPlayerId, GetPlayerId(_legacyFlow.Account));
    }

    /// <summary>A game can implement both interfaces, but must receive each prompt only once.</summary>
    [Fact]
    public void TheLegacyFlowShowsOnlyLegacyPrompts()
    {
        var playerId = GetPlayerId(Await(_legacyFlow.Login(frictionlessRecover: false)).SuccessValue);
        // Attaching an e-mail login runs through three callbacks of `LegacyPlayer`: it submits the
        // address, confirms the new account and submits the code. The list compared below
        // therefore also checks their order.
        var account = Await(_legacyFlow.Attach(AuthenticationMethod.QuenzaEmailUnverified)).SuccessValue;
        Assert.Equal(PlayerEmail, account.UserAccount!.Email!.Id);
        Assert.Equal(["address", "new account", "code"], _legacyPlayer.ShownPrompts);
        // `Player` was handed to the settings builder as well, so its empty list shows that the
        // other interface stayed silent.
        Assert.Empty(Player.ShownPrompts);

        // Both interfaces share the stored accounts.
        Assert.Equal(playerId, GetPlayerId(RestartGameAndSignIn()));
    }

    [Fact]
    public void APlayerCanSignOutOnceInTheLegacyFlow()
    {
        Assert.True(Await(_legacyFlow.Login(frictionlessRecover: false)).IsSuccessful);
        Assert.True(Await(_legacyFlow.Logout()).IsSuccessful);
        // With no account left to sign out, the second call must return an error instead of
        // succeeding again.
        Assert.Equal(LogoutError.NotLoggedIn, Await(_legacyFlow.Logout()).ErrorValue);
    }

    [Fact]
    public void AMigratedPlayerKeepsTheirIdAndCanRollBack()
    {
        SignIn(LegacyPlayerId);
        // Gives the default network login to another account. The first migration attempt below
        // brings the same login and must therefore be refused.
        CreateAccount(CreateNetworkLogin());
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, LoginFlow, LoginFlow);

        // Another account already has the login that the player wants to attach.
        LoginCredentials[] takenLogins = [CreateNetworkLogin()];
        ExpectIdentityError(
            IdentityError.AttachConflict,
            IdentityErrorCategory.AccountMigration,
            migration.MigrateV2(LegacyLogin, takenLogins, partialFacebookMigrationEnabled: false));

        // The same legacy login is migrated again with a login from another network, so this also
        // checks that the refused attempt did not use up the legacy account.
        LoginCredentials[] freeLogins = [CreateNetworkLogin("LINE")];
        Assert.True(Await(migration.MigrateV2(LegacyLogin, freeLogins, partialFacebookMigrationEnabled: false)).IsSuccessful);
        Assert.Equal(LegacyPlayerId, GetPlayerId(LoginFlow.Account));
        Assert.Equal(LegacyPlayerId, GetPlayerId(AccountStore.GetLastUsedAccount()));

        // The rollback is requested with the token of the migrated account. It must lead back to
        // the legacy user "farmer", which is the secret of the login and not its identifier "50".
        var legacyAccount = Await(migration.RollbackQISToDraft5(LoginFlow.Account!.QisToken!.Token, password: "secret")).SuccessValue;
        Assert.Equal(LegacyLogin.Secret, legacyAccount.UserId);
    }

    [Fact]
    public void APlayerCanBeMigratedInTheLegacyFlow()
    {
        SignIn(LegacyPlayerId);
        CreateAccount(CreateNetworkLogin());
        // This class shares its name with the V2 one but works on the legacy flow, and its results
        // carry the older error type.
        using var migration = new Quenza.Authentication.MigrationFlow(Settings, Identity, _legacyFlow, _legacyFlow);

        // Another account already has the login that the player wants to attach.
        LoginCredentials[] takenLogins = [CreateNetworkLogin()];
        var conflict = Await(migration.MigrateV2(LegacyLogin, takenLogins, partialFacebookMigrationEnabled: false)).ErrorValue;
        // The older error is converted first, so that the same `IdentityError` value can be
        // expected as in the V2 test.
        Assert.Equal(IdentityError.AttachConflict, AuthenticationFlowUtils.ToIdentityErrorInfo(conflict).IdentityError);

        LoginCredentials[] freeLogins = [CreateNetworkLogin("LINE")];
        Assert.True(Await(migration.MigrateV2(LegacyLogin, freeLogins, partialFacebookMigrationEnabled: false)).IsSuccessful);
        Assert.Equal(LegacyPlayerId, GetPlayerId(_legacyFlow.Account));
        Assert.Equal(LegacyPlayerId, GetPlayerId(AccountStore.GetLastUsedAccount()));

        var legacyAccount = Await(migration.RollbackQISToDraft5(_legacyFlow.Account!.QisToken!.Token, password: "secret")).SuccessValue;
        Assert.Equal(LegacyLogin.Secret, legacyAccount.UserId);
    }

    [Fact]
    public void CancellingAChallengeDuringAMigrationIsReported()
    {
        SignIn(LegacyPlayerId);
        // Demands a challenge once. `LegacyPlayer` answers it with a cancelled task, which must
        // end the migration with an error and not leave it waiting.
        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        using var migration = new Quenza.Authentication.MigrationFlow(Settings, Identity, _legacyFlow, _legacyFlow);
        var result = Await(migration.MigrateV2(LegacyLogin, externalLogins: null, partialFacebookMigrationEnabled: false));
        // The login error is the second case here. The first case is mapped to the default value
        // merely to give both branches a type.
        Assert.Equal(LoginError.SecuringCanceledLogin, result.ErrorValue.Match(static _ => default, static error => error.LoginError));
        Assert.Equal("Create account failed because of security challenge", result.ErrorInfo!.Message);
    }

    [Fact]
    public void AMigrationResponseWithoutAnAccountChangesNothing()
    {
        SignIn(LegacyPlayerId);
        // The response reports success with status 200 but has no account in its data. The flow
        // has to notice the gap itself, because neither the status nor the flag reveals it.
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Status = 200,
            Body = """{"success":true,"http_code":200,"status_code":0,"data":{}}""",
            Times = 1,
        });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, LoginFlow, LoginFlow);
        ExpectIdentityError(
            IdentityError.ServerInternal,
            IdentityErrorCategory.AccountMigration,
            migration.MigrateV2(LegacyLogin, externalLogins: null, partialFacebookMigrationEnabled: false));
        // A migration that fails this late must neither store an account nor replace the session
        // of player 123.
        Assert.Empty(AccountStore.GetAccounts()!);
        Assert.Equal(LegacyPlayerId, Services.Session!.PlayerId.Value);
    }

    /// <summary>The error detail is a sentence in the player's language instead of JSON.</summary>
    [Fact]
    public void AMigrationConflictIsReportedInAnyLanguage()
    {
        SignIn(LegacyPlayerId);
        // No external logins are passed below, so the conflict comes from this response alone. Its
        // status, code and category stay machine-readable while the detail is plain text.
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Status = 409,
            Body = """{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":"すでに使われています。"} }""",
            Times = 1,
        });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, LoginFlow, LoginFlow);
        ExpectIdentityError(
            IdentityError.AttachConflict,
            IdentityErrorCategory.AccountMigration,
            migration.MigrateV2(LegacyLogin, externalLogins: null, partialFacebookMigrationEnabled: false));
    }

    /// <summary>Enters an e-mail address and the code from the e-mail.</summary>
    private sealed class LegacyPlayer(Func<string, string> readCode) : AuthenticationFlowCallbacksBase
    {
        public List<string> ShownPrompts { get; } = [];

        /// <summary>
        /// The callback returns void, so no caller can await it. The prompt is recorded before the
        /// submission, because submitting may already trigger the next prompt.
        /// </summary>
        public override async void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow)
        {
            ShownPrompts.Add("address");
            await loginFlow.SubmitIdentifier(PlayerEmail);
        }

        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            ShownPrompts.Add("code");
            // Looks the code up by the address of this prompt, at the moment the flow asks for it.
            await authCodeFlow.SubmitCode(readCode(authCodeFlow.Identifier));
        }

        /// <summary>
        /// Notes the question and leaves the answer to the base class, which lets the creation go
        /// on to the code prompt.
        /// </summary>
        public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn)
        {
            ShownPrompts.Add("new account");
            return base.OnConfirmCreateAccount(emailAddress, displayOptIn);
        }

        /// <summary>
        /// Returns a task that is already cancelled, which stands for a player who gives up on the
        /// challenge.
        /// </summary>
        public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(
            string? identifier, SecurityChallengeInfo? securityChallengeInfo) =>
            Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(canceled: true));

        /// <summary>
        /// No test expects this prompt or the captcha, so both throw rather than leave a flow
        /// waiting for an answer.
        /// </summary>
        public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => throw new NotSupportedException();

        public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow) => throw new NotSupportedException();
    }
}
