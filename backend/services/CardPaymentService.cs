using System.Globalization;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Takes the money of players who pay by card: for the products that the studio's catalogue sells in this store, and once for each
/// request id, however often it comes. The record "card gate/here" forbids purchases: {"Screen":"why"}.
/// </summary>
internal sealed class CardPaymentService : GatewayService
{
    private const string Store = "DIRECT_PAY_ANDROID";
    private const string Free = "FREE";
    private const string Wallet = "GOOGLE_WALLET_STRIPE";

    /// <summary>A practice card that has no money left.</summary>
    private const string EmptyCard = "0341";

    private readonly People _people;
    private readonly Catalogue _catalogue;
    private readonly Records<Gate> _gates;
    private readonly Records<Begun> _begun;
    private readonly Records<Payment> _payments;
    private readonly Records<JsonObject> _failures;
    private readonly Records<Purse> _purses;

    public CardPaymentService(World world)
        : base(world)
    {
        _people = new People(world);
        _catalogue = new Catalogue(world);
        _gates = world.Records<Gate>("card gate");
        _begun = world.Records<Begun>("begun card payments");
        _payments = world.Records<Payment>("card payments");
        _failures = world.Records<JsonObject>("failed card payments");
        _purses = world.Records<Purse>("purses");
        On("GET", "config", static _ => Answer.Json(new
        {
            stripe = new { pub_key = "pk_practice_farm" },
            localizations = new { },
            blocked_methods = Array.Empty<object>(),
        }));
        On("POST", "products", ListProducts);
        On("POST", "transactions/initialize", Begin);
        On("POST", "purchases", Pay);
        On("POST", "failed_transactions", NoteFailure);
    }

    public override string? OwnerOf(Request request)
    {
        try
        {
            return PayerOf(request);
        }
        catch (Refusal)
        {
            return null;
        }
    }

    protected override void Admit(Request request) => PayerOf(request);

    /// <summary>A player of the publisher, or somebody of another network, who has to say through which app he comes.</summary>
    private string PayerOf(Request request)
    {
        var token = request.Header("Authorization");
        if (token?.StartsWith("JWT.", StringComparison.OrdinalIgnoreCase) == true)
        {
            return SessionOf(request).Owner;
        }

        var isNamed = int.TryParse(request.Header("Network-Id"), out _) && World.Knows(request.Header("App-Id"));
        return isNamed && _people.Open(token ?? "") is { } membership
            ? $"{membership.Network}/{membership.Person}"
            : throw new Refusal(403, "zav.auth.malformedauth", 10006, "The request does not say who pays.");
    }

    private Answer ListProducts(Call call)
    {
        var wish = call.Read<ProductWish>();
        return Answer.Json(new
        {
            products = wish.ProductIds.Select(Find).OfType<Product>().Select(product => new
            {
                product_id = product.Id,
                name = product.Name,
                description = product.Description,
                currency = wish.Currency,
                price_amount = product.Price,
                display_price = Write(product.Price, wish.Currency, wish.Locale),
            }),
        });
    }

    private Answer Begin(Call call)
    {
        var (wish, payer) = (call.Read<PurchaseWish>(), PayerOf(call.Request));
        var gate = _gates.Find("here") ?? new Gate();
        var product = Find(wish.ProductId);
        var availability = product == null ? $"'{wish.ProductId}' is not sold here" : gate.Availability;
        if (availability == null && gate is { Screen: null, Authorization: null })
        {
            _begun.Set(wish.RequestId, new Begun(wish.ProductId, payer), payer);
        }

        var pricing = product == null ? null : Price(product, wish);
        var purse = _purses.Find(payer) ?? new Purse(null, []);
        return Answer.Json(new
        {
            auth_result = Check(gate.Authorization),
            availability_result = Check(availability),
            screen_result = Check(gate.Screen),
            player_data = new
            {
                receipt_email = purse.Email,
                saved_cards = purse.Cards.Select(static card => new { brand = card.Brand, card_number = card.Digits, id = card.Id }),
            },
            product_pricing = pricing,
            vendors = wish.Vendors.Where(name => name == Free == (product?.Price == 0)).Select((name, place) => new
            {
                name,
                preferred = place == 0,
                product_pricing = pricing,
                attributes = new { },
                metadata = new { },
            }),
        });
    }

