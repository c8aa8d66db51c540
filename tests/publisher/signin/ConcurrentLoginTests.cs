using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests automatic logins that run while the player signs in or out.</summary>
public sealed class ConcurrentLoginTests : SignInTestBase
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private readonly long _otherPlayerId;

    public ConcurrentLoginTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin()));
        _otherPlayerId = GetPlayerId(ExpectAccount(RestartGame().LoginWith(Facebook, createGameAccountIfNotFound: true)));
        StartGameOnNewDevice();
    }

    [Theory]
    [InlineData("token/refresh", false)]
    [InlineData("token/refresh", true)]
    [InlineData("account/create", false)]
    [InlineData("account/create", true)]
    public void AnAutomaticLoginDoesNotReplaceTheChosenAccount(string path, bool isAutomaticFirst)
    {
        if (path == "token/refresh")
        {
            ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
            RestartGame();
        }

        var (automaticLogin, playerLogin) = RunDuringAutomaticLogin(
            path, () => Flow.LoginWith(Facebook, createGameAccountIfNotFound: false), isAutomaticFirst);
        Assert.True(playerLogin.IsSuccessful);
        Assert.Equal(isAutomaticFirst, automaticLogin.IsSuccessful);
        Assert.Equal(_otherPlayerId, GetPlayerId(Flow.Account));
        Assert.Equal(_otherPlayerId, Services.Session!.PlayerId.Value);
        Assert.Equal(_otherPlayerId, GetPlayerId(ExpectAccount(RestartGame().Login(frictionlessRecoveryEnabled: true))));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAutomaticLoginDoesNotUndoASignOut(bool wasSignedIn)
    {
        ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        if (!wasSignedIn)
        {
            RestartGame();
        }

        var (automaticLogin, _) = RunDuringAutomaticLogin("token/refresh", SignInAndOut, isAutomaticFirst: false);
        Assert.Equal(IdentityError.Canceled, automaticLogin.ErrorValue.IdentityError);
        Assert.Null(Flow.Account);
        Assert.Null(Services.Session);

        async Task<Result<AccountDetails, IdentityErrorInfo>> SignInAndOut()
        {
            var result = await Flow.LoginWith(Facebook, createGameAccountIfNotFound: false);
            Assert.True((await Flow.Logout(allDevices: false)).IsSuccessful);

            return result;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAutomaticLoginDoesNotUndoAnAccountSwitch(bool isAutomaticFirst)
    {
        ExpectAccount(Flow.Login(frictionlessRecoveryEnabled: true));
        using var playerHandler = new DelayedResponseHandler(Backend.CreateHandler(), "account/recover");
        using var automaticHandler = new DelayedResponseHandler(playerHandler, "token/refresh");
        WebGateway.Handler = automaticHandler;
        var playerLogin = Flow.Attach(Facebook);
        WaitUntil(() => playerHandler.HasReceivedRequest);
        var automaticLogin = AutomaticLogin.Run(() => Flow.Login(frictionlessRecoveryEnabled: true));
        WaitUntil(() => automaticHandler.HasReceivedRequest);
        ReleaseResponses(automaticHandler, automaticLogin, playerHandler, playerLogin, isAutomaticFirst);

        Assert.Equal(_otherPlayerId, GetPlayerId(ExpectAccount(playerLogin)));
        Assert.Equal(_otherPlayerId, Services.Session!.PlayerId.Value);
        Assert.Equal([_otherPlayerId], AccountStore.GetAccounts()!.Select(GetPlayerId));
    }

    /// <summary>Runs an automatic login and an operation of the player at the same time, and returns both results.</summary>
    /// <param name="path">The path of the request that the automatic login sends.</param>
    /// <param name="isAutomaticFirst">Whether the automatic login receives its response first.</param>
    private (Result<AccountDetails, IdentityErrorInfo> Automatic, Result<AccountDetails, IdentityErrorInfo> Player) RunDuringAutomaticLogin(
        string path, Func<Task<Result<AccountDetails, IdentityErrorInfo>>> startPlayerOperation, bool isAutomaticFirst)
    {
        using var playerHandler = new DelayedResponseHandler(Backend.CreateHandler(), "account/recover");
        using var automaticHandler = new DelayedResponseHandler(playerHandler, path);
        WebGateway.Handler = automaticHandler;
        var automaticLogin = AutomaticLogin.Run(() => Flow.Login(frictionlessRecoveryEnabled: true));
        WaitUntil(() => automaticHandler.HasReceivedRequest);
        var playerLogin = startPlayerOperation();
        WaitUntil(() => playerHandler.HasReceivedRequest);
        ReleaseResponses(automaticHandler, automaticLogin, playerHandler, playerLogin, isAutomaticFirst);
        return (automaticLogin.Result, playerLogin.Result);
    }

    private void ReleaseResponses(
        DelayedResponseHandler automaticHandler, Task automaticLogin, DelayedResponseHandler playerHandler, Task playerLogin,
        bool isAutomaticFirst)
    {
        if (isAutomaticFirst)
        {
            Release(automaticHandler, automaticLogin);
            Release(playerHandler, playerLogin);
        }
        else
        {
            Release(playerHandler, playerLogin);
            Release(automaticHandler, automaticLogin);
        }

        WebGateway.Handler = Backend.CreateHandler();

        void Release(DelayedResponseHandler handler, Task login)
        {
            handler.ResponseRelease.SetResult();
            WaitUntil(() => login.IsCompleted);
        }
    }
}
