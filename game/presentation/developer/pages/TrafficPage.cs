using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists the last HTTP requests with their responses, newest first.</summary>
internal sealed class TrafficPage : DeveloperPage
{
    private WebRecord? _openRecord;

    public override string Name => "Traffic";

    public override IEnumerable<SceneObject?> Build() => _openRecord == null ? BuildOverview() : BuildDetails(_openRecord);

    /// <summary>Describes a request by its path, without the host, because the path says more.</summary>
    private static string Describe(WebRecord record) => string.Create(
        CultureInfo.InvariantCulture, $"{record.Sent:HH:mm:ss}   {GetOutcome(record)}   {record.Method} {GetPath(record.Address)}");

    /// <summary>
    /// Returns the path of a URL, or the whole text if the URL is invalid. Such a request was never sent, but developers look for it here.
    /// </summary>
    private static string GetPath(string address) => Uri.TryCreate(address, UriKind.Absolute, out var known) ? known.PathAndQuery : address;

    private static string GetOutcome(WebRecord record) =>
        record.StatusCode > 0 ? $"{record.StatusCode}" : record.Error ?? "...";

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var records = WebJournal.Read();
        var seen = string.Join('\n', records.Select(Describe));
        yield return Ui.Heading(records.Length == 0 ? "Nothing has been sent" : "Sent last").With(new PeriodicUpdate(() =>
        {
            if (string.Join('\n', WebJournal.Read().Select(Describe)) != seen)
            {
                Rebuild(scrollToTop: false);
            }
        }));
        foreach (var record in records.Reverse())
        {
            yield return Ui.Box(record.Address, record.Error == null ? Styles.Chip : Styles.ChosenLine).FillWidth().Height(70).OnClick(() => OpenRecord(record)).Children(
                Ui.PlainText(Describe(record)).Fill(sides: 20).With<Label>(static label => label.Wraps = false).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> BuildDetails(WebRecord record)
    {
        yield return Ui.Buttons(
            3,
            ("Back", () => OpenRecord(null)),
            ("Copy", () => Clipboard.Text = $"{record.Method} {record.Address}\n\n{record.Request}\n\n{record.Response}"));
        yield return Ui.Heading("Request");
        yield return Ui.PlainText($"{record.Method} {record.Address}");
        yield return Ui.LiveText(() => ReadableJson.Format(record.Request));
        yield return Ui.Heading("Answer");
        yield return Ui.LiveText(() => $"{GetOutcome(record)}\n{ReadableJson.Format(record.Response)}");
    }

    private void OpenRecord(WebRecord? record)
    {
        _openRecord = record;
        Rebuild();
    }
}
