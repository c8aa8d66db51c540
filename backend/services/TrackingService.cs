using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Stores the players' events, and encrypts confidential fields. If an event in a batch is sent again, only the number of repetitions is updated.
/// </summary>
internal sealed class TrackingService : OpenGatewayService
{
    private const int RejectedStatus = 400;

    private readonly Records<JsonElement> _events;
    private readonly Records<int> _repetitions;
    private readonly Records<TracedPlayer> _tracedPlayers;
    private readonly Records<JsonObject> _confidentialEvents;
    private readonly TextEncryption _encryption;

    public TrackingService(BackendState world)
        : base(world)
    {
        _events = world.Records<JsonElement>("events");
        _repetitions = world.Records<int>("repeated events");
        _tracedPlayers = world.Records<TracedPlayer>("traced players");
        _confidentialEvents = world.Records<JsonObject>("confidences");
        _encryption = new TextEncryption(world);
        On("POST", "events", SaveBatches);
        On("POST", "logBatch", SaveBatches);
        On("POST", "logMulti", call => SaveEvents(call, call.Read<EventRequest>().Data));
        On("POST", "logMultiCount", call => SaveEvents(call, call.Read<CountRequest>().Logs));
        On("POST", "logEncryptAssociate", SaveConfidentialEvent);
        On("POST", "buildSendKey", CreateSendKey);
        On("POST", "rebuildSendKey", CreateSendKey);
        On("POST", "getAnalyticsFlow", GetAnalyticsFlow);
        On("POST", "getSandboxAndAnalyticsFlow", GetAnalyticsFlow);
        On("POST", "addToAllowplayers", AddTracedPlayers);
        On("POST", "{call}", SaveEvent);
    }

    internal override bool OnlyTakesEvents => true;

    /// <summary>Stores batches of events. The response only lists the batches and events that were refused.</summary>
    private Response SaveBatches(ServiceRequest call)
    {
        var player = SessionOf(call.Request).Owner;
        var request = call.Read<BatchRequest>();
        var rejected = new List<object>();
        foreach (var batch in request.Batches)
        {
            if (World.Faults.Meet(FaultKind.BatchRefused, call.Request, player))
            {
                rejected.Add(new
                {
                    batchUuid = batch.BatchUuid,
                    httpCode = RejectedStatus,
                    errorCode = 1,
                    errorMsg = "This batch is not wanted.",
                });
                continue;
            }

            var isFirstRejected = World.Faults.Meet(FaultKind.EventRefused, call.Request, player);
            if (isFirstRejected && batch.Records is [var first, ..])
            {
                var record = new { index = GetIndex(first), httpCode = RejectedStatus, errorCode = 2, errorMsg = "This event is not wanted." };
                rejected.Add(new { batchUuid = batch.BatchUuid, httpCode = 200, records = new[] { record } });
            }

            foreach (var (position, record) in batch.Records.Index().Skip(isFirstRejected ? 1 : 0))
            {
                var index = GetIndex(record) ?? position;
                SaveBatchEvent($"{batch.BatchUuid}/{index}", record, player);
            }
        }

        return Response.Json(new { batches = request.Batches.Count, batchResults = rejected });
    }

    private void SaveBatchEvent(string id, JsonElement record, string player)
    {
        if (!_events.Add(id, record, player))
        {
            _repetitions.Set(id, _repetitions.Find(id) + 1, player);
        }
    }

    /// <summary>Returns the index that an event has in its batch, or null if the event does not contain one.</summary>
    private static int? GetIndex(JsonElement record)
    {
        if (record.ValueKind != JsonValueKind.Object)
        {
            throw ServiceException.Malformed("There is something in a batch that is no event.");
        }

        if (!record.TryGetProperty("index", out var value))
        {
            return null;
        }

        if (value.ValueKind != JsonValueKind.Number || !value.TryGetInt32(out var index))
        {
            throw ServiceException.Malformed("An event has a place that is no number.");
        }

        return index;
    }

    /// <summary>Stores events that are not part of a batch. Repeated events cannot be recognized, so they are stored again.</summary>
    private Response SaveEvents(ServiceRequest call, List<JsonElement> records)
    {
        var player = SessionOf(call.Request).Owner;
        return Response.Json(records.ConvertAll(record => _events.Add(BackendState.NewId(), record, player)));
    }

    private Response SaveEvent(ServiceRequest call)
    {
        if (!call["call"].StartsWith("log", StringComparison.Ordinal))
        {
            throw ServiceException.Unknown(call["call"]);
        }

        _events.Set(BackendState.NewId(), call.Read<JsonElement>(), SessionOf(call.Request).Owner);
        return Response.Text("true");
    }

    private Response SaveConfidentialEvent(ServiceRequest call)
    {
        var player = SessionOf(call.Request).Owner;
        var record = call.Read<JsonObject>();
        if (record["encryptFields"] is not JsonArray fields)
        {
            throw ServiceException.Malformed("Nothing is named that is to be encrypted.");
        }

        foreach (var field in fields)
        {
            var name = $"{field}";
            record[name] = _encryption.Encrypt($"{record[name]}");
        }

        _confidentialEvents.Set(BackendState.NewId(), record, player);
        return Response.Text("true");
    }

    private Response CreateSendKey(ServiceRequest call)
    {
        _ = SessionOf(call.Request);
        return Response.Text(BackendState.NewId());
    }

    private Response GetAnalyticsFlow(ServiceRequest call)
    {
        _ = SessionOf(call.Request);
        return Response.Json(new { data = new { analyticsFlow = "draft5", isSandbox = false } });
    }

    private Response AddTracedPlayers(ServiceRequest call)
    {
        foreach (var player in call.Read<TraceRequest>().Keys)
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
