using Backend;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using Method = Quenza.Qdk.Services.Identity.AuthenticationMethod;

namespace Publisher.Tests.Services;

/// <summary>Tests accounts with the complete backend.</summary>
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
        Assert.True(account.GameAccount is { Created: true, Active: true, Logins.Count: 0 } && account.UserAccount == null);
        Assert.Equal(
            account.GameAccount!.PlayerId,
            Await(Services.SetSessionFromJwt(account.QisToken!.Token)).IsSuccessful ? Services.Session!.PlayerId : default);

        Host.Now += TimeSpan.FromDays(3);
        var updated = ExpectSuccess(RefreshToken(account));
        Assert.Equal(account.GameAccount.PlayerId, updated.GameAccount!.PlayerId);
        Assert.True(updated.QisToken!.ExpiresAt > TimeUtil.CurrentDateTime());
        Assert.Equal(
            account.GameAccount.PlayerId,
            ExpectSuccess(Identity.RecoverWithCredentials(account.InstallCredentials, null)).GameAccount!.PlayerId);

        var other = CreateAccount();
        Assert.Equal(
            Category.InvalidQisToken,
            ExpectErrorCategory(Identity.RefreshToken(account.InstallCredentials, other.QisToken!.Token, null, null, null)));
        Assert.Equal(
            Category.InvalidInstallCredentials,
            ExpectErrorCategory(Identity.RecoverWithCredentials(new InstallCredentials(account.InstallCredentials!.Identifier, "?"), null)));
    }

    [Fact]
    public void ALoginRecoversItsAccountOnAnotherDevice()
    {
        var account = UseSessionOf(CreateAccount());
        var login = CreateNetworkLogin();
        Assert.False(ExpectSuccess(Identity.UserAccountExists(login)));
        Assert.Equal(Category.NotFound, ExpectErrorCategory(RecoverAccount(login)));

        var attached = ExpectSuccess(AttachLogin(account, login));
        Assert.Equal("Ada Appleyard", attached.UserAccount!.Facebook!.Name);
        Assert.Equal([Method.Facebook], attached.QisToken!.AuthenticationContexts!);
        Assert.Equal([Snid.Facebook], attached.GameAccount!.Logins!.Keys);
        Assert.Equal(Category.AuthMethodAlreadyAttached, ExpectErrorCategory(AttachLogin(account, CreateNetworkLogin(personId: "1002"))));

        Services.SetSession(null);
        Assert.True(ExpectSuccess(Identity.GameAccountExists(login)));
        Assert.Equal(Category.AccountAlreadyExists, ExpectErrorCategory(Identity.Create(login, null, null, null, null, null)));

        var recovered = ExpectSuccess(RecoverAccount(CreateNetworkLogin()));
        Assert.Equal(
            (account.GameAccount!.PlayerId, attached.UserAccount.Id), (recovered.GameAccount!.PlayerId, recovered.UserAccount!.Id));
        Assert.NotEqual(account.InstallCredentials!.Identifier, recovered.InstallCredentials!.Identifier);
        Assert.Equal(
            recovered.UserAccount,
            ExpectSuccess(Identity.Info(new LoginCredentials(Method.QuenzaSso, null, recovered.SsoToken!.Token), null)).UserAccount);

        // The install credentials are not sufficient for an account with a login.
        Assert.Equal(Category.SecurityChallenge, ExpectErrorCategory(Identity.RecoverWithCredentials(account.InstallCredentials, null)));
    }

    [Theory]
    [InlineData("FB", "?", Category.InvalidExtToken)]
    [InlineData("EMAIL_PASSWORD", "x", Category.NoPasswordAttached)]
    [InlineData("EMAIL_UNVERIFIED", null, Category.AccessDenied)]
    [InlineData("SSO", "x", Category.InvalidSsoToken)]
    [InlineData("PHONE", "x", Category.InvalidAuthType)]
    [InlineData("INSTALL_CREDENTIALS", "x", Category.InvalidInstallCredentials)]
    public void AnInvalidLoginIsRejected(string type, string? secret, Category category) =>
        Assert.Equal(
            category,
            ExpectErrorCategory(RecoverAccount(new LoginCredentials(IdentityServiceUtils.LoginTypes[type], "ada@farm.example", secret))));

    [Fact]
    public void AnExpiredNetworkTokenIsRejected()
    {
        var login = CreateNetworkLogin("GOOGLE");
        Host.Now += TimeSpan.FromDays(61);
        Assert.Equal(Category.ExpiredExtToken, ExpectErrorCategory(RecoverAccount(login)));
    }

    [Fact]
    public void ALoginOfAnotherAccountIsNotAttached()
    {
        var login = CreateNetworkLogin();
        var first = CreateAccount(login);
        var second = UseSessionOf(CreateAccount());
        var conflict = ExpectError(AttachLogin(second, login));
        Assert.Equal(Category.ExtLoginAttachedToDifferentAccount, conflict.Category);
        Assert.Equal(first.GameAccount!.PlayerId, AttachConflictDetails.Parse(new JsonReader(conflict.Detail!))!.RemotePlayerId);

        // The conflict can also be with a player whom only the identity service knows.
        Backend.Faults.Add(new Fault(FaultKind.Taken) { Owner = $"{second.GameAccount!.PlayerId}", Times = 1 });
        var takenLogin = CreateNetworkLogin("STEAM");
        var otherPlayerId = AttachConflictDetails.Parse(
            new JsonReader(ExpectError(AttachLogin(second, takenLogin)).Detail!))!.RemotePlayerId;
        Assert.Equal(otherPlayerId, ExpectSuccess(RecoverAccount(takenLogin)).GameAccount!.PlayerId);
    }

    [Fact]
    public void ADetachedLoginCanBeUsedByAnotherAccount()
    {
        var login = CreateNetworkLogin();
        var account = UseSessionOf(CreateAccount(login));
        var player = account.GameAccount!.PlayerId.Value;
        Assert.Equal(
            Category.NoProviderLoginAttached,
            ExpectErrorCategory(Identity.DetachLogin(player, Method.Steam, account.InstallCredentials, null)));
        Assert.Equal(
            Category.AccessDenied,
            ExpectErrorCategory(Identity.DetachLogin(player + 1, Method.Facebook, account.InstallCredentials, null)));
        Assert.Null(ExpectSuccess(Identity.DetachLogin(player, Method.Facebook, account.InstallCredentials, null)).UserAccount);
        Assert.NotEqual(account.GameAccount.PlayerId, CreateAccount(login).GameAccount!.PlayerId);
    }

    [Fact]
    public void InvalidationSignsOutAllOtherDevices()
    {
        var login = CreateNetworkLogin();
        var thisDevice = UseSessionOf(CreateAccount(login));
        var otherDevice = ExpectSuccess(RecoverAccount(login));
        var updated = ExpectSuccess(Identity.Invalidate(thisDevice.InstallCredentials, null));

        Assert.Equal(Category.InvalidQisToken, ExpectErrorCategory(RefreshToken(otherDevice)));
        Assert.Equal(
            Category.InvalidSsoToken,
            ExpectErrorCategory(RecoverAccount(new LoginCredentials(Method.QuenzaSso, null, otherDevice.SsoToken!.Token))));
        Assert.Equal(Category.InvalidQisToken, ExpectErrorCategory(Identity.RequestLinkingCode()));

        thisDevice.QisToken = updated.QisToken;
        ExpectSuccess(RefreshToken(thisDevice));
    }

    [Fact]
    public void AccountsAreFoundByTheirLogins()
    {
        var account = UseSessionOf(CreateAccount(CreateNetworkLogin()));
        var known = new LoginCredentials(Method.Facebook, "1001", null);
        var unknown = new LoginCredentials(Method.Facebook, "1002", null);
        var accounts = ExpectSuccess(Identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { unknown, known }));
        Assert.Equal(account.GameAccount!.PlayerId, accounts[known]!.PlayerId);
        Assert.Null(accounts[unknown]);
        Assert.Equal(Category.AccessDenied, ExpectErrorCategory(Identity.Impersonate(account.GameAccount.PlayerId)));
    }

    [Fact]
    public void ADeletedAccountIsReportedByServiceAndGateway()
    {
        var account = UseSessionOf(CreateAccount());
        Backend.Faults.Add(new Fault(FaultKind.Gone));
        Assert.Equal(Category.NotFound, ExpectErrorCategory(RefreshToken(account)));

        var error = "";
        Services.AuthenticationFailed += (_, args) => error = $"{args.ZavError} {args.ErrorMessage}";
        Assert.Equal(Category.Unknown, ExpectErrorCategory(Identity.RequestLinkingCode()));
        Assert.Equal("AuthException qis.account.accountNotFound", error);

        Backend.Faults.Clear();
        Backend.Faults.Add(new Fault(FaultKind.TokenRefused) { Times = 1 });
        Assert.Equal(Category.InvalidQisToken, ExpectErrorCategory(RefreshToken(account)));

        ExpectSuccess(RefreshToken(account));
        Backend.DeletePlayerData($"{account.GameAccount!.PlayerId}");
        Assert.Equal(Category.InvalidInstallCredentials, ExpectErrorCategory(RefreshToken(account)));
    }

    [Fact]
    public void AMigratedPlayerKeepsTheirIdAndCanRollBack()
    {
        SignIn(123);
        var legacyLogin = new LoginCredentials(Method.SNUID, "50", "studio-7");
        var invalidLogin = new LoginCredentials(Method.Facebook, null, "?");
        Assert.Equal(Category.InvalidExtToken, ExpectErrorCategory(Identity.Migrate(legacyLogin, null, [invalidLogin], false, null, null)));

        CreateAccount(CreateNetworkLogin());
        Assert.Equal(
            Category.ExtLoginAttachedToDifferentAccount,
            ExpectErrorCategory(Identity.Migrate(legacyLogin, null, [CreateNetworkLogin("LINE"), CreateNetworkLogin()], false, null, null)));

        var account = ExpectSuccess(Identity.Migrate(legacyLogin, null, [invalidLogin, CreateNetworkLogin("LINE")], true, null, null));
        Assert.True(account.GameAccount!.Created);
        Assert.Equal(new Pid(123), account.GameAccount.PlayerId);
        Assert.Equal(new Pid(123), ExpectSuccess(Identity.RecoverAndMigrate(legacyLogin, null, null, null)).GameAccount!.PlayerId);
        Assert.Equal(
            Category.MigrationQidMismatch,
            ExpectErrorCategory(Identity.Migrate(new LoginCredentials(Method.SNUID, "50", "other"), null, null, false, null, null)));

        UseSessionOf(account);
        var legacyAccount = ExpectSuccess(Identity.RollbackQISToDraft5(account.QisToken!.Token, "secret"));
        Assert.Equal(("studio-7", new Qid(123), "secret"), (legacyAccount.UserId, legacyAccount.Id, legacyAccount.Password));
        Assert.Equal(Category.InvalidInstallCredentials, ExpectErrorCategory(RefreshToken(account)));
        Assert.True(Await(Services.SetSessionFromJwt(legacyAccount.Token)).IsSuccessful);

        var newcomer = UseSessionOf(CreateAccount());
        Assert.Equal(Category.RollbackFailed, ExpectErrorCategory(Identity.RollbackQISToDraft5(newcomer.QisToken!.Token, null)));
    }
}
