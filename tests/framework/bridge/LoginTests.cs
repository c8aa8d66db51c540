/*
 * Follows a login through its three requests, for the studio's token, the publisher's token and
 * the session, and checks which of them are sent again after a restart, an expiry, a sign-out or a
 * failure. Tests add faults to the backend, start a login with WaitForLogin or wait for an
 * automatic one, and then compare the state of Qdk and SessionClient with the requested paths.
 * TakeRequestedPaths also empties the list, so each check covers only the requests since the
 * previous call. Some tests call it just to discard earlier requests.
 */
using Backend;
using Nexo;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Authentication;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using Assert = Xunit.Assert;

namespace Framework.Tests.Bridge;

/// <summary>Tests how the player of a new installation signs in.</summary>
public sealed class LoginTests : SignInTest
{
    private const string StudioTokenPath = "/get-auth-token";
    private const string PublisherTokenPath = "/get-integration-auth-token";
    private const string SessionPath = "/session";

    /// <summary>
    /// Combines three paths with five faults into 15 cases, which two of the tests share.
    /// </summary>
    public static TheoryData<string, FaultKind> FailureCases { get; } = new MatrixTheoryData<string, FaultKind>(
        [StudioTokenPath, PublisherTokenPath, SessionPath],
        [FaultKind.Silent, FaultKind.Refusing, FaultKind.Expired, FaultKind.Broken, FaultKind.Lost]);

    /// <summary>Returns only the requests of logins, because other services also send requests after the player has signed in.</summary>
    private new string[] TakeRequestedPaths() =>
        [.. base.TakeRequestedPaths().Where(static path => path is StudioTokenPath or PublisherTokenPath or SessionPath)];

    [Fact]
    public void ANewInstallationNeedsThreeRequestsAndTheNextStartOne()
    {
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
        Assert.True(Qdk.IsLoggedIn);

        RestartGame();
        Assert.True(WaitForLogin().IsSuccessful);
        // Both tokens survive the restart in the storage, so only the session is requested again.
        Assert.Equal([SessionPath], TakeRequestedPaths());
    }

