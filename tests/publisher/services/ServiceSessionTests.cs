using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceSessionTests : ServiceClientTestBase
{
    private int _readyCount;

    public ServiceSessionTests() => Services.Ready += (_, _) => _readyCount++;

    [Fact]
    public void ASessionIsReadyOnceItHasAToken()
    {
        var waiting = Services.WaitForReady()!;
        var session = CreateSession(null);
        Services.SetSession(session);
        Assert.False(waiting.IsCompleted);
        Assert.False(Services.HasUserAuth);
        Assert.Equal(0, _readyCount);

        session.SetToken(token: null, default);
        Assert.False(session.Ready);

        session.SetToken("abc", default);
        Assert.True(waiting.IsCompleted);
        Assert.True(Services.HasUserAuth);
        Assert.Equal(1, _readyCount);

        Services.SetSession(null);
        Assert.True(Services.WaitForReady()!.IsCompleted);
        Assert.False(Services.HasUserAuth);

        Services.SetSession(CreateSession(null));
        Assert.False(Services.WaitForReady()!.IsCompleted);
    }

    [Fact]
    public void InternalAuthReplacesSessionsPermanently()
    {
        var waiting = Services.WaitForReadyInternalAuth()!;
        Services.SetSession(CreateSession());
        Services.SetInternalAuth();
        Services.SetSession(CreateSession());
        Assert.True(waiting.IsCompleted);
        Assert.True(Services.HasInternalAuth);
        Assert.False(Services.HasUserAuth);
        Assert.Equal(1, _readyCount);
    }

    [Fact]
    public void AnExceptionInASubscriberDoesNotFailTheLogin()
    {
        Services.Ready += static (_, _) => throw new InvalidOperationException("boom");
        Services.SetSession(CreateSession());
        Assert.True(Services.WaitForReady()!.IsCompleted);
        Assert.Single(LoggedMessages);
    }

    [Fact]
    public void DisposingTheClientCancelsWaitingTasks()
    {
        var user = Services.WaitForReady()!;
        var application = Services.WaitForReadyInternalAuth()!;
        Services.Dispose();
        Assert.True(user.IsCanceled);
        Assert.True(application.IsCanceled);
        Assert.Empty(LoggedMessages);
        Assert.Null(Services.WaitForReady());
        Assert.False(Services.HasUserAuth);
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
    public void ATokenIsExchangedForASession(string? response, string? errorMessage, string? error, int network)
    {
        var login = Services.SetSessionFromJwt("JWT.x");
        Assert.Equal("https://api-external.quenza.example/session", LastAttempt.Url);
        Assert.Equal("GET", LastAttempt.Method);
        Assert.Equal("JWT.x", LastAttempt.Headers["Authorization"]);

        if (errorMessage != null)
        {
            LastAttempt.ResponseHeaders["error-message"] = errorMessage;
        }

        Respond(response == null ? 401 : 200, response, response == null ? "HTTP/1.1 401" : null);
        Assert.Equal(error, login.Result.ErrorInfo?.Message);

        if (error == null)
        {
            var session = Services.Session!;
            Assert.Equal(new Qid(123), session.Qid);
            Assert.Equal(new Pid(123), session.PlayerId);
            Assert.Equal(new Snuid("123"), session.Snuid);
            Assert.Equal(network, (int)session.Snid);
            Assert.Equal("JWT.x", session.Token);
            Assert.True(Services.HasUserAuth);
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("JWT.")]
    [InlineData("jwt.abc")]
    public void AnInvalidTokenIsNotSent(string? jwt)
    {
        Assert.Equal(ServiceClientJwtError.Invalid, Services.SetSessionFromJwt(jwt).Result.ErrorValue);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ALogoutCancelsAPendingLogin()
    {
        using var provider = new JwtLoginProvider(Services);
        var login = provider.LoginWithJwt("JWT.x");
        provider.Logout();
        Respond(200, """{"playerId":123}""");
        Assert.Equal(ServiceClientJwtError.Internal, login.Result.ErrorValue);
        Assert.Null(Services.Session);
    }

    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(1, 0, false)]
    public void TheLastLoginWins(int first, int second, bool isFirstSuccessful)
    {
        Task<Result<ServiceClientJwtError>>[] logins = [Services.SetSessionFromJwt("JWT.a"), Services.SetSessionFromJwt("JWT.b")];
        foreach (var i in (int[])[first, second])
        {
            Attempts[i].Complete(200, $$"""{"playerId":{{i + 1}}}""");
            Host.RunFrames();
        }

        Assert.Equal(isFirstSuccessful, logins[0].Result.IsSuccessful);
        Assert.True(logins[1].Result.IsSuccessful);
        Assert.Equal(new Qid(2), Services.Session!.Qid);
    }

    [Fact]
    public void ALoginReportsTheExpiryOfItsSessionOnce()
    {
        var expiredCount = 0;
        using var provider = new JwtLoginProvider(Services);
        provider.SessionExpired += (_, _) => expiredCount++;
        for (var i = 0; i < 2; i++)
        {
            var login = provider.LoginWithJwt("JWT.x");
            Respond(200, """{"playerId":123}""");
            Assert.True(login.Result.IsSuccessful);
        }

        Services.RaiseSessionExpired();
        Assert.Equal(1, expiredCount);

        provider.Logout();
        Services.RaiseSessionExpired();
        Assert.Equal(1, expiredCount);

        provider.Dispose();
        Assert.Equal("Initialization Error", provider.LoginWithJwt("JWT.x").Result.ErrorInfo!.Message);
    }

    [Theory]
    [InlineData(true, true, false)]
    [InlineData(true, false, true)]
    [InlineData(false, true, true)]
    [InlineData(false, false, false)]
    public void OnlyInternalAuthCanNameAPlayer(bool isUser, bool namesPlayer, bool isAllowed)
    {
        Assert.False(ServicesPreconditions.HasUserOrInternalAuth(Services));

        if (isUser)
        {
            Services.SetSession(CreateSession());
        }
        else
        {
            Services.SetInternalAuth();
        }

        Assert.Equal(isAllowed, ServicesPreconditions.HasUserOrInternalAuth(Services, namesPlayer ? new Pid(1) : null));
        Assert.Equal(isAllowed, ServicesPreconditions.HasUserOrInternalAuth(Services, namesPlayer ? new Qid(1) : null));
    }

    [Fact]
    public void ASessionWithoutAPlayerHasNoLogin()
    {
        var changeCount = 0;
        var session = new ServiceSession("p", default, Snid.Email, new Snuid("x"));
        Assert.Null(session.Password);
        Assert.Equal(default, session.Snid);

        session.PidChanged += (_, _) => changeCount++;
        session.SetPlayerId(new Pid(1));
        session.SetPlayerId(new Pid(1));
        Assert.Equal(1, changeCount);
        Assert.True(session.HasPlayerId);
    }
}
