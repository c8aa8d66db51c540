using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>What signing in asks the host, in the older form. The host shows the questions and answers through the objects it is given.</summary>
public abstract class AuthenticationFlowCallbacksBase
{
    public abstract void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow);

    /// <param name="identifier">The login for which the service wants to be sure.</param>
    public abstract Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo);

    public abstract void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow);

    public abstract void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow);

    public abstract void OnPromptCaptcha(CaptchaChallengeFlowBase flow);

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn) =>
        Task.FromResult(new ConfirmCreateResult(true, OptInChoice.NoChoice));

    /// <summary>A link was sent, which the player opens when he likes.</summary>
    public virtual Task OnVerificationLinkSent(string? emailAddress) => Task.CompletedTask;
}
