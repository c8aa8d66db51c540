using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What this device keeps about the player beside the preferences. The shop's ledger is the shop's, and the servers are asked to forget.</summary>
internal static class PlayerFiles
{
    private static readonly string[] Names =
    [
        "VCache", "trackCalls*", "vrel_analytics*", "attribution.txt", "crashes", "files", "persist", "persign", "reminders.json", "world.db.broken",
    ];

    public static void Delete()
    {
        // The folder stays, for this run writes into it: nothing that can be found later.
        var logs = new DirectoryInfo(Path.Combine(Application.DataFolder, "logs"));
        Array.ForEach(logs.Exists ? logs.GetFiles() : [], static log => log.Delete());
        foreach (var entry in Names.SelectMany(static name => new DirectoryInfo(Application.DataFolder).GetFileSystemInfos(name)))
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

    /// <summary>Ends an erasure in the middle of which the program was killed. Runs before anything asks who the player is.</summary>
    public static void FinishErasure()
    {
        if (Erasure.IsUnfinished)
        {
            Preferences.DeleteAll();
            Preferences.Save();
            Delete();
            Erasure.End();
        }
    }
}
