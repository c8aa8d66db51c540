/*
 * Puts events and storage around another sign-in wrapper, which does the actual login and state
 * queries. Authenticate and GetCredentialState return the inner wrapper's task and also pass its
 * outcome to HandleLoginResult or HandleCredentialState. Those two keep LoginInfo, the stored
 * bound flag and the stored user ID in step with the outcome, and raise the matching events.
 * AppleSignInServiceWrapper builds its callbacks and queries on this class.
 */
using Quenza.Authentication;
using Quenza.Authentication.SignInWithApple;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>
/// Wraps the publisher's Sign in with Apple. Adds events for each login and logout, and stores the player's Apple user ID across restarts.
/// </summary>
public class VSignInWithAppleWrapperNexo : SignInWithAppleWrapperBase
{
    /// <summary>
    /// Written by a successful login and cleared only when a bound player's credential turns out to
    /// be invalid. It outlasts a logout and a failed login.
    /// </summary>
    private const string UserIdKey = "appleUserId";

    /// <summary>
    /// Stays in place if the constructor rejects its arguments, so calls to the inner wrapper need
    /// no null check.
    /// </summary>
    private readonly SignInWithAppleWrapperBase _inner = new SignInWithAppleWrapperNoOp();
    private readonly IPersistencyService? _persistencyService;

    public VSignInWithAppleWrapperNexo(SignInWithAppleWrapperBase inner, IPersistencyService persistencyService)
    {
        if (!Preconditions.NotNull(inner) || !Preconditions.NotNull(persistencyService))
        {
            // Leaves a usable object instead of throwing. If either argument is rejected, neither
            // is kept: logins go to the no-op wrapper and nothing is stored, which is why the
            // persistency service is accessed with null checks.
            return;
        }

        _inner = inner;
        _persistencyService = persistencyService;
        Log<VSignInWithAppleWrapperNexo>.Debug("SignInWithAppleWrapper wrapped successfully: {0}", inner);
    }

    public event EventHandler<AppleSignInLoginEventArgs>? OnLoggedIn;

    public event EventHandler<AppleSignInErrorEventArgs>? OnError;

    public event EventHandler? OnLoggedOut;

    public event EventHandler? OnInitComplete;

    public event EventHandler? OnCredentialsRevoked;

    /// <summary>The result of the last login, or null if it failed.</summary>
    public SiwaLoginInfo? LoginInfo { get; private set; }

    public int iOSMajorVersion => 0;

    public void Initialize() => OnInitComplete?.Invoke(this, EventArgs.Empty);

    public override Task<Result<SiwaLoginInfo, LoginChannelFailure>> Authenticate()
    {
        Log<VSignInWithAppleWrapperNexo>.Debug("Authenticating...");
        var loginTask = _inner.Authenticate();
        // The handling normally runs on the thread that completes the login. If the task is
        // already complete, it can run right here, so events may be raised before this method
        // returns.
        loginTask.ContinueWith(
            completedTask =>
            {
                // Reading Result of a faulted or cancelled task would throw inside the
                // continuation, and no event would be raised. Such a task is handled as an Unknown
                // failure instead.
                var result = completedTask.IsCompletedSuccessfully
                    ? completedTask.Result
                    : Result<SiwaLoginInfo, LoginChannelFailure>.Error(LoginChannelFailure.Unknown);
                HandleLoginResult(result);
            },
            CancellationToken.None,
            TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default);
        // The caller gets the inner task itself, and with it the original exception or
        // cancellation, not the Unknown failure substituted above.
        return loginTask;
    }

    /// <summary>Fetches the credential state of the player who signed in last, even if that was before a restart.</summary>
    public Task<SignInWithAppleCredentialState> GetCredentialState()
    {
        var userId = GetPersistentUserId();
        // Without a stored ID the inner wrapper is not asked and HandleCredentialState does not
        // run, so the bound flag stays as it is.
        return string.IsNullOrEmpty(userId)
            ? Task.FromResult(SignInWithAppleCredentialState.Unknown)
            : GetCredentialState(userId);
    }

