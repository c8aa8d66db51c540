using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in to the account that owns a login.</summary>
public sealed class RecoverExistingAccountCommand(
    LoginCredentials? loginCredentials, SecurityLoginCredentials? securityLoginCredentials, bool createGameAccountIfNotFound)
    : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountRecovery;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNull(loginCredentials, "loginCredentials"))
        {
            return Error(PreconditionError);
        }

        var credentials = loginCredentials!;
        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(credentials.Type) && string.IsNullOrWhiteSpace(credentials.Secret))
        {
            Log<AuthenticationFlow>.Error("Invalid login credentials {0} for account recovery.", credentials.Type);
            Track(TrackPromptAction.Fail, "Invalid login credentials");
            return Error(IdentityError.Unknown, "Invalid login credentials for account recovery.", credentials);
        }

        Track(TrackPromptAction.Submit);
        var result = await IdentityService.Recover(
            credentials,
            Settings.Locale,
            marketingOptIn: null,
            advertisementIdentifiers: null,
            securityLoginCredentials,
            Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            return await HandleError(credentials, result.ErrorValue);
        }

        var account = AccountDetails.From(result.SuccessValue, accountExisting: null);
        Log<AuthenticationFlow>.Info("account recovered: {0}", account);
        Track(TrackPromptAction.Success);
        return SignIn(account);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> HandleError(LoginCredentials credentials, IdentityServiceError error)
    {
        switch (error.Category)
        {
            case IdentityServiceErrorCategory.NotFound when createGameAccountIfNotFound:
                return await CommandLauncher.CreateNewAccount(credentials, securityLoginCredentials);

            case IdentityServiceErrorCategory.SecurityChallenge:
                var challengeInfo = AuthenticationFlowUtils.ParseSecurityChallenge(error);
                var challengeResult = await Context.ResolveSecurityChallenge(challengeInfo, loginCredentials: null);
                if (challengeResult.IsSuccessful)
                {
                    // This attempt is tracked as cancelled, and the retry as a new one. A retry never creates a game account.
                    Track(TrackPromptAction.Cancel);
                    return await CommandLauncher.RecoverExistingAccount(
                        credentials, challengeResult.SuccessValue, createGameAccountIfNotFound: false);
                }

                Track(TrackPromptAction.Fail, challengeResult.ErrorValue.Message);
                return Error(challengeResult.ErrorValue);

            default:
                Log<AuthenticationFlow>.Info("Recover account with ({0}) failed with: {1}.", credentials.Type, error.Category);
                Track(TrackPromptAction.Fail, error.Category.ToString());
                return Error(error, $"Error while attempting to recover the account: {error.Category}", credentials);
        }
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(loginCredentials!.Type, TrackFlowState.AccountRecovery, action, context);
}
