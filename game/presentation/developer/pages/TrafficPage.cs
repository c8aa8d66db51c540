using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists the most recent HTTP requests with their responses, newest first.</summary>
internal sealed class TrafficPage : DeveloperPage
{
    /// <summary>The request whose details are shown, or null to show the list.</summary>
    private WebJournalEntry? _openEntry;

    public override string Name => "Traffic";

    public override IEnumerable<SceneObject?> Build() => _openEntry == null ? BuildOverview() : BuildDetails(_openEntry);

    /// <summary>Describes a request in one line, with its path but without its host.</summary>
    private static string DescribeRequest(WebJournalEntry entry) => string.Create(
        CultureInfo.InvariantCulture, $"{entry.SentAt:HH:mm:ss}   {GetOutcome(entry)}   {entry.Method} {GetPath(entry.Address)}");

    /// <summary>Returns the path of a URL. Invalid URLs are returned unchanged, because their requests are listed too.</summary>
    private static string GetPath(string url) => Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) ? parsedUrl.PathAndQuery : url;

    private static string GetOutcome(WebJournalEntry entry) => entry.StatusCode > 0 ? $"{entry.StatusCode}" : entry.Error ?? "...";

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var entries = WebJournal.Read();
        var shownText = string.Join('\n', entries.Select(DescribeRequest));
        var updater = new PeriodicUpdate(() =>
        {
            var currentText = string.Join('\n', WebJournal.Read().Select(DescribeRequest));
            if (currentText != shownText)
            {
                Rebuild(scrollToTop: false);
            }
        });
        yield return Ui.Heading(entries.Length == 0 ? "No requests yet" : "Last requests").With(updater);
        foreach (var entry in entries.Reverse())
        {
            var style = entry.Error == null ? Styles.PalePanel : Styles.HighlightedRow;
            yield return Ui.Box(entry.Address, style).FillWidth().Height(70).OnClick(() => OpenEntry(entry)).Children(
                Ui.PlainText(DescribeRequest(entry)).Fill(sides: 20).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> BuildDetails(WebJournalEntry entry)
    {
        yield return Ui.Buttons(
            columnCount: 3,
            ("Back", () => OpenEntry(null)),
            ("Copy", () => Clipboard.Text = $"{entry.Method} {entry.Address}\n\n{entry.Request}\n\n{entry.Response}"));
        yield return Ui.Heading("Request");
        yield return Ui.PlainText($"{entry.Method} {entry.Address}");
        yield return Ui.LiveText(() => ReadableJson.Format(entry.Request));
        yield return Ui.Heading("Response");
        yield return Ui.LiveText(() => $"{GetOutcome(entry)}\n{ReadableJson.Format(entry.Response)}");
    }

    private void OpenEntry(WebJournalEntry? entry)
    {
        _openEntry = entry;
        Rebuild();
    }
}
