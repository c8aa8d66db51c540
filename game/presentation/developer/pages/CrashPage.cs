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
    private string? _open;

    public override string Name => "Crash reports";

    private static CrashReportFolder? Folder => PlatformServices.CrashCollector as CrashReportFolder;

    private static bool IsWatching =>
        ServiceLocator.Instance.HasService<ICrashReporterService>() && ServiceLocator.Instance.GetService<ICrashReporterService>().IsInitialized();

    public override IEnumerable<SceneObject?> Build() => _open == null || !File.Exists(_open) ? Overview() : Details(_open);

    private IEnumerable<SceneObject?> Overview()
    {
        var reports = Folder?.Reports ?? [];
        yield return Ui.Live(static () => IsWatching ? "Errors are reported." : "Nothing is reported before the player's age is known.");
        yield return Ui.Actions(
            3,
            ("Fail", static () => throw new InvalidOperationException("A developer has let the game fail.")),
            ("Remove all", static () => Folder?.Clear()));
        yield return Ui.Heading(reports.Count == 0 ? "There are no reports" : "Reports").With(new Watch(() =>
        {
            if (Folder?.Reports.SequenceEqual(reports) == false)
            {
                Renew(fromTop: false);
            }
        }));
        foreach (var report in reports)
        {
            yield return Ui.Box(report, Styles.Chip).FillWidth().Height(70).OnClick(() => Open(report)).Children(
                Ui.Plain(Describe(report)).Fill(sides: 20).With<Label>(static label => label.Wraps = false).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> Details(string report)
    {
        var text = File.ReadAllText(report);
        yield return Ui.Actions(3, ("Back", () => Open(null)), ("Copy", () => Clipboard.Text = text));
        yield return Ui.Plain(ReadableJson.Of(text));
    }

    private static string Describe(string file)
    {
        try
        {
            var report = RecordJson.Read<CrashReport>(File.ReadAllText(file))!;
            return string.Create(CultureInfo.InvariantCulture, $"{report.Time.LocalDateTime:d MMM HH:mm:ss}   {report.ErrorClass}: {report.Message}");
        }
        catch (Exception e) when (e is IOException or JsonFormatException)
        {
            return Path.GetFileName(file);
        }
    }

    private void Open(string? report)
    {
        _open = report;
        Renew();
    }
}
