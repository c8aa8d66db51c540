/*
 * Answers the web store's requests with page descriptions, from the list of goods through checkout
 * to the thank-you page. A game session token opens a visit at "connect/gateway", and the links on
 * later pages carry the visit's ID, from which GetVisit finds the player again. Paying records the
 * order and adds a gift, once per order ID. Product data is looked up in the catalogue on each
 * request, so the URL supplies only the product code and order ID.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Provides the content of the studio's web store, which the client displays. Products that players buy there become gifts in the game.
/// </summary>
internal sealed class WebStoreService : Service
{
    private const string StoreKey = "QUENZA_STORE";
    private const string BaseUrl = "https://store.vrelworks.example";

    private readonly WebStoreVisitors _visitors;
    private readonly Catalogue _catalogue;
    private readonly Gifts _gifts;
    /// <summary>
    /// Maps "visit ID/order ID" to the product code. An existing key tells Sell that the gift was
    /// already added.
    /// </summary>
    private readonly Records<string> _orders;

    public WebStoreService(BackendState state)
        : base(state)
    {
        _visitors = new WebStoreVisitors(state);
        _catalogue = new Catalogue(state);
        _gifts = new Gifts(state);
        _orders = state.Records<string>("web store orders");
        AddOperation("GET", "connect/gateway", OpenVisit);
        AddOperation("GET", "goods", request => Response.Json(CreateGoodsPage(GetVisit(request))));
        AddOperation("GET", "goods/{code}", request => Response.Json(CreateCheckoutPage(GetVisit(request), request["code"])));
        AddOperation("POST", "goods/{code}/{order}", request => Response.Json(Sell(GetVisit(request), request["code"], request["order"])));
    }

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    private WebStoreLink ReturnLink => new("Back to the farm", $"{BaseUrl}/store-return/{State.DefaultApp}");

    /// <summary>
    /// Chooses the page by status alone: 404 shows the empty shelf, and every other status asks the
    /// player to reopen the store. The response keeps the exception's status, but its message is
    /// not shown.
    /// </summary>
    public override Response CreateErrorResponse(ServiceException exception)
    {
        var page = exception.Status == 404
            ? new WebStorePage("This shelf is empty", "What you are looking for is not sold here.", "ui/basket-empty", links: [ReturnLink])
            : new WebStorePage(
                "Please open the store in the game",
                "This link to the store no longer works.",
                "ui/guide-sorry",
                links: [ReturnLink]);
        return Response.Json(page, exception.Status);
    }

    /// <summary>
    /// No player is derived from the request here. The operations take the player from the visit or
    /// the session instead.
    /// </summary>
    public override string? FindPlayerId(Request request) => null;

    private static object DescribeVisitor(WebStoreVisitor visitor) => new
    {
        name = visitor.player_name,
        balances = visitor.wallet.Select(static item => new
        {
            name = item.currency_name,
            amount = long.TryParse(item.amount, CultureInfo.InvariantCulture, out var amount)
                ? amount.ToString("N0", CultureInfo.InvariantCulture)
                : item.amount,
            picture = item.key == "gold" ? "ui/coin" : "ui/star",
        }),
    };

    /// <summary>Returns the URL of a page in the web store.</summary>
    /// <remarks>
    /// The visit's ID is a secret, because anyone who knows it can buy in the player's name. It is sent in the parameter "session_id",
    /// which logs mask.
    /// </remarks>
    private static string GetPageUrl(WebStoreVisit visit, params string[] path)
    {
        // Each part is escaped separately, so a slash inside a product code does not start a new
        // segment: "a/b" becomes "/a%2Fb". Without parts, the URL leads to the list of goods.
        var subpath = string.Concat(path.Select(static part => $"/{Uri.EscapeDataString(part)}"));
        return $"{BaseUrl}/goods{subpath}?session_id={visit.Id}";
    }

    /// <summary>
    /// Always shows two decimals and a point, so 4.5 becomes "$4.50". The product must have a
    /// price, because the conversion fails on null.
    /// </summary>
    private static string FormatPrice(JsonObject product) =>
        string.Create(CultureInfo.InvariantCulture, $"${(decimal)product["price"]!:0.00}");

    /// <summary>
    /// Name, description and picture may be missing and are then null, but the product code is
    /// required to build the address. A missing stamp becomes an empty text.
    /// </summary>
    private static object DescribeProduct(JsonObject product, WebStoreVisit visit) => new
    {
        name = (string?)product["productName"],
        text = (string?)product["description"],
        price = FormatPrice(product),
        picture = (string?)product["iconPrefab"],
        address = GetPageUrl(visit, (string)product["productCode"]!),
        stamp = (string?)product["valueStampText"] ?? "",
    };

    private Response OpenVisit(ServiceRequest request)
    {
        // The session must be valid before a visit is started, because the visit acts for its
        // player from then on.
        var session = State.Sessions.GetValid(request.GetQueryParameter("token"));
        var visit = _visitors.StartVisit(session, request.GetQueryParameter("auto_redirect") == "true");
        // Only the exact value "/checkout" leads straight to a product. Any other or missing value
        // shows all goods.
        var page = request.GetQueryParameter("landing") == "/checkout"
            ? CreateCheckoutPage(visit, request.GetQueryParameter("product_id") ?? "")
            : CreateGoodsPage(visit);
        return Response.Json(page);
    }

    private WebStorePage CreateGoodsPage(WebStoreVisit visit) => new(
        "Fresh from the market",
        visitor: DescribeVisitor(visit.Visitor),
        goods: [.. _catalogue.GetProducts(StoreKey).Select(product => DescribeProduct(product, visit))],
        links: [ReturnLink]);

    /// <summary>
    /// Returns the checkout page of a product. Each page contains a new order ID, so that paying twice on the same page does not create a
    /// second order.
    /// </summary>
    private WebStorePage CreateCheckoutPage(WebStoreVisit visit, string productCode)
    {
        var product = GetProduct(productCode);
        // The ID is not stored here. It exists only in the payment link until Sell records it, so
        // reloading the page yields a new ID and thereby a separate order.
        var orderId = BackendState.CreateId();
        return new WebStorePage(
            (string)product["productName"]!,
            (string?)product["description"],
            (string?)product["iconPrefab"],
            visitor: DescribeVisitor(visit.Visitor),
            links:
            [
                new WebStoreLink("Look around", GetPageUrl(visit)),
                new WebStoreLink($"Pay {FormatPrice(product)}", GetPageUrl(visit, productCode, orderId), pays: true),
            ]);
    }

    private WebStorePage Sell(WebStoreVisit visit, string productCode, string orderId)
    {
        // Looked up before the order is recorded, so that an unknown product code fails without
        // using up the order ID.
        var product = GetProduct(productCode);
        var playerId = visit.Visitor.kuid;

        // A repeated payment with the same order ID must not grant the product again.
        if (_orders.TryAdd($"{visit.Id}/{orderId}", productCode, playerId))
        {
            var adjustments = product["adjustments"]!.AsObject();
            // Each property of "adjustments" becomes one item of the gift, with its name as the
            // key and its value as a whole number: {"gold": 500} gives 500 of "gold".
            var items = adjustments.Select(static adjustment => new GiftItem(adjustment.Key, (int)adjustment.Value!, target: ""));
            _gifts.Add(playerId, new Gift(productCode, amount: 1, "WEB_STORE", [.. items]));
        }

        // A repeated payment also gets this thank-you page, so a client that lost the first
        // response can safely retry. If the visit leads back, the page offers only the return link
        // and names it as the next address; otherwise, the player can go on shopping.
        var returnsToGame = visit.LeadsBack;
        return new WebStorePage(
            $"Thank you, {visit.Visitor.player_name}!",
            $"Waiting for you on your farm: {product["description"]}.",
            (string?)product["iconPrefab"],
            isFestive: true,
            links: returnsToGame ? [ReturnLink] : [new WebStoreLink("Buy more", GetPageUrl(visit)), ReturnLink],
            next: returnsToGame ? ReturnLink.address : null);
    }

    private WebStoreVisit GetVisit(ServiceRequest request) => _visitors.GetVisit(request.GetQueryParameter("session_id") ?? "");

    /// <summary>
    /// Compares codes exactly, including case, and takes the first match. It throws instead of
    /// returning null, so callers can use the product without a check.
    /// </summary>
    private JsonObject GetProduct(string productCode) =>
        _catalogue.GetProducts(StoreKey).Find(product => (string?)product["productCode"] == productCode)
        ?? throw ServiceException.NotFound(productCode);
}