    private Answer Pay(Call call)
    {
        var (order, payer) = (call.Read<Order>(), PayerOf(call.Request));
        if (_payments.Find(order.RequestId) is { } earlier)
        {
            return earlier.Payer == payer
                ? Confirm(earlier)
                : throw new Refusal(403, "payment.foreign", 10006, "Somebody else has paid this.");
        }

        if (_begun.Find(order.RequestId) != new Begun(order.ProductId, payer) || Find(order.ProductId) is not { } product)
        {
            throw new Refusal(400, "payment.unknown", 10006, "This purchase was never allowed to begin.");
        }

        var card = ReadCard(order, payer);
        var isWallet = (order.Vendor, order.PaymentIntentId) is (Wallet, { Length: > 0 });
        if (product.Price == 0 ? order.Vendor != Free : card == null && !isWallet)
        {
            throw new Refusal(402, "payment.missing", 10006, "There is nothing to pay with.");
        }

        if (card?.Digits == EmptyCard)
        {
            throw new Refusal(402, "payment.declined", 10006, "The card is empty.");
        }

        var payment = new Payment(World.NewId(), order.ProductId, payer, product.Price, card?.Digits, World.Now);
        _payments.Set(order.RequestId, payment, payer);
        var purse = _purses.Find(payer) ?? new Purse(null, []);
        var cards = order.SaveCard && card != null ? purse.Cards.Where(kept => kept.Digits != card.Digits).Append(card) : purse.Cards;
        _purses.Set(payer, new Purse(order.ReceiptEmail ?? purse.Email, [.. cards]), payer);
        return Confirm(payment);
    }

    private Answer NoteFailure(Call call)
    {
        _failures.Set(World.NewId(), call.Read<JsonObject>(), PayerOf(call.Request));
        return Answer.Json(new { status = true });
    }

    private static Answer Confirm(Payment payment) =>
        Answer.Json(new { status = true, transaction = new { transaction_identifier = payment.Id } });

    private static object Check(string? error) => new { success = error == null, error = error ?? "" };

    private static object Price(Product product, PurchaseWish wish)
    {
        var text = Write(product.Price, wish.LocalizedCurrency, wish.Locale);
        return new
        {
            product_id = product.Id,
            currency = wish.LocalizedCurrency,
            price = text,
            tax = Write(0, wish.LocalizedCurrency, wish.Locale),
            total = text,
            price_amount = product.Price,
            tax_amount = 0,
            total_amount = product.Price,
            description = product.Description,
            charge_amount = product.Price,
            stripe_amount = (long)(product.Price * 100),
        };
    }

    /// <summary>With the sign of the currency where it is at home, else with its name.</summary>
    private static string Write(decimal price, string currency, string locale)
    {
        try
        {
            var culture = CultureInfo.GetCultureInfo(locale.Replace('_', '-'));
            return new RegionInfo(culture.Name).ISOCurrencySymbol == currency
                ? price.ToString("C", culture)
                : $"{price.ToString("N2", culture)} {currency}";
        }
        catch (ArgumentException)
        {
            throw Refusal.Malformed($"'{locale}' is no locale.");
        }
    }

    /// <summary>None when the store does not sell it.</summary>
    private Product? Find(string id) => _catalogue.In(Store).Where(product => (string?)product["storeProductIds"]?[Store] == id)
        .Select(product => new Product(
            id,
            (string?)product["productName"] ?? id,
            (string?)product["description"] ?? "",
            product["price"] is JsonValue price && price.TryGetValue(out decimal amount) ? amount : 0))
        .FirstOrDefault();

    /// <summary>A kept card, or a new one by its source: "source_BRAND_DIGITS_" and something that nobody else has.</summary>
    private Card? ReadCard(Order order, string payer) => order.CardToCharge != null
        ? _purses.Find(payer)?.Cards.FirstOrDefault(card => card.Id == order.CardToCharge)
        : order.PaymentSourceId?.Split('_') is ["source", var brand, { Length: 4 } digits, _]
            ? new Card($"card_{World.NewId()}", brand, digits)
            : null;

    private sealed record ProductWish(List<string> ProductIds, string Currency = "USD", string Locale = "en_US");

    private sealed record PurchaseWish(
        string ProductId, string RequestId, List<string> Vendors, string LocalizedCurrency = "USD", string Locale = "en_US");

    private sealed record Order(
        string ProductId,
        string RequestId,
        bool SaveCard = false,
        string? Vendor = null,
        string? CardToCharge = null,
        string? PaymentSourceId = null,
        string? PaymentIntentId = null,
        string? ReceiptEmail = null);

    private sealed record Product(string Id, string Name, string Description, decimal Price);

    private sealed record Gate(string? Screen = null, string? Authorization = null, string? Availability = null);

    private sealed record Begun(string ProductId, string Payer);

    private sealed record Payment(string Id, string ProductId, string Payer, decimal Price, string? Card, DateTimeOffset Time);

    private sealed record Card(string Id, string Brand, string Digits);

    /// <param name="Email">Where receipts go.</param>
    private sealed record Purse(string? Email, List<Card> Cards);
}
