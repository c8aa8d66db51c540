using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores reports about players, groups and messages, and returns the moderators' decisions from the records "moderation/user/ID" and
/// "moderation/group/ID". A warning ends when the player has seen it.
/// </summary>
internal sealed class ModerationService : StudioService
{
    private static readonly Dictionary<string, string> Categories = new()
    {
        ["name"] = "Rude name",
        ["chat"] = "Rude words",
        ["cheat"] = "Cheating",
    };

    private readonly Records<JsonObject> _reports;
    private readonly Records<Decision> _decisions;

    public ModerationService(BackendState state)
        : base(state)
    {
        _reports = state.Records<JsonObject>("reports");
        _decisions = state.Records<Decision>("moderation");
        OnReport("POST", "user/report", static call => call.ReadBody<JsonObject>()["reportedUserId"]);
        OnReport("POST", "group/report", static call => call.ReadBody<JsonObject>()["reportedGroupId"]);
        OnReport("POST", "message/report", static call => call.ReadBody<JsonObject>()["reportedMessageId"]);
        AddOperation("POST", "user/get-state", call => GetState($"user/{GetRequiredId(call, "userId")}"));
        AddOperation("POST", "group/get-state", call => GetState($"group/{GetRequiredId(call, "groupId")}"));
        AddOperation("POST", "user/informed", call => ConfirmWarning($"user/{GetRequiredId(call, "userId")}", GetRequiredId(call, "incidentTag")));
        AddOperation("POST", "group/informed", call => ConfirmWarning($"group/{GetRequiredId(call, "groupId")}", GetRequiredId(call, "incidentTag")));
        AddOperation("POST", "categories/get", _ => Response.Json(new { status = "ok", responseTimestamp = Timestamp, categories = Categories }));
    }

    private static string? GetText(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    private static string GetRequiredId(ServiceRequest call, string name)
    {
        var id = GetText(call.ReadBody<JsonObject>()[name]);
        if (string.IsNullOrEmpty(id))
        {
            throw ServiceException.Malformed($"'{name}' is missing.");
        }

        return id;
    }

    /// <summary>
    /// Adds an operation that stores a report. The target function returns the ID of the reported player, group or message.
    /// </summary>
    private void OnReport(string method, string path, Func<ServiceRequest, JsonNode?> getTarget) => AddOperation(method, path, call =>
    {
        if (string.IsNullOrEmpty(GetText(getTarget(call))))
        {
            throw ServiceException.Malformed("The report does not name a player, group or message.");
        }

        var report = call.ReadBody<JsonObject>();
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
