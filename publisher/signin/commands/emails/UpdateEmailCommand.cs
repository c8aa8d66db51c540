using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Changes the e-mail address of the account. The player confirms the new address with a code.</summary>
public sealed class UpdateEmailCommand(LoginCredentials? loginCredentials) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.EmailUpdate;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(loginCredentials, "LoginCredentials are null.");
        checks.NotNull(Account, "Not logged in.");
        checks.True(
            Account?.HasUserAccountAuthContext() == true,
            "Updating email address is not allowed when there is no QUA auth context in the QIS token. "
                + "Game client can check it with AccountDetails.HasUserAccountAuthContext().");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var result = await IdentityService.UpdateEmail(loginCredentials, Account!.InstallCredentials);
        if (!result.IsSuccessful)
        {
            return result.ErrorValue.Category == IdentityServiceErrorCategory.AccessDenied
                ? Error(IdentityError.Preconditions, "UpdateEmail failed: Attempt to update an unverified email.", loginCredentials)
                : Error(result.ErrorValue, $"UpdateEmail failed: {result.ErrorInfo?.Message}", loginCredentials);
        }

        // The prompt stays open after a wrong code, so it ends without a valid code only if the player cancels.
        var codeResult = await CommandLauncher.PromptConfirmAuthCodeLoop(loginCredentials!.Identifier!);
        var isConfirmed = codeResult.IsSuccessful && codeResult.SuccessValue != null;
        return isConfirmed ? Success() : Error(IdentityError.Canceled, "User canceled getting an auth code", loginCredentials);
    }
}
