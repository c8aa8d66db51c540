namespace Nexo;

public enum PermissionAnswer
{
    Denied,
    DeniedForEver,
    Granted,
}

/// <summary>What the owner of the device allows the program. A desktop asks nothing, so the answer is set here.</summary>
public static class Permissions
{
    public const string PostNotifications = "android.permission.POST_NOTIFICATIONS";

    static Permissions() => ProcessState.OnReset(static () => Answer = PermissionAnswer.Granted);

    /// <summary>How the owner answers the next requests.</summary>
    public static PermissionAnswer Answer { get; set; } = PermissionAnswer.Granted;

    public static bool IsGranted(string permission) => Preferences.GetInt(KeyOf(permission)) == 1;

    /// <summary>Asks for a permission. In a later frame one of the callbacks gets its name.</summary>
    public static void Request(string permission, Action<string> denied, Action<string> deniedForEver, Action<string> granted) => MainThread.Post(() =>
    {
        if (Answer == PermissionAnswer.Granted)
        {
            Preferences.SetInt(KeyOf(permission), 1);
            Preferences.SaveSoon();
        }

        var callback = Answer switch
        {
            PermissionAnswer.Granted => granted,
            PermissionAnswer.DeniedForEver => deniedForEver,
            _ => denied,
        };
        callback(permission);
    });

    private static string KeyOf(string permission) => $"granted {permission}";
}
