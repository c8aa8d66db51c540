using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores the players' events, and encrypts confidential fields. If a client sends a batch again, only the number of repetitions of its
/// events is updated.
/// </summary>
internal sealed class TrackingService : PublicGatewayService
{
    private const int RejectedStatus = 400;

    private readonly Records<JsonElement> _events;
    private readonly Records<int> _repetitions;
    private readonly Records<TracedPlayer> _tracedPlayers;
    private readonly Records<JsonObject> _confidentialEvents;
    private readonly TextEncryption _encryption;

    public TrackingService(BackendState state)
        : base(state)
    {
        _events = state.Records<JsonElement>("events");
        _repetitions = state.Records<int>("repeated events");
        _tracedPlayers = state.Records<TracedPlayer>("traced players");
        _confidentialEvents = state.Records<JsonObject>("confidences");
        _encryption = new TextEncryption(state);
        AddOperation("POST", "events", SaveBatches);
        AddOperation("POST", "logBatch", SaveBatches);
        AddOperation("POST", "logMulti", request => SaveEvents(request, request.ReadBody<EventRequest>().Data));
        AddOperation("POST", "logMultiCount", request => SaveEvents(request, request.ReadBody<CountRequest>().Logs));
        AddOperation("POST", "logEncryptAssociate", SaveConfidentialEvent);
        AddOperation("POST", "buildSendKey", CreateSendKey);
        AddOperation("POST", "rebuildSendKey", CreateSendKey);
        AddOperation("POST", "getAnalyticsFlow", GetAnalyticsFlow);
        AddOperation("POST", "getSandboxAndAnalyticsFlow", GetAnalyticsFlow);
        AddOperation("POST", "addToAllowplayers", AddTracedPlayers);
        AddOperation("POST", "{call}", SaveEvent);
    }

    internal override bool ReceivesOnlyEvents => true;

    /// <summary>Stores batches of events. The response lists only the batches and events that were rejected.</summary>
    private Response SaveBatches(ServiceRequest request)
    {
        var playerId = GetSession(request.HttpRequest).Owner;
        var body = request.ReadBody<BatchRequest>();
        var rejections = new List<object>();
        foreach (var batch in body.Batches)
        {
            if (State.Faults.TryTrigger(FaultKind.BatchRefused, request.HttpRequest, playerId))
            {
                rejections.Add(new
                {
                    batchUuid = batch.BatchUuid,
                    httpCode = RejectedStatus,
                    errorCode = 1,
                    errorMsg = "The batch was rejected.",
                });
                continue;
            }

            var isFirstEventRejected = State.Faults.TryTrigger(FaultKind.EventRefused, request.HttpRequest, playerId);
            if (isFirstEventRejected && batch.Records is [var firstEvent, ..])
            {
                rejections.Add(CreateEventRejection(batch, firstEvent));
            }

            var rejectedCount = isFirstEventRejected ? 1 : 0;
            foreach (var (position, record) in batch.Records.Index().Skip(rejectedCount))
            {
                var index = FindEventIndex(record) ?? position;
                SaveBatchEvent($"{batch.BatchUuid}/{index}", record, GetOwner(record, senderId: playerId));
            }
        }

        return Response.Json(new { batches = body.Batches.Count, batchResults = rejections });
    }

    /// <summary>Creates the part of a response that reports one rejected event in a batch whose other events were accepted.</summary>
    private static object CreateEventRejection(Batch batch, JsonElement rejectedEvent)
    {
        var rejection = new
        {
            index = FindEventIndex(rejectedEvent),
            httpCode = RejectedStatus,
            errorCode = 2,
            errorMsg = "The event was rejected.",
        };
        return new { batchUuid = batch.BatchUuid, httpCode = 200, records = new[] { rejection } };
    }

    /// <summary>
    /// Returns the player to whom an event belongs. If they have signed out since, the event is sent with the session of the next player.
    /// </summary>
    /// <remarks>An event of an unknown player, such as one who has deleted their data, belongs to the sender.</remarks>
    private string GetOwner(JsonElement record, string senderId)
    {
        var playerId = record.TryGetProperty("playerId", out var value) ? $"{value}" : senderId;
        return playerId == senderId || State.Sessions.HasAny(playerId) ? playerId : senderId;
    }

    private void SaveBatchEvent(string id, JsonElement record, string playerId)
    {
        if (!_events.TryAdd(id, record, playerId))
        {
            _repetitions.Set(id, _repetitions.Find(id) + 1, playerId);
        }
    }

    /// <summary>
    /// Returns the value of an event's field "index", or null if the field is missing. Throws an error if it is not a number.
    /// </summary>
    private static int? FindEventIndex(JsonElement record)
    {
        if (record.ValueKind != JsonValueKind.Object)
        {
            throw ServiceException.Malformed("A batch contains an item that is not an event.");
        }

        if (!record.TryGetProperty("index", out var value))
        {
            return null;
        }

        if (value.ValueKind != JsonValueKind.Number || !value.TryGetInt32(out var index))
        {
            throw ServiceException.Malformed("The index of an event is not a number.");
        }

        return index;
    }

    /// <summary>Stores events that are not part of a batch. Repeated events cannot be recognised, so they are stored again.</summary>
    private Response SaveEvents(ServiceRequest request, List<JsonElement> records)
    {
        var playerId = GetSession(request.HttpRequest).Owner;
        return Response.Json(records.ConvertAll(record => _events.TryAdd(BackendState.CreateId(), record, playerId)));
    }

    private Response SaveEvent(ServiceRequest request)
    {
        if (!request["call"].StartsWith("log", StringComparison.Ordinal))
        {
            throw ServiceException.NotFound(request["call"]);
        }

        _events.Set(BackendState.CreateId(), request.ReadBody<JsonElement>(), GetSession(request.HttpRequest).Owner);
        return Response.Text("true");
    }

    private Response SaveConfidentialEvent(ServiceRequest request)
    {
        var playerId = GetSession(request.HttpRequest).Owner;
        var record = request.ReadBody<JsonObject>();
        if (record["encryptFields"] is not JsonArray fields)
        {
            throw ServiceException.Malformed("The request does not name the fields to encrypt.");
        }

        foreach (var field in fields)
        {
            var name = $"{field}";
            record[name] = _encryption.Encrypt($"{record[name]}");
        }

        _confidentialEvents.Set(BackendState.CreateId(), record, playerId);
        return Response.Text("true");
    }

    private Response CreateSendKey(ServiceRequest request)
    {
        RequireSession(request.HttpRequest);
        return Response.Text(BackendState.CreateId());
    }

    private Response GetAnalyticsFlow(ServiceRequest request)
    {
        RequireSession(request.HttpRequest);
        return Response.Json(new { data = new { analyticsFlow = "draft5", isSandbox = false } });
    }

    private Response AddTracedPlayers(ServiceRequest request)
    {
        foreach (var player in request.ReadBody<TraceRequest>().Keys)
        {
            _tracedPlayers.Set($"{player.Qid}/{player.Gid}", player, player.Qid);
        }

        return Response.Json(new { });
    }

    private sealed record BatchRequest(List<Batch> Batches);

    private sealed record Batch(string BatchUuid, List<JsonElement> Records);

    private sealed record EventRequest(List<JsonElement> Data);

    private sealed record CountRequest(List<JsonElement> Logs);

    private sealed record TraceRequest(List<TracedPlayer> Keys);

    private sealed record TracedPlayer(string Qid, string Gid);
}
