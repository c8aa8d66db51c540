using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>
/// What all prompts for a code have in common. A wrong code leaves the prompt open; it ends once, with a right one or when the player gives up.
/// </summary>
/// <typeparam name="TError">What the player's side is told.</typeparam>
/// <typeparam name="TEnd">What the side that asks is told.</typeparam>
internal sealed class CodePrompt<TError, TEnd>
{
    private readonly TaskCompletionSource<TEnd> _completionSource = new();

    public Task<TEnd> CompletionTask => _completionSource.Task;

    /// <summary>As what the code is sent.</summary>
    public required AuthenticationMethod CodeMethod { get; init; }

    public required AuthenticationFlowTrackingBase Tracking { get; init; }

    public required string Identifier { get; init; }

    public required Func<TrackAuthCodeReason> Reason { get; init; }

    public required Func<LoginCredentials, Task<Result<LoginCredentials, TError>>> SubmitFunc { get; init; }

    public required Func<Task<Result<TError>>> RequestAuthCode { get; init; }

    /// <summary>What to answer when the prompt has ended already.</summary>
    public required Func<Result<TError>> AfterTheEnd { get; init; }

    public required Func<Result<TError>> WithoutCode { get; init; }

    /// <summary>What to answer to a wrong code: no more than the error itself, unless the prompt has more to tell.</summary>
    public Func<Result<LoginCredentials, TError>, Result<TError>> Refused { get; init; } = static result => Result<TError>.Error(result.ErrorValue);

    /// <summary>The end after a right code, from what was sent and what came back.</summary>
    public required Func<LoginCredentials, LoginCredentials, TEnd> Accepted { get; init; }

    public required Func<TEnd> Cancelled { get; init; }

    /// <param name="isWhole">One that lacks something ends at once.</param>
    public CodePrompt<TError, TEnd> Open(bool isWhole)
    {
        if (isWhole)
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
            return AfterTheEnd();
        }

        if (string.IsNullOrEmpty(code))
        {
            return WithoutCode();
        }

        Track(TrackPromptAction.Submit);
        var credentials = new LoginCredentials(CodeMethod, Identifier, code);
        var result = await SubmitFunc(credentials);
        if (result.IsSuccessful)
        {
            // The player may have given up, or sent another code, while this one was looked at.
            if (CompletionTask.IsFinished())
            {
                return AfterTheEnd();
            }

            Track(TrackPromptAction.Success);
            _completionSource.SetResult(Accepted(credentials, result.SuccessValue));
            return Result<TError>.Success();
        }

        Track(TrackPromptAction.Fail, result.ErrorValue?.ToString());
        return Refused(result);
    }

    public Task<Result<TError>> ResendCode()
    {
        if (CompletionTask.IsCanceled)
        {
            return Task.FromResult(AfterTheEnd());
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
        _completionSource.SetResult(Cancelled());
    }

    private void Track(TrackPromptAction action, string? contextOrError = null) => Tracking.AuthCode(Reason(), action, contextOrError);
}
