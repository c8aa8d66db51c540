/*
 * Runs the identity client against a simulated backend and follows accounts from creation through
 * refresh, recovery, attached logins and migration to their removal. A test creates an account,
 * usually passes it to Enter so that later calls run in its session, and then reads the outcome:
 * Get for a success, Why for the error category and Refused for the whole error. Host.Now moves
 * the clock and World.Faults makes the backend fail, and both must be set before the call they are
 * meant to affect.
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

/// <summary>How accounts live in the world of the backend.</summary>
public class AccountsInTheWorldTests : IdentityWorldTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnInstallationKeepsItsAnonymousAccount(bool overConnection)
    {
        if (overConnection)
        {
            Connect();
        }

        var account = Enter(Create());
        Assert.True(account.GameAccount is { Created: true, Active: true, Logins.Count: 0 } && account.UserAccount == null);
        // A refused token yields default here, so the test fails on the comparison instead of on a
        // missing session.
        Assert.Equal(account.GameAccount!.PlayerId, Await(Services.SetSessionFromJwt(account.QisToken!.Token)).IsSuccessful ? Services.Session!.PlayerId : default);

        Host.Now += TimeSpan.FromDays(3);
        // The refresh sends the old token together with the install credentials. It must return
        // the same player and a token that expires after the advanced clock.
        var updated = Get(Refresh(account));
        Assert.Equal(account.GameAccount.PlayerId, updated.GameAccount!.PlayerId);
        Assert.True(updated.QisToken!.ExpiresAt > TimeUtil.CurrentDateTime());
        Assert.Equal(account.GameAccount.PlayerId, Get(Identity.RecoverWithCredentials(account.InstallCredentials, null)).GameAccount!.PlayerId);

        var other = Create();
        // Both halves are genuine here, but they come from different installations. Credentials
        // and token must belong together, or the refresh is refused.
        Assert.Equal(Category.InvalidQisToken, Why(Identity.RefreshToken(account.InstallCredentials, other.QisToken!.Token, null, null, null)));
        Assert.Equal(Category.InvalidInstallCredentials, Why(Identity.RecoverWithCredentials(new InstallCredentials(account.InstallCredentials!.Identifier, "?"), null)));
    }

    [Fact]
    public void ALoginLeadsBackToItsAccountFromAnotherDevice()
    {
        var account = Enter(Create());
        var login = SignInAt();
        // Nobody owns the login yet, so these two checks must run before it is attached.
        Assert.False(Get(Identity.UserAccountExists(login)));
        Assert.Equal(Category.NotFound, Why(Recover(login)));

        var attached = Get(Attach(account, login));
        Assert.Equal("Ada Appleyard", attached.UserAccount!.Facebook!.Name);
        Assert.Equal([Method.Facebook], attached.QisToken!.AuthenticationContexts!);
        Assert.Equal([Snid.Facebook], attached.GameAccount!.Logins!.Keys);
        // Person 1002 belongs to no account, so the refusal comes from the Facebook login that
        // this account already has, not from a conflict with another player.
        Assert.Equal(Category.AuthMethodAlreadyAttached, Why(Attach(account, SignInAt(person: "1002"))));

        // Clearing the session puts the client in the position of a new device, which has only the
        // login to show.
        Services.SetSession(null);
        Assert.True(Get(Identity.GameAccountExists(login)));
        Assert.Equal(Category.AccountAlreadyExists, Why(Identity.Create(login, null, null, null, null, null)));
        var found = Get(Recover(SignInAt()));
        Assert.Equal((account.GameAccount!.PlayerId, attached.UserAccount.Id), (found.GameAccount!.PlayerId, found.UserAccount!.Id));
        // Recovery gives the device install credentials of its own, so two devices of one account
        // can be told apart.
        Assert.NotEqual(account.InstallCredentials!.Identifier, found.InstallCredentials!.Identifier);
        Assert.Equal(found.UserAccount, Get(Identity.Info(new LoginCredentials(Method.QuenzaSso, null, found.SsoToken!.Token), null)).UserAccount);

        // Who has a login must use it.
        Assert.Equal(Category.SecurityChallenge, Why(Identity.RecoverWithCredentials(account.InstallCredentials, null)));
    }

    /// <summary>
    /// The identifier is the same in each row, so only type and secret decide the category. A null
    /// secret for EMAIL_UNVERIFIED means that the address is merely claimed, which is not enough to
    /// recover an account.
    /// </summary>
    [Theory]
    [InlineData("FB", "?", Category.InvalidExtToken)]
    [InlineData("EMAIL_PASSWORD", "x", Category.NoPasswordAttached)]
    [InlineData("EMAIL_UNVERIFIED", null, Category.AccessDenied)]
    [InlineData("SSO", "x", Category.InvalidSsoToken)]
    [InlineData("PHONE", "x", Category.InvalidAuthType)]
    [InlineData("INSTALL_CREDENTIALS", "x", Category.InvalidInstallCredentials)]
    public void AWrongLoginIsRefused(string type, string? secret, Category category) =>
        Assert.Equal(category, Why(Recover(new LoginCredentials(IdentityServiceUtils.LoginTypes[type], "ada@farm.example", secret))));

    [Fact]
    public void AnOldTokenOfANetworkIsRefused()
    {
        // The login is made before the clock moves, so its token is 61 days old when used. It is
        // then reported as expired and not as invalid, as an unreadable token would be.
        var login = SignInAt("GOOGLE");
        Host.Now += TimeSpan.FromDays(61);
        Assert.Equal(Category.ExpiredExtToken, Why(Recover(login)));
    }

    [Fact]
    public void ALoginOfSomebodyElseIsNotAttached()
    {
        var login = SignInAt();
        var first = Create(login);
        var second = Enter(Create());
        var conflict = Refused(Attach(second, login));
        Assert.Equal(Category.ExtLoginAttachedToDifferentAccount, conflict.Category);
        // The detail of the conflict is JSON that names the player who owns the login.
        Assert.Equal(first.GameAccount!.PlayerId, AttachConflictDetails.Parse(new JsonReader(conflict.Detail!))!.RemotePlayerId);

        // A player whom the rest of the world does not know yet can meet the same.
        World.Faults.Add(new Fault(FaultKind.Taken) { Owner = $"{second.GameAccount!.PlayerId}", Times = 1 });
        var taken = SignInAt("STEAM");
        var stranger = AttachConflictDetails.Parse(new JsonReader(Refused(Attach(second, taken)).Detail!))!.RemotePlayerId;
        // The attach has to come first, because the fault it triggers is what gives the login an
        // owner. Recovering with the login must then lead to the very player named in the
        // conflict.
        Assert.Equal(stranger, Get(Recover(taken)).GameAccount!.PlayerId);
    }

    [Fact]
    public void ADetachedLoginIsFreeForOthers()
    {
        var login = SignInAt();
        var account = Enter(Create(login));
        var player = account.GameAccount!.PlayerId.Value;
        // Both refusals are tried while Facebook is still attached: first a network without a
        // login, then the right network with player + 1, an ID that does not fit the credentials.
        Assert.Equal(Category.NoProviderLoginAttached, Why(Identity.DetachLogin(player, Method.Steam, account.InstallCredentials, null)));
        Assert.Equal(Category.AccessDenied, Why(Identity.DetachLogin(player + 1, Method.Facebook, account.InstallCredentials, null)));
        // Facebook was the only login, so without it the account has no user account any more.
        Assert.Null(Get(Identity.DetachLogin(player, Method.Facebook, account.InstallCredentials, null)).UserAccount);
        // Creating an account with a login that is still attached would fail with
        // AccountAlreadyExists, so a new player ID proves that the login is free.
        Assert.NotEqual(account.GameAccount.PlayerId, Create(login).GameAccount!.PlayerId);
    }

    [Fact]
    public void InvalidationReachesAllDevicesButThisOne()
    {
        var login = SignInAt();
        var here = Enter(Create(login));
        // The second device must be signed in before the invalidation, since its tokens are the
        // ones that have to stop working.
        var there = Get(Recover(login));
        var updated = Get(Identity.Invalidate(here.InstallCredentials, null));

        Assert.Equal(Category.InvalidQisToken, Why(Refresh(there)));
        Assert.Equal(Category.InvalidSsoToken, Why(Recover(new LoginCredentials(Method.QuenzaSso, null, there.SsoToken!.Token))));
        // The current session still carries the token from before the invalidation, so this device
        // is refused too until it takes over the new one. Its install credentials stay valid.
        Assert.Equal(Category.InvalidQisToken, Why(Identity.RequestLinkingCode()));
        here.QisToken = updated.QisToken;
        Get(Refresh(here));
    }

    [Fact]
    public void AccountsAreFoundByTheirLogins()
    {
        var account = Enter(Create(SignInAt()));
        // A lookup needs no secret, only the network and the identifier there.
        var (known, unknown) = (new LoginCredentials(Method.Facebook, "1001", null), new LoginCredentials(Method.Facebook, "1002", null));
        var found = Get(Identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { unknown, known }));
        Assert.Equal(account.GameAccount!.PlayerId, found[known]!.PlayerId);
        // An unknown login is answered with null, not with an error for the whole request.
        Assert.Null(found[unknown]);
        Assert.Equal(Category.AccessDenied, Why(Identity.Impersonate(account.GameAccount.PlayerId)));
    }

    [Fact]
    public void AGoneAccountIsToldByServiceAndGateway()
    {
        var account = Enter(Create());
        // This fault has no Times, so it lasts over both calls below until the faults are cleared.
        World.Faults.Add(new Fault(FaultKind.Gone));
        Assert.Equal(Category.NotFound, Why(Refresh(account)));
        var told = "";
        // The handler must be registered before the call, because the result of the call says only
        // Unknown and the actual reason arrives through this event.
        Services.AuthenticationFailed += (_, args) => told = $"{args.ZavError} {args.ErrorMessage}";
        Assert.Equal(Category.Unknown, Why(Identity.RequestLinkingCode()));
        Assert.Equal("AuthException qis.account.accountNotFound", told);

        World.Faults.Clear();
        // With Times = 1 only the first refresh fails, so the same credentials succeed right
        // afterwards.
        World.Faults.Add(new Fault(FaultKind.TokenRefused) { Times = 1 });
        Assert.Equal(Category.InvalidQisToken, Why(Refresh(account)));
        Get(Refresh(account));
        World.DeletePlayerData($"{account.GameAccount!.PlayerId}");
        // Real deletion removes the install credentials as well, so the category differs from the
        // NotFound of the simulated fault.
        Assert.Equal(Category.InvalidInstallCredentials, Why(Refresh(account)));
    }

    [Fact]
    public void AnOlderPlayerKeepsHisIdAndCanGoBack()
    {
        // Player 123 exists before the migration, and the migrated account must take over this ID
        // instead of getting a new one.
        SignIn(123);
        var old = new LoginCredentials(Method.SNUID, "50", "studio-7");
        var broken = new LoginCredentials(Method.Facebook, null, "?");
        Assert.Equal(Category.InvalidExtToken, Why(Identity.Migrate(old, null, [broken], false, null, null)));
        Create(SignInAt());
        // One taken login is enough to refuse the migration, although the LINE login beside it is
        // free.
        Assert.Equal(Category.ExtLoginAttachedToDifferentAccount, Why(Identity.Migrate(old, null, [SignInAt("LINE"), SignInAt()], false, null, null)));
        // With true as the fourth argument the broken login is skipped, while the same login made
        // the strict migration above fail.
        var account = Get(Identity.Migrate(old, null, [broken, SignInAt("LINE")], true, null, null));
        Assert.True(account.GameAccount!.Created);
        Assert.Equal(new Pid(123), account.GameAccount.PlayerId);
        Assert.Equal(new Pid(123), Get(Identity.RecoverAndMigrate(old, null, null, null)).GameAccount!.PlayerId);
        // Player 123 is already tied to "studio-7", so another older ID does not match him.
        Assert.Equal(Category.MigrationQidMismatch, Why(Identity.Migrate(new LoginCredentials(Method.SNUID, "50", "other"), null, null, false, null, null)));

        Enter(account);
        // The rollback returns the older user ID, the unchanged player ID, the password passed in
        // and a token that opens a session again. The migrated account is gone afterwards.
        var back = Get(Identity.RollbackQISToDraft5(account.QisToken!.Token, "secret"));
        Assert.Equal(("studio-7", new Qid(123), "secret"), (back.UserId, back.Id, back.Password));
        Assert.Equal(Category.InvalidInstallCredentials, Why(Refresh(account)));
        Assert.True(Await(Services.SetSessionFromJwt(back.Token)).IsSuccessful);

        var newcomer = Enter(Create());
        // This account was never migrated, so there is no older state to return to.
        Assert.Equal(Category.RollbackFailed, Why(Identity.RollbackQISToDraft5(newcomer.QisToken!.Token, null)));
    }
}
