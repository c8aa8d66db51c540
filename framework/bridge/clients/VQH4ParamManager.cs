using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Provides the game's and the player's IDs for requests to the publisher.</summary>
public static class VQH4ParamManager
{
    /// <summary>
    /// Returns the app ID from the game's settings, or from the advertising settings if the game's settings do not contain one. Returns
    /// null if the ID is empty.
    /// </summary>
    public static string? GetQAppId(Settings context)
    {
        var isInSettings = context.ContainsData(VQH4CommonConsts.Context.Name, VQH4CommonConsts.Context.KeyQuenzaAppId);
        var appId = isInSettings
            ? context.GetData(VQH4CommonConsts.Context.Name, VQH4CommonConsts.Context.KeyQuenzaAppId)?.ToString()?.Trim()
            : new AdsContext.Fetcher(context).GetQADEAppId();
        return string.IsNullOrEmpty(appId) ? null : appId;
    }

    public static string GetUserId(IUserService userService) => userService.GetUserId();
}
