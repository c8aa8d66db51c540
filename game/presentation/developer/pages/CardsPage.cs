/*
 * Builds a console page that buys catalogue products through a card store and acts as that store's
 * listener. OpenStore fetches a token and the catalogue, replaces any earlier connection and opens
 * a new one; OnOpened then keeps the open shop and rebuilds the page with a buy button for each
 * product. A paid product comes back through OnPurchase, which hands over the goods and tells the
 * store whether the purchase is finished. Separately, the page reads and writes a backend record
 * that makes purchase checks fail.
 */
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
/// Lets developers buy the products of the studio's catalogue by card. The payment sheet offers a test card for each possible outcome of a
/// purchase.
/// </summary>
internal sealed class CardsPage : DeveloperPage, IShopListener
{
    /// <summary>
    /// Reading covers everything under this path, while changes touch only the one entry below it.
    /// </summary>
    private const string AllRestrictionsPath = "records/card gate";
    private const string RestrictionPath = AllRestrictionsPath + "/here";

    /// <summary>
    /// The outcomes that developers can select for purchases: all purchases are allowed, or one of the backend's checks rejects them.
    /// </summary>
    private static readonly (string RejectingCheck, string Caption)[] PurchaseOutcomes =
    [
        ("", "Allowed"),
        ("Screen", "Rejected: screening"),
        ("Authorization", "Rejected: authorization"),
        ("Availability", "Rejected: not available"),
    ];

    private readonly List<string> _messages = [];
    /// <summary>
    /// The connection that this page created and disposes of when the store is opened again. The
    /// field below is the opened shop, which stays null until OnOpened.
    /// </summary>
    private CustomShop? _shopConnection;
    private IShopConnection? _shop;
    /// <summary>
    /// Filled before the store opens, because OnPurchase looks up the goods here and the store may
    /// report earlier purchases while opening.
    /// </summary>
    private CatalogProduct[] _catalogue = [];

    /// <summary>The index of the selected entry of <see cref="PurchaseOutcomes"/>.</summary>
    private int _purchaseOutcomeIndex;
    /// <summary>
    /// Read when a purchase arrives, so it can still be switched on after the store has opened.
    /// </summary>
    private bool _killsGameWhenPaid;

    public override string Name => "Cards";

    public override IEnumerable<SceneObject?> Build()
    {
        // Not awaited, so the page appears before the backend answers. The setting below reads the
        // index through a function instead of a fixed value for that reason.
        SafeInvoker.FireAndForget(LoadPurchaseOutcome());
        string[] outcomeCaptions = [.. PurchaseOutcomes.Select(static outcome => outcome.Caption)];

        yield return Ui.Heading("Card store");
        yield return Ui.Setting("Purchase check", outcomeCaptions, () => _purchaseOutcomeIndex, SetPurchaseOutcome);
        yield return Ui.Setting("Kill the game after payment", () => _killsGameWhenPaid, isOn => _killsGameWhenPaid = isOn);
        yield return Ui.Buttons(columnCount: 3, ("Open the store", () => SafeInvoker.FireAndForget(OpenStore())));

        if (_shop is { Products: { } products })
        {
            yield return Ui.Heading("Products");
            yield return Ui.Buttons(columnCount: 2, [.. products.Select(CreateBuyAction)]);
        }

        yield return Ui.Heading("Events");
        yield return Ui.LiveText(() => _messages.Count == 0 ? "No events yet" : string.Join('\n', _messages));
    }

