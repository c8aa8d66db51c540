using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs in as another player, for support and testing.</summary>
public sealed class ImpersonateCommand(AccountImpersonated? account) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Impersonation;

    protected override Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        if (!Preconditions.NotNull(account, "ImpersonatedAccount"))
        {
            return Task.FromResult(Error(PreconditionError));
        }

        Context.ImpersonateSession(AccountDetails.From(account)!);
        return Task.FromResult(Success());
    }
}
