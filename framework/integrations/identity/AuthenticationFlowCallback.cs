using Quenza.Authentication;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Handles the prompts of the publisher's sign-in without a UI. Prompts that need input from the player are cancelled. Games with a UI can
/// derive their own callbacks from this class.
/// </summary>
public class AuthenticationFlowCallback : AuthenticationFlowCallbacksBase
{
    public override void OnPromptUserAccountLogin(QuenzaAccountLoginFlowBase loginFlow)
    {
        Log<AuthenticationFlowCallback>.Debug("OnPromptUserAccountLogin");
        loginFlow.Cancel();
    }

    public override Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? identifier, SecurityChallengeInfo? securityChallengeInfo)
    {
        Log<AuthenticationFlowCallback>.Debug("OnHandleSecurityChallenge");
        return Task.FromResult(SecurityMethodChoice.EmailAuth);
    }

    public override void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
    {
        Log<AuthenticationFlowCallback>.Debug("OnPromptAuthCode");
        authCodeFlow.Cancel();
    }

    public override void OnPromptEmailChange(QuenzaAccountLoginFlowBase loginFlow)
    {
        Log<AuthenticationFlowCallback>.Debug("OnPromptEmailChange");
        loginFlow.Cancel();
    }

    public override void OnPromptCaptcha(CaptchaChallengeFlowBase flow)
    {
        Log<AuthenticationFlowCallback>.Debug("OnPromptCaptcha");
        flow.Cancel();
    }

    public override Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod)
    {
        Log<AuthenticationFlowCallback>.Debug(
            $"OnPromptAccountRecovery: CurrentAccountId={GetPlayerId(currentAccount)} AttachConflict=({attachConflict}) AuthMethod={authMethod}");
        return Task.FromResult(RecoveryChoice.Recover);
    }

    public override void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount)
    {
        Log<AuthenticationFlowCallback>.Debug("OnGameAccountChanged: Current={0}, Old={1}", GetPlayerId(currentAccount), GetPlayerId(oldAccount));
        if (currentAccount != null)
        {
            // Updates the stored player ID, which other services use. Otherwise a request to delete the player's data would delete their
            // previous account.
            ServiceLocator.Instance.GetServiceAsync<IQidService>(static service => service.Get(success: null, error: null));
        }
    }

    private static string GetPlayerId(AccountDetails? account) => account?.GameAccount?.PlayerId.ToString() ?? "";
}
