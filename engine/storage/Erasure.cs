namespace Nexo;

/// <summary>
/// Forgets a player on this device for good. Once it has begun, the program stores and sends nothing any more, and a mark on the disk has
/// the next start finish what a killed one has left.
/// </summary>
public static class Erasure
{
    private const string Mark = "erase pending";

    static Erasure() => ProcessState.OnReset(static () => HasBegun = false);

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
        WebDoor.Handler = new ClosedDoor();
        Preferences.Forget();
    }

    /// <summary>Nothing is left to erase.</summary>
    /// <exception cref="FileInUseException">The mark stays, and the next start would erase what is played from now on.</exception>
    public static void End()
    {
        try
        {
            BusyFile.Outlast(static () => File.Delete(MarkFile));
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e))
        {
            throw new FileInUseException(MarkFile, e);
        }
    }
}
