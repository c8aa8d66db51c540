using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists the last HTTP requests with their responses, newest first.</summary>
internal sealed class TrafficPage : DeveloperPage
{
    private WebRecord? _open;

    public override string Name => "Traffic";

    public override IEnumerable<SceneObject?> Build() => _open == null ? Overview() : Details(_open);

    /// <summary>Describes a request by its path, without the host, because the path says more.</summary>
    private static string Describe(WebRecord record) => string.Create(
        CultureInfo.InvariantCulture, $"{record.Sent:HH:mm:ss}   {OutcomeOf(record)}   {record.Method} {PathOf(record.Address)}");

    /// <summary>
    /// Returns the path of a URL, or the whole text if the URL is invalid. Such a request was never sent, but developers look for it here.
    /// </summary>
    private static string PathOf(string address) => Uri.TryCreate(address, UriKind.Absolute, out var known) ? known.PathAndQuery : address;

    private static string OutcomeOf(WebRecord record) =>
        record.StatusCode > 0 ? $"{record.StatusCode}" : record.Error ?? "...";

    private IEnumerable<SceneObject?> Overview()
    {
        var records = WebJournal.Read();
        var seen = string.Join('\n', records.Select(Describe));
        yield return Ui.Heading(records.Length == 0 ? "Nothing has been sent" : "Sent last").With(new Watch(() =>
        {
            if (string.Join('\n', WebJournal.Read().Select(Describe)) != seen)
            {
                Renew(fromTop: false);
            }
        }));
        foreach (var record in records.Reverse())
        {
            yield return Ui.Box(record.Address, record.Error == null ? Styles.Chip : Styles.ChosenLine).FillWidth().Height(70).OnClick(() => Open(record)).Children(
                Ui.Plain(Describe(record)).Fill(sides: 20).With<Label>(static label => label.Wraps = false).ShrinkToFit());
        }
    }

    private IEnumerable<SceneObject?> Details(WebRecord record)
    {
        yield return Ui.Actions(
            3,
            ("Back", () => Open(null)),
            ("Copy", () => Clipboard.Text = $"{record.Method} {record.Address}\n\n{record.Request}\n\n{record.Response}"));
        yield return Ui.Heading("Request");
        yield return Ui.Plain($"{record.Method} {record.Address}");
        yield return Ui.Live(() => ReadableJson.Of(record.Request));
        yield return Ui.Heading("Answer");
        yield return Ui.Live(() => $"{OutcomeOf(record)}\n{ReadableJson.Of(record.Response)}");
    }

    private void Open(WebRecord? record)
    {
        _open = record;
        Renew();
    }
}
