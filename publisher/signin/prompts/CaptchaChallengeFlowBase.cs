namespace Quenza.Authentication;

/// <summary>A captcha that the host shows to the player. It ends with the first answer.</summary>
public abstract class CaptchaChallengeFlowBase
{
    /// <summary>The page with the captcha.</summary>
    public abstract Uri? CaptchaUrl { get; }

    public abstract void Cancel();

    public abstract void Fail(CaptchaChallengeFlowError flowError);

    /// <param name="token">What the page gives for a right answer.</param>
    public abstract void CompleteChallenge(string? token);
}
