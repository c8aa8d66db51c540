using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>
/// Implements all prompts for verification codes. A prompt stays open until the player enters a valid code or cancels.
/// </summary>
/// <typeparam name="TError">The error type returned to the application.</typeparam>
/// <typeparam name="TResult">The result type returned to the sign-in flow.</typeparam>
internal sealed class CodePrompt<TError, TResult>
{
    private readonly TaskCompletionSource<TResult> _completionSource = new();

    public Task<TResult> CompletionTask => _completionSource.Task;

    /// <summary>The authentication method used to submit the code.</summary>
    public required AuthenticationMethod CodeMethod { get; init; }

    public required AuthenticationFlowTrackingBase Tracking { get; init; }

    public required string Identifier { get; init; }

    public required Func<TrackAuthCodeReason> GetReason { get; init; }

    public required Func<LoginCredentials, Task<Result<LoginCredentials, TError>>> SubmitFunc { get; init; }

    public required Func<Task<Result<TError>>> RequestAuthCode { get; init; }

    /// <summary>Creates the error that is returned for calls made after the prompt has completed.</summary>
    public required Func<Result<TError>> CreateAlreadyCompletedError { get; init; }

    /// <summary>Creates the error that is returned if the player submits an empty code.</summary>
    public required Func<Result<TError>> CreateMissingCodeError { get; init; }

    /// <summary>
    /// Creates the error that is returned if the code is rejected. By default, only the error value is copied from the result.
    /// </summary>
    public Func<Result<LoginCredentials, TError>, Result<TError>> CreateRejectedCodeError { get; init; } =
        static result => Result<TError>.Error(result.ErrorValue);

    /// <summary>
    /// Creates the prompt's result after the player has entered a valid code. Receives the submitted credentials and those returned by
    /// <see cref="SubmitFunc"/>.
    /// </summary>
    public required Func<LoginCredentials, LoginCredentials, TResult> CreateSuccessResult { get; init; }

    /// <summary>Creates the prompt's result if the player cancels.</summary>
    public required Func<TResult> CreateCancelledResult { get; init; }

    /// <summary>Tracks that the prompt is open, or cancels it immediately if <paramref name="hasAllArguments"/> is false.</summary>
    /// <param name="hasAllArguments">Whether all constructor arguments were passed.</param>
    /// <returns>This prompt.</returns>
    public CodePrompt<TError, TResult> Open(bool hasAllArguments)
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

    public async Task<Result<TError>> SubmitCode(string? code)
    {
        if (CompletionTask.IsFinished())
        {
            return CreateAlreadyCompletedError();
        }

        if (string.IsNullOrEmpty(code))
        {
            return CreateMissingCodeError();
        }

        Track(TrackPromptAction.Submit);
        var credentials = new LoginCredentials(CodeMethod, Identifier, code);
        var result = await SubmitFunc(credentials);
        if (!result.IsSuccessful)
        {
            Track(TrackPromptAction.Fail, result.ErrorValue?.ToString());
            return CreateRejectedCodeError(result);
        }

        // The player may have cancelled or submitted another code while this code was being checked.
        if (CompletionTask.IsFinished())
        {
            return CreateAlreadyCompletedError();
        }

        Track(TrackPromptAction.Success);
        _completionSource.SetResult(CreateSuccessResult(credentials, result.SuccessValue));
        return Result<TError>.Success();
    }

    public Task<Result<TError>> ResendCode()
    {
        if (CompletionTask.IsCanceled)
        {
            return Task.FromResult(CreateAlreadyCompletedError());
        }

        Track(TrackPromptAction.Resend);
        return RequestAuthCode();
    }

    public void Cancel()
    {
        if (CompletionTask.IsFinished())
        {
            Log<QuenzaAccountAuthCodeFlow>.Error("Auth code flow: Cancel Return - Completed/Faulted/Canceled task");
            return;
        }

        Track(TrackPromptAction.Cancel);
        _completionSource.SetResult(CreateCancelledResult());
    }

    private void Track(TrackPromptAction action, string? contextOrError = null) => Tracking.AuthCode(GetReason(), action, contextOrError);
}
