using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What this device keeps about the player beside the preferences. The shop's ledger is the shop's, and the servers are asked to forget.</summary>
internal static class PlayerFiles
{
    private static readonly string[] Names =
    [
        "VCache", "trackCalls*", "vrel_analytics*", "card-purchases*", "attribution.txt", "crashes", "files", "persist", "persign", "reminders.json",
        "world.db.broken",
    ];

    /// <summary>Removes all that other programs let go of.</summary>
    /// <exception cref="FileInUseException">Something stays; the first of it is named.</exception>
    public static void Delete()
    {
        // The folder stays, for this run writes into it: nothing that can be found later.
        var logs = new DirectoryInfo(Path.Combine(Application.DataFolder, "logs"));
        var entries = Names.SelectMany(static name => new DirectoryInfo(Application.DataFolder).GetFileSystemInfos(name));
        FileInUseException? kept = null;
        foreach (var entry in entries.Concat(logs.Exists ? logs.GetFiles() : []))
        {
            try
            {
                LockedFile.RetryWhileLocked(() => Remove(entry));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                kept ??= new FileInUseException(entry.FullName, e);
            }
        }

        if (kept != null)
        {
            throw kept;
        }
    }

    /// <summary>Ends an erasure in the middle of which the program was killed. Runs before anything asks who the player is.</summary>
    /// <exception cref="FileInUseException">
    /// Something of him stays. A farm that began beside it would tell the servers of him again, so the next start has to try once more.
    /// </exception>
    public static void FinishErasure()
    {
        if (DataDeletion.IsIncomplete)
        {
            Preferences.DeleteAll();
            Preferences.Save();
            Delete();
            DataDeletion.Complete();
        }
    }

    private static void Remove(FileSystemInfo entry)
    {
        if (entry is DirectoryInfo folder)
        {
            folder.Delete(recursive: true);
        }
        else
        {
            entry.Delete();
        }
    }
}
