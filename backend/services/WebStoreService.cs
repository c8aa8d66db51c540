using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// The studio's web store, as data for whoever draws its pages. Players come signed in from the game, buy, and go back; what they have
/// bought waits there as a gift.
/// </summary>
internal sealed class WebStoreService : Service
{
    private const string Store = "QUENZA_STORE";
    private const string Address = "https://store.vrelworks.example";

    private readonly WebStoreVisitors _visitors;
    private readonly Catalogue _catalogue;
    private readonly Gifts _gifts;
    private readonly Records<string> _orders;

    public WebStoreService(World world)
        : base(world)
    {
        (_visitors, _catalogue, _gifts) = (new WebStoreVisitors(world), new Catalogue(world), new Gifts(world));
        _orders = world.Records<string>("web store orders");
        On("GET", "connect/gateway", Enter);
        On("GET", "goods", call => Answer.Json(ShowGoods(VisitOf(call))));
        On("GET", "goods/{code}", call => Answer.Json(ShowCheckout(VisitOf(call), call["code"])));
        On("POST", "goods/{code}/{order}", call => Answer.Json(Sell(VisitOf(call), call["code"], call["order"])));
    }

    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    private WebStoreLink Back => new("Back to the farm", $"{Address}/store-return/{World.App}");

    public override Answer Refuse(Refusal refusal) => Answer.Json(
        refusal.Status == 404
            ? new WebStorePage("This shelf is empty", "What you are looking for is not sold here.", "ui/basket-empty", links: [Back])
            : new WebStorePage(
                "Please come in through the game",
                "This way into the store is closed. Open the store from your farm once more.",
                "ui/guide-sorry",
                links: [Back]),
        refusal.Status);

    public override string? OwnerOf(Request request) => null;

    private static object Describe(WebStoreVisitor visitor) => new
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

    /// <summary>Whoever knows a visit's id is its player, so it stands where logs hide it.</summary>
    private static string AddressOf(WebStoreVisit visit, params ReadOnlySpan<string> path) =>
        $"{Address}/goods{string.Concat(path.ToArray().Select(static part => $"/{Uri.EscapeDataString(part)}"))}?session_id={visit.Id}";

    private static string PriceOf(JsonObject product) => string.Create(CultureInfo.InvariantCulture, $"${(decimal)product["price"]!:0.00}");

    private static object Describe(JsonObject product, WebStoreVisit visit) => new
    {
        name = (string?)product["productName"],
        text = (string?)product["description"],
        price = PriceOf(product),
        picture = (string?)product["iconPrefab"],
        address = AddressOf(visit, (string)product["productCode"]!),
        stamp = (string?)product["valueStampText"] ?? "",
    };

    private Answer Enter(Call call)
    {
        var session = World.Sessions.Find(call.Query("token"));
        var visit = _visitors.Enter(session, call.Query("auto_redirect") == "true");
        return Answer.Json(call.Query("landing") == "/checkout" ? ShowCheckout(visit, call.Query("product_id") ?? "") : ShowGoods(visit));
    }

    private WebStorePage ShowGoods(WebStoreVisit visit) => new(
        "Fresh from the market",
        visitor: Describe(visit.Visitor),
        goods: [.. _catalogue.In(Store).Select(product => Describe(product, visit))],
        links: [Back]);

    /// <summary>Each look at a checkout makes an order of its own, which counts once, however often the player's request comes.</summary>
    private WebStorePage ShowCheckout(WebStoreVisit visit, string code)
    {
        var product = Find(code);
        return new WebStorePage(
            (string)product["productName"]!,
            (string?)product["description"],
            (string?)product["iconPrefab"],
            visitor: Describe(visit.Visitor),
            links:
            [
                new WebStoreLink("Look around", AddressOf(visit)),
                new WebStoreLink($"Pay {PriceOf(product)}", AddressOf(visit, code, World.NewId()), pays: true),
            ]);
    }

    private WebStorePage Sell(WebStoreVisit visit, string code, string order)
    {
        var (product, player) = (Find(code), visit.Visitor.kuid);
        if (_orders.Add($"{visit.Id}/{order}", code, player))
        {
            var goods = product["adjustments"]!.AsObject().Select(static part => new GiftPart(part.Key, (int)part.Value!, ""));
            _gifts.Give(player, new Gift(code, 1, "WEB_STORE", [.. goods]));
        }

        return new WebStorePage(
            $"Thank you, {visit.Visitor.player_name}!",
            $"Waiting for you on your farm: {product["description"]}.",
            (string?)product["iconPrefab"],
            isFestive: true,
            links: visit.LeadsBack ? [Back] : [new WebStoreLink("Buy more", AddressOf(visit)), Back],
            next: visit.LeadsBack ? Back.address : null);
    }

    private WebStoreVisit VisitOf(Call call) => _visitors.Find(call.Query("session_id") ?? "");

    private JsonObject Find(string code) =>
        _catalogue.In(Store).Find(product => (string?)product["productCode"] == code) ?? throw Refusal.Unknown(code);
}
