namespace Nexo;

public enum PermissionAnswer
{
    Denied,
    DeniedForEver,
    Granted,
}

/// <summary>Simulates the permissions that a phone asks its owner for.</summary>
public static class Permissions
{
    public const string PostNotifications = "android.permission.POST_NOTIFICATIONS";

    private const int Granted = 1;
    private const int DeniedForEver = 2;

    /// <summary>The permissions that were denied in this run only.</summary>
    private static readonly HashSet<string> Denied = [];

    static Permissions() => ProcessState.OnReset(static () =>
    {
        Answer = PermissionAnswer.Granted;
        Denied.Clear();
    });

    /// <summary>The player's simulated response to the next permission requests.</summary>
    public static PermissionAnswer Answer { get; set; } = PermissionAnswer.Granted;

    public static bool IsGranted(string permission) => AnswerTo(permission) == PermissionAnswer.Granted;

    /// <summary>
    /// Returns the player's response, or null if they have not responded yet. A simple denial is only remembered until the program ends.
    /// </summary>
    public static PermissionAnswer? AnswerTo(string permission) => Preferences.GetInt(KeyOf(permission)) switch
    {
        Granted => PermissionAnswer.Granted,
        DeniedForEver => PermissionAnswer.DeniedForEver,
        _ => Denied.Contains(permission) ? PermissionAnswer.Denied : null,
    };

    /// <summary>Requests a permission and calls the matching callback with its name in a later frame.</summary>
    /// <remarks>The player is not asked again if they have granted or permanently denied the permission.</remarks>
    public static void Request(
        string permission,
        Action<string> denied,
        Action<string> deniedForEver,
        Action<string> granted) => MainThread.Post(() =>
    {
        var answer = AnswerTo(permission);
        if (answer is null or PermissionAnswer.Denied)
        {
            answer = Ask(permission);
        }

        var callback = answer switch
        {
            PermissionAnswer.Granted => granted,
            PermissionAnswer.DeniedForEver => deniedForEver,
            _ => denied,
        };
        callback(permission);
    });

    private static PermissionAnswer Ask(string permission)
    {
        if (Answer == PermissionAnswer.Denied)
        {
            Denied.Add(permission);
            return Answer;
        }

        Preferences.SetInt(KeyOf(permission), Answer == PermissionAnswer.Granted ? Granted : DeniedForEver);
        Preferences.SaveSoon();
        return Answer;
    }

    private static string KeyOf(string permission) => $"granted {permission}";
}
