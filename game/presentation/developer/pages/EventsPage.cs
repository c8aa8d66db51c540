using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Orchado;

/// <summary>Lists the analytics events that the game has sent and those that the studio's backend has received, newest first.</summary>
internal sealed class EventsPage : DeveloperPage
{
    private const int MaxShownEvents = 30;
    private const int MaxShownUploads = 10;
    private string _receivedEvents = "";
    private int _pressCount;

    public override string Name => "Events";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(LoadEvents());
        yield return Ui.LiveText(static () =>
            $"Visit {VA.GetSessionIndex()}, since {VA.GetSessionTime()} seconds. {(VA.HasPendingEvents() ? "Events wait for the disk." : "All events are on the disk.")}");
        yield return Ui.Buttons(
            3,
            ("Report an event", () => VA.TrackEvent("developer", new Dictionary<string, string?> { ["pressed"] = $"{++_pressCount}" })),
            ("Look again", () => Guard.FireAndForget(LoadEvents())));
        yield return Ui.Heading("Sent last");
        yield return Ui.LiveText(DescribeUploads);
        yield return Ui.Heading("At the collector");
        yield return Ui.LiveText(() => _receivedEvents);
    }

    private static string DescribeEvent(JToken told, int times)
    {
        var values = told["p"] is JObject payload ? string.Join(", ", payload.Properties().Take(4).Select(static value => $"{value.Name} {value.Value}")) : "";
        var name = (string?)told["d"]?["ev"] ?? (string?)told["e"] switch { "i" => "installation", "l" => "login", "r" => "revenue", var letter => letter };
        return $"{DateTimeOffset.FromUnixTimeSeconds((long?)told["t"] ?? 0).ToLocalTime():T}   {name}   {values}{(times > 1 ? $"   came {times} times" : "")}";
    }

    private static string DescribeUploads() => UploadJournal.Read() is { Length: > 0 } sent
        ? string.Join('\n', sent.TakeLast(MaxShownUploads).Reverse().Select(static upload => $"{upload.Answered:T}   {upload.Event}   {upload.Answer}"))
        : "Nothing has been sent.";

    private async Task LoadEvents()
    {
        if (await BackendControl.Send(HttpMethod.Get, "records/game-events") is not JArray records)
        {
            return;
        }

        var events = records.Select(static record => record["value"]!).GroupBy(static told => told.ToString()).ToArray();
        _receivedEvents = events.Length == 0
            ? "Nothing has arrived."
            : $"{records.Count} have arrived.\n{string.Join('\n', events.TakeLast(MaxShownEvents).Reverse().Select(static told => DescribeEvent(told.First(), told.Count())))}";
    }
}
