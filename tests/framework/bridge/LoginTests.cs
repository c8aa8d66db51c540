using Backend;
using Nexo;
using Quenza.Core.Util;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using Assert = Xunit.Assert;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

/// <summary>How a player of a fresh installation gets his session.</summary>
public sealed class LoginTests : BridgeTest
{
    private const string StudioToken = "/get-auth-token";
    private const string PublisherToken = "/get-integration-auth-token";
    private const string Session = "/session";

    public static TheoryData<string, FaultKind> Failures { get; } = new MatrixTheoryData<string, FaultKind>(
        [StudioToken, PublisherToken, Session], [FaultKind.Silent, FaultKind.Refusing, FaultKind.Expired, FaultKind.Broken, FaultKind.Lost]);

    /// <summary>What logins have asked. Other services ask too as soon as a player is signed in.</summary>
    private new string[] Paths => [.. base.Paths.Where(static path => path is StudioToken or PublisherToken or Session)];

    private static IQdkService Qdk => ServiceUtils.LoadDependency<IQdkService, QdkService>();

    [Fact]
    public void ANewInstallationSignsInWithThreeRequestsAndTheNextStartWithOne()
    {
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([StudioToken, PublisherToken, Session], Paths);
        Assert.True(Qdk.IsLoggedIn);

        Restart();
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([Session], Paths);
    }

    [Fact]
    public void ThoseWhoSignInAtOnceShareOneLogin()
    {
        var told = new List<int>();
        Qdk.WhenLoggedIn(
            _ =>
            {
                told.Add(1);
                throw new InvalidOperationException("The barn door is stuck.");
            },
            false);
        Qdk.WhenLoggedIn(_ => told.Add(2), false);
        Task<Result<LoginError>>[] logins = [Qdk.Login(), Qdk.Login(), Qdk.Login()];
        Await(() => Array.TrueForAll(logins, static login => login.IsCompleted));
        Assert.All(logins, static login => Assert.True(login.Result.IsSuccessful));
        Assert.Equal([1, 2], told);
        Assert.Equal([StudioToken, PublisherToken, Session], Paths);
    }

    [Theory]
    [MemberData(nameof(Failures))]
    public void EveryLoginEndsWhateverGoesWrong(string path, FaultKind fault)
    {
        Fail(fault, path);
        Assert.False(Ends(fault == FaultKind.Silent).IsSuccessful);
        Assert.Equal((LoginError.Unknown, false), (Qdk.LastLoginError, Qdk.IsLoggedIn));

        // Who knows of the failure need not wait; who waits for a session is told at the end of the next login, which somebody else begins.
        Assert.True(Qdk.WhenLoggedIn(static result => Assert.False(result.IsSuccessful), true));
        bool? isThere = null;
        Assert.False(Qdk.WhenLoggedIn(result => isThere = result.IsSuccessful, false));
        World.Faults.Clear();
        Assert.True(Ends().IsSuccessful);
        Assert.Equal((null, true), (Qdk.LastLoginError, isThere));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASessionComesByItselfOnceTheServersAnswer(bool hadOne)
    {
        if (hadOne)
        {
            Ends();
            _ = Paths;
        }

        Fail(FaultKind.Refusing, "");
        if (hadOne)
        {
            Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        }

        Assert.False(Ends().IsSuccessful);
        World.Faults.Clear();
        _ = Paths;
        var asked = new List<string>();
        Await(() =>
        {
            // The pause before the next try has to pass, and the servers must be able to follow.
            Host.FrameDuration = 0.01;
            Thread.Sleep(1);
            asked.AddRange(Paths);
            return asked.Contains(Session);
        });
        Assert.True(Ends().IsSuccessful);
    }

    [Fact]
    public void ATokenThatTheGatewayRefusesIsReplaced()
    {
        Ends();
        var client = Qdk.Qdk!.Get<ServiceClientBase>();
        World.Sessions.End($"{client.Session!.PlayerId}");
        Qdk.Logout();
        Assert.False(Qdk.IsLoggedIn);
        _ = Paths;
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([Session, PublisherToken, Session], Paths);
    }

    [Fact]
    public void AfterAnExpiryOneLoginServesAllWhoWait()
    {
        Ends();
        _ = Paths;
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([Session], Paths);

        // From now on it is known that there is one again.
        Assert.True(Qdk.WhenLoggedIn(static result => Assert.True(result.IsSuccessful), false));
        Assert.False(Qdk.IsLoggedIn);
        Host.Now += TimeSpan.FromDays(2);
        Assert.True(Ends().IsSuccessful);
        Assert.Equal([StudioToken, PublisherToken, Session], Paths);
    }

    [Fact]
    public void AStartThatFailedOnTheWayLeavesTheNextOneWhole()
    {
        // The game takes its id back while the publisher's services are built, so the studio's cannot start.
        ContextBuilder.Create().BeginContext(QdkServiceConsts.Context.Name).PutData(QdkServiceConsts.Context.KeyQdkConfigureCallback, new Thief());
        Assert.Throws<VXException>(static () => Qdk);
        Assert.Null(SceneObject.Find("_QdkController"));

        Context.GetInstance().RemoveData(QdkServiceConsts.Context.Name, QdkServiceConsts.Context.KeyQdkConfigureCallback);
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", App, true);
        Assert.True(Ends().IsSuccessful);
    }

    [Fact]
    public void WithoutThePublishersServicesALoginFailsAtOnce()
    {
        SceneObject.Create("_QdkController");
        Assert.False(Ends().IsSuccessful);
        Assert.Empty(Paths);
        Qdk.Qdk!.Dispose();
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

    private sealed class Thief : IQdkConfigurationCallback
    {
        public void Configure(Quenza.Core.Qdk.Builder builder) => Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", " ", true);
    }
}