    [Fact]
    public void ConcurrentCallersShareOneLogin()
    {
        var notifiedCallers = new List<string>();
        Qdk.WhenLoggedIn(
            _ =>
            {
                notifiedCallers.Add("first");
                throw new InvalidOperationException("An exception in one callback must not stop the others.");
            },
            invokeImmediatelyOnPreviousLoginError: false);
        Qdk.WhenLoggedIn(_ => notifiedCallers.Add("second"), invokeImmediatelyOnPreviousLoginError: false);
        // All three calls are made before the first is awaited. Three requests in total, not nine,
        // show that they share one login.
        Task<Result<LoginError>>[] logins = [Qdk.Login(), Qdk.Login(), Qdk.Login()];

        Assert.All(logins, login => Assert.True(WaitFor(login).IsSuccessful));
        Assert.Equal(["first", "second"], notifiedCallers);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    [Theory]
    [MemberData(nameof(FailureCases))]
    public void AFailedLoginIsReportedAndCanBeRepeated(string failingPath, FaultKind fault)
    {
        AddFault(fault, failingPath);
        // A silent server never answers, so the login ends only if the clock advances to its
        // timeout. The other faults end it without that.
        Assert.False(WaitForLogin(advancesClock: fault == FaultKind.Silent).IsSuccessful);
        Assert.Equal(LoginError.Unknown, Qdk.LastLoginError);
        Assert.False(Qdk.IsLoggedIn);

        Backend.Faults.Clear();
        // The same services must be able to log in after the failure, without a restart, and the
        // success must reset LastLoginError to null.
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Null(Qdk.LastLoginError);
    }

    [Theory]
    [MemberData(nameof(FailureCases))]
    public void AfterAFailureCallersReceiveItsErrorOrWaitForTheNextLogin(string failingPath, FaultKind fault)
    {
        AddFault(fault, failingPath);
        Assert.False(WaitForLogin(advancesClock: fault == FaultKind.Silent).IsSuccessful);

        // Returns true because the callback is invoked at once with the error of the previous
        // login.
        var isFailureReported = Qdk.WhenLoggedIn(
            static result => Assert.False(result.IsSuccessful), invokeImmediatelyOnPreviousLoginError: true);
        Assert.True(isFailureReported);

        // Null means that the callback has not been called yet, which also fails the final check.
        bool? isNextLoginSuccessful = null;
        // Returns false because the previous error is not passed on. The callback is kept until
        // the next login ends.
        var isNextLoginRunning = Qdk.WhenLoggedIn(
            result => isNextLoginSuccessful = result.IsSuccessful, invokeImmediatelyOnPreviousLoginError: false);
        Assert.False(isNextLoginRunning);

        Backend.Faults.Clear();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.True(isNextLoginSuccessful);
    }

    [Theory]
    [InlineData("start")]
    [InlineData("expiry")]
    [InlineData("sign-out")]
    public void AFailedLoginIsRetriedAutomatically(string reasonForLogin)
    {
        // The case "start" skips this login, so there the very first login is the one that fails.
        if (reasonForLogin != "start")
        {
            WaitForLogin();
        }

        // Added before the session expires or the player signs out, so that a login triggered by
        // either already fails.
        AddFault(FaultKind.Refusing, address: "");
        if (reasonForLogin == "expiry")
        {
            SessionClient.RaiseSessionExpired();
        }
        else if (reasonForLogin == "sign-out")
        {
            Qdk.Logout();
        }

        Assert.False(WaitForLogin().IsSuccessful);
        Backend.Faults.Clear();
        // Discards the requests of the failed login. A session request seen from here on must come
        // from the automatic retry.
        _ = TakeRequestedPaths();
        WaitForAutomaticLogin(() => TakeRequestedPaths().Contains(SessionPath));
        Assert.True(WaitForLogin().IsSuccessful);
    }

    [Fact]
    public void ARejectedTokenIsReplaced()
    {
        WaitForLogin();
        // Ends the session only on the backend, so the game still holds the publisher's token that
        // belongs to it.
        Backend.Sessions.End($"{SessionClient.Session!.PlayerId}");
        Qdk.Logout();
        Assert.False(Qdk.IsLoggedIn);
        _ = TakeRequestedPaths();
        // The studio's token is still accepted, so only the publisher's token is requested anew
        // before the session request is repeated.
        Assert.True(WaitForLogin().IsSuccessful);

        // The first session request is rejected, because it contains the old token.
        Assert.Equal([SessionPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    /// <summary>A separate backend without a data file forgets all players and its own key when it restarts.</summary>
    [Fact]
    public void ThePlayerIsSignedInAgainAfterTheBackendHasLostItsData()
    {
        WaitForLogin();
        var lostSession = SessionClient.Session;
        Backend.DeleteAllData();
        // The answer does not matter. The request lets the game notice that the backend no longer
        // knows its session.
        _ = SessionClient.RequestString("track/logCount", WebMethod.Post, "{}");
        // HasUserAuth could still describe the lost session, so the session must also be a
        // different one.
        WaitForAutomaticLogin(() => SessionClient.HasUserAuth && SessionClient.Session != lostSession);
        // Asks the backend for the owner of the new token, to prove that both sides mean the same
        // player.
        Assert.Equal($"{SessionClient.Session!.PlayerId}", $"{Backend.Sessions.GetValid(SessionClient.Session.Token).Player}");
    }

    [Fact]
    public void AnExpiredSessionIsRenewedWithTheSameTokensWhileTheyAreValid()
    {
        WaitForLogin();
        _ = TakeRequestedPaths();
        SessionClient.RaiseSessionExpired();
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([SessionPath], TakeRequestedPaths());

        // IsLoggedIn stays false after a session has expired, but callers do not need to wait for a login.
        Assert.False(Qdk.IsLoggedIn);
        Assert.True(Qdk.WhenLoggedIn(static result => Assert.True(result.IsSuccessful), invokeImmediatelyOnPreviousLoginError: false));

        // The tokens are valid for one day.
        Host.Now += TimeSpan.FromDays(2);
        // Two days exceed the lifetime of both tokens, so this login needs all three requests
        // again.
        Assert.True(WaitForLogin().IsSuccessful);
        Assert.Equal([StudioTokenPath, PublisherTokenPath, SessionPath], TakeRequestedPaths());
    }

    [Fact]
    public void AFailedStartCanBeRepeated()
    {
        // The callback removes the app ID while the publisher's services are created, so the studio's services cannot start.
        const string contextName = QdkServiceConsts.Context.Name;
        const string callbackKey = QdkServiceConsts.Context.KeyQdkConfigureCallback;
        ContextBuilder.Create().BeginContext(contextName).PutData(callbackKey, new AppIdRemover());
        Assert.Throws<VXException>(StartSignInService);
        // The failed start must remove its controller, because a leftover object of that name
        // would block the next start.
        Assert.Null(SceneObject.Find(QdkServiceConsts.ControllerName));

        // Both steps are needed: the callback would otherwise blank the app ID again, and the ID
        // it has overwritten does not come back by itself.
        Context.GetInstance().RemoveData(contextName, callbackKey);
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", AppId, updateIfExists: true);
        Assert.True(WaitForLogin().IsSuccessful);
    }

    /// <summary>A scene object with the name of the SDK's controller prevents the SDK from starting.</summary>
    [Fact]
    public void ALoginFailsAtOnceWithoutThePublishersServices()
    {
        // Must exist before the first login, which is what starts the publisher's services.
        SceneObject.Create(QdkServiceConsts.ControllerName);
        Assert.False(WaitForLogin().IsSuccessful);
        // The login fails before it sends anything, so it does not depend on a timeout or an
        // answer.
        Assert.Empty(TakeRequestedPaths());
        Qdk.Qdk!.Dispose();
    }

    private sealed class AppIdRemover : IQdkConfigurationCallback
    {
        /// <summary>
        /// Leaves the builder alone and overwrites the app ID with a blank. The key already has a
        /// value, hence updateIfExists.
        /// </summary>
        public void Configure(Quenza.Core.Qdk.Builder builder) =>
            Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", " ", updateIfExists: true);
    }
}
