using System.Globalization;
using Nexo;

namespace Outside.Crashes;

/// <summary>
/// Simulates a crash reporting service by writing the reports to files in the data folder, where developers can read them.
/// </summary>
public sealed class CrashReportFolder : ICrashCollector
{
    private const int MaximumReports = 50;

    private readonly Lock _lock = new();
    private int _nextFileNumber;

    /// <summary>The paths of the stored reports, newest first.</summary>
    public IReadOnlyList<string> Reports
    {
        get
        {
            lock (_lock)
            {
                return ListReports(Folder);
            }
        }
    }

    private static string Folder => Path.Combine(Application.DataFolder, "crashes");

    public ICrashReporter Start(CrashSettings settings)
    {
        var folder = Folder;
        return new CrashReporter(settings, report => SaveReport(folder, report));
    }

    public void Clear()
    {
        lock (_lock)
        {
            foreach (var report in Reports)
            {
                File.Delete(report);
            }
        }
    }

    private static string[] ListReports(string folder) =>
        Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*.json").OrderDescending(StringComparer.Ordinal)] : [];

    private void SaveReport(string folder, CrashReport report)
    {
        lock (_lock)
        {
            // Nothing about the player may be written after they have requested the deletion of their data.
            if (DataDeletion.HasStarted)
            {
                return;
            }

            try
            {
                Directory.CreateDirectory(folder);
                var time = report.Time.UtcDateTime.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture);
                var file = Path.Combine(folder, $"{time}-{_nextFileNumber:0000}.json");
                _nextFileNumber++;
                File.WriteAllText(file, RecordJson.Write(report));
                var surplusFiles = DatedFiles.FindFilesToDelete(ListReports(folder), file, MaximumReports);
                Array.ForEach(surplusFiles, File.Delete);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineConsole.LogWarning($"A crash report could not be written: {e.Message}");
            }
        }
    }
}
