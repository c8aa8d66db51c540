using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in to the account that owns a login, or creates an account with that login.</summary>
public sealed class CreateOrRecoverAccountCommand(LoginCredentials loginCredentials, bool createGameAccountIfNotFound) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountCreation;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var loginMethod = loginCredentials.Type;
        Log<AuthenticationFlow>.Trace(
            "CreateOrRecoverAccount loginCredentials Type={0} createGameAccountIfNotFound={1}", loginMethod, createGameAccountIfNotFound);
        if (!createGameAccountIfNotFound)
        {
            return await CommandLauncher.RecoverExistingAccount(
                loginCredentials, securityLoginCredentials: null, createGameAccountIfNotFound: false);
        }

        if (loginMethod == AuthenticationMethod.QuenzaEmailUnverified)
        {
            return await CommandLauncher.CreateNewAccount(loginCredentials, securityLoginCredentials: null);
        }

        var existsResult = await IdentityService.GameAccountExists(loginCredentials);
        if (!existsResult.IsSuccessful)
        {
            var error = existsResult.ErrorValue;
            return Error(error, $"GameAccountExists() request failed: {error.Category}", loginCredentials);
        }

        if (!existsResult.SuccessValue)
        {
            Log<AuthenticationFlow>.Trace("Game account does not exist, creating new with attached credentials. {0}", loginMethod);
            return await CommandLauncher.CreateNewAccount(loginCredentials, securityLoginCredentials: null);
        }

        Log<AuthenticationFlow>.Trace("Game account exists, recovering existing account with attached credentials: {0}.", loginMethod);
        Tracking.FlowStep(loginMethod, TrackFlowState.AccountRecovery, TrackPromptAction.View);
        return await CommandLauncher.RecoverExistingAccount(
            loginCredentials, securityLoginCredentials: null, createGameAccountIfNotFound: true);
    }
}
