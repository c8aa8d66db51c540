using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>The receipt of a purchase. The payload is a JSON string that contains another JSON string.</summary>
public class ReceiptObject : SerializableBaseObject
{
    public string? Store { get; set; }

    public string? TransactionId { get; set; }

    /// <summary>The store's own part of the receipt.</summary>
    public string? Payload { get; set; }

    [JsonIgnore]
    public AndroidReceiptPayloadObject? androidReceipt { get; set; }
}

public class AndroidReceiptPayloadObject : SerializableBaseObject
{
    public string? Json { get; set; }

    public string? Signature { get; set; }

    [JsonIgnore]
    public AndroidReceiptJsonObject? jsonObject { get; set; }
}

public class AndroidReceiptJsonObject : SerializableBaseObject
{
    public string? purchaseToken { get; set; }

    public string? orderId { get; set; }
}
