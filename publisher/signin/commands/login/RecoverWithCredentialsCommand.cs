using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in to an anonymous account with the credentials of its installation.</summary>
public sealed class RecoverWithCredentialsCommand(InstallCredentials? installCredentials) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.AccountRecovery;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Track(TrackPromptAction.Submit);
        var result = await IdentityService.RecoverWithCredentials(installCredentials, Settings.CustomAttributes);
        if (result.IsSuccessful)
        {
            Track(TrackPromptAction.Success);

            // The response may omit the install credentials that were sent.
            result.SuccessValue.InstallCredentials ??= Account?.InstallCredentials ?? installCredentials;
            return Enter(AccountDetails.From(result.SuccessValue, Account));
        }

        var error = result.ErrorValue;
        Log<AuthenticationFlow>.Info("Failed to recover account with install credentials.");
        Track(TrackPromptAction.Fail, error.Category.ToString());
        if (error.Category is IdentityServiceErrorCategory.InvalidInstallCredentials or IdentityServiceErrorCategory.NotFound)
        {
            ForgetInstallation();
        }

        return error.Category == IdentityServiceErrorCategory.SecurityChallenge
            ? Error(new IdentityErrorInfo(
                error,
                IdentityError.Preconditions,
                ErrorCategory,
                "Received Security Challenge.The account is not anonymous.Call Login method instead."))
            : Error(error, "Error while attempting to recover the account");
    }

    /// <summary>Removes the stored account, because the service no longer accepts its install credentials. The next login creates a new account.</summary>
    private void ForgetInstallation()
    {
        if (AccountStore.GetAccounts()?.FirstOrDefault(stored => Equals(stored.InstallCredentials, installCredentials)) is { } account)
        {
            Context.RemoveAccountCredentials(account);
        }
    }

    private void Track(TrackPromptAction action, string? context = null) =>
        Tracking.FlowStep(TrackQisAccount.GameAccount, TrackFlowState.RecoverWithCredentials, action, context);
}
