using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in to a stored account by exchanging its token for a new one.</summary>
public sealed class LoginAccountCommand(AccountDetails? accountToLogin, SecurityLoginCredentials? securityLoginCredentials)
    : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Login;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNull(accountToLogin, "accountToLogin"))
        {
            return Error(PreconditionError);
        }

        var account = accountToLogin!;
        Log<AuthenticationFlow>.Trace("found previous account {0}, refresh token", account.GameAccount?.PlayerId);
        Track(TrackPromptAction.Submit);
        var isCurrentAccount = Context.IsSignedIn(account);
        var result = await IdentityService.RefreshToken(
            account.InstallCredentials,
            account.QisToken?.Token,
            securityLoginCredentials,
            account.SsoToken?.Token,
            Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            return await HandleError(account, result.ErrorValue);
        }

        Log<AuthenticationFlow>.Trace("token refreshed: {0}", result.SuccessValue.GameAccount?.PlayerId);
        Track(TrackPromptAction.Success);

        // ApplyUpdate fails if the player signed out while the token was being renewed, so that they stay signed out.
        return isCurrentAccount ? ApplyUpdate(account, result.SuccessValue) : SignIn(AccountDetails.From(result.SuccessValue, account));
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> HandleError(AccountDetails account, IdentityServiceError error)
    {
        var message = $"Token issue failed: {error.Category}";
        switch (error.Category)
        {
            case IdentityServiceErrorCategory.SecurityChallenge:
                return await ResolveChallenge(account, error);

            case IdentityServiceErrorCategory.NotFound:
                message += " Account Not Found.";
                Context.RemoveAccountCredentials(account);
                await CallbackMapper.OnQisTokenInvalid(account);
                break;

            case IdentityServiceErrorCategory.InvalidInstallCredentials:
                Context.RemoveAccountCredentials(account);
                break;

            case IdentityServiceErrorCategory.InvalidQisToken:
                message += " Can't verify qis auth token.";
                await CallbackMapper.OnQisTokenInvalid(account);
                break;

            default:
                Log<AuthenticationFlow>.Trace("{0},{1}", message, error);
                break;
        }

        Track(TrackPromptAction.Fail, error.Category.ToString());
        return Error(error, message);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> ResolveChallenge(AccountDetails account, IdentityServiceError error)
    {
        // This attempt is tracked as cancelled, and the retry after the challenge as a new attempt.
        Track(TrackPromptAction.Cancel);
        var challengeInfo = AuthenticationFlowUtils.ParseSecurityChallenge(error);
        var challengeResult = await Context.ResolveSecurityChallenge(challengeInfo, loginCredentials: null);
        if (!challengeResult.IsSuccessful)
        {
            return Result<AccountDetails, IdentityErrorInfo>.Error(challengeResult.ErrorValue, innerError: challengeResult.ErrorInfo);
        }

        return await CommandLauncher.LoginAccount(account, challengeResult.SuccessValue);
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(TrackQisAccount.GameAccount, TrackFlowState.Refresh, action, context);
}
