using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Authentication.Command;

/// <summary>Ends the account's sessions on all devices.</summary>
/// <param name="saveNewToken">Whether this device stays signed in.</param>
public sealed class InvalidateTokensCommand(bool saveNewToken) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.InvalidateTokens;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        Log<AuthenticationFlow>.Trace("Invalidate Tokens");
        if (!Preconditions.NotNull(Account?.InstallCredentials, "Not logged in or no install credentials"))
        {
            return Error(PreconditionError);
        }

        var account = Account!;
        var result = await IdentityService.Invalidate(account.InstallCredentials, DefaultLocale);
        if (!result.IsSuccessful)
        {
            return Error(result.ErrorValue, $"Invalidate failed. Message: {result.ErrorValue.Message}");
        }

        Log<AuthenticationFlow>.Info("Invalidate succeeded for player id: {0}", result.SuccessValue.GameAccount?.PlayerId);
        return saveNewToken ? ApplyUpdate(account, result.SuccessValue) : Success();
    }
}
