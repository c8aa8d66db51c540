using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Signs out the player, on all devices if requested, and removes the account data stored on this device.</summary>
/// <param name="silent">Whether to suppress the notification to the application, because another account signs in immediately
/// afterwards.</param>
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
            Context.SetGameAccountNotificationStatus(status: false);
        }

        try
        {
            var channelLogouts = LoginChannels
                .Where(channel => IsChannelUsedBy(account, channel.AuthenticationMethod))
                .Select(static channel => (Task)channel.Logout())
                .ToList();
            await TaskUtil.WhenAll(channelLogouts);
            if (allDevices)
            {
                // This sends its request immediately, while the account's credentials still exist.
                _ = CommandLauncher.InvalidateTokens(saveNewToken: false);
            }

            Context.DeleteAccount(account);

            // Another account may have signed in while the login channels were signing out.
            if (Context.IsSignedIn(account))
            {
                Context.ClearSession();
            }
        }
        finally
        {
            if (silent)
            {
                Context.SetGameAccountNotificationStatus(status: true);
            }
        }

        return Success(default);
    }

    private static bool IsChannelUsedBy(AccountDetails account, AuthenticationMethod method)
    {
        if (AuthenticationFlowUtils.IsQuenzaEmailAccount(method))
        {
            return account.UserAccount?.Email != null;
        }

        return method != AuthenticationMethod.Facebook || account.UserAccount?.Facebook != null;
    }
}
