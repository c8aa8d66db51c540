using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores reports about players, groups and messages, and returns the moderators' decisions from the records "moderation/user/ID" and
/// "moderation/group/ID". A warning ends when the player has seen it.
/// </summary>
internal sealed class ModerationService : StudioService
{
    private static readonly Dictionary<string, string> Categories = new() { ["name"] = "Rude name", ["chat"] = "Rude words", ["cheat"] = "Cheating" };

    private readonly Records<JsonObject> _reports;
    private readonly Records<Decision> _decisions;

    public ModerationService(BackendState world)
        : base(world)
    {
        _reports = world.Records<JsonObject>("reports");
        _decisions = world.Records<Decision>("moderation");
        OnReport("POST", "user/report", static call => call.Read<JsonObject>()["reportedUserId"]);
        OnReport("POST", "group/report", static call => call.Read<JsonObject>()["reportedGroupId"]);
        OnReport("POST", "message/report", static call => call.Read<JsonObject>()["reportedMessageId"]);
        On("POST", "user/get-state", call => GetState($"user/{GetRequiredId(call, "userId")}"));
        On("POST", "group/get-state", call => GetState($"group/{GetRequiredId(call, "groupId")}"));
        On("POST", "user/informed", call => ConfirmWarning($"user/{GetRequiredId(call, "userId")}", GetRequiredId(call, "incidentTag")));
        On("POST", "group/informed", call => ConfirmWarning($"group/{GetRequiredId(call, "groupId")}", GetRequiredId(call, "incidentTag")));
        On("POST", "categories/get", _ => Response.Json(new { status = "ok", responseTimestamp = Timestamp, categories = Categories }));
    }

    private static string? GetText(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    private static string GetRequiredId(ServiceRequest call, string name)
    {
        var id = GetText(call.Read<JsonObject>()[name]);
        if (string.IsNullOrEmpty(id))
        {
            throw ServiceException.Malformed($"There is no '{name}'.");
        }

        return id;
    }

    /// <summary>Adds an operation that stores a report. The target function returns the ID of the reported player, group or message.</summary>
    private void OnReport(string method, string path, Func<ServiceRequest, JsonNode?> getTarget) => On(method, path, call =>
    {
        if (string.IsNullOrEmpty(GetText(getTarget(call))))
        {
            throw ServiceException.Malformed("The report is about nobody.");
        }

        var report = call.Read<JsonObject>();
        _reports.Set(BackendState.NewId(), report, GetText(report["userId"]) ?? "");
        return Response.Json(new { status = "ok", responseTimestamp = Timestamp });
    });

    private Response GetState(string id)
    {
        var decision = _decisions.Find(id) ?? new Decision();
        return Response.Json(new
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

    private Response ConfirmWarning(string id, string incidentTag)
    {
        var decision = _decisions.Find(id) ?? new Decision();
        var newState = decision.state;
        if (decision.incidentTag == incidentTag)
        {
            newState = decision.state == "WARNED" ? "CLEAR" : decision.state;
            _decisions.Set(id, decision with { state = newState, isInformed = true });
        }

        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = Timestamp,
            incidentTag,
            previousState = decision.state,
            newState,
            decision.expireTimestamp,
        });
    }

    private sealed record Decision(
        string state = "CLEAR", string? incidentTag = null, string? reasonId = null, long? expireTimestamp = null, bool isInformed = false);
}
