using Nexo;
using Quenza.Authentication;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Signs the player in again when the session is lost or a login fails, because many services wait for a session without starting a login.
/// </summary>
/// <remarks>
/// Repeats a login that failed for a temporary reason, at increasing intervals and only if there is a network connection. Must be used on
/// the main thread.
/// </remarks>
internal sealed class SessionRecovery(IQdkService qdkService, QdkLogin session, IQIdentityService identity, IQidService qidService)
{
    private static readonly TimeSpan NetworkCheckInterval = TimeSpan.FromSeconds(1);

    /// <summary>The number of calls to <see cref="LoginUntilSuccessful"/> that are still running.</summary>
    private int _runningCount;

    public void Start()
    {
        qdkService.Qdk!.Get<ServiceClientBase>().SessionExpired += (_, _) => SafeInvoker.FireAndForget(LoginUntilSuccessful());
        identity.OnLegacyFlowUsageStateChanged += (_, _) => SafeInvoker.FireAndForget(LoginUntilSuccessful());
        session.LoginFailed += HandleLoginFailed;
        SafeInvoker.FireAndForget(LoginUntilSuccessful());
    }

    /// <summary>Returns whether a login failed for a reason that may be temporary.</summary>
    /// <remarks>
    /// Malformed responses are included, because overloaded servers and login pages of public networks send them. So are deleted accounts,
    /// because the next login creates a new account, and security challenges, because the service may not require them later.
    /// </remarks>
    private static bool IsTemporaryFailure(Result<LoginError> login) => !login.IsSuccessful && login.ErrorValue is LoginError.Unknown
        or LoginError.NoConnection
        or LoginError.ServerInternal
        or LoginError.ServiceError
        or LoginError.DataMalformed
        or LoginError.AccountNotFound
        or LoginError.InvalidInstallCredentials
        or LoginError.SecurityChallenge
        or LoginError.SecuringCanceledLogin
        or LoginError.NoLoginAvailable;

    /// <summary>Retries a login that nobody else retries, for example because a service has started it after a sign-out.</summary>
    private void HandleLoginFailed()
    {
        if (_runningCount == 0)
        {
            SafeInvoker.FireAndForget(LoginUntilSuccessful());
        }
    }

    /// <summary>Retries the login until it succeeds or fails permanently, then updates the player's ID.</summary>
    private async Task LoginUntilSuccessful()
    {
        _runningCount++;
        var backOff = new ExponentialBackOff();
        while (IsTemporaryFailure(await WaitForLogin()))
        {
            await TaskUtil.Delay(TimeSpan.FromMilliseconds(backOff.Next()));
            while (!Reachability.IsOnline)
            {
                await TaskUtil.Delay(NetworkCheckInterval);
            }
        }

        _runningCount--;
        if (!identity.ShouldUseLegacyAuthentication)
        {
            // The session may belong to another player now, and other services react to a changed ID.
            qidService.Get(success: null, error: null);
        }
    }

    /// <summary>Waits for the current or next login, and returns its result. If the last login failed, starts a new one.</summary>
    /// <remarks>The first login of a run is started by other code.</remarks>
    private Task<Result<LoginError>> WaitForLogin()
    {
        var loginResult = new TaskCompletionSource<Result<LoginError>>();
        var isLoginKnownOrRunning = qdkService.WhenLoggedIn(loginResult.SetResult, invokeImmediatelyOnPreviousLoginError: false);
        if (!isLoginKnownOrRunning && qdkService.LastLoginError != null)
        {
            // The callback above receives the result.
            _ = qdkService.Login();
        }

        return loginResult.Task;
    }
}
