/*
 * Registers operations for reports and decisions in the constructor. A report is checked for a
 * target and then stored as the client sent it; nothing in this class turns reports into
 * decisions. Decisions are looked up by a prefixed ID, and a player or group without a record
 * counts as "CLEAR". A client reads the state, which includes the incident tag, and sends that tag
 * back to confirm. ConfirmWarning is the only method here that writes a decision.
 */
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Stores reports about players, groups and messages, and returns the moderators' decisions.</summary>
/// <remarks>
/// The decisions are stored in the records "moderation/user/ID" and "moderation/group/ID". A warning ends when the player has seen it.
/// </remarks>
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
        // The three report operations differ only in the body field that must hold the target's
        // ID.
        AddReportOperation("POST", "user/report", static request => request.ReadBody<JsonObject>()["reportedUserId"]);
        AddReportOperation("POST", "group/report", static request => request.ReadBody<JsonObject>()["reportedGroupId"]);
        AddReportOperation("POST", "message/report", static request => request.ReadBody<JsonObject>()["reportedMessageId"]);
        AddOperation("POST", "user/get-state", request => GetDecision($"user/{GetRequiredId(request, "userId")}"));
        AddOperation("POST", "group/get-state", request => GetDecision($"group/{GetRequiredId(request, "groupId")}"));
        AddOperation("POST", "user/informed", request =>
            ConfirmWarning($"user/{GetRequiredId(request, "userId")}", GetRequiredId(request, "incidentTag")));
        AddOperation("POST", "group/informed", request =>
            ConfirmWarning($"group/{GetRequiredId(request, "groupId")}", GetRequiredId(request, "incidentTag")));
        AddOperation("POST", "categories/get", _ =>
            Response.Json(new { status = "ok", responseTimestamp = Timestamp, categories = Categories }));
    }

    /// <summary>
    /// Gives null for a missing node, an object, an array or a value that is not a string, so the
    /// number 42 yields null and not "42".
    /// </summary>
    private static string? GetString(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    /// <summary>
    /// Rejects a field that is absent, empty or not a string, so that no lookup runs with an
    /// incomplete key such as "user/".
    /// </summary>
    private static string GetRequiredId(ServiceRequest request, string name)
    {
        var id = GetString(request.ReadBody<JsonObject>()[name]);
        if (string.IsNullOrEmpty(id))
        {
            throw ServiceException.Malformed($"'{name}' is missing.");
        }

        return id;
    }

    /// <summary>Adds an operation that lets players report another player, a group or a message.</summary>
    /// <param name="getTargetId">Returns the ID of the reported player, group or message from the request.</param>
    private void AddReportOperation(string method, string path, Func<ServiceRequest, JsonNode?> getTargetId) =>
        AddOperation(method, path, request =>
    {
        if (string.IsNullOrEmpty(GetString(getTargetId(request))))
        {
            throw ServiceException.Malformed("The report does not name a player, group or message.");
        }

        var report = request.ReadBody<JsonObject>();
        // Each report gets a new ID, so a repeated report is stored again instead of replacing the
        // first. A missing reporter does not cause a rejection; the owner is then an empty string.
        _reports.Set(BackendState.CreateId(), report, GetString(report["userId"]) ?? "");
        return Response.Json(new { status = "ok", responseTimestamp = Timestamp });
    });

    private Response GetDecision(string targetId)
    {
        var decision = _decisions.Find(targetId) ?? new Decision();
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

    /// <summary>
    /// Example: with "WARNED" and the tag "a1" stored, confirming "a1" stores "CLEAR" and returns
    /// "WARNED" as the previous state. Confirming "b2" stores nothing and returns "WARNED" twice.
    /// </summary>
    private Response ConfirmWarning(string targetId, string incidentTag)
    {
        var decision = _decisions.Find(targetId) ?? new Decision();

        // A confirmation that names an earlier incident changes nothing.
        var newState = decision.state;
        // Without a stored decision the tag is null, which never equals the required non-empty
        // tag, so no record is created.
        if (decision.incidentTag == incidentTag)
        {
            newState = decision.state == "WARNED" ? "CLEAR" : decision.state;
            // States other than "WARNED" stay as they are and are only marked as informed. The
            // copy leaves the variable unchanged, so the response can still report the previous
            // state.
            _decisions.Set(targetId, decision with { state = newState, isInformed = true });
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

    /// <summary>
    /// The defaults describe a target without a record. GetDecision takes its JSON field names from
    /// these members, so renaming one changes the response.
    /// </summary>
    private sealed record Decision(
        string state = "CLEAR", string? incidentTag = null, string? reasonId = null, long? expireTimestamp = null, bool isInformed = false);
}
