using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Creates an account, either anonymously or with a login.</summary>
public sealed class CreateNewAccountCommand(LoginCredentials? loginCredentials, SecurityLoginCredentials? securityLoginCredentials)
    : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountCreation;

    protected override Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute() => Create(securityLoginCredentials);

    private async Task<Result<AccountDetails, IdentityErrorInfo>> Create(SecurityLoginCredentials? challengeCredentials)
    {
        Track(TrackPromptAction.Submit);
        var result = await IdentityService.Create(
            loginCredentials,
            Settings.Locale,
            marketingOptIn: null,
            advertisementIdentifiers: null,
            challengeCredentials,
            Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            return await HandleError(result.ErrorValue);
        }

        var createdAccount = result.SuccessValue;
        Track(TrackPromptAction.Success);
        Log<AuthenticationFlow>.Info("secure account created: {0}", createdAccount.GameAccount?.PlayerId);
        var signInResult = SignIn(AccountDetails.From(createdAccount, accountExisting: null));
        if (!signInResult.IsSuccessful || loginCredentials?.Type != AuthenticationMethod.QuenzaEmailUnverified)
        {
            return signInResult;
        }

        return await CommandLauncher.VerifyEmailLinkOrCode(createdAccount.VerificationMethod, loginCredentials, AuthContext.Create);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> HandleError(IdentityServiceError error)
    {
        if (error.Category != IdentityServiceErrorCategory.SecurityChallenge)
        {
            Track(TrackPromptAction.Fail, error.Category.ToString());
            return Error(error, $"Create account failed: {error.Category}", loginCredentials);
        }

        // This attempt is tracked as cancelled, and the retry after the challenge as a new attempt.
        Track(TrackPromptAction.Cancel);
        var challengeInfo = AuthenticationFlowUtils.ParseSecurityChallenge(error);
        var challengeResult = await Context.ResolveSecurityChallenge(challengeInfo, loginCredentials);
        if (challengeResult.IsSuccessful)
        {
            return await Create(challengeResult.SuccessValue);
        }

        Track(TrackPromptAction.Fail, challengeResult.ErrorValue.ToString());
        return Result<AccountDetails, IdentityErrorInfo>.Error(
            challengeResult.ErrorValue, "Create account failed because of security challenge", challengeResult.ErrorInfo);
    }

    private void Track(TrackPromptAction action, string? context = null)
    {
        if (loginCredentials == null)
        {
            Tracking.FlowStep(TrackQisAccount.GameAccount, TrackFlowState.Create, action, context);
        }
        else
        {
            Tracking.FlowStep(loginCredentials.Type, TrackFlowState.Create, action, context);
        }
    }
}
