using System.Globalization;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Takes card payments for the products in the studio's catalogue, and charges each request ID only once.</summary>
/// <remarks>
/// Developers can block all purchases with the record "card gate/here". It contains the reason, for example {"Screen":"maintenance"}.
/// </remarks>
internal sealed class CardPaymentService : GatewayService
{
    private const string StoreKey = "DIRECT_PAY_ANDROID";
    private const string FreeVendor = "FREE";
    private const string WalletVendor = "GOOGLE_WALLET_STRIPE";

    /// <summary>The digits of the test card that is always declined.</summary>
    private const string DeclinedCardDigits = "0341";

    private readonly People _people;
    private readonly Catalogue _catalogue;
    private readonly Records<PurchaseRestrictions> _restrictions;
    private readonly Records<StartedPayment> _startedPayments;
    private readonly Records<Payment> _payments;
    private readonly Records<JsonObject> _failures;
    private readonly Records<PaymentProfile> _profiles;

    public CardPaymentService(BackendState state)
        : base(state)
    {
        _people = new People(state);
        _catalogue = new Catalogue(state);
        _restrictions = state.Records<PurchaseRestrictions>("card gate");
        _startedPayments = state.Records<StartedPayment>("begun card payments");
        _payments = state.Records<Payment>("card payments");
        _failures = state.Records<JsonObject>("failed card payments");
        _profiles = state.Records<PaymentProfile>("purses");
        AddOperation("GET", "config", static _ => Response.Json(new
        {
            stripe = new { pub_key = "pk_practice_farm" },
            localizations = new { },
            blocked_methods = Array.Empty<object>(),
        }));
        AddOperation("POST", "products", ListProducts);
        AddOperation("POST", "transactions/initialize", StartPayment);
        AddOperation("POST", "purchases", Pay);
        AddOperation("POST", "failed_transactions", SaveFailure);
    }

    public override string? FindPlayerId(Request request)
    {
        try
        {
            return GetPayerId(request);
        }
        catch (ServiceException)
        {
            // The request does not identify the player who pays.
            return null;
        }
    }

    protected override void AuthorizeRequest(Request request) => GetPayerId(request);

    /// <summary>Returns the ID of the player who pays.</summary>
    /// <remarks>
    /// The request must contain a session token of the publisher, or an access token of a simulated social network together with a network
    /// ID and a known app ID.
    /// </remarks>
    private string GetPayerId(Request request)
    {
        var token = request.GetHeader("Authorization");
        if (token?.StartsWith("JWT.", StringComparison.OrdinalIgnoreCase) == true)
        {
            return GetSession(request).Owner;
        }

        var hasNetworkId = int.TryParse(request.GetHeader("Network-Id"), out _);
        var isAppKnown = State.IsKnownApp(request.GetHeader("App-Id"));
        if (!hasNetworkId || !isAppKnown || _people.FindTokenInfo(token ?? "") is not { } tokenInfo)
        {
            throw ServiceException.AccessDenied("zav.auth.malformedauth", "The request does not identify the player who pays.");
        }

        return $"{tokenInfo.Network}/{tokenInfo.Person}";
    }

    private Response ListProducts(ServiceRequest request)
    {
        var body = request.ReadBody<ProductRequest>();
        return Response.Json(new
        {
            products = body.ProductIds.Select(FindProduct).OfType<Product>().Select(product => new
            {
                product_id = product.Id,
                name = product.Name,
                description = product.Description,
                currency = body.Currency,
                price_amount = product.Price,
                display_price = FormatPrice(product.Price, body.Currency, body.Locale),
            }),
        });
    }

    private Response StartPayment(ServiceRequest request)
    {
        var body = request.ReadBody<StartRequest>();
        var payerId = GetPayerId(request.HttpRequest);
        var restrictions = _restrictions.Find(BackendState.GlobalRecordId) ?? new PurchaseRestrictions();
        var product = FindProduct(body.ProductId);

        // Each restriction is the reason why its check blocks the purchase, or null.
        var availabilityError = product == null ? $"'{body.ProductId}' is not sold" : restrictions.Availability;
        var isAllowed = availabilityError == null && restrictions is { Screen: null, Authorization: null };
        if (isAllowed)
        {
            _startedPayments.Set(body.RequestId, new StartedPayment(body.ProductId, payerId), payerId);
        }

        var pricing = product == null ? null : CreatePricing(product, body);
        return Response.Json(new
        {
            auth_result = CreateCheckResult(restrictions.Authorization),
            availability_result = CreateCheckResult(availabilityError),
            screen_result = CreateCheckResult(restrictions.Screen),
            player_data = DescribePaymentProfile(payerId),
            product_pricing = pricing,
            vendors = DescribeVendors(body.Vendors, isFree: product?.Price == 0, pricing),
        });
    }

