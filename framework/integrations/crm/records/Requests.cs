using Vrelworks.Framework.Core.Network.Rest.Request;

namespace Vrelworks.Framework.Services.CRM;

public abstract class CRMRequest(string? userId) : RestBaseRequest(userId, CRMServiceConsts.SdkVersion, null);

public class RedeemCodeRequest(string? userId, string value) : CRMRequest(userId)
{
    public string value = value;
}

public class ClaimPromoCodeRequest(string? userId, string code, string sourceType, Dictionary<string, object?> payload) : CRMRequest(userId)
{
    public string code = code;
    public string sourceType = sourceType;
    public Dictionary<string, object?> payload = payload;
}

public class RedeemGiftRequest(string? userId, List<string> sourceType, bool marketingBulkGiftEnabled) : CRMRequest(userId)
{
    public List<string> sourceType = sourceType;
    public bool marketingBulkGiftEnabled = marketingBulkGiftEnabled;
}

public class RedeemGiftValidationRequest(string? userId, string[] ids) : CRMRequest(userId)
{
    public string[] ids = ids;
}

public class GetUserAttributesRequest(string? userId, Dictionary<string, object?> payload) : CRMRequest(userId)
{
    public Dictionary<string, object?> payload = payload;
}
