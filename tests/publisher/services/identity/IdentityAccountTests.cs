/*
 * Tests the rules for accounts through the identity client and a simulated backend, mostly one
 * rule per test. CreateAccount returns a new account, and UseSessionOf makes it the current
 * session, on which calls without a token, such as RequestLinkingCode, depend. ExpectSuccess
 * unwraps a result, while ExpectError checks the category or returns the error when its detail
 * matters. Tests change Host.Now to let tokens age and Backend.Faults to provoke failures, in each
 * case before the call concerned. Migration tests start with SignIn, because the migrated account
 * takes over the ID of the signed-in player.
 */
using Backend;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using Method = Quenza.Qdk.Services.Identity.AuthenticationMethod;

namespace Publisher.Tests.Services;

/// <summary>Tests how accounts are created, recovered and deleted, using the complete backend.</summary>
public class IdentityAccountTests : IdentityTestBase
{
    /// <summary>The ID of the network to which the studio's older player IDs belong.</summary>
    private const string LegacyNetworkId = "50";

    /// <summary>
    /// This ID is passed as the secret of the legacy login, and a rollback must return it as the
    /// user ID.
    /// </summary>
    private const string LegacyPlayerId = "studio-7";

    /// <summary>A login with the studio's older player ID.</summary>
    private static readonly LoginCredentials LegacyLogin = new(Method.SNUID, LegacyNetworkId, LegacyPlayerId);

