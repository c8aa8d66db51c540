using Quenza.Core.Util;

namespace Quenza.Authentication.Command;

/// <summary>A command that ends with the account that is signed in then.</summary>
public abstract class AccountCommandBase : IdentityCommandBase<AccountDetails>
{
    /// <summary>Success with the account that is signed in now.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Success() => Success(Account!);

    /// <summary>Signs an account in, and succeeds with it unless the service has named none.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Enter(AccountDetails? account)
    {
        if (account is not { GameAccount: not null, QisToken: not null })
        {
            return Error(IdentityError.ServerInternal, "The answer names no account or no token.");
        }

        Context.SaveAndSetSession(account);
        return Success();
    }
}
