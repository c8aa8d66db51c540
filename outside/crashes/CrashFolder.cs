/*
 * Stores crash reports as JSON files in one folder and deletes surplus files after each write.
 * Start gives the watcher a callback that leads to Keep, while Reports and Clear work on the same
 * folder. One lock covers listing, writing and deleting, so these steps cannot interleave between
 * threads.
 */
using System.Globalization;
using Nexo;

namespace Outside.Crashes;

/// <summary>Plays the company that collects crash reports: they become files in the data folder, where developers read them.</summary>
public sealed class CrashFolder : ICrashCollector
{
    private const int ReportsKept = 50;

    private readonly Lock _gate = new();
    private int _number;

    /// <summary>The files of the finished reports, the newest first.</summary>
    public IReadOnlyList<string> Reports
    {
        get
        {
            lock (_gate)
            {
                return List(Folder);
            }
        }
    }

    private static string Folder => Path.Combine(Application.DataFolder, "crashes");

    public ICrashReporter Start(CrashSettings settings)
    {
        var folder = Folder;
        return new CrashWatch(settings, report => Keep(folder, report));
    }

    public void Clear()
    {
        lock (_gate)
        {
            // Reports takes the lock again, which works because a Lock can be re-entered by the
            // thread that holds it.
            foreach (var report in Reports)
            {
                File.Delete(report);
            }
        }
    }

    /// <summary>
    /// Names begin with a fixed-width UTC time, so descending ordinal order puts the newest first.
    /// </summary>
    private static string[] List(string folder) =>
        Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*.json").OrderDescending(StringComparer.Ordinal)] : [];

    private void Keep(string folder, CrashReport report)
    {
        lock (_gate)
        {
            if (DataDeletion.HasStarted)
            {
                return;
            }

            try
            {
                Directory.CreateDirectory(folder);
                var time = report.Time.UtcDateTime.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture);
                // The counter separates reports from the same millisecond: the first ends in
                // -0000.json, the second in -0001.json.
                var file = Path.Combine(folder, $"{time}-{_number++:0000}.json");
                File.WriteAllText(file, RecordJson.Write(report));
                // Listed after the write, so the new file is included.
                Array.ForEach(DatedFiles.FindFilesToDelete(List(folder), file, ReportsKept), File.Delete);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineConsole.LogWarning($"A crash report could not be written: {e.Message}");
            }
        }
    }
}