    /// <summary>
    /// Both runs must behave alike, so a failure in only one of them points to the connection and
    /// not to the rules for accounts.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnInstallationKeepsItsAnonymousAccount(bool usesNetwork)
    {
        if (usesNetwork)
        {
            ConnectOverNetwork();
        }

        var account = UseSessionOf(CreateAccount());
        var playerId = account.GameAccount!.PlayerId;
        // The nested pattern also fails if Logins is null, so an account without logins must come
        // with an empty collection.
        Assert.True(account.GameAccount is { Created: true, Active: true, Logins.Count: 0 });
        Assert.Null(account.UserAccount);
        // The token alone must be enough to open the session. Success is checked first because the
        // next line relies on a session being there.
        Assert.True(Await(Services.SetSessionFromJwt(account.QisToken!.Token)).IsSuccessful);
        Assert.Equal(playerId, Services.Session!.PlayerId);

        // The token has expired by then, but can still be exchanged for a new one.
        Host.Now += TimeSpan.FromDays(3);
        var refreshedAccount = ExpectSuccess(RefreshToken(account));
        Assert.Equal(playerId, refreshedAccount.GameAccount!.PlayerId);
        Assert.True(refreshedAccount.QisToken!.ExpiresAt > TimeUtil.CurrentDateTime());

        // The install credentials are sufficient here only because the account has no login. Once
        // one is attached, the same call ends in a security challenge.
        var recoveredAccount = ExpectSuccess(Identity.RecoverWithCredentials(account.InstallCredentials, customAttributes: null));
        Assert.Equal(playerId, recoveredAccount.GameAccount!.PlayerId);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATokenOrSecretOfAnotherInstallationIsRejected(bool usesNetwork)
    {
        if (usesNetwork)
        {
            ConnectOverNetwork();
        }

        var account = UseSessionOf(CreateAccount());
        // The second account is created without taking over the session, since only its token is
        // needed, as a valid token of the wrong installation.
        var otherToken = CreateAccount().QisToken!.Token;
        ExpectError(
            Category.InvalidQisToken,
            Identity.RefreshToken(
                account.InstallCredentials, otherToken, securityLoginCredentials: null, ssoTokenValue: null, customAttributes: null));

        // The identifier is the right one, so the refusal depends on the secret alone.
        var wrongSecret = new InstallCredentials(account.InstallCredentials!.Identifier, "?");
        ExpectError(Category.InvalidInstallCredentials, Identity.RecoverWithCredentials(wrongSecret, customAttributes: null));
    }

    [Fact]
    public void AnAccountCanHaveOneLoginOfEachNetwork()
    {
        var account = UseSessionOf(CreateAccount());
        var login = CreateFacebookLogin();
        // The login is valid but unused, and asking about it must not create or attach anything,
        // or the attach below would fail.
        Assert.False(ExpectSuccess(Identity.UserAccountExists(login)));

        var updatedAccount = ExpectSuccess(AttachLogin(account, login));
        Assert.Equal("Ada Appleyard", updatedAccount.UserAccount!.Facebook!.Name);
        // The account is updated in both places: the new token lists Facebook as a way of signing
        // in, and the game account lists it as a login.
        Assert.Equal([Method.Facebook], updatedAccount.QisToken!.AuthenticationContexts!);
        Assert.Equal([Snid.Facebook], updatedAccount.GameAccount!.Logins!.Keys);
        // The other person has no account, so this is not a conflict between players: the account
        // itself has no room for a second Facebook login.
        ExpectError(Category.AuthMethodAlreadyAttached, AttachLogin(account, CreateFacebookLogin(OtherPersonId)));
    }

    [Fact]
    public void ALoginRecoversItsAccountOnAnotherDevice()
    {
        var login = CreateFacebookLogin();
        // This must run before the login is attached, as it shows that recovery does not create an
        // account for an unknown login.
        ExpectError(Category.NotFound, RecoverAccount(login));

        var account = UseSessionOf(CreateAccount());
        var updatedAccount = ExpectSuccess(AttachLogin(account, login));

        // Another device has no session yet.
        Services.SetSession(null);
        Assert.True(ExpectSuccess(Identity.GameAccountExists(login)));
        // A known login cannot create a second account, so a client that gets this error has to
        // recover the existing one.
        ExpectError(Category.AccountAlreadyExists, StartCreatingAccount(login));

        var recoveredAccount = ExpectSuccess(RecoverAccount(CreateFacebookLogin()));
        Assert.Equal(account.GameAccount!.PlayerId, recoveredAccount.GameAccount!.PlayerId);
        Assert.Equal(updatedAccount.UserAccount!.Id, recoveredAccount.UserAccount!.Id);
        // The player and user are the same, but the recovered device gets install credentials of
        // its own.
        Assert.NotEqual(account.InstallCredentials!.Identifier, recoveredAccount.InstallCredentials!.Identifier);

        // The SSO token needs no identifier beside it, because it leads to the user by itself.
        var ssoLogin = new LoginCredentials(Method.QuenzaSso, identifier: null, recoveredAccount.SsoToken!.Token);
        Assert.Equal(recoveredAccount.UserAccount, ExpectSuccess(Identity.Info(ssoLogin, customAttributes: null)).UserAccount);

        // The install credentials are not sufficient for an account with a login.
        ExpectError(Category.SecurityChallenge, Identity.RecoverWithCredentials(account.InstallCredentials, customAttributes: null));
    }

    /// <summary>
    /// Each row changes the type and the secret but keeps the identifier, so the category shows how
    /// that type is judged. For example, EMAIL_UNVERIFIED can create an account, but without proof
    /// of the address it may not recover one.
    /// </summary>
    [Theory]
    [InlineData("FB", "?", Category.InvalidExtToken)]
    [InlineData("EMAIL_PASSWORD", "x", Category.NoPasswordAttached)]
    [InlineData("EMAIL_UNVERIFIED", null, Category.AccessDenied)]
    [InlineData("SSO", "x", Category.InvalidSsoToken)]
    [InlineData("PHONE", "x", Category.InvalidAuthType)]
    [InlineData("INSTALL_CREDENTIALS", "x", Category.InvalidInstallCredentials)]
    public void AnInvalidLoginIsRejected(string type, string? secret, Category category) =>
        ExpectError(category, RecoverAccount(new LoginCredentials(IdentityServiceUtils.LoginTypes[type], "ada@farm.example", secret)));

    [Fact]
    public void AnExpiredNetworkTokenIsRejected()
    {
        // The token must be issued before the clock is moved, or it would still be fresh when the
        // account is recovered.
        var login = CreateNetworkLogin("GOOGLE");

        // The tokens of the simulated networks are valid for 60 days.
        Host.Now += TimeSpan.FromDays(61);
        ExpectError(Category.ExpiredExtToken, RecoverAccount(login));
    }

    [Fact]
    public void ALoginOfAnotherAccountIsNotAttached()
    {
        var login = CreateFacebookLogin();
        // The owner's session is not used, so the attach below is made by the other account and
        // runs into the conflict.
        var loginOwner = CreateAccount(login);
        var account = UseSessionOf(CreateAccount());
        // The whole error is kept instead of only its category, because the owner's ID is in its
        // detail.
        var conflict = ExpectError(AttachLogin(account, login));
        Assert.Equal(Category.ExtLoginAttachedToDifferentAccount, conflict.Category);
        Assert.Equal(loginOwner.GameAccount!.PlayerId, GetConflictingPlayerId(conflict));
    }

    /// <summary>The simulated fault attaches the login to another player, who exists only in the identity service.</summary>
    [Fact]
    public void TheOwnerOfATakenLoginCanBeRecovered()
    {
        var account = UseSessionOf(CreateAccount());
        // The fault is limited to this player and to one call, so the recovery afterwards meets
        // the backend's normal behavior.
        Backend.Faults.Add(new Fault(FaultKind.Taken) { Owner = $"{account.GameAccount!.PlayerId}", Times = 1 });
        var takenLogin = CreateFacebookLogin();
        // The failed attach is what gives the login an owner, so it must come before the recovery.
        // The ID from the conflict must then be that of the recovered player.
        var ownerId = GetConflictingPlayerId(ExpectError(AttachLogin(account, takenLogin)));
        Assert.Equal(ownerId, ExpectSuccess(RecoverAccount(takenLogin)).GameAccount!.PlayerId);
    }

    [Fact]
    public void ADetachedLoginCanBeUsedByAnotherAccount()
    {
        var login = CreateFacebookLogin();
        var account = UseSessionOf(CreateAccount(login));
        var playerId = account.GameAccount!.PlayerId.Value;
        // Both refusals leave the login attached: Steam was never attached, and playerId + 1 is
        // not the player of these install credentials. Only the third call fits on both counts.
        ExpectError(Category.NoProviderLoginAttached, DetachLogin(playerId, Method.Steam));
        ExpectError(Category.AccessDenied, DetachLogin(playerId + 1, Method.Facebook));

        // The account had a single login, so its user account disappears while its game account
        // remains.
        Assert.Null(ExpectSuccess(DetachLogin(playerId, Method.Facebook)).UserAccount);
        // Had the login stayed attached, creating an account with it would fail with
        // AccountAlreadyExists.
        Assert.NotEqual(account.GameAccount.PlayerId, CreateAccount(login).GameAccount!.PlayerId);

        // All three calls use the same valid install credentials, so their outcomes differ only by
        // player ID and network.
        Task<Result<AccountUpdated, IdentityServiceError>> DetachLogin(long id, Method method) =>
            Identity.DetachLogin(id, method, account.InstallCredentials, locale: null);
    }

    [Fact]
    public void InvalidationSignsOutAllOtherDevices()
    {
        var login = CreateFacebookLogin();
        var thisDevice = UseSessionOf(CreateAccount(login));
        // The other device signs in before the invalidation, as it must hold tokens that can
        // become worthless.
        var otherDevice = ExpectSuccess(RecoverAccount(login));
        var updatedAccount = ExpectSuccess(Identity.Invalidate(thisDevice.InstallCredentials, locale: null));

        // The other device is tested with both of its tokens, because a surviving SSO token would
        // let it recover the account again.
        var otherSsoLogin = new LoginCredentials(Method.QuenzaSso, identifier: null, otherDevice.SsoToken!.Token);
        ExpectError(Category.InvalidQisToken, RefreshToken(otherDevice));
        ExpectError(Category.InvalidSsoToken, RecoverAccount(otherSsoLogin));

        // This device also needs its new token.
        ExpectError(Category.InvalidQisToken, Identity.RequestLinkingCode());
        // Only the token is replaced. The install credentials of this device survive the
        // invalidation, so the refresh with both succeeds.
        thisDevice.QisToken = updatedAccount.QisToken;
        ExpectSuccess(RefreshToken(thisDevice));
    }

    [Fact]
    public void AccountsAreFoundByTheirLogins()
    {
        var account = CreateAccount(CreateFacebookLogin(AdaId));
        UseSessionOf(account);
        // The secrets are null because a lookup by network and identifier does not sign anybody
        // in.
        var knownLogin = new LoginCredentials(Method.Facebook, AdaId, secret: null);
        var unknownLogin = new LoginCredentials(Method.Facebook, OtherPersonId, secret: null);
        // One request mixes a known and an unknown login. The unknown one must not spoil the
        // answer for the other and comes back as null.
        var accounts = ExpectSuccess(Identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { unknownLogin, knownLogin }));
        Assert.Equal(account.GameAccount!.PlayerId, accounts[knownLogin]!.PlayerId);
        Assert.Null(accounts[unknownLogin]);
    }

