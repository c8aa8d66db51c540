using Quenza.Core.Util;

namespace Quenza.Authentication.Command;

/// <summary>A command that ends with the account that is signed in then.</summary>
public abstract class AccountCommandBase : IdentityCommandBase<AccountDetails>
{
    /// <summary>Success with the account that is signed in now.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Success() => Success(Account!);

    /// <summary>Signs an account in, and succeeds with it.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Enter(AccountDetails? account)
    {
        Context.SaveAndSetSession(account!);
        return Success();
    }
}
