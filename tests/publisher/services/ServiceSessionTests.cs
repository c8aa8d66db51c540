/*
 * Checks the life of a session in the service client: becoming ready, exchange of a token for a
 * session, logout, expiry and disposal. The base class supplies the client, and tests that log in
 * answer the captured web attempts themselves, which lets them choose when and in which order
 * responses arrive. A login therefore follows a fixed sequence: start it, prepare response headers
 * if needed, respond, then read the result. Some tests go through JwtLoginProvider, which adds
 * cancellation on logout and its own expiry event on top of the client.
 */
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceSessionTests : ServiceClientTestBase
{
    /// <summary>
    /// Starts at 0 for each test, because xUnit creates a new instance of the class per test case.
    /// </summary>
    private int _readyCount;

    /// <summary>
    /// Subscribes before a test body runs, so that no Ready event is missed.
    /// </summary>
    public ServiceSessionTests() => Services.Ready += (_, _) => _readyCount++;

    [Fact]
    public void ASessionIsReadyOnceItHasAToken()
    {
        // The task is taken before there is a session. The same task must complete later, so code
        // may start waiting before the login.
        var readyTask = Services.WaitForReady()!;
        var session = CreateSession(token: null);
        Services.SetSession(session);
        Assert.False(readyTask.IsCompleted);
        Assert.False(Services.HasUserAuth);
        Assert.Equal(0, _readyCount);

        // Setting a null token is no login. Only the real token below makes the session ready and
        // raises the event.
        session.SetToken(token: null, default);
        Assert.False(session.Ready);

        session.SetToken("abc", default);
        Assert.True(readyTask.IsCompleted);
        Assert.True(Services.HasUserAuth);
        Assert.Equal(1, _readyCount);
    }

    /// <summary>Removing a session does not end the ready state, but a new session without a token does.</summary>
    [Fact]
    public void OnlyANewSessionMustBecomeReadyAgain()
    {
        Services.SetSession(CreateSession());
        Services.SetSession(null);
        Assert.True(Services.WaitForReady()!.IsCompleted);
        Assert.False(Services.HasUserAuth);

        // The completed task is replaced by a pending one, so WaitForReady must be called again
        // after a change of session instead of keeping the old task.
        Services.SetSession(CreateSession(token: null));
        Assert.False(Services.WaitForReady()!.IsCompleted);
    }

    [Fact]
    public void InternalAuthReplacesSessionsPermanently()
    {
        // Internal authentication has its own task, separate from the one for user sessions.
        var readyTask = Services.WaitForReadyInternalAuth()!;
        Services.SetSession(CreateSession());
        Services.SetInternalAuth();
        // This session is ignored because internal authentication is already set. The count stays
        // at 1, from the first session, which also shows that SetInternalAuth does not raise
        // Ready.
        Services.SetSession(CreateSession());
        Assert.True(readyTask.IsCompleted);
        Assert.True(Services.HasInternalAuth);
        Assert.False(Services.HasUserAuth);
        Assert.Equal(1, _readyCount);
    }

    [Fact]
    public void AnExceptionInASubscriberDoesNotFailTheLogin()
    {
        // The exception is thrown while SetSession raises the event. The client must catch and log
        // it, since it would otherwise reach the caller that signs in.
        Services.Ready += static (_, _) => throw new InvalidOperationException("boom");
        Services.SetSession(CreateSession());
        Assert.True(Services.WaitForReady()!.IsCompleted);
        Assert.Contains("boom", Assert.Single(LoggedMessages), StringComparison.Ordinal);
    }

    [Fact]
    public void DisposingTheClientCancelsWaitingTasks()
    {
        // Both tasks must be taken before Dispose, as WaitForReady returns null afterwards.
        // Canceling them keeps waiting code from hanging.
        var sessionTask = Services.WaitForReady()!;
        var internalAuthTask = Services.WaitForReadyInternalAuth()!;
        Services.Dispose();
        Assert.True(sessionTask.IsCanceled);
        Assert.True(internalAuthTask.IsCanceled);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void ADisposedClientHasNoSessionAndSendsNoRequests()
    {
        Services.SetSession(CreateSession());
        Services.Dispose();
        Assert.Null(Services.WaitForReady());
        Assert.False(Services.HasUserAuth);
        // The request fails at once with an error value instead of an exception, so no response
        // has to be supplied.
        Assert.Equal(TransportError.PreconditionFailed, Services.RequestString(TestPath, WebMethod.Get).Result.ErrorValue.ErrorType);
    }

    /// <summary>Without a network ID in the response, the session belongs to a game account, which has the network ID 47.</summary>
    [Theory]
    [InlineData("""{"playerId":123,"networkId":65,"expiration":1000}""", 65)]
    [InlineData("""{"playerId":123}""", 47)]
    public void ATokenIsExchangedForASession(string response, int expectedNetworkId)
    {
        // The login stays pending until Respond is called. Meanwhile the captured attempt shows
        // that the token is sent unchanged in the header, without a scheme before it.
        var login = Services.SetSessionFromJwt("JWT.x");
        Assert.Equal("https://api-external.quenza.example/session", LastAttempt.Url);
        Assert.Equal("GET", LastAttempt.Method);
        Assert.Equal("JWT.x", LastAttempt.Headers["Authorization"]);

        Respond(200, response);
        Assert.True(login.Result.IsSuccessful);
        Assert.True(Services.HasUserAuth);
        // The one number in the response fills three IDs: the Qid, the Pid and, as text, the
        // Snuid.
        Assert.Equal(new Qid(123), Services.Session!.Qid);
        Assert.Equal(new Pid(123), Services.Session.PlayerId);
        Assert.Equal(new Snuid("123"), Services.Session.Snuid);
        Assert.Equal(expectedNetworkId, (int)Services.Session.Snid);
        Assert.Equal("JWT.x", Services.Session.Token);
    }

    /// <summary>The message of the gateway takes precedence over the problem in the response.</summary>
    [Theory]
    [InlineData(200, """{"playerId":"123"}""", null, "Invalid Player ID")]
    [InlineData(200, """{"playerId":0}""", "Who are you?", "Who are you?")]
    [InlineData(200, """{"playerId":123,"networkId":4294967296}""", null, "Arithmetic operation resulted in an overflow.")]
    [InlineData(401, null, "Who are you?", "Who are you?")]
    [InlineData(401, null, null, "Invalid Player ID")]
    public void ARejectedTokenReportsTheReason(int status, string? response, string? gatewayMessage, string expectedMessage)
    {
        // A player ID must be a positive JSON number here, so "123" as text and 0 are both
        // refused. The network ID 4294967296 is 2 to the power of 32 and does not fit into 32
        // bits. The conversion must be checked, because an unchecked one would silently turn it
        // into 0.
        var login = Services.SetSessionFromJwt("JWT.x");
        if (gatewayMessage != null)
        {
            // The header must be in place before Respond completes the attempt.
            LastAttempt.ResponseHeaders["error-message"] = gatewayMessage;
        }

        Respond(status, response, status == 200 ? null : $"HTTP/1.1 {status}");
        Assert.Equal(expectedMessage, login.Result.ErrorInfo!.Message);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("JWT.")]
    [InlineData("jwt.abc")]
    public void AnInvalidTokenIsNotSent(string? jwt)
    {
        // The result is available without a response, since the check happens before anything is
        // sent. The prefix "JWT." is case-sensitive and must be followed by some text.
        Assert.Equal(ServiceClientJwtError.Invalid, Services.SetSessionFromJwt(jwt).Result.ErrorValue);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ALogoutCancelsAPendingLogin()
    {
        using var provider = new JwtLoginProvider(Services);
        var login = provider.LoginWithJwt("JWT.x");
        // The logout comes while the request is still under way. The response that follows is
        // valid, but it must not bring back a session that the user has given up.
        provider.Logout();
        Respond(200, """{"playerId":123}""");
        Assert.Equal(ServiceClientJwtError.Internal, login.Result.ErrorValue);
        Assert.Null(Services.Session);
    }

    /// <summary>If the response to the first login arrives last, the second player must stay signed in.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLastLoginWins(bool isSecondResponseFirst)
    {
        var firstLogin = Services.SetSessionFromJwt("JWT.a");
        var secondLogin = Services.SetSessionFromJwt("JWT.b");
        // The numbers are indexes into Attempts, where 0 belongs to the first login and 1 to the
        // second.
        int[] responseOrder = isSecondResponseFirst ? [1, 0] : [0, 1];
        foreach (var i in responseOrder)
        {
            // Attempt 0 answers with player 1 and attempt 1 with player 2, so the ID of the final
            // session tells which login won.
            Attempts[i].Complete(200, $$"""{"playerId":{{i + 1}}}""");
            // Frames run after each response, so that it is processed before the next one arrives.
            Host.RunFrames();
        }

        // In the order 0, 1 the first login succeeds and is then replaced. In the order 1, 0 it
        // arrives after a newer login and must fail.
        Assert.Equal(!isSecondResponseFirst, firstLogin.Result.IsSuccessful);
        Assert.True(secondLogin.Result.IsSuccessful);
        Assert.Equal(new Qid(2), Services.Session!.Qid);
    }

    [Fact]
    public void ALoginReportsTheExpiryOfItsSessionOnce()
    {
        var expiredCount = 0;
        using var provider = new JwtLoginProvider(Services);
        provider.SessionExpired += (_, _) => expiredCount++;

        // A second login must not subscribe to the event again.
        LogIn(provider);
        LogIn(provider);
        Services.RaiseSessionExpired();
        Assert.Equal(1, expiredCount);

        // The logout also ends the subscription to the client, so the next expiry leaves the count
        // at 1.
        provider.Logout();
        Services.RaiseSessionExpired();
        Assert.Equal(1, expiredCount);
    }

    [Fact]
    public void ADisposedLoginProviderReportsAnError()
    {
        var provider = new JwtLoginProvider(Services);
        provider.Dispose();
        // A disposed provider returns an error instead of throwing, and the result is there
        // without a response.
        Assert.Equal("Initialization Error", provider.LoginWithJwt("JWT.x").Result.ErrorInfo!.Message);
    }

    /// <summary>
    /// A request that a player sends always applies to that player. A request that the application sends must specify a player.
    /// </summary>
    [Theory]
    [InlineData(true, true, false)]
    [InlineData(true, false, true)]
    [InlineData(false, true, true)]
    [InlineData(false, false, false)]
    public void OnlyInternalAuthCanSpecifyAPlayer(bool isSignedInAsPlayer, bool specifiesPlayer, bool isAllowed)
    {
        // Before any sign-in there is no authentication at all, so the check must fail.
        Assert.False(ServicesPreconditions.HasUserOrInternalAuth(Services));

        if (isSignedInAsPlayer)
        {
            Services.SetSession(CreateSession());
        }
        else
        {
            Services.SetInternalAuth();
        }

        // The type of the argument selects the overload, for a Pid here and a Qid below. Both must
        // follow the same rule.
        Assert.Equal(isAllowed, ServicesPreconditions.HasUserOrInternalAuth(Services, specifiesPlayer ? new Pid(1) : null));
        Assert.Equal(isAllowed, ServicesPreconditions.HasUserOrInternalAuth(Services, specifiesPlayer ? new Qid(1) : null));
    }

    [Fact]
    public void ASessionWithoutAPlayerHasNoLogin()
    {
        // The default Qid stands for no player. The constructor then drops the password and the
        // network that were passed in.
        var session = new ServiceSession("password", qid: default, Snid.Email, new Snuid("x"));
        Assert.Null(session.Password);
        Assert.Equal(default, session.Snid);
    }

    [Fact]
    public void AChangeOfThePlayerIdIsReportedOnce()
    {
        var changeCount = 0;
        var session = new ServiceSession(password: null, default, Snid.Email, new Snuid("x"));
        session.PidChanged += (_, _) => changeCount++;
        session.SetPlayerId(new Pid(1));
        // The same ID again is no change and must not raise the event.
        session.SetPlayerId(new Pid(1));
        Assert.Equal(1, changeCount);
        Assert.True(session.HasPlayerId);
    }

    /// <summary>
    /// Runs a complete login. The response must come before Result is read, because reading it
    /// earlier would block the thread that has to deliver the response.
    /// </summary>
    private void LogIn(JwtLoginProvider provider)
    {
        var login = provider.LoginWithJwt("JWT.x");
        Respond(200, """{"playerId":123}""");
        Assert.True(login.Result.IsSuccessful);
    }
}
