using Newtonsoft.Json.Linq;

namespace Quenza.Nexo.IAP;

/// <summary>The purchase data that the payment plug-in needs.</summary>
public class StripeLibraryPurchaseRequest
{
    public List<Vendor>? vendors = [];
    public RequestData? request = new();
    public ProductData? product = new();
    public UserData? user = new(null, "en_US", "USA");
    public HttpData? http = new();
    public JObject? localizations;
    public List<JObject>? blocked_methods;
}

public class RequestData
{
    public string? id;
}

public class ProductData
{
    public string? name;
    public string? id;
    public string? description;
}

/// <summary>The player and their saved cards.</summary>
public class UserData(PlayerData? playerData, string? locale, string? country)
{
    public List<SavedCardStripe> savedCards =
    [
        .. (playerData?.saved_cards ?? []).Where(static card => card != null).Select(
            static card => new SavedCardStripe { brand = card.brand, cardNumber = card.card_number, id = card.id }),
    ];

    public string? email = playerData?.receipt_email;
    public string? localeCode = locale;
    public string? country = country;
}

public class SavedCardStripe
{
    public string? brand;
    public string? cardNumber;
    public string? id;
}

/// <summary>The URL, headers and body of the request that the payment plug-in sends to complete a purchase on its own.</summary>
public class HttpData
{
    public string? url = IapService.PURCHASES_ENDPOINT;
    public HttpDataHeaders? headers = new();
    public HttpDataBody? body = new();
}

public class HttpDataHeaders
{
    public string? token;
    public int? snid;
    public string? appId;
}

public class HttpDataBody
{
    public int client_id;
    public DeviceInfo? device = new();
}
