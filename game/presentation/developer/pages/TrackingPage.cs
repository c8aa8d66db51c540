using Nexo;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;

namespace Vrelworks.Orchado;

/// <summary>Shows the events of the publisher's tracking service: queued, sent and received by the backend.</summary>
internal sealed class TrackingPage : DeveloperPage
{
    private const string VariablesPath = "records/experiments/all_games_qdk_analytics_auto_collected_events";

    /// <summary>A player whose heartbeats are reported. The service samples one player in a thousand.</summary>
    private const long SampledPlayer = 1000;

    private const int MaxBodyLength = 200;

    private static readonly (string Key, string Caption)[] Switches =
    [
        ("disable_install", "Installs are unwanted"),
        ("disable_session", "Sessions are unwanted"),
        ("disable_visit", "Visits are unwanted"),
        ("disable_demographic", "Demographics are unwanted"),
        ("disable_associate", "Associations are unwanted"),
        ("disable_language", "Languages are unwanted"),
    ];

    private readonly Dictionary<string, string> _variables = [];
    private string _receivedEvents = "";
    private int _eventCount;

    public override string Name => "Tracking";

    private static Quenza.Core.Qdk? Container => ServiceTable.Container;

    private static BatchedTrackService? Tracking => Container?.Get<TrackServiceBase>() as BatchedTrackService;

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(LoadEventCounts());
        yield return Ui.Heading("On the way");
        yield return Ui.LiveText(DescribeQueues);
        yield return Ui.LiveText(DescribeLastBatch);
        yield return Ui.Buttons(
            3,
            ("Log an event", () => Tracking?.LogEvent("developer", "button", new Dictionary<string, object?> { ["pressed"] = ++_eventCount })),
            ("Log a count", () => Tracking?.LogCount("developer_button", ++_eventCount, null, null, null, null, null, null)),
            ("Send now", () => Tracking?.SendImmediately()));

        yield return Ui.Heading("At the server");
        yield return Ui.LiveText(() => _receivedEvents);
        yield return Ui.Buttons(3, ("Look again", () => Guard.FireAndForget(LoadEventCounts())));

        yield return Ui.Heading("What is sent");
        yield return Ui.Setting(
            "The server traces this player",
            static () => Container?.Get<BatchedTrackSettings>().EnableQtrackTrace == true,
            static isOn => Container?.Get<BatchedTrackSettings>().EnableQtrackTrace = isOn);
        yield return Ui.Buttons(3, ("Get a heartbeat", () => Guard.FireAndForget(SessionPage.SignIn(SampledPlayer))));
        yield return Ui.Heading("What the publisher does not want");
        yield return CreateVariableField("Events", "disabled_auto_collection_dm2");
        yield return CreateVariableField("Counters", "disabled_count_counter_dm1");
        foreach (var (key, caption) in Switches)
        {
            yield return Ui.Setting(caption, () => _variables.GetValueOrDefault(key) == "true", isOn => _variables[key] = isOn ? "true" : "false");
        }

        yield return Ui.Buttons(3, ("Say so", () => _ = BackendControl.SendAndConfirm(
            HttpMethod.Put,
            VariablesPath,
            new { variants = new[] { new { name = "developer", variables = _variables } } },
            "The next start of the game asks for it.")));
    }

    private static string DescribeQueues()
    {
        if (Container is not { } container || Tracking is not { } tracking)
        {
            return "The publisher's services are not running.";
        }

        var queued = tracking.QueuedEventCounts;
        return $"""
            Usual events: {queued[0]} queued, {container.Get<NormalPriorityFileTrackStorage>()?.StoredCount ?? 0} on the disk
            Urgent events: {queued[1]} queued, {container.Get<HighPriorityFileTrackStorage>()?.StoredCount ?? 0} on the disk
            Events with free data: {queued[2]} queued, {container.Get<SemiStructuredEventFileTrackStorage>()?.StoredCount ?? 0} on the disk
            """;
    }

    private static string DescribeLastBatch() =>
        Array.FindLast(WebJournal.Read(), static record => record.Address.Contains("/track/events", StringComparison.Ordinal)) switch
        {
            null => "No batch has left yet.",
            { StatusCode: 0, Error: null } last => $"The last batch left at {last.Sent:T} and is not answered yet.",
            { StatusCode: 0 } last => $"The last batch left at {last.Sent:T} and was not answered: {last.Error}",
            var last => $"The last batch left at {last.Sent:T} and was answered with {last.StatusCode}: {GetBody(last)}",
        };

    /// <summary>Returns the body of a recorded response, which is its last line, after the headers.</summary>
    private static string GetBody(WebRecord record)
    {
        var body = record.Response[(record.Response.LastIndexOf('\n') + 1)..];
        return body.Length > MaxBodyLength ? $"{body[..MaxBodyLength]}..." : body;
    }

    private UiBuilder CreateVariableField(string caption, string key) =>
        Ui.Setting(caption, _variables.GetValueOrDefault(key, ""), written => _variables[key] = written, "names with commas between");

    private async Task LoadEventCounts()
    {
        if (await BackendControl.Send(HttpMethod.Get, "records") is { } counts)
        {
            _receivedEvents = $"{(long?)counts["events"] ?? 0} events have arrived, and {(long?)counts["repeated events"] ?? 0} of them more than once.";
        }
    }
}
