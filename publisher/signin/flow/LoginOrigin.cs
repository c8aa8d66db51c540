namespace Quenza.Authentication;

/// <summary>
/// Knows all along the way of a login who has begun it: the program by itself, or else the player. His word counts: once he has signed in or
/// out, no login that the program had begun before signs anybody in. Main thread only.
/// </summary>
public static class LoginOrigin
{
    /// <summary>For a login of the program's: how often the player had signed in or out when it began.</summary>
    private static readonly AsyncLocal<long?> ChoicesBefore = new();
    private static long _choices;

    /// <summary>Whether this belongs to a login that nobody has asked for.</summary>
    public static bool IsProgram => ChoicesBefore.Value != null;

    /// <summary>Whether this belongs to a login of the program's, and the player has signed in or out since.</summary>
    public static bool IsOvertaken => ChoicesBefore.Value is { } before && before != _choices;

    /// <summary>Runs a login that the program begins by itself.</summary>
    public static async Task<T> RunForProgram<T>(Func<Task<T>> login)
    {
        ChoicesBefore.Value = _choices;
        return await login();
    }

    /// <summary>Somebody else is signed in now, or nobody.</summary>
    internal static void NoteChange()
    {
        if (!IsProgram)
        {
            _choices++;
        }
    }
}
