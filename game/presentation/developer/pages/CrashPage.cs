/*
 * Shows either the list of crash reports or the text of one report, depending on whether
 * _openReport names an existing file. OpenReport changes that field and requests a rebuild, so
 * Build serves both views. While the list is shown, a periodic check compares it with the folder
 * and rebuilds the page if they differ.
 */
using System.Globalization;
using Nexo;
using Outside;
using Outside.Crashes;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.CrashReporter;

namespace Vrelworks.Orchado;

/// <summary>Lists the crash reports that the game has sent, newest first.</summary>
internal sealed class CrashPage : DeveloperPage
{
    /// <summary>The file of the report whose details are shown, or null to show the list.</summary>
    private string? _openReport;

    public override string Name => "Crash reports";

    /// <summary>
    /// Null if the crash collector does not store reports in a folder. The page then shows an empty
    /// list, and deleting does nothing.
    /// </summary>
    private static CrashReportFolder? ReportFolder => PlatformServices.CrashCollector as CrashReportFolder;

    private static bool IsReporting =>
        ServiceLocator.Instance.HasService<ICrashReporterService>() && ServiceLocator.Instance.GetService<ICrashReporterService>().IsInitialized();

    /// <summary>
    /// File.Exists returns false for null and for a deleted file, so a report that has vanished
    /// leads back to the list instead of a failed read.
    /// </summary>
    public override IEnumerable<SceneObject?> Build() => File.Exists(_openReport) ? BuildDetails(_openReport) : BuildOverview();

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var reports = ReportFolder?.Reports ?? [];
        yield return Ui.LiveText(static () => IsReporting ? "Errors are reported." : "Errors are not reported until the player's age is known.");
        yield return Ui.Buttons(
            columnCount: 3,
            ("Throw an exception", static () => throw new InvalidOperationException("A developer has thrown this exception.")),
            ("Delete all reports", static () => ReportFolder?.Clear()));

        var updater = new PeriodicUpdate(() =>
        {
            // Compares the paths in order with those that this build has listed. Without a folder
            // the comparison yields null, which does not equal false, so the page is not rebuilt.
            var hasChanged = ReportFolder?.Reports.SequenceEqual(reports) == false;
            if (hasChanged)
            {
                Rebuild(scrollToTop: false);
            }
        });
        // The heading carries the updater because it exists even if the list is empty, so the
        // first report is noticed too.
        yield return Ui.Heading(reports.Count == 0 ? "There are no reports" : "Reports").With(updater);
        foreach (var report in reports)
        {
            yield return Ui.Box(report, Styles.PalePanel).FillWidth().Height(70).OnClick(() => OpenReport(report)).Children(
                Ui.PlainText(DescribeReport(report)).Fill(sides: 20).With<Label>(static label => label.Wraps = false).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> BuildDetails(string report)
    {
        // The text is read once. "Copy" passes it on unchanged, while the page shows a formatted
        // version.
        var text = File.ReadAllText(report);
        yield return Ui.Buttons(columnCount: 3, ("Back", () => OpenReport(null)), ("Copy", () => Clipboard.Text = text));
        yield return Ui.PlainText(ReadableJson.Format(text));
    }

    /// <summary>Describes a report in one line, or returns its file name if it cannot be read.</summary>
    private static string DescribeReport(string reportFile)
    {
        try
        {
            var report = RecordJson.Read<CrashReport>(File.ReadAllText(reportFile))!;
            return string.Create(CultureInfo.InvariantCulture, $"{report.Time.LocalDateTime:d MMM HH:mm:ss}   {report.ErrorClass}: {report.Message}");
        }
        catch (Exception e) when (e is IOException or JsonFormatException)
        {
            // A file can disappear between listing and reading, which raises an IOException.
            // Exceptions other than the two named types are passed on.
            return Path.GetFileName(reportFile);
        }
    }

    private void OpenReport(string? report)
    {
        _openReport = report;
        Rebuild();
    }
}
