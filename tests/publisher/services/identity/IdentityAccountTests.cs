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
        Assert.True(account.GameAccount is { Created: true, Active: true, Logins.Count: 0 });
        Assert.Null(account.UserAccount);
        Assert.True(Await(Services.SetSessionFromJwt(account.QisToken!.Token)).IsSuccessful);
        Assert.Equal(playerId, Services.Session!.PlayerId);

        Host.Now += TimeSpan.FromDays(3);
        var updated = ExpectSuccess(RefreshToken(account));
        Assert.Equal(playerId, updated.GameAccount!.PlayerId);
        Assert.True(updated.QisToken!.ExpiresAt > TimeUtil.CurrentDateTime());

        var recovered = ExpectSuccess(Identity.RecoverWithCredentials(account.InstallCredentials, customAttributes: null));
        Assert.Equal(playerId, recovered.GameAccount!.PlayerId);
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
        var otherToken = CreateAccount().QisToken!.Token;
        ExpectError(Category.InvalidQisToken, Identity.RefreshToken(account.InstallCredentials, otherToken, null, null, null));

        var wrongSecret = new InstallCredentials(account.InstallCredentials!.Identifier, "?");
        ExpectError(Category.InvalidInstallCredentials, Identity.RecoverWithCredentials(wrongSecret, customAttributes: null));
    }

    [Fact]
    public void ALoginRecoversItsAccountOnAnotherDevice()
    {
        var account = UseSessionOf(CreateAccount());
        var login = CreateNetworkLogin();
        Assert.False(ExpectSuccess(Identity.UserAccountExists(login)));
        ExpectError(Category.NotFound, RecoverAccount(login));

        var attached = ExpectSuccess(AttachLogin(account, login));
        Assert.Equal("Ada Appleyard", attached.UserAccount!.Facebook!.Name);
        Assert.Equal([Method.Facebook], attached.QisToken!.AuthenticationContexts!);
        Assert.Equal([Snid.Facebook], attached.GameAccount!.Logins!.Keys);
        ExpectError(Category.AuthMethodAlreadyAttached, AttachLogin(account, CreateNetworkLogin(personId: "1002")));

        Services.SetSession(null);
        Assert.True(ExpectSuccess(Identity.GameAccountExists(login)));
        ExpectError(Category.AccountAlreadyExists, Identity.Create(login, null, null, null, null, null));

        var recovered = ExpectSuccess(RecoverAccount(CreateNetworkLogin()));
        Assert.Equal(account.GameAccount!.PlayerId, recovered.GameAccount!.PlayerId);
        Assert.Equal(attached.UserAccount.Id, recovered.UserAccount!.Id);
        Assert.NotEqual(account.InstallCredentials!.Identifier, recovered.InstallCredentials!.Identifier);
        Assert.Equal(
            recovered.UserAccount,
            ExpectSuccess(Identity.Info(new LoginCredentials(Method.QuenzaSso, null, recovered.SsoToken!.Token), null)).UserAccount);

        // The install credentials are not sufficient for an account with a login.
        ExpectError(Category.SecurityChallenge, Identity.RecoverWithCredentials(account.InstallCredentials, customAttributes: null));
    }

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
        var login = CreateNetworkLogin("GOOGLE");
        Host.Now += TimeSpan.FromDays(61);
        ExpectError(Category.ExpiredExtToken, RecoverAccount(login));
    }

    [Fact]
    public void ALoginOfAnotherAccountIsNotAttached()
    {
        var login = CreateNetworkLogin();
        var first = CreateAccount(login);
        var second = UseSessionOf(CreateAccount());
        var conflict = ExpectError(AttachLogin(second, login));
        Assert.Equal(Category.ExtLoginAttachedToDifferentAccount, conflict.Category);
        Assert.Equal(first.GameAccount!.PlayerId, GetConflictingPlayerId(conflict));

        // The simulated fault makes the login belong to a player whom only the identity service knows.
        Backend.Faults.Add(new Fault(FaultKind.Taken) { Owner = $"{second.GameAccount!.PlayerId}", Times = 1 });
        var takenLogin = CreateNetworkLogin("STEAM");
        var unknownPlayerId = GetConflictingPlayerId(ExpectError(AttachLogin(second, takenLogin)));
        Assert.Equal(unknownPlayerId, ExpectSuccess(RecoverAccount(takenLogin)).GameAccount!.PlayerId);

        static Pid GetConflictingPlayerId(IdentityServiceError error) =>
            AttachConflictDetails.Parse(new JsonReader(error.Detail!))!.RemotePlayerId;
    }

    [Fact]
    public void ADetachedLoginCanBeUsedByAnotherAccount()
    {
        var login = CreateNetworkLogin();
        var account = UseSessionOf(CreateAccount(login));
        var player = account.GameAccount!.PlayerId.Value;
        ExpectError(Category.NoProviderLoginAttached, Identity.DetachLogin(player, Method.Steam, account.InstallCredentials, locale: null));
        ExpectError(Category.AccessDenied, Identity.DetachLogin(player + 1, Method.Facebook, account.InstallCredentials, locale: null));
        Assert.Null(ExpectSuccess(Identity.DetachLogin(player, Method.Facebook, account.InstallCredentials, locale: null)).UserAccount);
        Assert.NotEqual(account.GameAccount.PlayerId, CreateAccount(login).GameAccount!.PlayerId);
    }

    [Fact]
    public void InvalidationSignsOutAllOtherDevices()
    {
        var login = CreateNetworkLogin();
        var thisDevice = UseSessionOf(CreateAccount(login));
        var otherDevice = ExpectSuccess(RecoverAccount(login));
        var updated = ExpectSuccess(Identity.Invalidate(thisDevice.InstallCredentials, locale: null));

        ExpectError(Category.InvalidQisToken, RefreshToken(otherDevice));
        ExpectError(Category.InvalidSsoToken, RecoverAccount(new LoginCredentials(Method.QuenzaSso, null, otherDevice.SsoToken!.Token)));
        ExpectError(Category.InvalidQisToken, Identity.RequestLinkingCode());

        thisDevice.QisToken = updated.QisToken;
        ExpectSuccess(RefreshToken(thisDevice));
    }

    [Fact]
    public void AccountsAreFoundByTheirLogins()
    {
        var account = UseSessionOf(CreateAccount(CreateNetworkLogin()));
        var known = new LoginCredentials(Method.Facebook, "1001", secret: null);
        var unknown = new LoginCredentials(Method.Facebook, "1002", secret: null);
        var accounts = ExpectSuccess(Identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { unknown, known }));
        Assert.Equal(account.GameAccount!.PlayerId, accounts[known]!.PlayerId);
        Assert.Null(accounts[unknown]);
        ExpectError(Category.AccessDenied, Identity.Impersonate(account.GameAccount.PlayerId));
    }

    [Fact]
    public void ADeletedAccountIsReportedByServiceAndGateway()
    {
        var account = UseSessionOf(CreateAccount());
        Backend.Faults.Add(new Fault(FaultKind.Gone));
        ExpectError(Category.NotFound, RefreshToken(account));

        var error = "";
        Services.AuthenticationFailed += (_, args) => error = $"{args.ZavError} {args.ErrorMessage}";
        ExpectError(Category.Unknown, Identity.RequestLinkingCode());
        Assert.Equal("AuthException qis.account.accountNotFound", error);

        Backend.Faults.Clear();
        Backend.Faults.Add(new Fault(FaultKind.TokenRefused) { Times = 1 });
        ExpectError(Category.InvalidQisToken, RefreshToken(account));

        ExpectSuccess(RefreshToken(account));
        Backend.DeletePlayerData($"{account.GameAccount!.PlayerId}");
        ExpectError(Category.InvalidInstallCredentials, RefreshToken(account));
    }

    [Fact]
    public void AMigratedPlayerKeepsTheirIdAndCanRollBack()
    {
        SignIn(123);
        var legacyLogin = new LoginCredentials(Method.SNUID, "50", "studio-7");
        var invalidLogin = new LoginCredentials(Method.Facebook, identifier: null, "?");
        ExpectError(Category.InvalidExtToken, Identity.Migrate(legacyLogin, null, [invalidLogin], false, null, null));

        CreateAccount(CreateNetworkLogin());
        ExpectError(
            Category.ExtLoginAttachedToDifferentAccount,
            Identity.Migrate(legacyLogin, null, [CreateNetworkLogin("LINE"), CreateNetworkLogin()], false, null, null));

        var account = ExpectSuccess(Identity.Migrate(legacyLogin, null, [invalidLogin, CreateNetworkLogin("LINE")], true, null, null));
        Assert.True(account.GameAccount!.Created);
        Assert.Equal(new Pid(123), account.GameAccount.PlayerId);
        Assert.Equal(new Pid(123), ExpectSuccess(Identity.RecoverAndMigrate(legacyLogin, null, null, null)).GameAccount!.PlayerId);
        ExpectError(
            Category.MigrationQidMismatch,
            Identity.Migrate(new LoginCredentials(Method.SNUID, "50", "other"), null, null, false, null, null));

        UseSessionOf(account);
        var legacyAccount = ExpectSuccess(Identity.RollbackQISToDraft5(account.QisToken!.Token, "secret"));
        Assert.Equal("studio-7", legacyAccount.UserId);
        Assert.Equal(new Qid(123), legacyAccount.Id);
        Assert.Equal("secret", legacyAccount.Password);
        ExpectError(Category.InvalidInstallCredentials, RefreshToken(account));
        Assert.True(Await(Services.SetSessionFromJwt(legacyAccount.Token)).IsSuccessful);

        var newcomer = UseSessionOf(CreateAccount());
        ExpectError(Category.RollbackFailed, Identity.RollbackQISToDraft5(newcomer.QisToken!.Token, password: null));
    }
}