    [Fact]
    public void APlayerCannotImpersonateAPlayer()
    {
        var account = UseSessionOf(CreateAccount());
        // The player asks for their own ID, so the refusal concerns impersonation as such and not
        // access to somebody else.
        ExpectError(Category.AccessDenied, Identity.Impersonate(account.GameAccount!.PlayerId));
    }

    [Fact]
    public void ADeletedAccountIsReportedByServiceAndGateway()
    {
        var account = UseSessionOf(CreateAccount());

        // The backend now responds as if the account had been deleted.
        Backend.Faults.Add(new Fault(FaultKind.Gone));
        ExpectError(Category.NotFound, RefreshToken(account));

        var gatewayError = "";
        // Subscribe before the call: its result says only Unknown, while the gateway gives the
        // reason through this event.
        Services.AuthenticationFailed += (_, args) => gatewayError = $"{args.ZavError} {args.ErrorMessage}";
        ExpectError(Category.Unknown, Identity.RequestLinkingCode());
        Assert.Equal("AuthException qis.account.accountNotFound", gatewayError);
    }

    [Fact]
    public void ATokenCanBeRefreshedAfterATemporaryFaultButNotAfterItsAccountIsDeleted()
    {
        var account = UseSessionOf(CreateAccount());
        // The fault is used up by the first refresh, so the second one shows that a refused token
        // has not damaged the account or its credentials.
        Backend.Faults.Add(new Fault(FaultKind.TokenRefused) { Times = 1 });
        ExpectError(Category.InvalidQisToken, RefreshToken(account));
        ExpectSuccess(RefreshToken(account));

        Backend.DeletePlayerData($"{account.GameAccount!.PlayerId}");
        // Deleting the data takes the install credentials away, so this time repeating the call
        // would not help.
        ExpectError(Category.InvalidInstallCredentials, RefreshToken(account));
    }

