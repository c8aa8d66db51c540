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
    private const string GatesPath = "records/card gate";
    private const string GatePath = GatesPath + "/here";
    private static readonly string[] VerdictCaptions = ["Go ahead", "He is screened out", "He is not allowed", "It is not there"];
    private static readonly string[] CheckNames = ["", "Screen", "Authorization", "Availability"];

    private readonly List<string> _messages = [];
    private CustomShop? _shop;
    private IOpenShop? _openShop;
    private CatalogProduct[] _catalogue = [];
    private int _verdict;
    private bool _killsGameWhenPaid;

    public override string Name => "Cards";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(LoadVerdict());
        yield return Ui.Heading("Card store");
        yield return Ui.Setting("The server says", VerdictCaptions, () => _verdict, SetVerdict);
        yield return Ui.Setting("The game dies when he has paid", () => _killsGameWhenPaid, isOn => _killsGameWhenPaid = isOn);
        yield return Ui.Buttons(3, ("Open the store", () => Guard.FireAndForget(OpenStore())));

        if (_openShop is { Products: { } products })
        {
            yield return Ui.Heading("For sale");
            yield return Ui.Buttons(2, [.. products.Select(CreateBuyAction)]);
        }

        yield return Ui.Heading("What the game has heard");
        yield return Ui.LiveText(() => _messages.Count == 0 ? "Nothing yet" : string.Join('\n', _messages));
    }

    void IShopListener.OnOpened(IOpenShop openShop)
    {
        _openShop = openShop;
        Rebuild();
        ShowMessage("The store is open.");
    }

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message) => ShowMessage($"The store stays closed: {message}");

    PurchaseProcessing IShopListener.OnPurchase(ShopProduct product)
    {
        if (_killsGameWhenPaid)
        {
            Process.GetCurrentProcess().Kill();
        }

        var goods = _catalogue.First(sold => sold.ProductCode == product.Id).BundleItemList ?? [];
        var isGiven = GiftReceiver.TryGivePurchase(product.TransactionId!, [.. goods.Select(static good => ((string?)good.Key, good.Value))]);
        ShowMessage($"{product.Title} is paid{(isGiven ? " and in the barn" : ". The farm could not take it yet")}.");
        return isGiven ? PurchaseProcessing.Complete : PurchaseProcessing.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
        ShowMessage($"{product.Title}: {reason}. {message}");

    void IShopListener.OnDeferred(ShopProduct product)
    {
    }

    void IShopListener.OnPromotedPurchase(ShopProduct product)
    {
    }

    private (string Caption, Action Run) CreateBuyAction(ShopProduct product) =>
        ($"{product.Title}, {product.PriceText}", () => _openShop?.Buy(product.Id));

    /// <summary>Opens the card store as a game would. The store first reports purchases that were paid in an earlier run.</summary>
    private async Task OpenStore()
    {
        var token = await ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync();
        _catalogue = ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
            .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"))?.Products ?? [];
        _shop?.Dispose();
        (_openShop, _shop) = (null, new CustomShop(new StripeStoreModule()));
        _shop.GetConfiguration<IStripeStoreConfiguration>().SetConfigurationParams(
            new StripeConfigurationParams.Builder().SetToken(token?.GetAuthorizationHeaderValue()).Build());
        _shop.Open([.. _catalogue.Select(Describe)], this);
    }

    private static ShopArticle Describe(CatalogProduct product) => new(
        product.ProductCode!,
        ShopArticleKind.Consumable,
        new Dictionary<string, string> { [Framework.Services.IAP.Standalone.StripeStore.Name] = product.StoreProductId! });

    /// <summary>Reads which verdict the backend currently returns. It may have been set in an earlier run.</summary>
    private async Task LoadVerdict()
    {
        if (await BackendControl.Send(HttpMethod.Get, GatesPath) is { } gates)
        {
            _verdict = Math.Max(0, Array.FindIndex(CheckNames, check => gates.Any(gate => gate["value"]![check] != null)));
        }
    }

    private void SetVerdict(int verdict)
    {
        _verdict = verdict;
        _ = verdict == 0
            ? BackendControl.Send(HttpMethod.Delete, GatePath)
            : BackendControl.Send(HttpMethod.Put, GatePath, new Dictionary<string, string> { [CheckNames[verdict]] = "a developer says no" });
    }

    private void ShowMessage(string message)
    {
        _messages.Insert(0, message);
        DeveloperPanel.ShowMessage(message);
    }
}