    private object DescribePaymentProfile(string payerId)
    {
        var profile = GetProfile(payerId);
        return new
        {
            receipt_email = profile.Email,
            saved_cards = profile.Cards.Select(static card => new { brand = card.Brand, card_number = card.Digits, id = card.Id }),
        };
    }

    /// <summary>
    /// Describes the payment vendors that the player can use for a product, starting with the preferred one. Free products are only offered
    /// by the vendor <see cref="FreeVendor"/>.
    /// </summary>
    private static IEnumerable<object> DescribeVendors(List<string> vendors, bool isFree, object? pricing) =>
        vendors.Where(name => (name == FreeVendor) == isFree).Select((name, index) => new
        {
            name,
            preferred = index == 0,
            product_pricing = pricing,
            attributes = new { },
            metadata = new { },
        });

    private Response Pay(ServiceRequest request)
    {
        var body = request.ReadBody<PaymentRequest>();
        var payerId = GetPayerId(request.HttpRequest);

        // A repeated request confirms the existing payment instead of charging the player again.
        if (_payments.Find(body.RequestId) is { } existingPayment)
        {
            if (existingPayment.Payer != payerId)
            {
                throw ServiceException.AccessDenied("payment.foreign", "The payment belongs to another player.");
            }

            return CreateConfirmationResponse(existingPayment);
        }

        var isStarted = _startedPayments.Find(body.RequestId) == new StartedPayment(body.ProductId, payerId);
        if (!isStarted || FindProduct(body.ProductId) is not { } product)
        {
            throw new ServiceException(
                400, "payment.unknown", ServiceException.InvalidRequestCode, "The payment was not started, or the product is not sold.");
        }

        var card = FindOrCreateCard(body, payerId);
        var isPaidFromWallet = body.Vendor == WalletVendor && !string.IsNullOrEmpty(body.PaymentIntentId);
        var isFree = product.Price == 0;
        var hasPaymentMethod = isFree ? body.Vendor == FreeVendor : card != null || isPaidFromWallet;
        if (!hasPaymentMethod)
        {
            throw new ServiceException(
                402, "payment.missing", ServiceException.InvalidRequestCode, "The request has no valid payment method.");
        }

        if (card?.Digits == DeclinedCardDigits)
        {
            throw new ServiceException(402, "payment.declined", ServiceException.InvalidRequestCode, "The card was declined.");
        }

        var payment = new Payment(BackendState.CreateId(), body.ProductId, payerId, product.Price, card?.Digits, State.Now);
        _payments.Set(body.RequestId, payment, payerId);
        SavePaymentDetails(payerId, body.ReceiptEmail, body.SaveCard ? card : null);
        return CreateConfirmationResponse(payment);
    }

    private PaymentProfile GetProfile(string payerId) => _profiles.Find(payerId) ?? new PaymentProfile(null, []);

    /// <summary>Saves the e-mail address and the card for later purchases. A null argument keeps the existing value.</summary>
    private void SavePaymentDetails(string payerId, string? email, Card? card)
    {
        var profile = GetProfile(payerId);
        var cards = profile.Cards;
        if (card != null)
        {
            cards = [.. cards.Where(saved => saved.Digits != card.Digits), card];
        }

        _profiles.Set(payerId, new PaymentProfile(email ?? profile.Email, cards), owner: payerId);
    }

    private Response SaveFailure(ServiceRequest request)
    {
        _failures.Set(BackendState.CreateId(), request.ReadBody<JsonObject>(), GetPayerId(request.HttpRequest));
        return Response.Json(new { status = true });
    }

    private static Response CreateConfirmationResponse(Payment payment) =>
        Response.Json(new { status = true, transaction = new { transaction_identifier = payment.Id } });

    private static object CreateCheckResult(string? error) => new { success = error == null, error = error ?? "" };

