using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>A command that ends with the account that is signed in then.</summary>
public abstract class AccountCommandBase : IdentityCommandBase<AccountDetails>
{
    /// <summary>Success with the account that is signed in now.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Success() => Success(Account!);

    /// <summary>Signs an account in, unless the service has named none, or the player has chosen otherwise since the program asked.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Enter(AccountDetails? account)
    {
        if (account is not { GameAccount: not null, QisToken: not null })
        {
            return Error(IdentityError.ServerInternal, "The answer names no account or no token.");
        }

        if (LoginOrigin.IsOvertaken)
        {
            return Overtaken();
        }

        Context.SaveAndSetSession(account);
        return Success();
    }

    /// <summary>Takes over what the service says of an account, unless somebody else has signed in since the service was asked.</summary>
    /// <param name="asked">The account that was signed in then.</param>
    protected Result<AccountDetails, IdentityErrorInfo> Update(AccountDetails asked, AccountUpdated answer) =>
        Context.IsSignedIn(asked) ? Enter(AccountDetails.From(answer, Account!)) : Overtaken();

    /// <summary>The answer is about an account that nobody uses here any more, or wants to.</summary>
    protected Result<AccountDetails, IdentityErrorInfo> Overtaken() => Error(IdentityError.Canceled, "The player has signed in or out meanwhile.");
}