    void IShopListener.OnOpened(IShopConnection shop)
    {
        // Must be set before the rebuild, because Build lists the products only if there is an
        // open shop.
        _shop = shop;
        Rebuild();
        ShowMessage("The store is open.");
    }

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message) =>
        ShowMessage($"The store is not available ({reason}): {message}");

    PurchaseProcessingResult IShopListener.OnPurchase(ShopProduct product)
    {
        // The game dies before it grants goods or returns a result, so the store gets no
        // confirmation and the purchase remains open for the next run.
        if (_killsGameWhenPaid)
        {
            Process.GetCurrentProcess().Kill();
        }

        // The product must be in the loaded catalogue, or First throws. An entry without a bundle
        // list counts as one with no goods.
        var items = _catalogue.First(entry => entry.ProductCode == product.Id).BundleItemList ?? [];
        var isGranted = GiftReceiver.TryGivePurchase(product.TransactionId!, [.. items.Select(static item => ((string?)item.Key, item.Value))]);
        ShowMessage(isGranted
            ? $"{product.Title} is paid and delivered."
            : $"{product.Title} is paid, but the farm could not accept the goods yet.");

        // The store reports a pending purchase again when it is next opened.
        return isGranted ? PurchaseProcessingResult.Complete : PurchaseProcessingResult.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
        ShowMessage($"{product.Title}: {reason}. {message}");

    void IShopListener.OnDeferred(ShopProduct product)
    {
    }

    void IShopListener.OnPromotedPurchase(ShopProduct product)
    {
    }

    /// <summary>
    /// The shop is read when the button is pressed. While the store is being reopened it is null,
    /// and the press does nothing.
    /// </summary>
    private (string Caption, Action Run) CreateBuyAction(ShopProduct product) =>
        ($"{product.Title}, {product.PriceText}", () => _shop?.Buy(product.Id));

    /// <summary>Opens the card store as a game would. The store first reports purchases that were paid for in an earlier run.</summary>
    private async Task OpenStore()
    {
        var token = await ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync();
        var catalogue = ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
            .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"));
        // Without a catalogue the store still opens, but with no products to offer.
        _catalogue = catalogue?.Products ?? [];

        // The old connection goes first, and clearing the shop keeps the existing buy buttons from
        // using it until OnOpened supplies the new one.
        _shopConnection?.Dispose();
        _shop = null;
        _shopConnection = CreateShop(token?.GetAuthorizationHeaderValue());
        _shopConnection.Open([.. _catalogue.Select(CreateDefinition)], this);
    }

    private static CustomShop CreateShop(string? token)
    {
        var shop = new CustomShop(new StripeStoreModule());
        var parameters = new StripeConfigurationParams.Builder().SetToken(token).Build();
        // The token has to be in the configuration before the shop is opened, so the shop is
        // returned only after this.
        shop.GetConfiguration<IStripeStoreConfiguration>().SetConfigurationParams(parameters);
        return shop;
    }

    /// <summary>
    /// The product code serves as the ID that comes back in OnPurchase, while the ID used by the
    /// card store is attached under that store's name.
    /// </summary>
    private static ShopProductDefinition CreateDefinition(CatalogProduct product) => new(
        product.ProductCode!,
        ShopProductKind.Consumable,
        new Dictionary<string, string> { [Framework.Services.IAP.Standalone.StripeStore.Name] = product.StoreProductId! });

    /// <summary>Loads the setting that determines how purchases end. The backend stores it, so it may come from an earlier run.</summary>
    private async Task LoadPurchaseOutcome()
    {
        // No answer leaves the selected outcome as it was.
        var restrictions = await BackendAdminClient.Send(HttpMethod.Get, AllRestrictionsPath);
        if (restrictions != null)
        {
            // Finds the first outcome whose check is named in any stored restriction: one for
            // "Authorization" gives index 2. No match gives -1, which becomes 0, "Allowed".
            var index = Array.FindIndex(
                PurchaseOutcomes, outcome => restrictions.Any(restriction => restriction["value"]![outcome.RejectingCheck] != null));
            _purchaseOutcomeIndex = Math.Max(0, index);
        }
    }

    private void SetPurchaseOutcome(int index)
    {
        _purchaseOutcomeIndex = index;
        // "Allowed" must stay the first entry, since both this test and the fallback when loading
        // rely on index 0. It is stored as the absence of a restriction, hence the deletion.
        var areAllAllowed = index == 0;
        if (areAllAllowed)
        {
            _ = BackendAdminClient.Send(HttpMethod.Delete, RestrictionPath);
            return;
        }

        // The name of the check is the key, and loading looks only for that key. The text beside
        // it does not affect the selection.
        var restriction = new Dictionary<string, string> { [PurchaseOutcomes[index].RejectingCheck] = "Rejected by a developer" };
        _ = BackendAdminClient.Send(HttpMethod.Put, RestrictionPath, restriction);
    }

    private void ShowMessage(string message)
    {
        // Inserting at the front puts the newest event at the top of the list.
        _messages.Insert(0, message);
        DeveloperPanel.ShowMessage(message);
    }
}
