/*
 * Adapts an optional SDK wrapper to the sign-in interface used by the game. Events, logins and
 * queries are passed on to the wrapper, and the results of its tasks are turned into success or
 * failure callbacks on the main thread. The login state lives in the wrapper, not here. Without a
 * wrapper, methods with callbacks report failure, queries return false or null, and the remaining
 * calls do nothing. Transfer requests fail with or without one.
 */
using Outside.Apple;
using Quenza.Authentication;
using Quenza.Authentication.SignInWithApple;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Provides Sign in with Apple through the publisher's SDK. Without a wrapper, every login fails.</summary>
public class AppleSignInServiceWrapper(VSignInWithAppleWrapperNexo? wrapper = null) : AbstractService, IAppleSignInService
{
    private readonly IQdkService _qdkService = ServiceLocator.Instance.GetService<IQdkService>();

    public event EventHandler<AppleSignInLoginEventArgs>? OnLoggedIn
    {
        // The handler is attached to the wrapper itself, so the sender it receives is the wrapper
        // and not this service. Without a wrapper the subscription is dropped.
        add => wrapper?.OnLoggedIn += value;
        remove => wrapper?.OnLoggedIn -= value;
    }

    public event EventHandler<AppleSignInErrorEventArgs>? OnError
    {
        add => wrapper?.OnError += value;
        remove => wrapper?.OnError -= value;
    }

    public event EventHandler? OnLoggedOut
    {
        add => wrapper?.OnLoggedOut += value;
        remove => wrapper?.OnLoggedOut -= value;
    }

    public event EventHandler? OnInitComplete
    {
        add => wrapper?.OnInitComplete += value;
        remove => wrapper?.OnInitComplete -= value;
    }

    public event EventHandler? OnCredentialsRevoked
    {
        add => wrapper?.OnCredentialsRevoked += value;
        remove => wrapper?.OnCredentialsRevoked -= value;
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Initialize() => wrapper?.Initialize();

    /// <summary>
    /// The returned task is not used, so the outcome shows only in the OnLoggedIn and OnError
    /// events.
    /// </summary>
    public void Login() => wrapper?.Authenticate();

    public void Login(Action? success, Action<bool>? failure)
    {
        if (wrapper == null)
        {
            // False, because a missing wrapper is not a cancellation by the player.
            failure?.Invoke(false);
            return;
        }

        wrapper.Authenticate().ContinueOnMainThread((loginTask, hasResult) =>
        {
            // Reading Result of a faulted or cancelled task throws, so hasResult is checked first
            // here and below. A login without a result is reported as a failure that the player
            // did not cause.
            if (hasResult && loginTask.Result.IsSuccessful)
            {
                success?.Invoke();
                return;
            }

            var isCanceled = hasResult && loginTask.Result.ErrorValue == LoginChannelFailure.Canceled;
            failure?.Invoke(isCanceled);
        });
    }

    public void Logout() => wrapper?.Logout();

    public void Logout(Action? success, Action? failure)
    {
        if (wrapper == null)
        {
            failure?.Invoke();
            return;
        }

        // Runs synchronously, so the OnLoggedOut handlers have finished before the success
        // callback starts.
        wrapper.Logout();
        success?.Invoke();
    }

    public void GetIdCredentialState() => wrapper?.GetCredentialState();

    public void GetIdCredentialState(Action<CredentialState>? success, Action? failure)
    {
        if (wrapper == null)
        {
            failure?.Invoke();
            return;
        }

        wrapper.GetCredentialState().ContinueOnMainThread((stateTask, hasResult) =>
        {
            // A query that ended without a result is treated as Unknown and so reaches the failure
            // callback.
            var state = hasResult ? stateTask.Result : SignInWithAppleCredentialState.Unknown;
            logger.Debug("IdCredentialState: {0}", state);
            switch (state)
            {
                case SignInWithAppleCredentialState.Unknown:
                    failure?.Invoke();
                    break;
                // These two states are answers, not failed queries, so they go to the success
                // callback, merged into NotFound.
                case SignInWithAppleCredentialState.Precondition or SignInWithAppleCredentialState.NotAvailable:
                    success?.Invoke(CredentialState.NotFound);
                    break;
                // The cast copies the number, so a new or renumbered value in either enum needs a
                // case of its own unless the numbers still match.
                default:
                    // The other values are the same in both enums.
                    success?.Invoke((CredentialState)state);
                    break;
            }
        });
    }

    /// <summary>
    /// The comparison with true turns the null of a missing wrapper into false.
    /// </summary>
    public bool IsBound() => wrapper?.IsBound() == true;

    public bool IsSupported() => wrapper?.IsSupported() == true;

    public AppleUser? GetMe()
    {
        // Present after a successful login in this run, and the only source of the name and email.
        if (wrapper?.LoginInfo is { } loginInfo)
        {
            return new AppleUser { UserId = loginInfo.UserId, Name = loginInfo.Name, Email = loginInfo.Email };
        }

        // After a restart or a later failed login only the stored ID is left, so the returned user
        // has neither name nor email.
        var storedUserId = wrapper?.GetPersistentUserId();
        return string.IsNullOrEmpty(storedUserId) ? null : new AppleUser { UserId = storedUserId };
    }

    public void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) =>
        FailUnsupportedTransfer(nameof(GetSIWATransfersForUser), errorCallback);

    public void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback) =>
        FailUnsupportedTransfer(nameof(CompleteSIWATransfersForUser), errorCallback);

    /// <summary>
    /// Calls the error callback before the calling method returns; no request is sent and the
    /// success callback is not used.
    /// </summary>
    private void FailUnsupportedTransfer(string operation, Action? errorCallback)
    {
        logger.Warn(operation + "() failed. New SignInWithApple does not support transfer yet.");
        errorCallback?.Invoke();
    }
}
