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

/// <summary>Tests how the player of a new installation signs in.</summary>
public sealed class LoginTests : BackendTest
{
    private const string StudioTokenPath = "/get-auth-token";
    private const string PublisherTokenPath = "/get-integration-auth-token";
    private const string SessionPath = "/session";

    public static TheoryData<string, FaultKind> FailureCases { get; } = new MatrixTheoryData<string, FaultKind>(
        [StudioTokenPath, PublisherTokenPath, SessionPath], [FaultKind.Silent, FaultKind.Refusing, FaultKind.Expired, FaultKind.Broken, FaultKind.Lost]);

    /// <summary>Returns only the requests of logins, because other services also send requests after the player has signed in.</summary>
    private new string[] TakeRequestedPaths() =>
        [.. base.TakeRequestedPaths().Where(static path => path is StudioTokenPath or PublisherTokenPath or SessionPath)];

    private static IQdkService Qdk => ServiceUtils.LoadDependency<IQdkService, QdkService>();

    [Fact]
    public void ANewInstallationNeedsThreeRequestsAndTheNextStartOne()
    {
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
        Assert.True(Qdk.IsLoggedIn);

        RestartGame();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([SessionPath], TakeRequestedPaths());
    }

    [Fact]
    public void ConcurrentCallersShareOneLogin()
    {
        var notifiedCallers = new List<int>();
        Qdk.WhenLoggedIn(
            _ =>
            {
                notifiedCallers.Add(1);
                throw new InvalidOperationException("The barn door is stuck.");
            },
            invokeImmediatelyOnPreviousLoginError: false);
        Qdk.WhenLoggedIn(_ => notifiedCallers.Add(2), invokeImmediatelyOnPreviousLoginError: false);
        Task<Result<LoginError>>[] logins = [Qdk.Login(), Qdk.Login(), Qdk.Login()];
        WaitFor(() => Array.TrueForAll(logins, static login => login.IsCompleted));
        Assert.All(logins, static login => Assert.True(login.Result.IsSuccessful));
        Assert.Equal([1, 2], notifiedCallers);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    [Theory]
    [MemberData(nameof(FailureCases))]
    public void EveryFailedLoginIsReported(string path, FaultKind fault)
    {
        AddFault(fault, path);
        Assert.False(WaitForLogin(advancesClock: fault == FaultKind.Silent).IsSuccessful);
        Assert.Equal(LoginError.Unknown, Qdk.LastLoginError);
        Assert.False(Qdk.IsLoggedIn);

        // Callers who accept a known failure are notified at once. The others are notified at the end of the next login, whoever starts it.
        Assert.True(Qdk.WhenLoggedIn(static result => Assert.False(result.IsSuccessful), invokeImmediatelyOnPreviousLoginError: true));
        bool? hasSession = null;
        Assert.False(Qdk.WhenLoggedIn(result => hasSession = result.IsSuccessful, invokeImmediatelyOnPreviousLoginError: false));
        Backend.Faults.Clear();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Null(Qdk.LastLoginError);
        Assert.True(hasSession);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFailedLoginIsRetriedAutomatically(bool hadSession)
    {
        if (hadSession)
        {
            WaitForLogin();
            _ = TakeRequestedPaths();
        }

        AddFault(FaultKind.Refusing, "");
        if (hadSession)
        {
            Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        }

        Assert.False(WaitForLogin().IsSuccessful);
        Backend.Faults.Clear();
        _ = TakeRequestedPaths();
        var requestedPaths = new List<string>();
        WaitFor(() =>
        {
            // Let the delay before the next attempt pass, but leave the backend enough time to respond.
            Host.FrameDuration = 0.01;
            Thread.Sleep(1);
            requestedPaths.AddRange(TakeRequestedPaths());
            return requestedPaths.Contains(SessionPath);
        });
        Assert.True(WaitForLogin().IsSuccessful);
    }

    [Fact]
    public void ARejectedTokenIsReplaced()
    {
        WaitForLogin();
        var client = Qdk.Qdk!.Get<ServiceClientBase>();
        Backend.Sessions.End($"{client.Session!.PlayerId}");
        Qdk.Logout();
        Assert.False(Qdk.IsLoggedIn);
        _ = TakeRequestedPaths();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([SessionPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    [Fact]
    public void AnExpiredSessionIsRenewedByOneLogin()
    {
        WaitForLogin();
        _ = TakeRequestedPaths();
        Qdk.Qdk!.Get<ServiceClientBase>().RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([SessionPath], TakeRequestedPaths());

        // After the renewal, callers do not need to wait for a login.
        Assert.True(Qdk.WhenLoggedIn(static result => Assert.True(result.IsSuccessful), invokeImmediatelyOnPreviousLoginError: false));
        Assert.False(Qdk.IsLoggedIn);
        Host.Now += TimeSpan.FromDays(2);
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    [Fact]
    public void AFailedStartCanBeRepeated()
    {
        // The callback removes the app ID while the publisher's services are created, so the studio's services cannot start.
        ContextBuilder.Create().BeginContext(QdkServiceConsts.Context.Name).PutData(
            QdkServiceConsts.Context.KeyQdkConfigureCallback, new AppIdRemover());
        Assert.Throws<VXException>(static () => Qdk);
        Assert.Null(SceneObject.Find("_QdkController"));

        Context.GetInstance().RemoveData(QdkServiceConsts.Context.Name, QdkServiceConsts.Context.KeyQdkConfigureCallback);
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", AppId, updateIfExists: true);
        Assert.True(WaitForLogin().IsSuccessful);
    }

    [Fact]
    public void ALoginFailsAtOnceWithoutThePublishersServices()
    {
        SceneObject.Create("_QdkController");
        Assert.False(WaitForLogin().IsSuccessful);
        Assert.Empty(TakeRequestedPaths());
        Qdk.Qdk!.Dispose();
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

    private sealed class AppIdRemover : IQdkConfigurationCallback
    {
        public void Configure(Quenza.Core.Qdk.Builder builder) =>
            Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", " ", updateIfExists: true);
    }
}
