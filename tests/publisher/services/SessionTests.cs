/*
 * Checks sessions, token logins and the login provider of the service client, with several related
 * values compared as one tuple per assertion. The base class supplies the client and records its
 * web attempts and log messages. A login stays pending until the test answers its attempt, so
 * tests control what happens between request and response. The provider is layered over the client
 * and adds logout during a login and an expiry event.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class SessionTests : ServiceClientTest
{
    private int _ready;

    /// <summary>
    /// Runs before each test body, so the counter sees every Ready event that the body causes.
    /// </summary>
    public SessionTests() => Services.Ready += (_, _) => _ready++;

    [Fact]
    public void ASessionIsReadyOnceItHasAToken()
    {
        var waiting = Services.WaitForReady()!;
        var session = CreateSession(null);
        Services.SetSession(session);
        // The session is set but has no token, so waiting code must not continue yet.
        Assert.Equal((false, false, 0), (waiting.IsCompleted, Services.HasUserAuth, _ready));
        session.SetToken(null, default);
        Assert.False(session.Ready);
        session.SetToken("abc", default);
        Assert.Equal((true, true, 1), (waiting.IsCompleted, Services.HasUserAuth, _ready));

        // Removing the session leaves the ready task completed and only ends the user
        // authentication. The session without a token further down starts a new wait.
        Services.SetSession(null);
        Assert.Equal((true, false), (Services.WaitForReady()!.IsCompleted, Services.HasUserAuth));
        Services.SetSession(CreateSession(null));
        Assert.False(Services.WaitForReady()!.IsCompleted);
    }

    [Fact]
    public void TheApplicationsOwnNameTakesOverForGood()
    {
        var waiting = Services.WaitForReadyInternalAuth()!;
        Services.SetSession(CreateSession());
        Services.SetInternalAuth();
        // Has no effect after SetInternalAuth. The single Ready event comes from the first
        // session.
        Services.SetSession(CreateSession());
        Assert.Equal((true, true, false, 1), (waiting.IsCompleted, Services.HasInternalAuth, Services.HasUserAuth, _ready));
    }

    [Fact]
    public void ASubscriberThatFailsDoesNotSpoilTheLogin()
    {
        Services.Ready += static (_, _) => throw new InvalidOperationException("boom");
        Services.SetSession(CreateSession());
        Assert.True(Services.WaitForReady()!.IsCompleted);
        // The exception must be caught and logged exactly once, while the session stays ready.
        Assert.Single(Logged);
    }

    [Fact]
    public void NobodyWaitsForADisposedClient()
    {
        // Fetched before Dispose, because the client returns null instead of a task afterwards.
        var (user, application) = (Services.WaitForReady()!, Services.WaitForReadyInternalAuth()!);
        Services.Dispose();
        Assert.True(user.IsCanceled && application.IsCanceled);
        Assert.Empty(Logged);
        Assert.Null(Services.WaitForReady());
        Assert.False(Services.HasUserAuth);
        // The literal 0 converts implicitly to the enum WebMethod. The method does not matter,
        // since nothing is sent.
        Assert.Equal(TransportError.PreconditionFailed, Services.RequestString("a", 0).Result.ErrorValue.ErrorType);
    }

    [Theory]
    [InlineData("""{"playerId":123,"networkId":65,"expiration":1000}""", null, null, 65)]
    [InlineData("""{"playerId":123}""", null, null, 47)]
    [InlineData("""{"playerId":"123"}""", null, "Invalid Player ID", 0)]
    [InlineData("""{"playerId":0}""", "Who are you?", "Who are you?", 0)]
    [InlineData("""{"playerId":123,"networkId":4294967296}""", null, "Arithmetic operation resulted in an overflow.", 0)]
    [InlineData(null, "Who are you?", "Who are you?", 0)]
    [InlineData(null, null, "Invalid Player ID", 0)]
    public void ATokenIsExchangedForASession(string? answer, string? refusal, string? error, int network)
    {
        // A null answer stands for a 401 response without a body, and a null error for a login
        // that must succeed. The network is compared only after a success, so the 0 in the other
        // rows is not used.
        var login = Services.SetSessionFromJwt("JWT.x");
        Assert.Equal(("https://api-external.quenza.example/session", "GET", "JWT.x"), (Last.Url, Last.Method, Last.Headers["Authorization"]));
        if (refusal != null)
        {
            // Must be set before the answer completes the attempt. The row with player ID 0 shows
            // that this text wins over "Invalid Player ID" even with status 200.
            Last.ResponseHeaders["error-message"] = refusal;
        }

        Answer(answer == null ? 401 : 200, answer, answer == null ? "HTTP/1.1 401" : null);
        Assert.Equal(error, login.Result.ErrorInfo?.Message);
        if (error == null)
        {
            var session = Services.Session!;
            // The player ID 123 appears as Qid, Pid and Snuid. Without a network ID in the answer,
            // the network is 47.
            Assert.Equal(
                (new Qid(123), new Pid(123), new Snuid("123"), network, "JWT.x", true),
                (session.Qid, session.PlayerId, session.Snuid, (int)session.Snid, session.Token, Services.HasUserAuth));
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("JWT.")]
    [InlineData("jwt.abc")]
    public void WhatIsNoTokenIsNotSent(string? jwt)
    {
        Assert.Equal(ServiceClientJwtError.Invalid, Services.SetSessionFromJwt(jwt).Result.ErrorValue);
        // The token is refused before a request exists. A missing token, a prefix with nothing
        // after it and a prefix in lower case all count as invalid.
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ALogoutMeanwhileWinsOverALateLogin()
    {
        using var provider = new JwtLoginProvider(Services);
        var login = provider.LoginWithJwt("JWT.x");
        // The login is still open here, so the valid answer below comes too late and must not
        // create a session.
        provider.Logout();
        Answer(200, """{"playerId":123}""");
        Assert.Equal(ServiceClientJwtError.Internal, login.Result.ErrorValue);
        Assert.Null(Services.Session);
    }

    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(1, 0, false)]
    public void TheLaterOfTwoLoginsCounts(int first, int second, bool isFirstTaken)
    {
        // Both logins start before either is answered, so that their order of arrival can be
        // chosen freely.
        Task<Result<ServiceClientJwtError>>[] logins = [Services.SetSessionFromJwt("JWT.a"), Services.SetSessionFromJwt("JWT.b")];
        foreach (var i in (int[])[first, second])
        {
            // Player i + 1 belongs to attempt i, so player 2 always marks the second login.
            Attempts[i].Answer(200, $$"""{"playerId":{{i + 1}}}""");
            Host.RunFrames();
        }

        // An early answer to the first login is accepted and then replaced by the second. A late
        // one is refused, and player 2 stays signed in both times.
        Assert.Equal((isFirstTaken, true), (logins[0].Result.IsSuccessful, logins[1].Result.IsSuccessful));
        Assert.Equal(new Qid(2), Services.Session!.Qid);
    }

    [Fact]
    public void ALoginTellsOnceWhenItsSessionExpires()
    {
        var expired = 0;
        using var provider = new JwtLoginProvider(Services);
        provider.SessionExpired += (_, _) => expired++;
        // Logs in twice without a logout. If the second login subscribed again, one expiry would
        // be counted twice.
        for (var i = 0; i < 2; i++)
        {
            var login = provider.LoginWithJwt("JWT.x");
            Answer(200, """{"playerId":123}""");
            Assert.True(login.Result.IsSuccessful);
        }

        Services.RaiseSessionExpired();
        Assert.Equal(1, expired);
        // After the logout the provider no longer passes on the expiry, so the count does not
        // change.
        provider.Logout();
        Services.RaiseSessionExpired();
        Assert.Equal(1, expired);
        // The using declaration disposes the provider again at the end, so a repeated Dispose must
        // be harmless.
        provider.Dispose();
        Assert.Equal("Initialization Error", provider.LoginWithJwt("JWT.x").Result.ErrorInfo!.Message);
    }

    [Theory]
    [InlineData(true, true, false)]
    [InlineData(true, false, true)]
    [InlineData(false, true, true)]
    [InlineData(false, false, false)]
    public void OnlyTheApplicationNamesAPlayer(bool isUser, bool namesPlayer, bool isRight)
    {
        // Neither kind of authentication is set yet, so the check fails before a player even
        // matters.
        Assert.False(ServicesPreconditions.HasUserOrInternalAuth(Services));
        if (isUser)
        {
            Services.SetSession(CreateSession());
        }
        else
        {
            Services.SetInternalAuth();
        }

        // A user who names no player is accepted, and so is the application when it names one. The
        // two other combinations are refused, for the Pid as well as the Qid.
        Assert.Equal(isRight, ServicesPreconditions.HasUserOrInternalAuth(Services, namesPlayer ? new Pid(1) : null));
        Assert.Equal(isRight, ServicesPreconditions.HasUserOrInternalAuth(Services, namesPlayer ? new Qid(1) : null));
    }

    [Fact]
    public void ASessionWithoutAPlayerStaysEmpty()
    {
        var changes = 0;
        var session = new ServiceSession("p", default, Snid.Email, new Snuid("x"));
        // The password "p" and the network Email were passed in but are not kept, because the Qid
        // is the default.
        Assert.Equal((null, default), (session.Password, session.Snid));
        session.PidChanged += (_, _) => changes++;
        session.SetPlayerId(new Pid(1));
        // Repeats the ID that is already set, so only the first call counts as a change.
        session.SetPlayerId(new Pid(1));
        Assert.Equal((1, true), (changes, session.HasPlayerId));
    }
}
