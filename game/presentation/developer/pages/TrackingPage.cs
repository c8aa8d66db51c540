/*
 * Follows tracking events from the game's queues to the backend, and edits the experiment that
 * disables some of them. Build joins two sections and starts background loads for the data that
 * comes from the backend. The event counts go into a text that the page reads live, whereas loaded
 * variables need a rebuild to appear. The setting fields, LoadVariables and SaveVariables share
 * one dictionary of variables, which reaches the backend only when the developer saves. Queue
 * sizes come from the tracking service itself, and the last batch is looked up in the web journal.
 */
using Newtonsoft.Json.Linq;
using Nexo;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;

namespace Vrelworks.Orchado;

/// <summary>Shows the events of the publisher's tracking service: queued, sent and received by the backend.</summary>
internal sealed class TrackingPage : DeveloperPage
{
    /// <summary>
    /// LoadVariables reads the whole list at this path, and SaveVariables appends the experiment's
    /// ID to write a single record.
    /// </summary>
    private const string AllExperimentsPath = "records/experiments";

    /// <summary>The experiment whose variables switch off certain kinds of tracking events.</summary>
    private const string Experiment = "all_games_qdk_analytics_auto_collected_events";

    /// <summary>The ID of a player whose heartbeats are reported. The service samples one player in a thousand.</summary>
    private const long SampledPlayer = 1000;

    private const int MaxBodyLength = 200;

    /// <summary>The variables of the experiment that are switches, with the captions that the page shows for them.</summary>
    private static readonly (string Key, string Caption)[] Switches =
    [
        ("disable_install", "Disable installs"),
        ("disable_session", "Disable sessions"),
        ("disable_visit", "Disable visits"),
        ("disable_demographic", "Disable demographics"),
        ("disable_associate", "Disable associations"),
        ("disable_language", "Disable languages"),
    ];

    /// <summary>
    /// Holds edits that are not saved yet along with loaded values, including variables for which
    /// the page has no field. SaveVariables sends all of them.
    /// </summary>
    private readonly Dictionary<string, string> _variables = [];
    /// <summary>
    /// Becomes true once the backend has answered, even if it has no record of the experiment.
    /// After a failed request it stays false, so the next Build tries again.
    /// </summary>
    private bool _hasLoadedVariables;
    private string _receivedEvents = "";
    /// <summary>
    /// Shared by both log buttons, so each press sends a new number: an event with 1, then a count
    /// with 2.
    /// </summary>
    private int _eventCount;

    public override string Name => "Tracking";

    private static Quenza.Core.Qdk? Container => CallableServices.Container;

    /// <summary>
    /// Null if the services are not running or if the registered tracking service is of another
    /// type. The buttons then send nothing.
    /// </summary>
    private static BatchedTrackService? Tracking => Container?.Get<TrackServiceBase>() as BatchedTrackService;

    private static BatchedTrackSettings? TrackSettings => Container?.Get<BatchedTrackSettings>();

    /// <summary>
    /// The spreads run both iterators to their end here, so the loads that they start begin during
    /// Build.
    /// </summary>
    public override IEnumerable<SceneObject?> Build() => [.. BuildEvents(), .. BuildSettings()];

    private IEnumerable<SceneObject?> BuildEvents()
    {
        // This runs on each Build, so LoadEventCounts must not call Rebuild itself, or the page
        // would reload endlessly.
        SafeInvoker.FireAndForget(LoadEventCounts());
        yield return Ui.Heading("Waiting and sent");
        yield return Ui.LiveText(DescribeQueues);
        yield return Ui.LiveText(DescribeLastBatch);
        yield return Ui.Buttons(
            columnCount: 3, ("Log an event", LogEvent), ("Log a count", LogCount), ("Send now", () => Tracking?.SendImmediately()));

        yield return Ui.Heading("Received by the backend");
        yield return Ui.LiveText(() => _receivedEvents);
        yield return Ui.Buttons(columnCount: 3, ("Refresh", () => SafeInvoker.FireAndForget(LoadEventCounts())));
    }

    private IEnumerable<SceneObject?> BuildSettings()
    {
        yield return Ui.Heading("Tracing");
        // Without track settings, the switch shows as off and changing it has no effect.
        yield return Ui.Setting(
            "The server traces this player",
            static () => TrackSettings?.EnableQtrackTrace == true,
            static isOn => TrackSettings?.EnableQtrackTrace = isOn);
        yield return Ui.Buttons(
            columnCount: 1,
            ("Sign in as a player who sends heartbeats", () => SafeInvoker.FireAndForget(SessionPage.SignIn(SampledPlayer))));

        if (!_hasLoadedVariables)
        {
            SafeInvoker.FireAndForget(LoadVariables());
        }

        yield return Ui.Heading("Events disabled by the publisher");
        yield return CreateVariableField("Events", "disabled_auto_collection_dm2");
        yield return CreateVariableField("Counters", "disabled_count_counter_dm1");
        foreach (var (key, caption) in Switches)
        {
            // Only the exact text "true" counts as on, so a missing variable shows as off. Values
            // are kept as text because the dictionary also holds the lists of names.
            yield return Ui.Setting(caption, () => _variables.GetValueOrDefault(key) == "true", isOn => _variables[key] = isOn ? "true" : "false");
        }

        yield return Ui.Buttons(columnCount: 3, ("Save", () => _ = SaveVariables()));
    }

