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

    /// <summary>A part of the path of the request that signs the player in to the account that they have chosen.</summary>
    private const string ChosenAccountRequest = "account/recover";

    private readonly long _chosenPlayerId;

    public ConcurrentLoginTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => CreateNetworkLogin()));
        _chosenPlayerId = GetPlayerId(ExpectAccount(RestartGame().LoginWith(Facebook, createGameAccountIfNotFound: true)));
        StartGameOnNewDevice();
    }

    /// <param name="automaticRequest">The request that the automatic login sends. It refreshes the token if there is an account.</param>
    [Theory]
    [InlineData("token/refresh", false)]
    [InlineData("token/refresh", true)]
    [InlineData("account/create", false)]
    [InlineData("account/create", true)]
    public void AnAutomaticLoginDoesNotReplaceTheChosenAccount(string automaticRequest, bool isAutomaticFirst)
    {
        if (automaticRequest == "token/refresh")
        {
            SignInAutomatically();
            RestartGame();
        }

        var (automaticLogin, playerLogin) = RunDuringAutomaticLogin(
            automaticRequest, () => LoginFlow.LoginWith(Facebook, createGameAccountIfNotFound: false), isAutomaticFirst);
        Assert.True(playerLogin.IsSuccessful);

        // The automatic login fails if the player has signed in before it ends.
        Assert.Equal(isAutomaticFirst, automaticLogin.IsSuccessful);
        Assert.Equal(_chosenPlayerId, GetPlayerId(LoginFlow.Account));
        Assert.Equal(_chosenPlayerId, Services.Session!.PlayerId.Value);
        Assert.Equal(_chosenPlayerId, GetPlayerId(RestartGameAndSignIn()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAutomaticLoginDoesNotUndoASignOut(bool wasSignedIn)
    {
        SignInAutomatically();
        if (!wasSignedIn)
        {
            RestartGame();
        }

        var (automaticLogin, _) = RunDuringAutomaticLogin("token/refresh", SignInAndOut, isAutomaticFirst: false);
        Assert.Equal(IdentityError.Canceled, automaticLogin.ErrorValue.IdentityError);
        Assert.Null(LoginFlow.Account);
        Assert.Null(Services.Session);

        async Task<Result<AccountDetails, IdentityErrorInfo>> SignInAndOut()
        {
            var result = await LoginFlow.LoginWith(Facebook, createGameAccountIfNotFound: false);
            Assert.True((await LoginFlow.Logout(allDevices: false)).IsSuccessful);

            return result;
        }
    }

    /// <summary>The player attaches a login that belongs to another account, and switches to that account.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnAutomaticLoginDoesNotUndoAnAccountSwitch(bool isAutomaticFirst)
    {
        SignInAutomatically();
        using var playerHandler = new DelayedResponseHandler(Backend.CreateHandler(), ChosenAccountRequest);
        using var automaticHandler = new DelayedResponseHandler(playerHandler, "token/refresh");
        SharedHttp.Handler = automaticHandler;
        var playerLogin = LoginFlow.Attach(Facebook);
        WaitUntil(() => playerHandler.HasReceivedRequest);
        var automaticLogin = AutomaticLogin.Run(() => LoginFlow.Login(frictionlessRecoveryEnabled: true));
        WaitUntil(() => automaticHandler.HasReceivedRequest);
        ReleaseResponses(automaticHandler, automaticLogin, playerHandler, playerLogin, isAutomaticFirst);

        Assert.Equal(_chosenPlayerId, GetPlayerId(ExpectAccount(playerLogin)));
        Assert.Equal(_chosenPlayerId, Services.Session!.PlayerId.Value);
        Assert.Equal([_chosenPlayerId], AccountStore.GetAccounts()!.Select(GetPlayerId));
    }

    /// <summary>Runs an automatic login and an operation started by the player at the same time, and returns both results.</summary>
    /// <param name="automaticRequest">A part of the path of the request that the automatic login sends.</param>
    /// <param name="isAutomaticFirst">Whether the automatic login receives its response first.</param>
    private (Result<AccountDetails, IdentityErrorInfo> Automatic, Result<AccountDetails, IdentityErrorInfo> Player) RunDuringAutomaticLogin(
        string automaticRequest, Func<Task<Result<AccountDetails, IdentityErrorInfo>>> startPlayerOperation, bool isAutomaticFirst)
    {
        using var playerHandler = new DelayedResponseHandler(Backend.CreateHandler(), ChosenAccountRequest);
        using var automaticHandler = new DelayedResponseHandler(playerHandler, automaticRequest);
        SharedHttp.Handler = automaticHandler;
        var automaticLogin = AutomaticLogin.Run(() => LoginFlow.Login(frictionlessRecoveryEnabled: true));
        WaitUntil(() => automaticHandler.HasReceivedRequest);
        var playerOperation = startPlayerOperation();
        WaitUntil(() => playerHandler.HasReceivedRequest);
        ReleaseResponses(automaticHandler, automaticLogin, playerHandler, playerOperation, isAutomaticFirst);
        return (automaticLogin.Result, playerOperation.Result);
    }

    /// <summary>Delivers the delayed responses in the given order, and waits until each operation has ended.</summary>
    private void ReleaseResponses(
        DelayedResponseHandler automaticHandler, Task automaticLogin, DelayedResponseHandler playerHandler, Task playerOperation,
        bool isAutomaticFirst)
    {
        if (isAutomaticFirst)
        {
            ReleaseAndWait(automaticHandler, automaticLogin);
            ReleaseAndWait(playerHandler, playerOperation);
        }
        else
        {
            ReleaseAndWait(playerHandler, playerOperation);
            ReleaseAndWait(automaticHandler, automaticLogin);
        }

        SharedHttp.Handler = Backend.CreateHandler();

        void ReleaseAndWait(DelayedResponseHandler handler, Task operation)
        {
            handler.ResponseRelease.SetResult();
            WaitUntil(() => operation.IsCompleted);
        }
    }
}
