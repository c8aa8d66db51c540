using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Removes a login from the signed-in account.</summary>
public sealed class DetachCommand(AuthenticationMethod authMethod) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Detach;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Log<AuthenticationFlow>.Trace("Detaching Auth method: {0}", authMethod);
        if (!Preconditions.NotNull(Account, "Not logged in."))
        {
            return Error(PreconditionError);
        }

        var account = Account!;
        var result = await IdentityService.DetachLogin(
            account.GameAccount?.PlayerId.Value ?? 0, authMethod, account.InstallCredentials, DefaultLocale);
        if (!result.IsSuccessful)
        {
            return Error(result.ErrorValue, $"Detach {authMethod} failed. Message: {result.ErrorValue.Message}");
        }

        Log<AuthenticationFlow>.Info(
            "Auth Method: {0} detached from player id: {1}", authMethod, result.SuccessValue.GameAccount?.PlayerId);
        if (LoginChannelsByAuthMethod.ContainsKey(authMethod))
        {
            // The player may still be signed in to the channel, but the next automatic login must not add this login again.
            AccountStore.StoreSignedOutState(authMethod, hasSignedOut: true);
        }

        return ApplyUpdate(account, result.SuccessValue);
    }
}
