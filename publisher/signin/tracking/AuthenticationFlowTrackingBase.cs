using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Logs an analytics event for each step that the player takes in the sign-in funnel.</summary>
/// <remarks>The <c>contextOrError</c> parameters contain an error message or other details.</remarks>
public abstract class AuthenticationFlowTrackingBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract void FlowStep(
        AuthenticationMethod authMethod, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null);

    public abstract void FlowStep(
        TrackQisAccount qisAccount, TrackFlowState flowState, TrackPromptAction promptAction, string? contextOrError = null);

    public abstract void AuthCode(TrackAuthCodeReason reason, TrackPromptAction promptAction, string? contextOrError = null);

    public abstract void EmailLink(TrackEmailLinkReason reason, TrackPromptAction promptAction);

    /// <summary>
    /// Reports a step of the prompt that offers to switch to the account that owns the login. Does nothing for conflicts from the legacy
    /// API.
    /// </summary>
    public virtual void RecoverPrompt(AttachConflict? attachConflict, TrackPromptAction promptAction, string? contextOrError = null)
    {
    }

    /// <summary>Reports a step of the prompt that offers to switch to the account that owns the login.</summary>
    public virtual void RecoverPrompt(IdentityErrorInfo? errorInfo, TrackPromptAction promptAction, string? contextOrError = null)
    {
    }

    public abstract void SecurityChallengePrompt(
        TrackPromptAction promptAction, SecurityMethodChoice? securityMethodChoice = null, string? contextOrError = null);

    public abstract void CaptchaChallengePrompt(TrackPromptAction promptAction, CaptchaChallengeFlowError? errorInfo = null);

    /// <summary>Reports that sign-in was offered to the player.</summary>
    public abstract void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource);

    /// <summary>Reports which authentication method the player has chosen, or null if they continue as a guest.</summary>
    public abstract void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource, AuthenticationMethod? authMethod);

    public abstract void SettingsAction(TrackSettingsAction settingsAction);

    public abstract void SettingsAction(
        TrackSettingsAction settingsFlowState, TrackPromptAction settingsPromptAction, string? contextOrError = null);

    public abstract void EmailEditAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailEditVerifyAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailAttributionAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailAttributionConfirmationAction(TrackPromptAction action, string? contextOrError = null);

    /// <summary>Sends an event that links the player's previous, anonymous account to the current account.</summary>
    public abstract void AssociateAnonymousAccount(string anonymousAccountId);

    protected abstract void Dispose(bool disposing);
}
