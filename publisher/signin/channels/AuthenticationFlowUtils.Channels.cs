using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <content>Signs players out of login channels whose logins are not needed.</content>
public static partial class AuthenticationFlowUtils
{
    /// <summary>Signs out of a login channel and ignores errors. Does nothing if the channel is null.</summary>
    public static async Task LogoutChannel(LoginChannelBase? channel)
    {
        if (channel != null)
        {
            ResultHelper.DropErrors(await channel.Logout());
        }
    }

    /// <summary>Signs out of the channel if the task fails, so that no unused login is left behind.</summary>
    public static async Task<Result<TSuccess, TError>> EnsureChannelLogoutOnFailure<TSuccess, TError>(
        Task<Result<TSuccess, TError>> task, LoginChannelBase? channel)
    {
        var result = await task;
        if (!result.IsSuccessful)
        {
            await LogoutChannel(channel);
        }

        return result;
    }
}
