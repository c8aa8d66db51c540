namespace Quenza.Authentication;

/// <summary>A captcha that the application shows to the player. Only the first result counts; all others are ignored.</summary>
public abstract class CaptchaChallengeFlowBase
{
    public abstract Uri? CaptchaUrl { get; }

    public abstract void Cancel();

    public abstract void Fail(CaptchaChallengeFlowError flowError);

    /// <param name="token">The token that the page returns when the captcha is solved.</param>
    public abstract void CompleteChallenge(string? token);
}
