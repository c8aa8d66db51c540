using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using Assert = Xunit.Assert;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

/// <summary>Tests how players of the identity service sign in.</summary>
public sealed class IdentityLoginTests : BackendTest
{
    private static IQdkService Qdk => ServiceUtils.LoadDependency<IQdkService, QdkService>();

    private static QIdentityService Identity => (QIdentityService)GetService<IQIdentityService>();

    private static long PlayerId => Qdk.AccountDetails!.GameAccount!.PlayerId.Value;

    [Fact]
    public void APlayerKeepsTheirAccountAcrossRestartsAndExpiredTokens()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        var player = PlayerId;
        Assert.Equal(player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
        Assert.DoesNotContain("/get-auth-token", TakeRequestedPaths());

        RestartGame();
        AddFault(FaultKind.TokenRefused, "", 1);
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal(player, PlayerId);

        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal(player, PlayerId);
    }

    [Fact]
    public void MigrationDuringALoginEndsWithTheNewAccount()
    {
        DelayRequest = async path =>
        {
            if (path == "/get-auth-token")
            {
                DelayRequest = static _ => Task.CompletedTask;
                await Task.Yield();
                MainThread.Post(static () => Identity.Migrator!.MarkAsQIdentityUser());
            }
        };
        var login = Qdk.Login();
        WaitFor(() => login.IsCompleted);
        Assert.True(login.Result.IsSuccessful);
        Assert.False(Qdk.ShouldUseLegacyAuthentication);
        Assert.Equal(PlayerId, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
    }

    /// <summary>The stored ID is used to delete the player's data, so it must always be up to date.</summary>
    [Fact]
    public void ANewAccountChangesTheStoredIdAtOnce()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.True(WaitFor(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        Assert.Equal($"{PlayerId}", GetService<IPersistencyService>().GetString("quenza_qid", null));
    }

    /// <summary>A failed login is not retried while a session exists, so it must not leave a wrong ID behind.</summary>
    [Fact]
    public void AManualSignInAfterAFailedLoginUsesItsOwnId()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        AddFault(FaultKind.Refusing, "");
        Assert.False(WaitFor(Qdk.Login()).IsSuccessful);

        Backend.Faults.Clear();
        Assert.True(WaitFor(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        var isSignedIn = false;
        Qdk.WhenLoggedIn(login => isSignedIn = login.IsSuccessful, invokeImmediatelyOnPreviousLoginError: true);
        Assert.True(isSignedIn);
        Assert.Equal($"{PlayerId}", WaitFor(GetService<IQidService>().GetAsync()));
    }

    [Fact]
    public void AManualSignInDuringASlowStartAppliesToAllServices()
    {
        MarkAsIdentityUser();
        var isRequestSent = false;
        var response = new TaskCompletionSource();
        DelayRequest = path =>
        {
            if (!path.EndsWith("account/create", StringComparison.Ordinal))
            {
                return Task.CompletedTask;
            }

            DelayRequest = static _ => Task.CompletedTask;
            isRequestSent = true;
            return response.Task;
        };
        var start = Qdk.Login();
        WaitFor(() => isRequestSent);
        Assert.True(WaitFor(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        var player = PlayerId;
        response.SetResult();
        Assert.True(WaitFor(start).IsSuccessful);
        Assert.Equal(player, PlayerId);
        Assert.Equal(player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
        Assert.Null(Qdk.LastLoginError);
    }

    /// <param name="path">The legacy login's request during which the player is migrated, or null if this login has already ended.</param>
    [Theory]
    [InlineData(null, false)]
    [InlineData(null, true)]
    [InlineData("/get-auth-token", false)]
    [InlineData("/get-integration-auth-token", false)]
    [InlineData("/session", false)]
    [InlineData("/session", true)]
    public void AMigratedPlayerHasTheNewIdEverywhere(string? path, bool fails)
    {
        var store = GetService<IPersistencyService>();
        store.SetString("quenza_qid", "7", flush: true);
        var isRequestSent = false;
        var response = new TaskCompletionSource();
        DelayRequest = requestedPath =>
        {
            isRequestSent |= requestedPath == path;
            return requestedPath == path ? response.Task : Task.CompletedTask;
        };
        if (fails)
        {
            AddFault(FaultKind.Refusing, "/session");
        }

        _ = Qdk; // Loads the services.
        WaitFor(() => path == null ? Qdk.IsLoggedIn || Qdk.LastLoginError != null : isRequestSent);
        var changes = new List<string>();
        GetService<IQidService>().OnChanged += (_, change) => changes.Add($"{change.PreviousValue} {change.NewValue}");
        Identity.Migrator!.MarkAsQIdentityUser();
        Assert.Null(Qdk.LastLoginError);
        Assert.False(Qdk.IsLoggedIn);

        response.SetResult();
        WaitFor(() => changes.Count > 0);
        Assert.Equal([$"7 {PlayerId}"], changes);
        Assert.Equal($"{PlayerId}", store.GetString("quenza_qid", null));
        Assert.Equal("7", store.GetString("quenza_qid_changed", null));
        Assert.Null(Qdk.LastLoginError);
        Assert.True(Qdk.IsLoggedIn);
        Assert.Equal(PlayerId, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Silent)]
    [InlineData(FaultKind.Broken)]
    [InlineData(FaultKind.Challenge)]
    public void EveryLoginEndsWithoutAPrompt(FaultKind fault)
    {
        MarkAsIdentityUser();
        AddFault(fault, "");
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
        AddFault(fault, "");
        Assert.False(WaitForLogin().IsSuccessful);
        Backend.Faults.Clear();
        WaitForAutomaticLogin(static () => true);
    }

    [Fact]
    public void ADeletedAccountIsReplacedAutomatically()
    {
        MarkAsIdentityUser();
        Assert.True(WaitForLogin().IsSuccessful);
        var player = PlayerId;
        AddFault(FaultKind.Gone, "", 1);
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        WaitForAutomaticLogin(() => PlayerId != player);
    }

    [Fact]
    public void AFailedLoginAfterMigrationIsRetriedAutomatically()
    {
        Assert.True(WaitForLogin().IsSuccessful);
        AddFault(FaultKind.Refusing, "account/create", 1);
        Identity.Migrator!.MarkAsQIdentityUser();
        WaitForAutomaticLogin(static () => GetService<IPersistencyService>().GetString("quenza_qid", null) == $"{PlayerId}");
    }

    [Fact]
    public void ANewAccountReportsTheOldAndTheNewId()
    {
        MarkAsIdentityUser();
        var store = GetService<IPersistencyService>();
        store.SetString("quenza_qid", "7", flush: true);
        AddFault(FaultKind.Refusing, "");
        _ = Qdk; // Loads the services.
        var qids = GetService<IQidService>();
        Assert.Equal("7", WaitFor(qids.GetAsync()));

        var changes = new List<string>();
        qids.OnChanged += static (_, _) => throw new InvalidOperationException("The barn door is stuck.");
        qids.OnChanged += (_, change) => changes.Add(
            $"{change.PreviousValue} {change.NewValue} {store.GetString("quenza_qid_changed", null)} {store.GetString("quenza_qid", null)}");
        Backend.Faults.Clear();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([$"{PlayerId}", $"{PlayerId}"], [WaitFor(qids.GetAsync()), WaitFor(qids.GetAsync())]);
        Assert.Equal([$"7 {PlayerId} 7 7"], changes);
        Assert.Equal($"{PlayerId}", store.GetString("quenza_qid", null));
        Assert.DoesNotContain("/qids/map", TakeRequestedPaths());
    }

    [Fact]
    public void ALateLegacyResponseDoesNotReplaceTheNewId()
    {
        var isRequestSent = false;
        var response = new TaskCompletionSource();
        DelayRequest = path =>
        {
            isRequestSent |= path == "/qids/map";
            return path == "/qids/map" ? response.Task : Task.CompletedTask;
        };
        _ = Qdk; // Loads the services.
        var qid = GetService<IQidService>().GetAsync();
        WaitFor(() => isRequestSent);
        Identity.Migrator!.MarkAsQIdentityUser();
        WaitFor(static () => Qdk.IsLoggedIn);
        response.SetResult();
        Assert.Equal($"{PlayerId}", WaitFor(qid));
        Assert.Equal($"{PlayerId}", GetService<IPersistencyService>().GetString("quenza_qid", null));
    }

    private static void MarkAsIdentityUser() => GetService<IPersistencyService>().SetBool("qidentity_user", true, flush: true);

    /// <summary>Waits until the service has signed in again without a call by the game.</summary>
    private void WaitForAutomaticLogin(Func<bool> condition)
    {
        var client = Qdk.Qdk!.Get<ServiceClientBase>();
        WaitFor(() =>
        {
            // Let the delay before the next attempt pass, but leave the backend enough time to respond.
            Host.FrameDuration = 0.01;
            Thread.Sleep(1);
            return client.HasUserAuth && condition();
        });
    }

    /// <summary>Returns the result of the running login. Starts another login if the last one has failed.</summary>
    /// <param name="advancesClock">Whether to advance the clock until the requests time out.</param>
    private Result<LoginError> WaitForLogin(bool advancesClock = false)
    {
        Result<LoginError>? result = null;
        var isNotified = Qdk.WhenLoggedIn(loginResult => result = loginResult, invokeImmediatelyOnPreviousLoginError: false);
        if (!isNotified && Qdk.LastLoginError != null)
        {
            _ = Qdk.Login();
        }

        WaitFor(() =>
        {
            if (advancesClock)
            {
                Host.Now += TimeSpan.FromSeconds(0.1);
            }

            return result != null;
        });
        return result!;
    }
}
