using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in to an anonymous account with the credentials that the service issued to this installation of the game.</summary>
public sealed class RecoverWithCredentialsCommand(InstallCredentials? installCredentials) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountRecovery;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Track(TrackPromptAction.Submit);
        var result = await IdentityService.RecoverWithCredentials(installCredentials, Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            return HandleError(result.ErrorValue);
        }

        Track(TrackPromptAction.Success);
        var recoveredAccount = result.SuccessValue;

        // The response may omit the install credentials. A signed-in account then keeps its own, and a new one gets those that were sent.
        recoveredAccount.InstallCredentials ??= Account?.InstallCredentials ?? installCredentials;
        return SignIn(AccountDetails.From(recoveredAccount, Account));
    }

    private Result<AccountDetails, IdentityErrorInfo> HandleError(IdentityServiceError error)
    {
        Log<AuthenticationFlow>.Info("Failed to recover account with install credentials.");
        Track(TrackPromptAction.Fail, error.Category.ToString());
        switch (error.Category)
        {
            case IdentityServiceErrorCategory.SecurityChallenge:
                const string Message = "Received Security Challenge.The account is not anonymous.Call Login method instead.";
                return Error(new IdentityErrorInfo(error, IdentityError.Preconditions, ErrorCategory, Message));

            case IdentityServiceErrorCategory.InvalidInstallCredentials or IdentityServiceErrorCategory.NotFound:
                RemoveStoredAccount();
                break;
        }

        return Error(error, "Error while attempting to recover the account");
    }

    /// <summary>
    /// Removes the stored account, because the service no longer accepts its install credentials. The next login uses another stored
    /// account or creates a new one.
    /// </summary>
    private void RemoveStoredAccount()
    {
        var account = AccountStore.GetAccounts()?.FirstOrDefault(stored => Equals(stored.InstallCredentials, installCredentials));
        if (account != null)
        {
            Context.RemoveAccountCredentials(account);
        }
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(TrackQisAccount.GameAccount, TrackFlowState.RecoverWithCredentials, action, context);
}
