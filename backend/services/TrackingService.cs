using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Takes what players do and tell. An event is kept once however often it is sent, by its batch and its place there; how often it came again
/// is counted apart. What a record names as confidential is kept encrypted.
/// </summary>
internal sealed class TrackingService : OpenGatewayService
{
    private const int Unwanted = 400;

    private readonly Records<JsonElement> _events;
    private readonly Records<int> _repeated;
    private readonly Records<Traced> _traced;
    private readonly Records<JsonObject> _confidences;
    private readonly Safe _safe;

    public TrackingService(World world)
        : base(world)
    {
        _events = world.Records<JsonElement>("events");
        _repeated = world.Records<int>("repeated events");
        _traced = world.Records<Traced>("traced players");
        _confidences = world.Records<JsonObject>("confidences");
        _safe = new Safe(world);
        On("POST", "events", TakeBatches);
        On("POST", "logBatch", TakeBatches);
        On("POST", "logMulti", call => TakeCalls(call, call.Read<Calls>().Data));
        On("POST", "logMultiCount", call => TakeCalls(call, call.Read<Counts>().Logs));
        On("POST", "logEncryptAssociate", TakeConfidence);
        On("POST", "buildSendKey", MakeKey);
        On("POST", "rebuildSendKey", MakeKey);
        On("POST", "getAnalyticsFlow", TellFlow);
        On("POST", "getSandboxAndAnalyticsFlow", TellFlow);
        On("POST", "addToAllowplayers", Trace);
        On("POST", "{call}", TakeCall);
    }

    internal override bool OnlyTakesEvents => true;

    /// <summary>Says nothing of what is well.</summary>
    private Answer TakeBatches(Call call)
    {
        var (player, delivery) = (SessionOf(call.Request).Owner, call.Read<Delivery>());
        var refused = new List<object>();
        foreach (var batch in delivery.Batches)
        {
            if (World.Faults.Meet(FaultKind.BatchRefused, call.Request, player))
            {
                refused.Add(new { batchUuid = batch.BatchUuid, httpCode = Unwanted, errorCode = 1, errorMsg = "This batch is not wanted." });
                continue;
            }

            var isFirstRefused = World.Faults.Meet(FaultKind.EventRefused, call.Request, player);
            if (isFirstRefused && batch.Records is [var first, ..])
            {
                var record = new { index = PlaceOf(first), httpCode = Unwanted, errorCode = 2, errorMsg = "This event is not wanted." };
                refused.Add(new { batchUuid = batch.BatchUuid, httpCode = 200, records = new[] { record } });
            }

            foreach (var (place, record) in batch.Records.Index().Skip(isFirstRefused ? 1 : 0))
            {
                Keep($"{batch.BatchUuid}/{PlaceOf(record) ?? place}", record, player);
            }
        }

        return Answer.Json(new { batches = delivery.Batches.Count, batchResults = refused });
    }

    private void Keep(string id, JsonElement record, string player)
    {
        if (!_events.Add(id, record, player))
        {
            _repeated.Set(id, _repeated.Find(id) + 1, player);
        }
    }

    /// <summary>What an event says about its place in the batch, if it says anything.</summary>
    private static int? PlaceOf(JsonElement record)
    {
        if (record.ValueKind != JsonValueKind.Object)
        {
            throw Refusal.Malformed("There is something in a batch that is no event.");
        }

        if (!record.TryGetProperty("index", out var index))
        {
            return null;
        }

        return index.ValueKind == JsonValueKind.Number && index.TryGetInt32(out var place)
            ? place
            : throw Refusal.Malformed("An event has a place that is no number.");
    }

    /// <summary>Takes calls that name no batch, so that a repetition cannot be told from a new one.</summary>
    private Answer TakeCalls(Call call, List<JsonElement> records)
    {
        var player = SessionOf(call.Request).Owner;
        return Answer.Json(records.ConvertAll(record => _events.Add(World.NewId(), record, player)));
    }

    private Answer TakeCall(Call call)
    {
        if (!call["call"].StartsWith("log", StringComparison.Ordinal))
        {
            throw Refusal.Unknown(call["call"]);
        }

        _events.Set(World.NewId(), call.Read<JsonElement>(), SessionOf(call.Request).Owner);
        return Answer.Text("true");
    }

    private Answer TakeConfidence(Call call)
    {
        var (player, record) = (SessionOf(call.Request).Owner, call.Read<JsonObject>());
        foreach (var name in record["encryptFields"] as JsonArray ?? throw Refusal.Malformed("Nothing is named that is to be encrypted."))
        {
            record[$"{name}"] = _safe.Lock($"{record[$"{name}"]}");
        }

        _confidences.Set(World.NewId(), record, player);
        return Answer.Text("true");
    }

    private Answer MakeKey(Call call)
    {
        _ = SessionOf(call.Request);
        return Answer.Text(World.NewId());
    }

    private Answer TellFlow(Call call)
    {
        _ = SessionOf(call.Request);
        return Answer.Json(new { data = new { analyticsFlow = "draft5", isSandbox = false } });
    }

    private Answer Trace(Call call)
    {
        foreach (var player in call.Read<Wish>().Keys)
        {
            _traced.Set($"{player.Qid}/{player.Gid}", player, player.Qid);
        }

        return Answer.Json(new { });
    }

    private sealed record Delivery(List<Batch> Batches);

    private sealed record Batch(string BatchUuid, List<JsonElement> Records);

    private sealed record Calls(List<JsonElement> Data);

    private sealed record Counts(List<JsonElement> Logs);

    private sealed record Wish(List<Traced> Keys);

    private sealed record Traced(string Qid, string Gid);
}
