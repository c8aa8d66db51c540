using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Whether the owner of the device lets the game show notifications. Who has refused for ever is not asked again.</summary>
internal static class NotificationPermission
{
    private const string DeniedForEver = "ANDROID_PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN";

    /// <summary>The first level of the platform on which programs have to ask.</summary>
    private const int FirstLevelThatAsks = 33;

    public static void Request()
    {
        if (Device.PlatformLevel < FirstLevelThatAsks
            || GameServices.GetDB().GetBool(DeniedForEver, false)
            || Permissions.IsGranted(Permissions.PostNotifications))
        {
            return;
        }

        Permissions.Request(
            Permissions.PostNotifications,
            denied: static _ => EngineConsole.Log("Android Permission denied. Will be asking on next session."),
            deniedForEver: static _ =>
            {
                EngineConsole.Log("Android Permission denied and do not ask again.");
                GameServices.GetDB().SetBool(DeniedForEver, true, true);
            },
            granted: static _ => EngineConsole.Log("Android Permission granted."));
    }
}
