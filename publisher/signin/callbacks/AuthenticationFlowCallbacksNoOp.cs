using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>The default callbacks, which cancel every prompt and log a warning that the application should implement them.</summary>
public sealed class AuthenticationFlowCallbacksNoOp : AuthenticationFlowCallbacksBase
{
    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow)
    {
        Warn();
        loginFlow.Cancel();
    }

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        Warn();
        return Task.FromCanceled<SecurityMethodChoice>(new CancellationToken(true));
    }

    public override void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        Warn();
        authCodeFlow.Cancel();
    }

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow)
    {
        Warn();
        loginFlow.Cancel();
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        Warn();
        flow.Cancel();
    }

    public override Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, bool displayOptIn)
    {
        Warn();
        return Task.FromResult(new ConfirmCreateResult(confirmed: false, OptInChoice.No));
    }

    public override Task OnVerificationLinkSent(string? emailAddress)
    {
        Warn();
        return Task.CompletedTask;
    }

    internal static void Warn() =>
        Log<AuthenticationFlowCallbacksNoOp>.Warn("Implement AuthenticationFlowCallbacksBase and pass to AuthenticationFlowSettings");
}
