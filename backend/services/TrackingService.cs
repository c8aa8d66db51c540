using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Takes what players do and tell. An event is kept once however often it is sent, by its batch and its place there; what a record names as
/// confidential is kept encrypted.
/// </summary>
internal sealed class TrackingService : OpenGatewayService
{
    private readonly Records<JsonObject> _events;
    private readonly Records<JsonObject> _confidences;
    private readonly Safe _safe;

    public TrackingService(World world)
        : base(world)
    {
        _events = world.Records<JsonObject>("events");
        _confidences = world.Records<JsonObject>("confidences");
        _safe = new Safe(world);
        On("POST", "events", TakeEvents);
        On("POST", "logEncryptAssociate", TakeConfidence);
    }

    private Answer TakeEvents(Call call)
    {
        var (player, delivery) = (SessionOf(call.Request).Owner, call.Read<Delivery>());
        foreach (var batch in delivery.Batches)
        {
            foreach (var record in batch.Records)
            {
                _events.Add($"{batch.BatchUuid}/{record["index"]}", (JsonObject)record.DeepClone(), player);
            }
        }

        return Answer.Json(new { batches = delivery.Batches.Count, batchResults = Array.Empty<object>() });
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

    private sealed record Delivery(List<Batch> Batches);

    private sealed record Batch(string BatchUuid, List<JsonObject> Records);
}
