using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>
/// What both prompts for an e-mail address or name have in common. What is refused leaves the prompt open; it ends once, with a login, a failure
/// of the host, or when the player gives up.
/// </summary>
internal sealed class LoginPrompt(
    AuthenticationMethod authMethod,
    Action<TrackPromptAction, string?> track,
    Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc,
    IdentityError withoutIdentifier)
{
    private readonly TaskCompletionSource<Result<AccountDetails, IdentityErrorInfo>> _taskSource = new();

    public Task<Result<AccountDetails, IdentityErrorInfo>> CompletionTask => _taskSource.Task;

    /// <param name="isWhole">One that lacks something ends at once.</param>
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
            // The player may have given up meanwhile.
            _taskSource.TrySetResult(result);
        }

        return result;
    }

    public void Cancel()
    {
        if (IsOpenFor("Cancel"))
        {
            track(TrackPromptAction.Cancel, null);
            _taskSource.SetResult(Error(IdentityError.Canceled));
        }
    }

    public void Fail(IdentityErrorInfo error) => _taskSource.SetResult(Result<AccountDetails, IdentityErrorInfo>.Error(error));

    public bool IsOpenFor(string operation)
    {
        if (CompletionTask.IsFinished())
        {
            Log<QuenzaAccountLoginFlow>.Error($"Account login flow: {operation} Return - Completed/Faulted/Canceled task");
        }

        return !CompletionTask.IsFinished();
    }

    private static Result<AccountDetails, IdentityErrorInfo> Error(
        IdentityError error, string? message = null, LoginCredentials? credentials = null) =>
        Result<AccountDetails, IdentityErrorInfo>.Error(new IdentityErrorInfo(error, IdentityErrorCategory.Login, message, credentials));
}
