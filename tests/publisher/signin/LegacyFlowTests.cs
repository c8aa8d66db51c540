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
    private readonly LegacyPlayer _legacyPlayer;
    private readonly LegacyFlow _legacyFlow;

    public LegacyFlowTests()
    {
        Channels.Add(new SimulatedLoginChannel(AuthenticationMethod.Facebook, () => CreateNetworkLogin()));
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
        var other = GetPlayerId(ExpectAccount(RestartGame().LoginWith(AuthenticationMethod.Facebook, createGameAccountIfNotFound: true)));
        StoredPreferences.DeleteAll();
        Assert.Equal(LoginError.NoLoginAvailable, Await(_legacyFlow.LoginExisting()).ErrorValue.LoginError);

        var ownPlayerId = GetPlayerId(Await(_legacyFlow.Login(frictionlessRecover: false)).SuccessValue);

        var conflict = Await(_legacyFlow.Attach(AuthenticationMethod.Facebook)).ErrorValue;
        Assert.Equal(other, conflict.Match(static conflict => conflict.PlayerId!.Value.Value, static _ => 0));
        Assert.Equal(ownPlayerId, GetPlayerId(_legacyFlow.Account));

        Assert.Equal(
            PlayerEmail, Await(_legacyFlow.Attach(AuthenticationMethod.QuenzaEmailUnverified)).SuccessValue.UserAccount!.Email!.Id);
        Assert.Equal(["address", "new account", "code"], _legacyPlayer.ShownPrompts);
        Assert.Empty(Player.ShownPrompts);
        Assert.Equal(ownPlayerId, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));

        Assert.True(Await(_legacyFlow.Logout()).IsSuccessful);
        Assert.Equal(LogoutError.NotLoggedIn, Await(_legacyFlow.Logout()).ErrorValue);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMigratedPlayerKeepsTheirIdAndCanRollBack(bool usesLegacyFlow)
    {
        SignIn(123);
        using var legacyMigration = new Quenza.Authentication.MigrationFlow(Settings, Identity, _legacyFlow, _legacyFlow);
        using var currentMigration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");

        // Another account already has the login that the player wants to attach.
        CreateAccount(CreateNetworkLogin());
        Assert.Equal(IdentityError.AttachConflict, Migrate([CreateNetworkLogin()]));
        Assert.Null(Migrate([CreateNetworkLogin("LINE")]));

        var account = (usesLegacyFlow ? _legacyFlow.Account : Flow.Account)!;
        Assert.Equal(123, GetPlayerId(account));
        Assert.Equal(123, GetPlayerId(AccountStore.GetLastUsedAccount()));

        var token = account.QisToken!.Token;
        Assert.Equal("farmer", usesLegacyFlow
            ? Await(legacyMigration.RollbackQISToDraft5(token, "secret")).SuccessValue.UserId
            : Await(currentMigration.RollbackQISToDraft5(token, "secret")).SuccessValue.UserId);

        IdentityError? Migrate(LoginCredentials[] otherLogins)
        {
            if (usesLegacyFlow)
            {
                var result = Await(legacyMigration.MigrateV2(login, otherLogins, partialFacebookMigrationEnabled: false));
                return result.IsSuccessful ? null : AuthenticationFlowUtils.ToIdentityErrorInfo(result.ErrorValue).IdentityError;
            }

            var currentResult = Await(currentMigration.MigrateV2(login, otherLogins, partialFacebookMigrationEnabled: false));
            return currentResult.IsSuccessful ? null : currentResult.ErrorValue.IdentityError;
        }
    }

    [Fact]
    public void CancellingAChallengeDuringAMigrationIsReported()
    {
        SignIn(123);
        Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        using var migration = new Quenza.Authentication.MigrationFlow(Settings, Identity, _legacyFlow, _legacyFlow);
        var result = Await(migration.MigrateV2(new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer"), null, false));
        Assert.Equal(LoginError.SecuringCanceledLogin, result.ErrorValue.Match(static _ => default, static error => error.LoginError));
        Assert.Equal("Create account failed because of security challenge", result.ErrorInfo!.Message);
    }

    [Fact]
    public void AMigrationResponseWithoutAnAccountChangesNothing()
    {
        SignIn(123);
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Status = 200,
            Body = """{"success":true,"http_code":200,"status_code":0,"data":{}}""",
            Times = 1,
        });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");
        ExpectIdentityError(IdentityError.ServerInternal, IdentityErrorCategory.AccountMigration, migration.MigrateV2(login, null, false));
        Assert.Empty(AccountStore.GetAccounts()!);
        Assert.Equal(123, Services.Session!.PlayerId.Value);
    }

    [Fact]
    public void AMigrationConflictIsReportedInAnyLanguage()
    {
        SignIn(123);
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Status = 409,
            Body = """{"http_code":409,"error_data":{"code":9,"category":"qis.account.extLoginAttachedToDifferentAccount","detail":"すでに使われています。"} }""",
            Times = 1,
        });
        using var migration = new Quenza.Authentication.V2.Impl.MigrationFlow(Settings, Identity, Flow, Flow);
        var login = new LoginCredentials(AuthenticationMethod.SNUID, "50", "farmer");
        ExpectIdentityError(IdentityError.AttachConflict, IdentityErrorCategory.AccountMigration, migration.MigrateV2(login, null, false));
    }

    /// <summary>Enters an e-mail address and the code from the e-mail.</summary>
    private sealed class LegacyPlayer(Func<string, string> readCode) : AuthenticationFlowCallbacksBase
    {
        public List<string> ShownPrompts { get; } = [];

        public override async void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow)
        {
            ShownPrompts.Add("address");
            await loginFlow.SubmitIdentifier(PlayerEmail);
        }

        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            ShownPrompts.Add("code");
            await authCodeFlow.SubmitCode(readCode(authCodeFlow.Identifier));
        }

        public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn)
        {
            ShownPrompts.Add("new account");
            return base.OnConfirmCreateAccount(emailAddress, displayOptIn);
        }

        public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(
            string? identifier, SecurityChallengeInfo? securityChallengeInfo) =>
            Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(canceled: true));

        public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow) => throw new NotSupportedException();

        public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow) => throw new NotSupportedException();
    }
}
