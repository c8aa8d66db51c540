using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>
/// The legacy callbacks that sign-in uses to ask the application for input. The application responds through the flow object that it
/// receives.
/// </summary>
public abstract class AuthenticationFlowCallbacksBase
{
    public abstract void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow);

    /// <param name="identifier">The login that the service wants the player to confirm.</param>
    public abstract Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo);

    public abstract void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow);

    public abstract void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow);

    public abstract void OnPromptCaptcha(CaptchaChallengeFlowBase flow);

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn) =>
        Task.FromResult(new ConfirmCreateResult(true, OptInChoice.NoChoice));

    /// <summary>Called when a verification link has been sent to the player by e-mail. The player can open the link at any time.</summary>
    public virtual Task OnVerificationLinkSent(string? emailAddress) => Task.CompletedTask;
}