    [Fact]
    public void AMigratedPlayerKeepsTheirId()
    {
        // The migration takes its player ID from this session, which is why 123 is expected below
        // and not a newly assigned ID.
        SignIn(123);
        var account = ExpectSuccess(Migrate(LegacyLogin, CreateNetworkLogin("LINE")));
        // The account counts as created although its player is older, so Created must not be read
        // as a sign of a new player.
        Assert.True(account.GameAccount!.Created);
        Assert.Equal(new Pid(123), account.GameAccount.PlayerId);

        // The older login finds the migrated account.
        var recoveredAccount = ExpectSuccess(
            Identity.RecoverAndMigrate(LegacyLogin, locale: null, securityLoginCredentials: null, customAttributes: null));
        Assert.Equal(new Pid(123), recoveredAccount.GameAccount!.PlayerId);

        // The signed-in player cannot be migrated again with another legacy ID.
        ExpectError(Category.MigrationQidMismatch, Migrate(new LoginCredentials(Method.SNUID, LegacyNetworkId, "other")));
    }

    [Fact]
    public void AMigrationFailsIfAnExternalLoginIsInvalidOrTaken()
    {
        SignIn(123);
        // The token "?" cannot be checked by the network, and without partial migration one such
        // login makes the whole request fail.
        var invalidLogin = new LoginCredentials(Method.Facebook, identifier: null, "?");
        ExpectError(Category.InvalidExtToken, Migrate(LegacyLogin, invalidLogin));

        // There is no UseSessionOf here, because player 123 must remain the one who is migrated.
        // The new account only has to occupy the Facebook login.
        CreateAccount(CreateFacebookLogin());
        // The LINE login is free and stands first, yet the taken Facebook login after it still
        // makes the request fail.
        ExpectError(Category.ExtLoginAttachedToDifferentAccount, Migrate(LegacyLogin, CreateNetworkLogin("LINE"), CreateFacebookLogin()));

        // A partial migration skips invalid logins.
        ExpectSuccess(
            Identity.Migrate(
                LegacyLogin,
                locale: null,
                [invalidLogin, CreateNetworkLogin("LINE")],
                partialFacebookMigrationEnabled: true,
                securityLoginCredentials: null,
                customAttributes: null));
    }

