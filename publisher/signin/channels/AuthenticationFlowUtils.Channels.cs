using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <summary>Signs players out of login channels that have no use for them.</summary>
public static partial class AuthenticationFlowUtils
{
    /// <summary>Whether it succeeds does not matter; without a channel there is nothing to do.</summary>
    public static async Task LogoutChannel(LoginChannelBase? channel)
    {
        if (channel != null)
        {
            ResultHelper.DropErrors(await channel.Logout());
        }
    }

    /// <summary>Leaves nobody signed in to a channel whose login was of no use.</summary>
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
