using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Finds the ids under which the publisher knows the game and the player.</summary>
public static class VQH4ParamManager
{
    /// <summary>The app id of the game's settings, or that of its advertising; null when it is empty.</summary>
    public static string? GetQAppId(Settings context)
    {
        var appId = context.ContainsData(VQH4CommonConsts.Context.Name, VQH4CommonConsts.Context.KeyQuenzaAppId)
            ? context.GetData(VQH4CommonConsts.Context.Name, VQH4CommonConsts.Context.KeyQuenzaAppId)?.ToString()?.Trim()
            : new AdsContext.Fetcher(context).GetQADEAppId();
        return string.IsNullOrEmpty(appId) ? null : appId;
    }

    public static string GetUserId(IUserService userService) => userService.GetUserId();
}