    [Fact]
    public void AMigrationCanBeRolledBack()
    {
        SignIn(123);
        var account = UseSessionOf(ExpectSuccess(Migrate(LegacyLogin)));
        // The password passed in is handed back with the older account, together with the older
        // user ID and the player ID from before the migration.
        var legacyAccount = ExpectSuccess(Identity.RollbackQISToDraft5(account.QisToken!.Token, "secret"));
        Assert.Equal(LegacyPlayerId, legacyAccount.UserId);
        Assert.Equal(new Qid(123), legacyAccount.Id);
        Assert.Equal("secret", legacyAccount.Password);
        // The returned token must open a session, so that the player can go on with the older
        // account at once.
        Assert.True(Await(Services.SetSessionFromJwt(legacyAccount.Token)).IsSuccessful);

        // The migrated account no longer exists.
        ExpectError(Category.InvalidInstallCredentials, RefreshToken(account));
    }

    /// <summary>The logins of the deleted account must become available again.</summary>
    [Fact]
    public void ARolledBackMigrationCanBeRepeated()
    {
        SignIn(123);
        var account = UseSessionOf(ExpectSuccess(Migrate(LegacyLogin, CreateNetworkLogin())));
        ExpectSuccess(Identity.RollbackQISToDraft5(account.QisToken!.Token, password: null));
        // The session still belongs to the account that the rollback removed, so the player has to
        // sign in again before migrating.
        SignIn(123);
        // The same network login is used again. If the rollback had left it attached to the
        // removed account, this would be refused as a login of a different account.
        ExpectSuccess(Migrate(LegacyLogin, CreateNetworkLogin()));
    }

    [Fact]
    public void OnlyAMigratedPlayerCanRollBack()
    {
        // The account is valid and signed in, so the rollback can fail only because no legacy
        // player stands behind it.
        var account = UseSessionOf(CreateAccount());
        ExpectError(Category.RollbackFailed, Identity.RollbackQISToDraft5(account.QisToken!.Token, password: null));
    }

    /// <summary>
    /// Only for errors of the attach conflict kind, whose detail is JSON with the owner's player
    /// ID. Other errors must not be passed in, as the detail is taken to be present.
    /// </summary>
    private static Pid GetConflictingPlayerId(IdentityServiceError error) =>
        AttachConflictDetails.Parse(new JsonReader(error.Detail!))!.RemotePlayerId;

    /// <summary>Creates an account for a player with a legacy login, and attaches logins of other networks to the account.</summary>
    private Task<Result<AccountCreated, IdentityServiceError>> Migrate(
        LoginCredentials legacyLogin, params LoginCredentials[] externalLogins) =>
        Identity.Migrate(
            legacyLogin,
            locale: null,
            externalLogins,
            partialFacebookMigrationEnabled: false,
            securityLoginCredentials: null,
            customAttributes: null);
}
