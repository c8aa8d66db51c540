using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <inheritdoc/>
public sealed class CaptchaChallengeFlow : CaptchaChallengeFlowBase
{
    private readonly TaskCompletionSource<Result<string, CaptchaChallengeFlowError>> _completionSource = new();
    private readonly AuthenticationFlowTrackingBase? _tracking;

    public CaptchaChallengeFlow(Uri? captchaUri, AuthenticationFlowTrackingBase tracking)
    {
        if (!Preconditions.NotNull(captchaUri, "captchaUri"))
        {
            Log<CaptchaChallengeFlow>.Error("Captcha flow: constuctor Return - Preconditions check failed");
            return;
        }

        CaptchaUrl = captchaUri;
        _tracking = tracking;
        tracking.CaptchaChallengePrompt(TrackPromptAction.View);
    }

    public override Uri? CaptchaUrl { get; }

    public Task<Result<string, CaptchaChallengeFlowError>> CompletionTask => _completionSource.Task;

    public override void Cancel()
    {
        if (TryFail(CaptchaChallengeFlowError.Cancel))
        {
            _tracking?.CaptchaChallengePrompt(TrackPromptAction.Cancel, CaptchaChallengeFlowError.Cancel);
        }
        else
        {
            Log<CaptchaChallengeFlow>.Error("Captcha flow: Cancel Return - Completed/Faulted/Canceled task");
        }
    }

    public override void Fail(CaptchaChallengeFlowError flowError)
    {
        if (TryFail(flowError))
        {
            _tracking?.CaptchaChallengePrompt(TrackPromptAction.Fail, flowError);
        }
        else
        {
            Log<CaptchaChallengeFlow>.Error("Captcha flow: Fail with {0} error Return - Completed/Faulted/Canceled task.", flowError);
        }
    }

    public override void CompleteChallenge(string? token)
    {
        if (!Preconditions.NotNullOrEmpty(token, "Captcha flow: CompleteChallenge Return - Preconditions check failed"))
        {
            TryFail(CaptchaChallengeFlowError.Preconditions);
            _tracking?.CaptchaChallengePrompt(TrackPromptAction.Fail, CaptchaChallengeFlowError.Preconditions);
        }
        else if (_completionSource.TrySetResult(Result<string, CaptchaChallengeFlowError>.Success(token!)))
        {
            _tracking?.CaptchaChallengePrompt(TrackPromptAction.Submit);
        }
        else
        {
            Log<CaptchaChallengeFlow>.Error("Captcha flow: CompleteChallenge Return - TrySetResult returned false");
        }
    }

    private bool TryFail(CaptchaChallengeFlowError error) =>
        _completionSource.TrySetResult(Result<string, CaptchaChallengeFlowError>.Error(error));
}
