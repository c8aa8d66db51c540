using Backend;
using Quenza.Authentication;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using Assert = Xunit.Assert;

namespace Framework.Tests.Bridge;

/// <summary>Tests how players of the identity service sign in.</summary>
public sealed class IdentityLoginTests : SignInTest
{
    private const string QidKey = "quenza_qid";
    private const string PreviousQidKey = "quenza_qid_changed";

    private static QIdentityService Identity => (QIdentityService)GetService<IQIdentityService>();

    private static long AccountPlayerId => Qdk.AccountDetails!.GameAccount!.PlayerId.Value;

    private static long SessionPlayerId => SessionClient.Session!.PlayerId.Value;

    /// <summary>The player's ID in the storage, which other services use.</summary>
    private static string? StoredQid => GetService<IPersistencyService>().GetString(QidKey, null);

    [Fact]
    public void APlayerKeepsTheirAccountAcrossRestartsAndExpiredTokens()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        var playerId = AccountPlayerId;
        Assert.Equal(playerId, SessionPlayerId);

        // The identity service needs no token from the studio.
        Assert.DoesNotContain("/get-auth-token", TakeRequestedPaths());

        // If the stored token cannot be renewed, the player signs in again with the credentials of the installation.
        RestartGame();
        AddFault(FaultKind.TokenRefused, address: "", times: 1);
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal(playerId, AccountPlayerId);

