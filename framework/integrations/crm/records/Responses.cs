using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.CRM;

public abstract class CRMResponse : RestBaseResponse
{
    /// <summary>Returns the text to sign: the response timestamp, the given values and the secret, joined with hyphens.</summary>
    protected string CreateSignatureText(string sharedSecret, params IEnumerable<string?> values) =>
        string.Join('-', [$"{responseTimestamp}", .. values, sharedSecret]);
}

public class RedeemCodeResponse : CRMResponse
{
    public RedeemedCodeData? code;

    public override bool Validate() =>
        base.Validate()
        && code != null
        && !string.IsNullOrEmpty(code.value)
        && !string.IsNullOrEmpty(code.product)
        && !string.IsNullOrEmpty(code.appId)
        && !string.IsNullOrEmpty(code.platform);

    public override string? CreateValidationString(string sharedSecret) =>
        code == null ? null : CreateSignatureText(sharedSecret, $"{code.amount}", code.appId, code.platform, code.product, code.value);
}

public class ClaimPromoCodeResponse : CRMResponse
{
    public RedeemGiftData? gift;

    /// <summary>Whether the signature includes all values of the gift, not only its product.</summary>
    public bool isPayloadSignature;

    public override string? CreateValidationString(string sharedSecret)
    {
        if (gift == null)
        {
            return null;
        }

        return CreateSignatureText(sharedSecret, isPayloadSignature ? gift.SignedValues : [gift.product]);
    }
}

public class RedeemGiftResponse : CRMResponse
{
    public List<RedeemGiftData>? gifts;

    /// <summary>Whether the signature includes all values of the gifts, not only their number.</summary>
    public bool isPayloadSignature;

    public override string? CreateValidationString(string sharedSecret)
    {
        if (gifts == null || gifts.Contains(null!))
        {
            return null;
        }

        return CreateSignatureText(
            sharedSecret, isPayloadSignature ? gifts.SelectMany(static gift => gift.SignedValues) : [$"{gifts.Count}"]);
    }
}

public class GetUserAttributesResponse : CRMResponse
{
    public Dictionary<string, object?>? data;

    public override string CreateValidationString(string sharedSecret) => CreateSignatureText(sharedSecret, $"{data?.Count ?? 0}");
}
