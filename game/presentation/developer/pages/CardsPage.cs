using System.Diagnostics;
using Nexo;
using Outside.Shop;
using Quenza.Nexo.IAP;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Qdk;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>
/// Sells the studio's catalogue for card payments. The payment sheet offers a test card for each possible outcome of a purchase.
/// </summary>
internal sealed class CardsPage : DeveloperPage, IShopListener
{
    private const string Gates = "records/card gate";
    private const string Gate = Gates + "/here";
    private static readonly string[] Verdicts = ["Go ahead", "He is screened out", "He is not allowed", "It is not there"];
    private static readonly string[] Checks = ["", "Screen", "Authorization", "Availability"];

    private readonly List<string> _heard = [];
    private CustomShop? _shop;
    private IOpenShop? _counter;
    private CatalogProduct[] _catalogue = [];
    private int _verdict;
    private bool _diesWhenPaid;

    public override string Name => "Cards";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(Read());
        yield return Ui.Heading("Card store");
        yield return Ui.Setting("The server says", Verdicts, () => _verdict, Judge);
        yield return Ui.Setting("The game dies when he has paid", () => _diesWhenPaid, isOn => _diesWhenPaid = isOn);
        yield return Ui.Actions(3, ("Open the store", () => Guard.FireAndForget(Open())));

        if (_counter is { Products: { } products })
        {
            yield return Ui.Heading("For sale");
            yield return Ui.Actions(2, [.. products.Select(Offer)]);
        }

        yield return Ui.Heading("What the game has heard");
        yield return Ui.Live(() => _heard.Count == 0 ? "Nothing yet" : string.Join('\n', _heard));
    }

    void IShopListener.OnOpened(IOpenShop counter)
    {
        _counter = counter;
        Renew();
        Hear("The store is open.");
    }

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message) => Hear($"The store stays closed: {message}");

    PurchaseProcessing IShopListener.OnPurchase(ShopProduct product)
    {
        if (_diesWhenPaid)
        {
            Process.GetCurrentProcess().Kill();
        }

        var goods = _catalogue.First(sold => sold.ProductCode == product.Id).BundleItemList ?? [];
        var isGiven = GiftReceiver.TryGivePurchase(product.TransactionId!, [.. goods.Select(static good => ((string?)good.Key, good.Value))]);
        Hear($"{product.Title} is paid{(isGiven ? " and in the barn" : ". The farm could not take it yet")}.");
        return isGiven ? PurchaseProcessing.Complete : PurchaseProcessing.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
        Hear($"{product.Title}: {reason}. {message}");

    void IShopListener.OnDeferred(ShopProduct product)
    {
    }

    void IShopListener.OnPromotedPurchase(ShopProduct product)
    {
    }

    private (string Caption, Action Run) Offer(ShopProduct product) =>
        ($"{product.Title}, {product.PriceText}", () => _counter?.Buy(product.Id));

    /// <summary>Opens the card store as a game would. The store first reports purchases that were paid in an earlier run.</summary>
    private async Task Open()
    {
        var token = await ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync();
        _catalogue = ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
            .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"))?.Products ?? [];
        _shop?.Dispose();
        (_counter, _shop) = (null, new CustomShop(new StripeStoreModule()));
        _shop.GetConfiguration<IStripeStoreConfiguration>().SetConfigurationParams(
            new StripeConfigurationParams.Builder().SetToken(token?.GetAuthorizationHeaderValue()).Build());
        _shop.Open([.. _catalogue.Select(Describe)], this);
    }

    private static ShopArticle Describe(CatalogProduct product) => new(
        product.ProductCode!,
        ShopArticleKind.Consumable,
        new Dictionary<string, string> { [Framework.Services.IAP.Standalone.StripeStore.Name] = product.StoreProductId! });

    /// <summary>Reads which verdict the backend currently returns. It may have been set in an earlier run.</summary>
    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, Gates) is { } gates)
        {
            _verdict = Math.Max(0, Array.FindIndex(Checks, check => gates.Any(gate => gate["value"]![check] != null)));
        }
    }

    private void Judge(int verdict)
    {
        _verdict = verdict;
        _ = verdict == 0
            ? BackendControl.Ask(HttpMethod.Delete, Gate)
            : BackendControl.Ask(HttpMethod.Put, Gate, new Dictionary<string, string> { [Checks[verdict]] = "a developer says no" });
    }

    private void Hear(string news)
    {
        _heard.Insert(0, news);
        DeveloperPanel.Say(news);
    }
}
