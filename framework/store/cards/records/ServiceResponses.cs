using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Quenza.Nexo.IAP;

public class GetConfigResponse
{
    public StripeKey? stripe;

    /// <summary>The localizations for the payment plug-in, which the store passes on unchanged.</summary>
    public JObject? localizations;

    /// <summary>The blocked payment methods, which the store passes on to the payment plug-in unchanged.</summary>
    public List<JObject>? blocked_methods;
}

public class StripeKey
{
    public string? pub_key;
}

public class GetProductsResponse
{
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public List<IapProduct> products = [];
}

public class IapProduct
{
    public JToken? availability;
    public string? currency;
    public string? description;
    public string? display_price;
    public string? display_price_long_form;
    public string? icon_url;
    public string? name;
    public double price_amount;
    public string? product_id;
}

/// <summary>
/// The server's decision on whether a purchase may start. Values that are missing or null in the response keep their defaults.
/// </summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public class InitializePurchaseResponse
{
    public AuthResult auth_result = new();
    public AvailabilityResult availability_result = new();
    public CustomAttributeResult custom_attribute_result = new();
    public LocationResult location_result = new();
    public PlayerData player_data = new();
    public ProductPricing product_pricing = new();
    public string? product_url;
    public ScreenResult screen_result = new();
    public List<Vendor> vendors = [];
    public string? microsoft;
}

public class AuthResult
{
    public bool address_required;
    public bool email_required;
    public string? error = "";
    public bool success = true;
    public bool zip_required;
}

public class AvailabilityResult
{
    public bool success = true;
    public string? error = "";
}

public class CustomAttributeResult
{
    public string? error = "";
    public bool success = true;
}

public class LocationResult
{
    public string? error = "";
    public bool success = true;
}

/// <summary>
/// States whether the player is allowed to buy. If this object is missing from the response, the player is not allowed to buy.
/// </summary>
public class ScreenResult
{
    public string? error = "";
    public bool success;
}

public class PlayerData
{
    public string? receipt_email;
    public List<SavedCard>? saved_cards;
}

public class SavedCard
{
    public string? brand;
    public string? card_number;
    public string? id;
}

/// <summary>A payment method, in the format of the payment plug-in.</summary>
public class Vendor
{
    public JObject? attributes;
    public JObject? metadata;
    public string? name;
    public bool preferred;
    public ProductPricing? product_pricing;
}

public class ProductPricing
{
    public string? product_id;
    public string? currency;
    public string? price;
    public string? tax;
    public string? total;
    public double price_amount;
    public double tax_amount;
    public double total_amount;
    public string? description;
    public double charge_amount;
    public long stripe_amount;
}

public class FailedTransactionResponse
{
    public bool status;
}

public class PurchaseResponse
{
    public bool status;
    public int httpStatusCode;
    public string? transactionId;

    /// <summary>Whether a successful response does not state if the player has paid, for example because a public network sent it.</summary>
    public bool isStatusMissing;
}
