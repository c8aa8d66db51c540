using Quenza.Authentication;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;
using QuenzaAccountLoginFlowBase = Quenza.Authentication.V2.QuenzaAccountLoginFlowBase;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// The studio's answers to what signing in asks. It shows nothing, so it gives up on whatever a player would have to type; a game that shows
/// windows derives from it.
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
            $"OnPromptAccountRecovery: CurrentAccountId={IdOf(currentAccount)} AttachConflict=({attachConflict}) AuthMethod={authMethod}");
        return Task.FromResult(RecoveryChoice.Recover);
    }

    public override void OnGameAccountChanged(AccountDetails? currentAccount, AccountDetails? oldAccount)
    {
        Log<AuthenticationFlowCallback>.Debug("OnGameAccountChanged: Current={0}, Old={1}", IdOf(currentAccount), IdOf(oldAccount));
        if (currentAccount != null)
        {
            // Others go by the id that is kept. Who has his data deleted now must not lose the account that he has left.
            ServiceLocator.Instance.GetServiceAsync<IQidService>(static service => service.Get(null, null));
        }
    }

    private static string IdOf(AccountDetails? account) => account?.GameAccount?.PlayerId.ToString() ?? "";
}
