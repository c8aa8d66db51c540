using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Takes codes, hands out gifts, and tells what the studio knows of a player: his attributes and the segments he belongs to, in the records
/// "attributes/ID" and "segments/ID".
/// </summary>
internal sealed class CrmService : StudioService
{
    private readonly Gifts _gifts;
    private readonly Codes _codes;
    private readonly Records<JsonObject> _attributes;
    private readonly Records<string[]> _segments;

    public CrmService(World world)
        : base(world)
    {
        (_gifts, _codes) = (new Gifts(world), new Codes(world));
        (_attributes, _segments) = (world.Records<JsonObject>("attributes"), world.Records<string[]>("segments"));
        On("POST", "redeem/code", Redeem);
        On("POST", "promo/claim", Claim);
        On("POST", "redeem/gift", Collect);
        On("POST", "redeem/gift/status", Confirm);
        On("POST", "user-attributes", TellAttributes);
        On("POST", "user-segmentation/segments", TellSegments);
    }

    private string Secret => World.Secret("crm-secret");

    private static IEnumerable<string> Signed(Gift gift) =>
        [gift.id, gift.product, $"{gift.amount}", gift.sourceType, .. (gift.payload ?? []).SelectMany(static part => new[] { part.id, $"{part.amount}", part.target })];

    private Answer Redeem(Call call)
    {
        var (userId, appId, platform, value) = call.Read<Redeeming>();
        if (_codes.Take(value, userId, appId, out var code) is { } refusal)
        {
            return Refuse(refusal);
        }

        var time = Timestamp;
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, $"{time}", $"{code!.amount}", appId, platform, code.product, value),
            code = new { value, code.amount, code.product, appId, platform, code.sourceType },
        });
    }

    private Answer Claim(Call call)
    {
        var (userId, appId, value, sourceType) = call.Read<Claiming>();
        if (_codes.Take(value, userId, appId, out var code) is { } refusal)
        {
            return Refuse(refusal);
        }

        var (time, gift) = (Timestamp, _gifts.Give(userId, new Gift(code!.product, code.amount, sourceType, code.payload)));
        var isPayloadSignature = gift.payload != null;
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, [$"{time}", .. isPayloadSignature ? Signed(gift) : [gift.product]]),
            gift,
            isPayloadSignature,
        });
    }

    private Answer Collect(Call call)
    {
        var (userId, sources, hasBulk) = call.Read<Collecting>();
        return Show(_gifts.WaitingFor(userId, hasBulk ? sources : [.. sources.Except(["MR_BULK"])]));
    }

    private Answer Confirm(Call call)
    {
        var (userId, ids) = call.Read<Confirming>();
        return Show(_gifts.Confirm(userId, ids));
    }

    private Answer Show(List<Gift> gifts)
    {
        var (time, isPayloadSignature) = (Timestamp, gifts.Exists(static gift => gift.payload != null));
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, [$"{time}", .. isPayloadSignature ? gifts.SelectMany(Signed) : [$"{gifts.Count}"]]),
            gifts,
            isPayloadSignature,
        });
    }

    private Answer TellAttributes(Call call)
    {
        var (time, data) = (Timestamp, _attributes.Find(call.Read<Asking>().UserId) ?? []);
        return Answer.Json(new { status = "ok", responseTimestamp = time, header = Sign(Secret, $"{time}", $"{data.Count}"), data });
    }

    private Answer TellSegments(Call call)
    {
        var (time, userSegments) = (Timestamp, _segments.Find(call.Read<Asking>().UserId) ?? []);
        return Answer.Json(
            new { status = "ok", responseTimestamp = time, header = Sign(Secret, $"{time}", $"{userSegments.Length}"), userSegments });
    }

    private sealed record Asking(string UserId);

    private sealed record Redeeming(string UserId, string AppId, string Platform, string Value);

    private sealed record Claiming(string UserId, string AppId, string Code, string SourceType);

    private sealed record Collecting(string UserId, string[] SourceType, bool MarketingBulkGiftEnabled = false);

    private sealed record Confirming(string UserId, string[] Ids);
}