    private void LogEvent()
    {
        _eventCount++;
        Tracking?.LogEvent("developer", "button", new Dictionary<string, object?> { ["pressed"] = _eventCount });
    }

    private void LogCount()
    {
        _eventCount++;
        Tracking?.LogCount("developer_button", _eventCount, null, null, null, null, null, null);
    }

    /// <summary>Loads the variables that the backend has stored, perhaps in an earlier run.</summary>
    private async Task LoadVariables()
    {
        var records = await BackendAdminClient.Send(HttpMethod.Get, AllExperimentsPath);
        // The flag is checked again after the wait, because another Build may have started a
        // second load that finished first.
        if (records == null || _hasLoadedVariables)
        {
            return;
        }

        _hasLoadedVariables = true;
        // If the experiment or its first variant is missing, the fields stay as they are and no
        // rebuild is needed.
        var experiment = records.FirstOrDefault(static record => (string?)record["id"] == Experiment);
        if (experiment?.SelectToken("value.variants[0].variables") is JObject variables)
        {
            foreach (var (key, value) in variables)
            {
                // The developer may already have changed a variable.
                _variables.TryAdd(key, $"{value}");
            }

            // The text fields receive their value when they are built, so they show loaded names
            // only after a rebuild. The flag is already set, which keeps that Build from loading
            // again.
            Rebuild(scrollToTop: false);
        }
    }

    private Task SaveVariables()
    {
        // LoadVariables reads back "variants[0].variables", so this shape and the path there must
        // change together.
        var variant = new { name = "developer", variables = _variables };
        return BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put,
            $"{AllExperimentsPath}/{Experiment}",
            new { variants = new[] { variant } },
            "Saved. The settings apply from the next start of the game.");
    }

    private static string DescribeQueues()
    {
        if (Container is not { } container || Tracking is not { } tracking)
        {
            return "The publisher's services are not running.";
        }

        // There is one count for each of the queues below, in the same order.
        var queuedCounts = tracking.QueuedEventCounts;
        // A storage that the container does not provide counts as 0 on disk.
        return $"""
            Normal priority: {queuedCounts[0]} queued, {container.Get<NormalPriorityFileTrackStorage>()?.StoredCount ?? 0} on disk
            High priority: {queuedCounts[1]} queued, {container.Get<HighPriorityFileTrackStorage>()?.StoredCount ?? 0} on disk
            Semi-structured: {queuedCounts[2]} queued, {container.Get<SemiStructuredEventFileTrackStorage>()?.StoredCount ?? 0} on disk
            """;
    }

    private static string DescribeLastBatch()
    {
        // The journal lists the oldest request first, so the search from the end finds the newest
        // batch.
        var batch = Array.FindLast(WebJournal.Read(), static entry => entry.Address.Contains("/track/events", StringComparison.Ordinal));
        if (batch == null)
        {
            return "No batch has been sent yet.";
        }

        // A status code of 0 means that no response has been recorded, and the error tells a
        // failed request from a pending one. The case without an error must come first, because
        // the second pattern matches both.
        var outcome = batch switch
        {
            { StatusCode: 0, Error: null } => "waiting for a response",
            { StatusCode: 0 } => $"no response, {batch.Error}",
            _ => $"response {batch.StatusCode}, {GetBody(batch)}",
        };
        return $"Last batch, sent at {batch.SentAt:T}: {outcome}";
    }

    /// <summary>Returns the body of a recorded response, which is its last line, after the headers.</summary>
    private static string GetBody(WebJournalEntry entry)
    {
        // Without a line break, LastIndexOf returns -1, so the slice starts at 0 and keeps the
        // whole text.
        var body = entry.Response[(entry.Response.LastIndexOf('\n') + 1)..];
        // A body of 250 characters is shown as its first 200, followed by three dots.
        return body.Length > MaxBodyLength ? $"{body[..MaxBodyLength]}..." : body;
    }

    /// <summary>
    /// The key enters the dictionary only when the text is edited or loaded, so an untouched field
    /// adds no empty variable to what is saved.
    /// </summary>
    private UiBuilder CreateVariableField(string caption, string key) =>
        Ui.Setting(caption, _variables.GetValueOrDefault(key, ""), names => _variables[key] = names, "names, separated by commas");

    private async Task LoadEventCounts()
    {
        // If the request fails, the previous text stays. A count that is missing from the response
        // is shown as 0.
        var counts = await BackendAdminClient.Send(HttpMethod.Get, "records");
        if (counts != null)
        {
            var eventCount = (long?)counts["events"] ?? 0;
            var repeatedCount = (long?)counts["repeated events"] ?? 0;
            _receivedEvents = $"{eventCount} events received, {repeatedCount} of them more than once";
        }
    }
}
