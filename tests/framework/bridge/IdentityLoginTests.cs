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

/// <summary>How players of the identity service get their session.</summary>
public sealed class IdentityLoginTests : BridgeTest
{
    private static IQdkService Qdk => ServiceUtils.LoadDependency<IQdkService, QdkService>();

    private static QIdentityService Identity => (QIdentityService)Service<IQIdentityService>();

    private static long Player => Qdk.AccountDetails!.GameAccount!.PlayerId.Value;

    [Fact]
    public void APlayerKeepsHisAccountOverStartsExpiriesAndRefusedTokens()
    {
        BecomeKnown();
        Assert.True(Ends().IsSuccessful);
        var player = Player;
        Assert.Equal(player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
        Assert.DoesNotContain("/get-auth-token", Paths);

        Restart();
        Fail(FaultKind.TokenRefused, "", 1);
        Assert.True(Ends().IsSuccessful);
        Assert.Equal(player, Player);

        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(Ends().IsSuccessful);
        Assert.Equal(player, Player);
    }

    [Fact]
    public void WhoIsBroughtOverDuringALoginEndsWithHisNewAccount()
    {
        Delay = async path =>
        {
            if (path == "/get-auth-token")
            {
                Delay = static _ => Task.CompletedTask;
                await Task.Yield();
                MainThread.Post(static () => Identity.Migrator!.MarkAsQIdentityUser());
            }
        };
        var login = Qdk.Login();
        Await(() => login.IsCompleted);
        Assert.True(login.Result.IsSuccessful);
        Assert.False(Qdk.ShouldUseLegacyAuthentication);
        Assert.Equal(Player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
    }

    /// <summary>His data are deleted by that id.</summary>
    [Fact]
    public void WhoTakesAnotherAccountHasItsIdAtOnce()
    {
        BecomeKnown();
        Assert.True(Ends().IsSuccessful);
        Assert.True(Await(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        Assert.Equal($"{Player}", Service<IPersistencyService>().GetString("quenza_qid", null));
    }

    /// <summary>Nobody repeats a login that fails while there is a session, so what it leaves behind would stay.</summary>
    [Fact]
    public void WhoSignsInHimselfAfterARenewalAndAFailureHasHisOwnId()
    {
        BecomeKnown();
        Assert.True(Ends().IsSuccessful);
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(Ends().IsSuccessful);
        Fail(FaultKind.Refusing, "");
        Assert.False(Await(Qdk.Login()).IsSuccessful);

        World.Faults.Clear();
        Assert.True(Await(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        var isSignedIn = false;
        Qdk.WhenLoggedIn(login => isSignedIn = login.IsSuccessful, true);
        Assert.True(isSignedIn);
        Assert.Equal($"{Player}", Await(Service<IQidService>().GetAsync()));
    }

    [Fact]
    public void WhoSignsInHimselfDuringASlowStartIsSignedInForAll()
    {
        BecomeKnown();
        var isReached = false;
        var answer = new TaskCompletionSource();
        Delay = path =>
        {
            if (!path.EndsWith("account/create", StringComparison.Ordinal))
            {
                return Task.CompletedTask;
            }

            Delay = static _ => Task.CompletedTask;
            isReached = true;
            return answer.Task;
        };
        var start = Qdk.Login();
        Await(() => isReached);
        Assert.True(Await(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        var player = Player;
        answer.SetResult();
        Assert.True(Await(start).IsSuccessful);
        Assert.Equal((player, player, null), (Player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value, Qdk.LastLoginError));
    }

    /// <param name="path">Where the old road's login is when the player is brought over; it has ended without one.</param>
    [Theory]
    [InlineData(null, false)]
    [InlineData(null, true)]
    [InlineData("/get-auth-token", false)]
    [InlineData("/get-integration-auth-token", false)]
    [InlineData("/session", false)]
    [InlineData("/session", true)]
    public void WhoIsBroughtOverHasHisNewIdEverywhere(string? path, bool fails)
    {
        var store = Service<IPersistencyService>();
        store.SetString("quenza_qid", "7", true);
        var isReached = false;
        var answer = new TaskCompletionSource();
        Delay = asked =>
        {
            isReached |= asked == path;
            return asked == path ? answer.Task : Task.CompletedTask;
        };
        if (fails)
        {
            Fail(FaultKind.Refusing, "/session");
        }

        _ = Qdk;
        Await(() => path == null ? Qdk.IsLoggedIn || Qdk.LastLoginError != null : isReached);
        var told = new List<string>();
        Service<IQidService>().OnChanged += (_, change) => told.Add($"{change.PreviousValue} {change.NewValue}");
        Identity.Migrator!.MarkAsQIdentityUser();
        Assert.Equal((null, false), (Qdk.LastLoginError, Qdk.IsLoggedIn));

        answer.SetResult();
        Await(() => told.Count > 0);
        Assert.Equal([$"7 {Player}"], told);
        Assert.Equal(($"{Player}", "7"), (store.GetString("quenza_qid", null), store.GetString("quenza_qid_changed", null)));
        Assert.Equal((null, true), (Qdk.LastLoginError, Qdk.IsLoggedIn));
        Assert.Equal(Player, Qdk.Qdk!.Get<ServiceClientBase>().Session!.PlayerId.Value);
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Silent)]
    [InlineData(FaultKind.Broken)]
    [InlineData(FaultKind.Challenge)]
    public void EveryLoginEndsWithoutAQuestion(FaultKind fault)
    {
        BecomeKnown();
        Fail(fault, "");
        Assert.False(Ends(fault == FaultKind.Silent).IsSuccessful);
        World.Faults.Clear();
        Assert.True(Ends().IsSuccessful);
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Lost)]
    [InlineData(FaultKind.Broken)]
    [InlineData(FaultKind.Challenge)]
    public void ASessionComesByItselfOnceTheServersAnswer(FaultKind fault)
    {
        BecomeKnown();
        Fail(fault, "");
        Assert.False(Ends().IsSuccessful);
        World.Faults.Clear();
        ComesByItself(static () => true);
    }

    [Fact]
    public void WhoseAccountIsGoneIsSomebodyNewByItself()
    {
        BecomeKnown();
        Assert.True(Ends().IsSuccessful);
        var player = Player;
        Fail(FaultKind.Gone, "", 1);
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        ComesByItself(() => Player != player);
    }

    [Fact]
    public void WhoIsBroughtOverToBusyServersGetsHisSessionByItself()
    {
        Assert.True(Ends().IsSuccessful);
        Fail(FaultKind.Refusing, "account/create", 1);
        Identity.Migrator!.MarkAsQIdentityUser();
        ComesByItself(static () => Service<IPersistencyService>().GetString("quenza_qid", null) == $"{Player}");
    }

    [Fact]
    public void HisAccountBringsItsIdAlongAndTheOneBeforeIsTold()
    {
        BecomeKnown();
        var store = Service<IPersistencyService>();
        store.SetString("quenza_qid", "7", true);
        Fail(FaultKind.Refusing, "");
        var qids = (Qdk, Service<IQidService>()).Item2;
        Assert.Equal("7", Await(qids.GetAsync()));

        var told = new List<string>();
        qids.OnChanged += static (_, _) => throw new InvalidOperationException("The barn door is stuck.");
        qids.OnChanged += (_, change) => told.Add(
            $"{change.PreviousValue} {change.NewValue} {store.GetString("quenza_qid_changed", null)} {store.GetString("quenza_qid", null)}");
        World.Faults.Clear();
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([$"{Player}", $"{Player}"], [Await(qids.GetAsync()), Await(qids.GetAsync())]);
        Assert.Equal([$"7 {Player} 7 7"], told);
        Assert.Equal($"{Player}", store.GetString("quenza_qid", null));
        Assert.DoesNotContain("/qids/map", Paths);
    }

    [Fact]
    public void ALateAnswerOfTheOldRoadLeavesHimHisNewId()
    {
        var isReached = false;
        var answer = new TaskCompletionSource();
        Delay = path =>
        {
            isReached |= path == "/qids/map";
            return path == "/qids/map" ? answer.Task : Task.CompletedTask;
        };
        var qid = (Qdk, Service<IQidService>()).Item2.GetAsync();
        Await(() => isReached);
        Identity.Migrator!.MarkAsQIdentityUser();
        Await(static () => Qdk.IsLoggedIn);
        answer.SetResult();
        Assert.Equal($"{Player}", Await(qid));
        Assert.Equal($"{Player}", Service<IPersistencyService>().GetString("quenza_qid", null));
    }

    private static void BecomeKnown() => Service<IPersistencyService>().SetBool("qidentity_user", true, true);

    /// <summary>Waits for a session for which nobody asks.</summary>
    private void ComesByItself(Func<bool> isRight)
    {
        var client = Qdk.Qdk!.Get<ServiceClientBase>();
        Await(() =>
        {
            // The pause before the next try has to pass, and the servers must be able to follow.
            Host.FrameDuration = 0.01;
            Thread.Sleep(1);
            return client.HasUserAuth && isRight();
        });
    }

    /// <summary>Waits for the end of a login, if need be until requests have run out of time.</summary>
    private Result<LoginError> Ends(bool takesLong = false)
    {
        Result<LoginError>? result = null;
        if (!Qdk.WhenLoggedIn(given => result = given, false) && Qdk.LastLoginError != null)
        {
            _ = Qdk.Login();
        }

        Await(() =>
        {
            Host.Now += TimeSpan.FromSeconds(takesLong ? 0.1 : 0);
            return result != null;
        });
        return result!;
    }
}
