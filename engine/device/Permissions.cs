namespace Nexo;

public enum PermissionResult
{
    Denied,
    DeniedPermanently,
    Granted,
}

/// <summary>Simulates the permission requests of a phone.</summary>
public static class Permissions
{
    public const string PostNotifications = "android.permission.POST_NOTIFICATIONS";

    private const int GrantedPreference = 1;
    private const int DeniedPermanentlyPreference = 2;

    /// <summary>The permissions that were denied for the current session only.</summary>
    private static readonly HashSet<string> DeniedInSession = [];

    static Permissions() => StaticState.OnReset(static () =>
    {
        SimulatedResult = PermissionResult.Granted;
        DeniedInSession.Clear();
    });

    /// <summary>The player's simulated response to all later permission requests.</summary>
    public static PermissionResult SimulatedResult { get; set; } = PermissionResult.Granted;

    public static bool IsGranted(string permission) => FindResult(permission) == PermissionResult.Granted;

    /// <summary>
    /// Returns the player's response to the request for a permission, or null if they have not responded yet. A denial that is not
    /// permanent only lasts until the program ends.
    /// </summary>
    public static PermissionResult? FindResult(string permission) => Preferences.GetInt(GetPreferenceKey(permission)) switch
    {
        GrantedPreference => PermissionResult.Granted,
        DeniedPermanentlyPreference => PermissionResult.DeniedPermanently,
        _ => DeniedInSession.Contains(permission) ? PermissionResult.Denied : null,
    };

    /// <summary>
    /// Requests a permission. In a later frame, calls the action for the player's response and passes the permission to it.
    /// </summary>
    /// <remarks>The player is not asked again if they have granted or permanently denied the permission.</remarks>
    public static void Request(
        string permission,
        Action<string> onDenied,
        Action<string> onDeniedPermanently,
        Action<string> onGranted) => MainThread.Post(() =>
    {
        var result = FindResult(permission);
        if (result is null or PermissionResult.Denied)
        {
            result = ApplySimulatedResult(permission);
        }

        var callback = result switch
        {
            PermissionResult.Granted => onGranted,
            PermissionResult.DeniedPermanently => onDeniedPermanently,
            _ => onDenied,
        };
        callback(permission);
    });

    private static PermissionResult ApplySimulatedResult(string permission)
    {
        if (SimulatedResult == PermissionResult.Denied)
        {
            DeniedInSession.Add(permission);
            return SimulatedResult;
        }

        var preference = SimulatedResult == PermissionResult.Granted ? GrantedPreference : DeniedPermanentlyPreference;
        Preferences.SetInt(GetPreferenceKey(permission), preference);
        Preferences.SaveSoon();
        return SimulatedResult;
    }

    private static string GetPreferenceKey(string permission) => $"granted {permission}";
}
