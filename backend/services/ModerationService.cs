using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Takes reports about players, groups and messages, and tells what moderators have decided: the record "moderation/user/ID" or
/// "moderation/group/ID". Who has seen a warning is free again.
/// </summary>
internal sealed class ModerationService : StudioService
{
    private static readonly Dictionary<string, string> Categories = new() { ["name"] = "Rude name", ["chat"] = "Rude words", ["cheat"] = "Cheating" };

    private readonly Records<JsonObject> _reports;
    private readonly Records<Decision> _decisions;

    public ModerationService(World world)
        : base(world)
    {
        (_reports, _decisions) = (world.Records<JsonObject>("reports"), world.Records<Decision>("moderation"));
        On("POST", "user/report", static call => call.Read<JsonObject>()["reportedUserId"]);
        On("POST", "group/report", static call => call.Read<JsonObject>()["reportedGroupId"]);
        On("POST", "message/report", static call => call.Read<JsonObject>()["reportedMessageId"]);
        On("POST", "user/get-state", call => Tell($"user/{Id(call, "userId")}"));
        On("POST", "group/get-state", call => Tell($"group/{Id(call, "groupId")}"));
        On("POST", "user/informed", call => Inform($"user/{Id(call, "userId")}", Id(call, "incidentTag")));
        On("POST", "group/informed", call => Inform($"group/{Id(call, "groupId")}", Id(call, "incidentTag")));
        On("POST", "categories/get", _ => Answer.Json(new { status = "ok", responseTimestamp = Timestamp, categories = Categories }));
    }

    private static string? TextOf(JsonNode? value) => value is JsonValue single && single.TryGetValue(out string? text) ? text : null;

    private static string Id(Call call, string name) =>
        TextOf(call.Read<JsonObject>()[name]) is { Length: > 0 } id ? id : throw Refusal.Malformed($"There is no '{name}'.");

    /// <summary>Adds a report about whom or what the given member names.</summary>
    private void On(string method, string path, Func<Call, JsonNode?> target) => On(method, path, call =>
    {
        if (TextOf(target(call)) is not { Length: > 0 })
        {
            throw Refusal.Malformed("The report is about nobody.");
        }

        var report = call.Read<JsonObject>();
        _reports.Set(World.NewId(), report, TextOf(report["userId"]) ?? "");
        return Answer.Json(new { status = "ok", responseTimestamp = Timestamp });
    });

    private Answer Tell(string id)
    {
        var decision = _decisions.Find(id) ?? new Decision();
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = Timestamp,
            decision.state,
            decision.expireTimestamp,
            decision.reasonId,
            decision.incidentTag,
            decision.isInformed,
        });
    }

    private Answer Inform(string id, string incidentTag)
    {
        var decision = _decisions.Find(id) ?? new Decision();
        var newState = decision.state == "WARNED" && decision.incidentTag == incidentTag ? "CLEAR" : decision.state;
        if (decision.incidentTag == incidentTag)
        {
            _decisions.Set(id, decision with { state = newState, isInformed = true });
        }

        return Answer.Json(new
        {
            status = "ok", responseTimestamp = Timestamp, incidentTag, previousState = decision.state, newState, decision.expireTimestamp,
        });
    }

    private sealed record Decision(
        string state = "CLEAR", string? incidentTag = null, string? reasonId = null, long? expireTimestamp = null, bool isInformed = false);
}
