using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs out the player and deletes the account from this device.</summary>
/// <param name="silent">Whether to suppress the notification of the application, because another account signs in immediately afterwards.</param>
public sealed class LogoutCommand(bool silent, bool allDevices) : IdentityCommandBase<Unit>
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Logout;

    protected override async Task<Result<Unit, IdentityErrorInfo>> OnExecute()
    {
        if (Account is not { } account)
        {
            return Error(IdentityError.NotLoggedIn);
        }

        if (silent)
        {
            Context.SetGameAccountNotificationStatus(false);
        }

        try
        {
            await TaskUtil.WhenAll(LoginChannels.Where(channel => IsUsedBy(account, channel.AuthenticationMethod))
                .Select(static channel => (Task)channel.Logout()).ToList());
            if (allDevices)
            {
                // It leaves in the name of the account before that is forgotten below.
                _ = CommandLauncher.InvalidateTokens(saveNewToken: false);
            }

            Context.Forget(account);

            // A login channel may take its time, and somebody else may have signed in meanwhile.
            if (Context.IsSignedIn(account))
            {
                Context.ClearSession();
            }
        }
        finally
        {
            if (silent)
            {
                Context.SetGameAccountNotificationStatus(true);
            }
        }

        return Success(default);
    }

    private static bool IsUsedBy(AccountDetails account, AuthenticationMethod method) =>
        AuthenticationFlowUtils.IsQuenzaEmailAccount(method) ? account.UserAccount?.Email != null
        : method != AuthenticationMethod.Facebook || account.UserAccount?.Facebook != null;
}
