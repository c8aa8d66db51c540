using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>
/// The callbacks that sign-in uses to ask the application for input. The application responds through the flow object that it receives.
/// </summary>
public abstract class AuthenticationFlowCallbacksBase
{
    public abstract void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow);

    /// <param name="identifier">The login that the service wants the player to confirm.</param>
    public abstract Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo);

    public abstract void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow);

    public abstract void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow);

    public abstract void OnPromptCaptcha(CaptchaChallengeFlowBase flow);

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn, bool displayDoubleOptIn) =>
        Task.FromResult(new ConfirmCreateResult(true, OptInChoice.NoChoice));

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings) =>
        OnConfirmCreateAccount(emailAddress, consentSettings.DisplayOptIn, consentSettings.DisplayDoubleOptIn);

    /// <summary>Called when a verification link has been sent to the player by e-mail. The player can open the link at any time.</summary>
    public virtual Task OnVerificationLinkSent(string? emailAddress) => Task.CompletedTask;

    public virtual Task<FrictionlessRecoveryChoice> OnFrictionlessRecovery(FrictionlessRecovery frictionlessRecovery) =>
        Task.FromResult(FrictionlessRecoveryChoice.RecoverOrCreateAttached);

    /// <summary>
    /// Called to let the player confirm or change the e-mail address to use in this game. The default implementation cancels the prompt.
    /// </summary>
    public virtual Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        loginFlow.Cancel();
        return Task.CompletedTask;
    }

    public virtual Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Task.FromResult(OptInChoice.NoChoice);

    /// <summary>Called when the login that the player wants to add already belongs to another account.</summary>
    public virtual Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod) =>
        Task.FromResult(RecoveryChoice.AttachConflictPassthrough);

    /// <summary>Called when the player has signed in to another account or has signed out.</summary>
    public virtual void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount)
    {
    }

    public virtual Task OnQisTokenExpired(AccountDetails? account) => LogNotOverridden("OnQisTokenExpired");

    public virtual Task OnQisTokenInvalid(AccountDetails? account) => LogNotOverridden("OnQisTokenInvalid");

    private static Task LogNotOverridden(string callback)
    {
        Log<AuthenticationFlowCallbacksBase>.Warn($"{callback} callback has not been overridden.  Default behavior is a noop.");
        return Task.CompletedTask;
    }
}
