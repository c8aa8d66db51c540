namespace Quenza.Authentication;

/// <summary>Distinguishes logins started automatically by the program from those started by the player.</summary>
/// <remarks>
/// The player takes precedence: once they have signed in or out, any automatic login that was started earlier fails.
/// Must be called on the main thread.
/// </remarks>
public static class AutomaticLogin
{
    /// <summary>
    /// The value of <see cref="_playerChangeCount"/> when the current automatic login started, or null if the player started the current
    /// login.
    /// </summary>
    private static readonly AsyncLocal<long?> PlayerChangeCountAtStart = new();
    private static long _playerChangeCount;

    /// <summary>Whether the calling code is running as part of an automatic login.</summary>
    public static bool IsRunning => PlayerChangeCountAtStart.Value != null;

    /// <summary>
    /// Whether the calling code is part of an automatic login, and the player has signed in or out since that login started.
    /// </summary>
    public static bool HasAccountChangedSinceStart =>
        PlayerChangeCountAtStart.Value is { } countAtStart && countAtStart != _playerChangeCount;

    /// <summary>Runs a login, and marks it as started by the program instead of the player.</summary>
    public static async Task<T> Run<T>(Func<Task<T>> login)
    {
        PlayerChangeCountAtStart.Value = _playerChangeCount;
        return await login();
    }

    /// <summary>
    /// Makes all running automatic logins fail. Called when the player has signed in to another account or has signed out.
    /// </summary>
    /// <remarks>Has no effect if the caller is itself part of an automatic login.</remarks>
    internal static void InvalidateEarlierLogins()
    {
        if (!IsRunning)
        {
            _playerChangeCount++;
        }
    }
}
