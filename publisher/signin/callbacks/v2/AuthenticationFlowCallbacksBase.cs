using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>What signing in asks the host. The host shows the questions and answers through the objects it is given.</summary>
public abstract class AuthenticationFlowCallbacksBase
{
    public abstract void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow);

    /// <param name="identifier">The login for which the service wants to be sure.</param>
    public abstract Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo);

    public abstract void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow);

    public abstract void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow);

    public abstract void OnPromptCaptcha(CaptchaChallengeFlowBase flow);

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn, bool displayDoubleOptIn) =>
        Task.FromResult(new ConfirmCreateResult(true, OptInChoice.NoChoice));

    public virtual Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings) =>
        OnConfirmCreateAccount(emailAddress, consentSettings.DisplayOptIn, consentSettings.DisplayDoubleOptIn);

    /// <summary>A link was sent, which the player opens when he likes.</summary>
    public virtual Task OnVerificationLinkSent(string? emailAddress) => Task.CompletedTask;

    public virtual Task<FrictionlessRecoveryChoice> OnFrictionlessRecovery(FrictionlessRecovery frictionlessRecovery) =>
        Task.FromResult(FrictionlessRecoveryChoice.RecoverOrCreateAttached);

    /// <summary>Asks which address shall count as that of this game's player. A host that does not ask has given up.</summary>
    public virtual Task OnPromptEmailAttribution(QuenzaAccountLoginFlowBase loginFlow, string currentEmail)
    {
        loginFlow.Cancel();
        return Task.CompletedTask;
    }

    public virtual Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        Task.FromResult(OptInChoice.NoChoice);

    /// <summary>Another account has the login that the player wants to add to his own.</summary>
    public virtual Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod) =>
        Task.FromResult(RecoveryChoice.AttachConflictPassthrough);

    /// <summary>Somebody else plays now, or nobody.</summary>
    public virtual void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount)
    {
    }

    public virtual Task OnQisTokenExpired(AccountDetails? account) => Ignore("OnQisTokenExpired");

    public virtual Task OnQisTokenInvalid(AccountDetails? account) => Ignore("OnQisTokenInvalid");

    private static Task Ignore(string callback)
    {
        Log<AuthenticationFlowCallbacksBase>.Warn($"{callback} callback has not been overridden.  Default behavior is a noop.");
        return Task.CompletedTask;
    }
}
