/*
 * Sets the analytics events that the game has uploaded beside those that the backend has stored.
 * The uploads come from UploadHistory and are read whenever their live text is evaluated.
 * LoadEvents fetches the stored events and turns them into the text in _receivedEvents. Building
 * the page starts a fetch, and "Refresh" repeats it without a rebuild.
 */
using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Orchado;

/// <summary>Lists the analytics events that the game has sent and those that the studio's backend has received, newest first.</summary>
internal sealed class EventsPage : DeveloperPage
{
    /// <summary>The JSON key of an event's time, in seconds since 1970.</summary>
    private const string TimeKey = "t";

    /// <summary>The JSON key of the values that describe an event.</summary>
    private const string ValuesKey = "p";

    private const int MaxShownEvents = 30;
    private const int MaxShownUploads = 10;
    private const int MaxShownValues = 4;
    private string _receivedEvents = "";
    private int _pressCount;

    public override string Name => "Events";

    public override IEnumerable<SceneObject?> Build()
    {
        SafeInvoker.FireAndForget(LoadEvents());
        yield return Ui.LiveText(DescribeSession);
        yield return Ui.Buttons(columnCount: 3, ("Track an event", TrackEvent), ("Refresh", () => SafeInvoker.FireAndForget(LoadEvents())));
        yield return Ui.Heading("Last uploads");
        yield return Ui.LiveText(DescribeUploads);
        yield return Ui.Heading("Received by the backend");
        yield return Ui.LiveText(() => _receivedEvents);
    }

    private static string DescribeSession()
    {
        var storage = VA.HasPendingEvents() ? "Some events are not saved on disk yet." : "All events are saved on disk.";
        return $"Session {VA.GetSessionIndex()}, {VA.GetSessionTime()} seconds long. {storage}";
    }

    private void TrackEvent()
    {
        _pressCount++;
        // The counter makes each test event different, so the third press sends "3". LoadEvents
        // could otherwise merge events whose remaining content is equal.
        VA.TrackEvent("developer", new Dictionary<string, string?> { ["pressed"] = $"{_pressCount}" });
    }

    private static string DescribeUploads()
    {
        var uploads = UploadHistory.Read();
        // The history is expected to run from oldest to newest. Of 12 uploads, the last ten are
        // taken and reversed, so number 12 comes first and number 3 last.
        var lines = uploads.TakeLast(MaxShownUploads).Reverse().Select(static upload => $"{upload.Time:T}   {upload.Event}   {upload.Response}");
        return uploads.Length == 0 ? "Nothing has been sent." : string.Join('\n', lines);
    }

    private async Task LoadEvents()
    {
        // Any answer that is not an array, including null, leaves the previous text in place.
        if (await BackendAdminClient.Send(HttpMethod.Get, "records/game-events") is not JArray records)
        {
            return;
        }

        if (records.Count == 0)
        {
            _receivedEvents = "The backend has not received any events.";
            return;
        }

        // An event that was sent several times is listed once.
        var eventGroups = records.Select(static record => record["value"]!).GroupBy(static gameEvent => gameEvent.ToString());
        // Events are equal if their JSON text is equal, and groups keep the order in which they
        // first appear. The records A, B, A become A with two copies and B with one, and are
        // listed as B, then A.
        var lines = eventGroups.TakeLast(MaxShownEvents).Reverse().Select(static copies => DescribeEvent(copies.First(), copies.Count()));
        // This number includes repeated copies and events beyond the limit, so it can exceed the
        // number of lines.
        _receivedEvents = $"{records.Count} events received\n{string.Join('\n', lines)}";
    }

    private static string DescribeEvent(JToken gameEvent, int receivedCount)
    {
        // An event without a time counts as second 0, so it shows the local time of the start of
        // 1970.
        var unixSeconds = (long?)gameEvent[TimeKey] ?? 0;
        var time = DateTimeOffset.FromUnixTimeSeconds(unixSeconds).ToLocalTime();
        // Shows the first four values in their JSON order, and nothing if the values are missing
        // or are not an object.
        var values = gameEvent[ValuesKey] is JObject properties
            ? string.Join(", ", properties.Properties().Take(MaxShownValues).Select(static value => $"{value.Name} {value.Value}"))
            : "";
        var repetition = receivedCount > 1 ? $"   received {receivedCount} times" : "";
        return $"{time:T}   {GetEventName(gameEvent)}   {values}{repetition}";
    }

    /// <summary>Returns the name of a custom event, or the meaning of the one-letter code of a built-in event.</summary>
    private static string? GetEventName(JToken gameEvent) => (string?)gameEvent["d"]?["ev"] ?? (string?)gameEvent["e"] switch
    {
        "i" => "installation",
        "l" => "login",
        "r" => "revenue",
        var code => code,
    };
}
