using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Implements the prompts for an e-mail address or user name.</summary>
/// <remarks>
/// A rejected input leaves the prompt open until the player signs in or cancels, or the application reports a failure.
/// </remarks>
internal sealed class LoginPrompt(
    AuthenticationMethod authMethod,
    Action<TrackPromptAction, string?> track,
    Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc,
    IdentityError withoutIdentifier)
{
    private readonly TaskCompletionSource<Result<AccountDetails, IdentityErrorInfo>> _taskSource = new();

    public Task<Result<AccountDetails, IdentityErrorInfo>> CompletionTask => _taskSource.Task;

    /// <param name="isWhole">Whether all constructor arguments were passed. If not, the prompt is cancelled immediately.</param>
    public LoginPrompt Open(bool isWhole)
    {
        if (isWhole)
        {
            track(TrackPromptAction.View, null);
        }
        else
        {
            _taskSource.SetCanceled();
        }

        return this;
    }

    public async Task<Result<AccountDetails, IdentityErrorInfo>> Submit(string? identifier)
    {
        if (CompletionTask.IsFinished())
        {
            return Error(IdentityError.Unknown);
        }

        if (string.IsNullOrEmpty(identifier))
        {
            return Error(withoutIdentifier);
        }

        track(TrackPromptAction.Submit, null);
        var credentials = new LoginCredentials(authMethod, identifier, null);
        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(authMethod) && !AuthenticationFlowUtils.IsValidEmail(identifier))
        {
            track(TrackPromptAction.Fail, "InvalidEmailAddress");
            return Error(IdentityError.EmailAddressInvalid, "Invalid Email Address", credentials);
        }

        track(TrackPromptAction.Success, null);
        var result = await submitFunc(credentials);
        if (result.IsSuccessful)
        {
            // The player may have cancelled in the meantime.
            _taskSource.TrySetResult(result);
        }

        return result;
    }

    public void Cancel()
    {
        if (!IsOpenFor("Cancel"))
        {
            return;
        }

        track(TrackPromptAction.Cancel, null);
        _taskSource.SetResult(Error(IdentityError.Canceled));
    }

    public void Fail(IdentityErrorInfo error) => _taskSource.SetResult(Result<AccountDetails, IdentityErrorInfo>.Error(error));

    /// <summary>Returns whether the prompt is still open, and logs an error if not.</summary>
    public bool IsOpenFor(string operation)
    {
        if (!CompletionTask.IsFinished())
        {
            return true;
        }

        Log<QuenzaAccountLoginFlow>.Error($"Account login flow: {operation} Return - Completed/Faulted/Canceled task");
        return false;
    }

    private static Result<AccountDetails, IdentityErrorInfo> Error(
        IdentityError error, string? message = null, LoginCredentials? credentials = null) =>
        Result<AccountDetails, IdentityErrorInfo>.Error(new IdentityErrorInfo(error, IdentityErrorCategory.Login, message, credentials));
}
