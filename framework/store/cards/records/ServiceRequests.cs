using Newtonsoft.Json.Linq;

namespace Quenza.Nexo.IAP;

public class GetProductsRequest
{
    public string? currency;
    public string? locale;
    public string? country_of_purchase;
    public DeviceInfo? device = new();
    public List<string>? product_ids;
    public string? game_sku = "DIRECT_PAY_ANDROID";
}

public class InitializePurchaseRequest
{
    public string? store = "direct_pay_android";
    public string? product_id;
    public string? request_id;
    public string? request_date;
    public JObject? custom_attributes = [];
    public int client_id;
    public List<string>? vendors = ["STRIPE", "FREE"];
    public string? localized_currency = "USD";
    public string? locale = "en_US";
    public string? country_of_purchase = "USA";
}

/// <summary>Requests a payment. The server charges each request ID only once, even if the request is repeated.</summary>
public class PurchaseRequest
{
    public DeviceInfo? device = new();
    public string? product_id;
    public string? request_id;
    public int client_id;

    /// <summary>Whether the server saves a new card for later purchases.</summary>
    public bool save_card;

    public string? vendor;

    /// <summary>The ID of a saved card, or null if the player uses a new payment method.</summary>
    public string? card_to_charge;

    /// <summary>The ID of a new payment method, or null if the player uses a saved card.</summary>
    public string? payment_source_id;

    public string? payment_intent_id;
    public string? receipt_email;
    public JObject? metadata;
}

public class FailedTransactionRequest
{
    public DeviceInfo? device = new();
    public string? error_code;
    public string? error_message;
    public string? product_id;
    public string? request_id;
}

public class TrackEventRequest
{
    public int clientId;
    public long? playerId;
    public List<TrackBatch>? batches;
}

public class TrackBatch
{
    public List<JObject>? records;
    public string? batchUuid;
}
