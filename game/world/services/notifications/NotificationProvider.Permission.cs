using Nexo;

namespace Vrelworks.Orchado;

/// <content>Requests the permission to show notifications, unless the player has denied it permanently.</content>
public partial class NotificationProvider
{
    public const string ANDROID_POST_NOTIFICATION_PERMISSION = Permissions.PostNotifications;
    public const string ANDROID_PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN = "ANDROID_PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN";

    /// <summary>The first API level that requires apps to request permission to show notifications.</summary>
    public const int ANDROID_13_API_LEVEL = 33;

    public int GetAndroidSdkLevel() => Device.ApiLevel;

    public bool IsAndroidDeniedAndDoNotAskAgain() => GameServices.GetDB().GetBool(ANDROID_PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN, false);

    public void SetIsAndroidDeniedAndDoNotAskAgain(bool isDenied)
    {
        GameServices.GetDB().SetBool(ANDROID_PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN, isDenied, flush: false);
        GameServices.GetDB().PersistData();
    }

    /// <summary>
    /// Requests the player's permission to show notifications, which only Android 13 and later require. Does nothing if the player has
    /// granted the permission or denied it permanently.
    /// </summary>
    public void RegisterNotificationService()
    {
        var needsPermission = GetAndroidSdkLevel() >= ANDROID_13_API_LEVEL;
        if (!needsPermission || IsAndroidDeniedAndDoNotAskAgain() || Permissions.IsGranted(ANDROID_POST_NOTIFICATION_PERMISSION))
        {
            return;
        }

        Permissions.Request(
            ANDROID_POST_NOTIFICATION_PERMISSION,
            onDenied: _ => logger.Debug("Android Permission denied. Will be asking on next session."),
            onDeniedPermanently: _ =>
            {
                logger.Debug("Android Permission denied and do not ask again.");
                SetIsAndroidDeniedAndDoNotAskAgain(true);
            },
            onGranted: _ => logger.Debug("Android Permission granted."));
    }
}
