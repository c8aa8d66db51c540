namespace Nexo;

/// <summary>
/// Forgets a player on this device for good. Once it has begun, the program stores and sends nothing any more, and a mark on the disk has
/// the next start finish what a killed one has left.
/// </summary>
public static class DataDeletion
{
    private const string Mark = "erase pending";

    static DataDeletion() => ProcessState.OnReset(static () => HasBegun = false);

    public static bool HasBegun { get; private set; }

    /// <summary>Whether an earlier run was told to forget the player and has not ended it.</summary>
    public static bool IsUnfinished => !HasBegun && File.Exists(MarkFile);

    private static string MarkFile => Path.Combine(Application.DataFolder, Mark);

    /// <summary>Erases the preferences; whoever keeps more about the player erases it next, and then calls <see cref="End"/>.</summary>
    /// <exception cref="IOException">The disk refuses. Then nothing has been erased.</exception>
    public static void Begin()
    {
        if (HasBegun)
        {
            return;
        }

        using (var mark = File.Create(MarkFile))
        {
            DiskFlush.Demand(mark.SafeFileHandle);
        }

        HasBegun = true;
        WebGateway.Handler = new BlockedNetworkHandler();
        Preferences.Forget();
    }

    /// <summary>Nothing is left to erase but the mark.</summary>
    /// <exception cref="FileInUseException">
    /// The preferences still have the player, or the mark itself stays, and the next start would erase what is played from now on.
    /// </exception>
    public static void End()
    {
        if (!Preferences.AreSafe)
        {
            // Without the mark he would be back as soon as they can be written again.
            throw new FileInUseException(Path.Combine(Application.DataFolder, PreferencesFile.Name), new IOException("The preferences could not be erased."));
        }

        try
        {
            LockedFile.RetryWhileLocked(static () => File.Delete(MarkFile));
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e))
        {
            throw new FileInUseException(MarkFile, e);
        }
    }
}
