namespace Nexo;

/// <summary>Permanently deletes the player's data on this device.</summary>
/// <remarks>
/// Once the deletion has begun, the program no longer stores or sends any data. A marker file ensures that the next start completes the
/// deletion if the program is killed.
/// </remarks>
public static class DataDeletion
{
    private const string MarkerName = "erase pending";

    static DataDeletion() => StaticState.OnReset(static () => HasStarted = false);

    public static bool HasStarted { get; private set; }

    /// <summary>Whether a previous run started the deletion but did not complete it.</summary>
    public static bool IsIncomplete => !HasStarted && File.Exists(MarkerPath);

    private static string MarkerPath => Path.Combine(Application.DataFolder, MarkerName);

    /// <summary>
    /// Starts deleting the player's data, by deleting the preferences. The caller must then delete all other data and call
    /// <see cref="Complete"/>.
    /// </summary>
    /// <exception cref="IOException">The disk reported an error, and nothing was deleted.</exception>
    /// <exception cref="UnauthorizedAccessException">The marker file could not be created, and nothing was deleted.</exception>
    public static void Start()
    {
        if (HasStarted)
        {
            return;
        }

        using (var marker = File.Create(MarkerPath))
        {
            DiskFlush.Flush(marker.SafeFileHandle);
        }

        HasStarted = true;

        // From now on, no data about the player may be sent.
        SharedHttp.Handler = new BlockedNetworkHandler();
        Preferences.DeletePermanently();
    }

    /// <summary>
    /// Ends the deletion by deleting its marker file, so that the next start does not continue it. Must be called after all other data has
    /// been deleted.
    /// </summary>
    /// <exception cref="FileInUseException">
    /// The preferences still contain the player's data, or the marker file could not be deleted. In the latter case, the next start would
    /// delete the new player's data.
    /// </exception>
    public static void Complete()
    {
        if (!Preferences.LastSaveSucceeded)
        {
            // Without the marker file, the player's data would reappear as soon as the preferences can be written again.
            var path = Path.Combine(Application.DataFolder, PreferencesFile.Name);
            throw new FileInUseException(path, new IOException("The preferences could not be deleted."));
        }

        try
        {
            LockedFile.RetryWhileLocked(static () => File.Delete(MarkerPath));
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e))
        {
            throw new FileInUseException(MarkerPath, e);
        }
    }
}
