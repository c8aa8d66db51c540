using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Redeems codes, delivers gifts, and returns the attributes and segments of a player. Developers set these in the records "attributes/ID" and
/// "segments/ID".
/// </summary>
internal sealed class CrmService : StudioService
{
    private readonly Gifts _gifts;
    private readonly Codes _codes;
    private readonly Records<JsonObject> _attributes;
    private readonly Records<string[]> _segments;

    public CrmService(BackendState world)
        : base(world)
    {
        _gifts = new Gifts(world);
        _codes = new Codes(world);
        _attributes = world.Records<JsonObject>("attributes");
        _segments = world.Records<string[]>("segments");
        On("POST", "redeem/code", RedeemCode);
        On("POST", "promo/claim", ClaimPromotion);
        On("POST", "redeem/gift", ListGifts);
        On("POST", "redeem/gift/status", ConfirmGifts);
        On("POST", "user-attributes", GetAttributes);
        On("POST", "user-segmentation/segments", GetSegments);
    }

    private string Secret => World.Secret("crm-secret");

    private static IEnumerable<string> GetSignedValues(Gift gift) =>
    [
        gift.id,
        gift.product,
        $"{gift.amount}",
        gift.sourceType,
        .. (gift.payload ?? []).SelectMany(static part => new[] { part.id, $"{part.amount}", part.target }),
    ];

    private Response RedeemCode(ServiceRequest call)
    {
        var (userId, appId, platform, value) = call.Read<RedeemRequest>();
        if (_codes.Take(value, userId, appId, out var code) is { } refusal)
        {
            return Refuse(refusal);
        }

        var time = Timestamp;
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, $"{time}", $"{code!.amount}", appId, platform, code.product, value),
            code = new { value, code.amount, code.product, appId, platform, code.sourceType },
        });
    }

    private Response ClaimPromotion(ServiceRequest call)
    {
        var (userId, appId, value, sourceType) = call.Read<ClaimRequest>();
        if (_codes.Take(value, userId, appId, out var code) is { } refusal)
        {
            return Refuse(refusal);
        }

        var time = Timestamp;
        var gift = _gifts.Give(userId, new Gift(code!.product, code.amount, sourceType, code.payload));
        var isPayloadSignature = gift.payload != null;
        IEnumerable<string> signedValues = isPayloadSignature ? GetSignedValues(gift) : [gift.product];
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, [$"{time}", .. signedValues]),
            gift,
            isPayloadSignature,
        });
    }

    private Response ListGifts(ServiceRequest call)
    {
        var (userId, sources, includesBulkGifts) = call.Read<GiftRequest>();
        if (!includesBulkGifts)
        {
            sources = [.. sources.Except(["MR_BULK"])];
        }

        return CreateGiftResponse(_gifts.WaitingFor(userId, sources));
    }

    private Response ConfirmGifts(ServiceRequest call)
    {
        var (userId, ids) = call.Read<ConfirmationRequest>();
        return CreateGiftResponse(_gifts.Confirm(userId, ids));
    }

    private Response CreateGiftResponse(List<Gift> gifts)
    {
        var time = Timestamp;
        var isPayloadSignature = gifts.Exists(static gift => gift.payload != null);
        IEnumerable<string> signedValues = isPayloadSignature ? gifts.SelectMany(GetSignedValues) : [$"{gifts.Count}"];
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(Secret, [$"{time}", .. signedValues]),
            gifts,
            isPayloadSignature,
        });
    }

    private Response GetAttributes(ServiceRequest call)
    {
        var time = Timestamp;
        var data = _attributes.Find(call.Read<UserRequest>().UserId) ?? [];
        return Response.Json(new { status = "ok", responseTimestamp = time, header = Sign(Secret, $"{time}", $"{data.Count}"), data });
    }

    private Response GetSegments(ServiceRequest call)
    {
        var time = Timestamp;
        var userSegments = _segments.Find(call.Read<UserRequest>().UserId) ?? [];
        return Response.Json(
            new { status = "ok", responseTimestamp = time, header = Sign(Secret, $"{time}", $"{userSegments.Length}"), userSegments });
    }

    private sealed record UserRequest(string UserId);

    private sealed record RedeemRequest(string UserId, string AppId, string Platform, string Value);

    private sealed record ClaimRequest(string UserId, string AppId, string Code, string SourceType);

    private sealed record GiftRequest(string UserId, string[] SourceType, bool MarketingBulkGiftEnabled = false);

    private sealed record ConfirmationRequest(string UserId, string[] Ids);
}
