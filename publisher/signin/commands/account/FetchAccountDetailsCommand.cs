using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;

namespace Quenza.Authentication.Command;

/// <summary>Fetches the latest data of the signed-in account, including changes made on other devices.</summary>
public sealed class FetchAccountDetailsCommand(LoginCredentials? loginCredentials) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Login;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(loginCredentials, "Login Credentials is null");
        checks.True(loginCredentials?.Type == AuthenticationMethod.InstallCredentials, "Not install credentials");
        checks.True(ServiceClient.HasUserAuth, "No User Auth Session");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var accountAtRequest = Account;
        var result = await IdentityService.Info(loginCredentials, Settings.CustomAttributes);
        if (!result.IsSuccessful)
        {
            return LogAndCreateError(result.ErrorValue);
        }

        var info = result.SuccessValue;
        Log<AuthenticationFlow>.Info("account fetched: {0}", info.GameAccount?.PlayerId);
        if (accountAtRequest == null)
        {
            return Success();
        }

        if (!Context.IsSignedIn(accountAtRequest))
        {
            return AccountChangedError();
        }

        // The same account may have received a new token in the meantime, which must be kept.
        var account = Account!;
        var isUnchanged = Equals(info.GameAccount, account.GameAccount) && Equals(info.UserAccount, account.UserAccount);
        if (!isUnchanged)
        {
            account.UpdateAccountInfo(new AccountInfo(info.GameAccount ?? account.GameAccount, info.UserAccount));
            Context.SaveAndSetSession(account);
        }

        return Success();
    }

    private Result<AccountDetails, IdentityErrorInfo> LogAndCreateError(IdentityServiceError error)
    {
        var isSessionLost = error.Category is Category.NotFound
            or Category.SecurityChallenge
            or Category.InvalidInstallCredentials
            or Category.InvalidQisToken
            or Category.ServiceError;
        var hint = isSessionLost
            ? " ServiceEventBase.OnSessionExpired event should be raised. Can handle it there with token refresh."
            : "";
        Log<AuthenticationFlow>.Error("FetchAccountDetailsCommand() failed after RefreshInfo(): {0}." + hint, error.Category);

        var message = $"Fetching Account failed. Message: {error.Message}";
        return Error(new IdentityErrorInfo(error, IdentityErrorCategory.Info, message, loginCredentials));
    }
}
