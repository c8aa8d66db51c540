namespace Quenza.Authentication;

/// <summary>The reasons why a captcha was not solved.</summary>
public enum CaptchaChallengeFlowError
{
    Internal = -1,
    Network = -2,
    Cancel = -3,
    NotSupported = -4,
    Preconditions = -5,
}
