using Newtonsoft.Json.Linq;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>The ways in which the player can be notified of a gift.</summary>
public enum RedeemNotifyType
{
    Auto = 0,
    Manual = 1,
}

/// <summary>The contents of a redeemed code.</summary>
public class RedeemedCodeData
{
    /// <summary>The redeemed code.</summary>
    public string? value;
    public int amount;
    public string? product;
    public string? appId;
    public string? platform;
    public string? sourceType;
    public string? messageId;
}

/// <summary>A gift for the player.</summary>
public class RedeemGiftData
{
    public string? id;
    public int amount;
    public string? product;

    /// <summary>The status of the gift, which is a value of <see cref="CRMServiceConsts.Api.RedeemGiftStatus"/>.</summary>
    public string? status;
    public RedeemNotifyType redeemNotifType;

    /// <summary>The items of the gift. If null or empty, the gift is <see cref="amount"/> units of <see cref="product"/>.</summary>
    public CRMRedeemPayloadData[]? payload;
    public string? sourceType;
    public string? messageId;
    public string? extraPayload;

    /// <summary>The values of the gift and its items, in the order in which they are signed.</summary>
    internal IEnumerable<string?> SignedValues =>
    [
        id,
        product,
        $"{amount}",
        sourceType,
        .. (payload ?? []).SelectMany(static item => new[] { item.id, $"{item.amount}", item.target }),
    ];
}

public struct CRMRedeemPayloadData
{
    public string? id;
    public int amount;
    public string? target;
    public JObject? metadata;

    public override readonly string ToString() => $"id: {id}, amount: {amount}, target: {target}";
}
