using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Deletes the files with data about the player. The preferences are deleted separately, and the simulated app store keeps its ledger.
/// </summary>
internal static class PlayerFiles
{
    private static readonly string[] FilePatterns =
    [
        "VCache", "trackCalls*", "vrel_analytics*", "card-purchases*", "attribution.txt", "crashes", "files", "persist", "persign",
        "reminders.json", "world.db.broken", "world.db.new*",
    ];

    /// <summary>Deletes all files with data about the player, except those that another program has locked.</summary>
    /// <exception cref="FileInUseException">At least one file could not be deleted. The exception names the first of them.</exception>
    public static void Delete()
    {
        var dataFolder = new DirectoryInfo(Application.DataFolder);
        var entries = FilePatterns.SelectMany(dataFolder.GetFileSystemInfos).ToList();

        // Deletes the log files but not their folder: this run still writes to its deleted log file, which disappears when the program
        // ends.
        var logs = new DirectoryInfo(Path.Combine(dataFolder.FullName, "logs"));
        if (logs.Exists)
        {
            entries.AddRange(logs.GetFiles());
        }

        FileInUseException? firstError = null;
        foreach (var entry in entries)
        {
            try
            {
                LockedFile.RetryWhileLocked(() => DeleteEntry(entry));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                firstError ??= new FileInUseException(entry.FullName, e);
            }
        }

        if (firstError != null)
        {
            throw firstError;
        }
    }

    /// <summary>
    /// Completes a deletion of the player's data that was interrupted when the program was killed. Must run before any service reads data
    /// about the player.
    /// </summary>
    /// <exception cref="FileInUseException">
    /// Some data could not be deleted. The game must not start, because it would send the remaining data to the servers again. The deletion
    /// is attempted again at the next startup.
    /// </exception>
    public static void FinishDeletion()
    {
        if (!DataDeletion.IsIncomplete)
        {
            return;
        }

        Preferences.DeleteAll();
        Preferences.Save();
        Delete();
        DataDeletion.Complete();
    }

    private static void DeleteEntry(FileSystemInfo entry)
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
