using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Orchado;

/// <summary>What the studio's collector has heard of the game, the newest first.</summary>
internal sealed class EventsPage : DeveloperPage
{
    private const int Shown = 30;
    private const int AnswersShown = 10;
    private string _arrived = "";
    private int _pressed;

    public override string Name => "Events";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(Read());
        yield return Ui.Live(static () =>
            $"Visit {VA.GetSessionIndex()}, since {VA.GetSessionTime()} seconds. {(VA.HasPendingEvents() ? "Events wait for the disk." : "All events are on the disk.")}");
        yield return Ui.Actions(
            3,
            ("Report an event", () => VA.TrackEvent("developer", new Dictionary<string, string?> { ["pressed"] = $"{++_pressed}" })),
            ("Look again", () => Guard.FireAndForget(Read())));
        yield return Ui.Heading("Sent last");
        yield return Ui.Live(DescribeAnswers);
        yield return Ui.Heading("At the collector");
        yield return Ui.Live(() => _arrived);
    }

    private static string Describe(JToken told, int times)
    {
        var values = told["p"] is JObject payload ? string.Join(", ", payload.Properties().Take(4).Select(static value => $"{value.Name} {value.Value}")) : "";
        var name = (string?)told["d"]?["ev"] ?? (string?)told["e"] switch { "i" => "installation", "l" => "login", "r" => "revenue", var letter => letter };
        return $"{DateTimeOffset.FromUnixTimeSeconds((long?)told["t"] ?? 0).ToLocalTime():T}   {name}   {values}{(times > 1 ? $"   came {times} times" : "")}";
    }

    private static string DescribeAnswers() => UploadLog.Read() is { Length: > 0 } sent
        ? string.Join('\n', sent.TakeLast(AnswersShown).Reverse().Select(static upload => $"{upload.Time:T}   {upload.Event}   {upload.Response}"))
        : "Nothing has been sent.";

    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, "records/game-events") is not JArray records)
        {
            return;
        }

        var events = records.Select(static record => record["value"]!).GroupBy(static told => told.ToString()).ToArray();
        _arrived = events.Length == 0
            ? "Nothing has arrived."
            : $"{records.Count} have arrived.\n{string.Join('\n', events.TakeLast(Shown).Reverse().Select(static told => Describe(told.First(), told.Count())))}";
    }
}