    private static object CreatePricing(Product product, StartRequest body)
    {
        var price = FormatPrice(product.Price, body.LocalizedCurrency, body.Locale);
        var priceInCents = (long)(product.Price * 100);
        return new
        {
            product_id = product.Id,
            currency = body.LocalizedCurrency,
            price,
            tax = FormatPrice(0, body.LocalizedCurrency, body.Locale),
            total = price,
            price_amount = product.Price,
            tax_amount = 0,
            total_amount = product.Price,
            description = product.Description,
            charge_amount = product.Price,
            stripe_amount = priceInCents,
        };
    }

    /// <summary>
    /// Formats a price with the currency symbol if the locale's country uses the currency, and otherwise with the currency code.
    /// </summary>
    private static string FormatPrice(decimal price, string currency, string locale)
    {
        try
        {
            var culture = GetSpecificCulture(locale);
            var isLocalCurrency = new RegionInfo(culture.Name).ISOCurrencySymbol == currency;
            return isLocalCurrency ? price.ToString("C", culture) : $"{price.ToString("N2", culture)} {currency}";
        }
        catch (ArgumentException)
        {
            throw ServiceException.Malformed($"'{locale}' is not a locale.");
        }
    }

    /// <summary>
    /// Returns the culture of a locale such as "sv_SE". If the region is missing, the usual region of the language is used.
    /// </summary>
    private static CultureInfo GetSpecificCulture(string locale)
    {
        var culture = CultureInfo.GetCultureInfo(locale.Replace('_', '-'));
        if (!culture.IsNeutralCulture)
        {
            return culture;
        }

        // The created culture can contain settings of this computer's user, so only its name is used.
        var name = CultureInfo.CreateSpecificCulture(culture.Name).Name;
        return CultureInfo.GetCultureInfo(name);
    }

    /// <summary>Returns the product with the given ID in the store, or null if the store does not sell it.</summary>
    private Product? FindProduct(string id)
    {
        var catalogueEntry = _catalogue.GetProducts(StoreKey).Find(product => (string?)product["storeProductIds"]?[StoreKey] == id);
        if (catalogueEntry == null)
        {
            return null;
        }

        var name = (string?)catalogueEntry["productName"] ?? id;
        var description = (string?)catalogueEntry["description"] ?? "";

        // A product without a valid price is free.
        var price = catalogueEntry["price"] is JsonValue value && value.TryGetValue(out decimal amount) ? amount : 0;
        return new Product(id, name, description, price);
    }

    /// <summary>
    /// Returns the saved card that the request names, or a new card for a payment source of the form "source_BRAND_DIGITS_ID". Returns null
    /// if the request contains neither, or if the player has not saved the named card.
    /// </summary>
    private Card? FindOrCreateCard(PaymentRequest body, string payerId)
    {
        if (body.CardToCharge != null)
        {
            return GetProfile(payerId).Cards.Find(card => card.Id == body.CardToCharge);
        }

        return body.PaymentSourceId?.Split('_') is ["source", var brand, { Length: 4 } digits, _]
            ? new Card($"card_{BackendState.CreateId()}", brand, digits)
            : null;
    }

    private sealed record ProductRequest(List<string> ProductIds, string Currency = "USD", string Locale = "en_US");

    private sealed record StartRequest(
        string ProductId, string RequestId, List<string> Vendors, string LocalizedCurrency = "USD", string Locale = "en_US");

    private sealed record PaymentRequest(
        string ProductId,
        string RequestId,
        bool SaveCard = false,
        string? Vendor = null,
        string? CardToCharge = null,
        string? PaymentSourceId = null,
        string? PaymentIntentId = null,
        string? ReceiptEmail = null);

    private sealed record Product(string Id, string Name, string Description, decimal Price);

    /// <summary>
    /// The errors that developers have set to block all purchases. The checks "screen", "authorization" and "availability" succeed if their
    /// value is null.
    /// </summary>
    private sealed record PurchaseRestrictions(string? Screen = null, string? Authorization = null, string? Availability = null);

    private sealed record StartedPayment(string ProductId, string Payer);

    private sealed record Payment(string Id, string ProductId, string Payer, decimal Price, string? Card, DateTimeOffset Time);

    private sealed record Card(string Id, string Brand, string Digits);

    /// <param name="Email">The e-mail address for receipts.</param>
    private sealed record PaymentProfile(string? Email, List<Card> Cards);
}