        SessionClient.RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal(playerId, AccountPlayerId);
    }

    [Fact]
    public void MigrationDuringALoginEndsWithTheNewAccount()
    {
        var heldRequests = HoldRequests("/get-auth-token");
        var login = Qdk.Login();
        WaitFor(() => heldRequests.IsAnySent);
        Identity.Migrator!.MarkAsQIdentityUser();
        heldRequests.Release();

        Assert.True(WaitFor(login).IsSuccessful);
        Assert.False(Qdk.ShouldUseLegacyAuthentication);
        Assert.Equal(AccountPlayerId, SessionPlayerId);
    }

    /// <summary>The stored ID is used to delete the player's data, so it must always be up to date.</summary>
    [Fact]
    public void ANewAccountChangesTheStoredIdAtOnce()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        CreateAnonymousAccount();
        Assert.Equal($"{AccountPlayerId}", StoredQid);
    }

    /// <summary>A failed login is not retried while a session exists, so it must not leave a wrong ID behind.</summary>
    [Fact]
    public void AManualSignInAfterAFailedLoginUsesItsOwnId()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);

        // After a session has expired, Login sends its requests even if the player has been signed in again.
        SessionClient.RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        AddFault(FaultKind.Refusing, address: "");
        Assert.False(WaitFor(Qdk.Login()).IsSuccessful);

        Backend.Faults.Clear();
        CreateAnonymousAccount();
        var isSignedIn = false;
        Qdk.WhenLoggedIn(login => isSignedIn = login.IsSuccessful, invokeImmediatelyOnPreviousLoginError: true);
        Assert.True(isSignedIn);
        Assert.Equal($"{AccountPlayerId}", WaitFor(GetService<IQidService>().GetAsync()));
    }

    /// <summary>A game's own callbacks need not request the ID when the account changes.</summary>
    [Fact]
    public void TheIdBelongsToTheCurrentAccountEvenIfTheSessionCannotBeRenewed()
    {
        ContextBuilder.Create().BeginContext(QIdentityServiceConsts.Context.Name)
            .PutData(QIdentityServiceConsts.Context.KeyAuthenticationFlowCallback, new PassiveCallback());
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal($"{AccountPlayerId}", WaitFor(GetService<IQidService>().GetAsync()));

        CreateAnonymousAccount();
        AddFault(FaultKind.Refusing, address: "");
        SessionClient.RaiseSessionExpired();
        Assert.False(WaitForLogin().IsSuccessful);
        Assert.Equal($"{AccountPlayerId}", WaitFor(GetService<IQidService>().GetAsync()));
    }

    [Fact]
    public void AManualSignInDuringASlowStartAppliesToAllServices()
    {
        MarkAsIdentityUser();
        var heldRequests = HoldRequests("account/create");
        var automaticLogin = Qdk.Login();
        WaitFor(() => heldRequests.IsAnySent);

        // Only the request of the automatic login is delayed.
        DelayRequest = static _ => Task.CompletedTask;
        CreateAnonymousAccount();
        var playerId = AccountPlayerId;

        heldRequests.Release();
        Assert.True(WaitFor(automaticLogin).IsSuccessful);
        Assert.Equal(playerId, AccountPlayerId);
        Assert.Equal(playerId, SessionPlayerId);
        Assert.Null(Qdk.LastLoginError);
    }

    /// <summary>
    /// The player is migrated during a request of the legacy login, or after this login if the path is null. The login may still fail.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(null, true)]
    [InlineData("/get-auth-token", false)]
    [InlineData("/get-integration-auth-token", false)]
    [InlineData("/session", false)]
    [InlineData("/session", true)]
    public void AMigratedPlayerHasTheNewIdEverywhere(string? pathDuringMigration, bool isSessionRefused)
    {
        const string oldId = "7";
        var storage = GetService<IPersistencyService>();
        storage.SetString(QidKey, oldId, flush: true);
        if (isSessionRefused)
        {
            AddFault(FaultKind.Refusing, "/session");
        }

        var heldRequests = pathDuringMigration == null ? null : HoldRequests(pathDuringMigration);
        StartSignInService();

        // Wait for the chosen request or, without one, for the end of the login.
        WaitFor(() => heldRequests?.IsAnySent ?? (Qdk.IsLoggedIn || Qdk.LastLoginError != null));

        var idChanges = new List<string>();
        GetService<IQidService>().OnChanged += (_, change) => idChanges.Add($"{change.PreviousValue} {change.NewValue}");
        Identity.Migrator!.MarkAsQIdentityUser();
        Assert.Null(Qdk.LastLoginError);
        Assert.False(Qdk.IsLoggedIn);

        heldRequests?.Release();
        WaitFor(() => idChanges.Count > 0);
        Assert.Equal([$"{oldId} {AccountPlayerId}"], idChanges);
        Assert.Equal($"{AccountPlayerId}", StoredQid);
        Assert.Equal(oldId, storage.GetString(PreviousQidKey, null));
        Assert.Null(Qdk.LastLoginError);
        Assert.True(Qdk.IsLoggedIn);
        Assert.Equal(AccountPlayerId, SessionPlayerId);
    }

    /// <summary>The player must not see a sign-in dialog at the start, even if the identity service demands another proof.</summary>
    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Silent)]
    [InlineData(FaultKind.Broken)]
    [InlineData(FaultKind.Challenge)]
    public void AFailedLoginEndsWithoutAPrompt(FaultKind fault)
    {
        MarkAsIdentityUser();
        AddFault(fault, address: "");
        Assert.False(WaitForLogin(advancesClock: fault == FaultKind.Silent).IsSuccessful);
        Backend.Faults.Clear();
        Assert.True(WaitForLogin().IsSuccessful);
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Lost)]
    [InlineData(FaultKind.Broken)]
    [InlineData(FaultKind.Challenge)]
    public void AFailedLoginIsRetriedAutomatically(FaultKind fault)
    {
        MarkAsIdentityUser();
        AddFault(fault, address: "");
        Assert.False(WaitForLogin().IsSuccessful);
        Backend.Faults.Clear();
        WaitForAutomaticLogin(static () => SessionClient.HasUserAuth);
    }

    [Fact]
    public void ADeletedAccountIsReplacedAutomatically()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        var deletedPlayerId = AccountPlayerId;
        AddFault(FaultKind.Gone, address: "", times: 1);
        SessionClient.RaiseSessionExpired();
        WaitForAutomaticLogin(() => SessionClient.HasUserAuth && AccountPlayerId != deletedPlayerId);
    }

    [Fact]
    public void AFailedLoginAfterMigrationIsRetriedAutomatically()
    {
        Assert.True(WaitForLogin().IsSuccessful);
        AddFault(FaultKind.Refusing, "account/create", times: 1);
        Identity.Migrator!.MarkAsQIdentityUser();
        WaitForAutomaticLogin(static () => SessionClient.HasUserAuth && StoredQid == $"{AccountPlayerId}");
    }

    [Fact]
    public void ANewAccountReportsTheOldAndTheNewId()
    {
        MarkAsIdentityUser();
        const string oldId = "7";
        var storage = GetService<IPersistencyService>();
        storage.SetString(QidKey, oldId, flush: true);

        // The automatic login at the start fails, so the old ID is used at first.
        AddFault(FaultKind.Refusing, address: "");
        StartSignInService();
        var qidService = GetService<IQidService>();
        Assert.Equal(oldId, WaitFor(qidService.GetAsync()));

        var idChanges = new List<(string? PreviousValue, string? NewValue)>();

        // An exception in one listener must not stop the others.
        qidService.OnChanged += static (_, _) => throw new InvalidOperationException("A broken listener.");
        string? storedIdDuringChange = null;
        string? previousIdDuringChange = null;
        qidService.OnChanged += (_, change) =>
        {
            idChanges.Add((change.PreviousValue, change.NewValue));
            storedIdDuringChange = StoredQid;
            previousIdDuringChange = storage.GetString(PreviousQidKey, null);
        };
        Backend.Faults.Clear();
        Assert.True(WaitForLogin().IsSuccessful);

        // Repeated requests return the new ID without reporting another change.
        var newId = $"{AccountPlayerId}";
        Assert.Equal(newId, WaitFor(qidService.GetAsync()));
        Assert.Equal(newId, WaitFor(qidService.GetAsync()));
        Assert.Equal([(oldId, newId)], idChanges);

        // The old ID is stored as the previous one before the listeners are notified, and the new ID is stored afterwards.
        Assert.Equal(oldId, storedIdDuringChange);
        Assert.Equal(oldId, previousIdDuringChange);
        Assert.Equal(newId, StoredQid);

        // The ID comes from the account, so the game does not request it separately.
        Assert.DoesNotContain("/qids/map", TakeRequestedPaths());
    }

    [Fact]
    public void ALateLegacyResponseDoesNotReplaceTheNewId()
    {
        var heldRequests = HoldRequests("/qids/map");
        StartSignInService();
        var qid = GetService<IQidService>().GetAsync();
        WaitFor(() => heldRequests.IsAnySent);
        Identity.Migrator!.MarkAsQIdentityUser();
        WaitFor(static () => Qdk.IsLoggedIn);

        heldRequests.Release();
        Assert.Equal($"{AccountPlayerId}", WaitFor(qid));
        Assert.Equal($"{AccountPlayerId}", StoredQid);
    }

    private static void MarkAsIdentityUser() => GetService<IPersistencyService>().SetBool("qidentity_user", true, flush: true);

    private sealed class PassiveCallback : AuthenticationFlowCallback
    {
        public override void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount)
        {
        }
    }
}
