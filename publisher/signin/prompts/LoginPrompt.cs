using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Implements the prompts for an e-mail address or user name.</summary>
/// <remarks>
/// If an input is rejected, the prompt stays open until the player signs in or cancels, or the application reports a failure.
/// </remarks>
internal sealed class LoginPrompt(
    AuthenticationMethod authMethod,
    Action<TrackPromptAction, string?> trackStep,
    Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc,
    IdentityError missingIdentifierError)
{
    private readonly TaskCompletionSource<Result<AccountDetails, IdentityErrorInfo>> _completionSource = new();

    public Task<Result<AccountDetails, IdentityErrorInfo>> CompletionTask => _completionSource.Task;

    /// <summary>Tracks that the prompt is open, or cancels it immediately if <paramref name="hasAllArguments"/> is false.</summary>
    /// <param name="hasAllArguments">Whether all constructor arguments were passed.</param>
    /// <returns>This prompt.</returns>
    public LoginPrompt Open(bool hasAllArguments)
    {
        if (hasAllArguments)
        {
            Track(TrackPromptAction.View);
        }
        else
        {
            _completionSource.SetCanceled();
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
            return Error(missingIdentifierError);
        }

        Track(TrackPromptAction.Submit);
        var credentials = new LoginCredentials(authMethod, identifier, secret: null);
        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(authMethod) && !AuthenticationFlowUtils.IsValidEmail(identifier))
        {
            Track(TrackPromptAction.Fail, "InvalidEmailAddress");
            return Error(IdentityError.EmailAddressInvalid, "Invalid Email Address", credentials);
        }

        // Success means only that the input is valid.
        Track(TrackPromptAction.Success);
        var result = await submitFunc(credentials);
        if (result.IsSuccessful)
        {
            // The player may have cancelled in the meantime.
            _completionSource.TrySetResult(result);
        }

        return result;
    }

    public void Cancel()
    {
        if (!CheckIsOpen("Cancel"))
        {
            return;
        }

        Track(TrackPromptAction.Cancel);
        _completionSource.SetResult(Error(IdentityError.Canceled));
    }

    public void Fail(IdentityErrorInfo error) => _completionSource.SetResult(Result<AccountDetails, IdentityErrorInfo>.Error(error));

    /// <summary>Returns whether the prompt is still open, and logs an error if not.</summary>
    public bool CheckIsOpen(string operation)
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

    private void Track(TrackPromptAction action, string? context = null) => trackStep(action, context);
}
