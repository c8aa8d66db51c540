using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Counts how players fare while they sign in. The free text is an error or what else is worth knowing.</summary>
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

    /// <summary>Whether a player wants the account that has his login already; those who know the conflict by its older type count nothing.</summary>
    public virtual void RecoverPrompt(AttachConflict? attachConflict, TrackPromptAction promptAction, string? contextOrError = null)
    {
    }

    /// <summary>Whether a player wants the account that has his login already.</summary>
    public virtual void RecoverPrompt(IdentityErrorInfo? errorInfo, TrackPromptAction promptAction, string? contextOrError = null)
    {
    }

    public abstract void SecurityChallengePrompt(
        TrackPromptAction promptAction, SecurityMethodChoice? securityMethodChoice = null, string? contextOrError = null);

    public abstract void CaptchaChallengePrompt(TrackPromptAction promptAction, CaptchaChallengeFlowError? errorInfo = null);

    /// <summary>The player was offered to sign in.</summary>
    public abstract void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource);

    /// <summary>The player has chosen a way to sign in, or to go on as a guest.</summary>
    public abstract void AuthenticationPrompt(TrackAuthenticationPromptSource promptSource, AuthenticationMethod? authMethod);

    public abstract void SettingsAction(TrackSettingsAction settingsAction);

    public abstract void SettingsAction(
        TrackSettingsAction settingsFlowState, TrackPromptAction settingsPromptAction, string? contextOrError = null);

    public abstract void EmailEditAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailEditVerifyAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailAttributionAction(TrackPromptAction action, string? contextOrError = null);

    public abstract void EmailAttributionConfirmationAction(TrackPromptAction action, string? contextOrError = null);

    /// <summary>The player has another account now; this is the anonymous one that he had.</summary>
    public abstract void AssociateAnonymousAccount(string anonymousAccountId);

    protected abstract void Dispose(bool disposing);
}