    public override Task<SignInWithAppleCredentialState> GetCredentialState(string? userId)
    {
        var stateTask = _inner.GetCredentialState(userId);
        stateTask.ContinueOnMainThread((completedTask, isCompleted) =>
        {
            // A query that did not complete says nothing about the credential, so the stored data
            // is left alone.
            if (isCompleted)
            {
                HandleCredentialState(completedTask.Result);
            }
        });
        return stateTask;
    }

    public void Logout()
    {
        // Only the flag is cleared. LoginInfo and the stored ID remain, so the credential state
        // can still be queried after a logout.
        _persistencyService?.SetBool(AppleSignInService.AppleBoundKey, false, flush: true);
        OnLoggedOut?.Invoke(this, EventArgs.Empty);
    }

    public bool IsBound() => _persistencyService?.GetBool(AppleSignInService.AppleBoundKey, false) == true;

    public bool IsSupported() => false;

    public string? GetPersistentUserId() => _persistencyService?.GetString(UserIdKey, null);

    private void HandleLoginResult(Result<SiwaLoginInfo, LoginChannelFailure> result)
    {
        if (!result.IsSuccessful)
        {
            LoginInfo = null;
            // Unbinds the player even if an earlier login had succeeded, but keeps the stored ID
            // of that login.
            _persistencyService?.SetBool(AppleSignInService.AppleBoundKey, false, flush: true);
            Log<VSignInWithAppleWrapperNexo>.Error("SignInWithApple login failed: {0} {1}", (int)result.ErrorValue, result.ErrorValue);
            // Each failure, a cancellation included, is reported as Failed; the message holds the
            // name of the actual cause.
            OnError?.Invoke(this, new AppleSignInErrorEventArgs(AppleSignInErrors.Failed, $"{result.ErrorValue}"));
            return;
        }

        LoginInfo = result.SuccessValue;
        // The flag and the ID are stored before the event, so that handlers see the new values
        // from IsBound and GetPersistentUserId.
        _persistencyService?.SetBool(AppleSignInService.AppleBoundKey, true, flush: true);
        _persistencyService?.SetString(UserIdKey, LoginInfo.UserId, flush: true);
        Log<VSignInWithAppleWrapperNexo>.Debug("{0} {1} {2}", LoginInfo.Name, LoginInfo.UserId, LoginInfo.Email);
        // The event carries no credential, so handlers must take the player's details from
        // LoginInfo.
        OnLoggedIn?.Invoke(this, new AppleSignInLoginEventArgs(appleIdCredential: null));
    }

    private void HandleCredentialState(SignInWithAppleCredentialState state)
    {
        Log<VSignInWithAppleWrapperNexo>.Debug("SignInWithApple credential state: {0}", state);
        // Transferred counts as valid, so a player whose credential has moved to another publisher
        // stays bound and keeps the stored ID.
        if (state is SignInWithAppleCredentialState.Authorized or SignInWithAppleCredentialState.Transferred)
        {
            return;
        }

        // Each remaining state, Unknown included, unbinds a bound player. For a player who has
        // already logged out, the stored ID is kept.
        if (IsBound())
        {
            Log<VSignInWithAppleWrapperNexo>.Warn("Credential state is not authorized. Breaking the Bound information.");
            _persistencyService?.SetBool(AppleSignInService.AppleBoundKey, false, flush: true);
            _persistencyService?.SetString(UserIdKey, null, flush: true);
        }

        // Checked apart from the bound flag, so the event is also raised for a player who was not
        // bound.
        if (state == SignInWithAppleCredentialState.Revoked)
        {
            Log<VSignInWithAppleWrapperNexo>.Warn("Credential state has been revoked.");
            OnCredentialsRevoked?.Invoke(this, EventArgs.Empty);
        }
    }
}
