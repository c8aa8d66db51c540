using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists the most recent HTTP requests with their responses, newest first.</summary>
internal sealed class TrafficPage : DeveloperPage
{
    /// <summary>The request whose details are shown, or null to show the list.</summary>
    private WebRecord? _openRecord;

    public override string Name => "Traffic";

    public override IEnumerable<SceneObject?> Build() => _openRecord == null ? BuildOverview() : BuildDetails(_openRecord);

    /// <summary>Describes a request in one line, with its path but without its host.</summary>
    private static string DescribeRequest(WebRecord record) => string.Create(
        CultureInfo.InvariantCulture, $"{record.Sent:HH:mm:ss}   {GetOutcome(record)}   {record.Method} {GetPath(record.Address)}");

    /// <summary>Returns the path of a URL. Invalid URLs are returned unchanged, because their requests are listed too.</summary>
    private static string GetPath(string url) => Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) ? parsedUrl.PathAndQuery : url;

    private static string GetOutcome(WebRecord record) => record.StatusCode > 0 ? $"{record.StatusCode}" : record.Error ?? "...";

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var records = WebJournal.Read();
        var shownText = string.Join('\n', records.Select(DescribeRequest));
        var updater = new PeriodicUpdate(() =>
        {
            var currentText = string.Join('\n', WebJournal.Read().Select(DescribeRequest));
            if (currentText != shownText)
            {
                Rebuild(scrollToTop: false);
            }
        });
        yield return Ui.Heading(records.Length == 0 ? "No requests yet" : "Last requests").With(updater);
        foreach (var record in records.Reverse())
        {
            var style = record.Error == null ? Styles.Chip : Styles.ChosenLine;
            yield return Ui.Box(record.Address, style).FillWidth().Height(70).OnClick(() => OpenRecord(record)).Children(
                Ui.PlainText(DescribeRequest(record)).Fill(sides: 20).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> BuildDetails(WebRecord record)
    {
        yield return Ui.Buttons(
            columnCount: 3,
            ("Back", () => OpenRecord(null)),
            ("Copy", () => Clipboard.Text = $"{record.Method} {record.Address}\n\n{record.Request}\n\n{record.Response}"));
        yield return Ui.Heading("Request");
        yield return Ui.PlainText($"{record.Method} {record.Address}");
        yield return Ui.LiveText(() => ReadableJson.Format(record.Request));
        yield return Ui.Heading("Response");
        yield return Ui.LiveText(() => $"{GetOutcome(record)}\n{ReadableJson.Format(record.Response)}");
    }

    private void OpenRecord(WebRecord? record)
    {
        _openRecord = record;
        Rebuild();
    }
}
