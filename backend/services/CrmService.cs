/*
 * Handles reward codes, gifts and player data for the studio's games, and signs each successful
 * response with the CRM secret. A code is either redeemed directly, which returns its reward in
 * the response, or claimed as a promotion, which stores a gift for the player. Clients then list
 * pending gifts and confirm the ones they have received by ID. RewardCodes decides whether a code
 * may be used, Gifts keeps the gifts, and attributes and segments are only read here. The order of
 * the values passed to Sign is part of the contract with the client.
 */
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Redeems codes, delivers gifts, and returns the attributes and the target groups (segments) of players.</summary>
/// <remarks>Developers set attributes and segments in the records "attributes/ID" and "segments/ID".</remarks>
internal sealed class CrmService : StudioService
{
    /// <summary>
    /// Gifts from this source are listed only if the request enables them.
    /// </summary>
    private const string BulkGiftSource = "MR_BULK";

    private readonly Gifts _gifts;
    private readonly RewardCodes _rewardCodes;
    private readonly Records<JsonObject> _attributes;
    private readonly Records<string[]> _segments;

    public CrmService(BackendState state)
        : base(state)
    {
        _gifts = new Gifts(state);
        _rewardCodes = new RewardCodes(state);
        _attributes = state.Records<JsonObject>("attributes");
        _segments = state.Records<string[]>("segments");
        AddOperation("POST", "redeem/code", RedeemCode);
        AddOperation("POST", "promo/claim", ClaimPromotion);
        AddOperation("POST", "redeem/gift", ListGifts);
        AddOperation("POST", "redeem/gift/status", ConfirmGifts);
        AddOperation("POST", "user-attributes", GetAttributes);
        AddOperation("POST", "user-segmentation/segments", GetSegments);
    }

    private string Secret => State.GetSecret("crm-secret");

    /// <summary>
    /// Lists the values of one gift in the order in which they are signed. A gift "g1" of 2 "hat"
    /// from source "S" with one payload part "p", 5, "t" gives "g1", "hat", "2", "S", "p", "5",
    /// "t". A gift without a payload gives just the first four.
    /// </summary>
    private static IEnumerable<string> GetSignedValues(Gift gift) =>
    [
        gift.id,
        gift.product,
        $"{gift.amount}",
        gift.sourceType,
        .. (gift.payload ?? []).SelectMany(static part => new[] { part.id, $"{part.amount}", part.target }),
    ];

    private Response RedeemCode(ServiceRequest request)
    {
        // The record is deconstructed by position, so reordering its parameters would silently
        // swap these strings.
        var (userId, appId, platform, codeText) = request.ReadBody<RedeemRequest>();
        if (!_rewardCodes.TryRedeem(codeText, userId, appId, out var code, out var error))
        {
            return CreateErrorResponse(error);
        }

        // The timestamp is read once so that the signed value and the returned value are the same.
        var timestamp = Timestamp;
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(Secret, $"{timestamp}", $"{code.amount}", appId, platform, code.product, codeText),
            code = new { value = codeText, code.amount, code.product, appId, platform, code.sourceType },
        });
    }

    /// <summary>
    /// Uses up the code like RedeemCode, but stores the reward as a gift. The gift's source type
    /// comes from the request, not from the code.
    /// </summary>
    private Response ClaimPromotion(ServiceRequest request)
    {
        var (userId, appId, codeText, sourceType) = request.ReadBody<ClaimRequest>();
        if (!_rewardCodes.TryRedeem(codeText, userId, appId, out var code, out var error))
        {
            return CreateErrorResponse(error);
        }

        var timestamp = Timestamp;
        var gift = _gifts.Add(userId, new Gift(code.product, code.amount, sourceType, code.payload));

        // The flag tells the client which values the signature covers.
        var isPayloadSignature = gift.payload != null;
        // Without a payload, the signature covers the product but not the gift's ID or amount.
        IEnumerable<string> signedValues = isPayloadSignature ? GetSignedValues(gift) : [gift.product];
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(Secret, [$"{timestamp}", .. signedValues]),
            gift,
            isPayloadSignature,
        });
    }

    private Response ListGifts(ServiceRequest request)
    {
        var (userId, sources, includesBulkGifts) = request.ReadBody<GiftRequest>();
        if (!includesBulkGifts)
        {
            // The bulk source is removed even if the request names it. Enabling bulk gifts does
            // not add the source: the request must still list it.
            sources = [.. sources.Except([BulkGiftSource])];
        }

        return CreateGiftResponse(_gifts.FindPending(userId, sources));
    }

    private Response ConfirmGifts(ServiceRequest request)
    {
        var (userId, ids) = request.ReadBody<ConfirmationRequest>();
        return CreateGiftResponse(_gifts.Confirm(userId, ids));
    }

    private Response CreateGiftResponse(List<Gift> gifts)
    {
        var timestamp = Timestamp;

        // The flag tells the client which values the signature covers.
        var isPayloadSignature = gifts.Exists(static gift => gift.payload != null);
        // One gift with a payload is enough to have all gifts signed in full, one after the other.
        // Otherwise only the count is signed: three gifts without payloads give "3", and an empty
        // list gives "0".
        IEnumerable<string> signedValues = isPayloadSignature ? gifts.SelectMany(GetSignedValues) : [$"{gifts.Count}"];
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(Secret, [$"{timestamp}", .. signedValues]),
            gifts,
            isPayloadSignature,
        });
    }

    private Response GetAttributes(ServiceRequest request)
    {
        var timestamp = Timestamp;
        // A player without a record gets an empty object, signed with the count "0".
        var data = _attributes.Find(request.ReadBody<UserRequest>().UserId) ?? [];
        return Response.Json(new { status = "ok", responseTimestamp = timestamp, header = Sign(Secret, $"{timestamp}", $"{data.Count}"), data });
    }

    private Response GetSegments(ServiceRequest request)
    {
        var timestamp = Timestamp;
        // The signature covers the number of segments, not their names, so two segments are signed
        // as "2".
        var userSegments = _segments.Find(request.ReadBody<UserRequest>().UserId) ?? [];
        return Response.Json(
            new { status = "ok", responseTimestamp = timestamp, header = Sign(Secret, $"{timestamp}", $"{userSegments.Length}"), userSegments });
    }

    private sealed record UserRequest(string UserId);

    private sealed record RedeemRequest(string UserId, string AppId, string Platform, string Value);

    private sealed record ClaimRequest(string UserId, string AppId, string Code, string SourceType);

    private sealed record GiftRequest(string UserId, string[] SourceType, bool MarketingBulkGiftEnabled = false);

    private sealed record ConfirmationRequest(string UserId, string[] Ids);
}
