using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Services.Qdk;
using Assert = Xunit.Assert;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

/// <summary>Base class for tests that sign the player in with the publisher's SDK.</summary>
public abstract class SignInTest : BackendTest
{
    /// <summary>The service that signs the player in. The first access starts it.</summary>
    protected static IQdkService Qdk => ServiceUtils.LoadDependency<IQdkService, QdkService>();

    /// <summary>The client that owns the player's session.</summary>
    protected static ServiceClientBase SessionClient => Qdk.Qdk!.Get<ServiceClientBase>();

    /// <summary>Starts the service, which then signs the player in.</summary>
    protected static void StartSignInService() => _ = Qdk;

    /// <summary>Signs the player in with a new account, as the sign-in dialog does.</summary>
    protected void CreateAnonymousAccount() =>
        Assert.True(WaitFor(Qdk.Qdk!.Get<Quenza.Authentication.V2.AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);

    /// <summary>Waits for the current login and returns its result. If the last login has failed, a new one is started first.</summary>
    /// <param name="advancesClock">Whether to advance the clock until the requests time out.</param>
    protected Result<LoginError> WaitForLogin(bool advancesClock = false)
    {
        Result<LoginError>? result = null;
        var isLoginRunning = Qdk.WhenLoggedIn(loginResult => result = loginResult, invokeImmediatelyOnPreviousLoginError: false);
        if (!isLoginRunning && Qdk.LastLoginError != null)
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

    /// <summary>Waits until the condition is true. Advances the clock, so that the service automatically starts a login.</summary>
    protected void WaitForAutomaticLogin(Func<bool> condition) => WaitFor(() =>
    {
        // Let the delay pass, but leave the backend enough time to respond.
        Host.FrameDuration = 0.01;
        Thread.Sleep(1);
        return condition();
    });
}
