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

    private const int Granted = 1;
    private const int DeniedForEver = 2;

    /// <summary>Refused in this run.</summary>
    private static readonly HashSet<string> Denied = [];

    static Permissions() => ProcessState.OnReset(static () =>
    {
        Answer = PermissionAnswer.Granted;
        Denied.Clear();
    });

    /// <summary>How the owner answers the next requests.</summary>
    public static PermissionAnswer Answer { get; set; } = PermissionAnswer.Granted;

    public static bool IsGranted(string permission) => AnswerTo(permission) == PermissionAnswer.Granted;

    /// <summary>What the owner has answered in this run or for ever; none while he has to be asked.</summary>
    public static PermissionAnswer? AnswerTo(string permission) => Preferences.GetInt(KeyOf(permission)) switch
    {
        Granted => PermissionAnswer.Granted,
        DeniedForEver => PermissionAnswer.DeniedForEver,
        _ => Denied.Contains(permission) ? PermissionAnswer.Denied : null,
    };

    /// <summary>Asks for a permission, unless it was granted or refused for ever. In a later frame one of the callbacks gets its name.</summary>
    public static void Request(string permission, Action<string> denied, Action<string> deniedForEver, Action<string> granted) => MainThread.Post(() =>
    {
        var answer = AnswerTo(permission) is { } known and not PermissionAnswer.Denied ? known : Ask(permission);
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
