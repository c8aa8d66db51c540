/*
 * Lets the store service list, buy, confirm and restore products through one shop connection,
 * which stays null until the shop reports that it has opened. Initialize first waits for the
 * gaming services, then opens the shop with this object as the listener; the results of opening,
 * buying and restoring come back through the handler fields. Handlers should be added before
 * Initialize is called, as earlier results are not repeated to them. Before opening, lookups
 * return placeholders or empty values, and buying or restoring reports a failure to the handlers.
 */
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Connects the store service to the device's shop.</summary>
public partial class NexoStoreAdapter : IStoreAdapter
{
    private static readonly Logger Logger = Logger.Factory.Create<NexoStoreAdapter>();
    private IPersistencyService? _persistencyService;
    private INexoGamingService? _gamingService;
    private IShopConnection? _shop;

    private Action? _onInitialized;
    private Action<StoreInitializationFailureReason>? _onInitializeFailed;
    private Action<StoreProduct>? _onPurchaseComplete;
    private Action<string, StorePurchaseFailureReason>? _onPurchaseFailed;
    private Action<bool>? _onRestoreProcessInitialized;
    private Action<StoreProduct>? _onPurchaseDeferred;
    private Action<StoreProduct>? _onPromotionalPurchase;

    public bool Initialized => _shop != null;

    /// <summary>
    /// Converts the whole catalog on each read, parsing receipts too, so keep the result when
    /// looping. The list is a snapshot.
    /// </summary>
    public IReadOnlyList<StoreProduct> Products => _shop == null ? [] : [.. _shop.Products.Select(ConvertStoreProduct)];

    /// <summary>
    /// Tries the product's own ID first and the store's ID second, so a text that occurs as both
    /// finds the product with the matching own ID.
    /// </summary>
    public StoreProduct GetProduct(string productId) =>
        FindProduct(product => product.Id == productId) ?? GetProductWithStoreSpecificId(productId);

    public StoreProduct GetProductWithId(string productId) =>
        FindProduct(product => product.Id == productId) ?? CreatePlaceholder(productId);

    public StoreProduct GetProductWithStoreSpecificId(string productId) =>
        FindProduct(product => product.StoreId == productId) ?? CreatePlaceholder(productId);

    public StoreSubscriptionInfo GetSubscriptionInfo(string productId)
    {
        // Comparing with true covers two cases: no open shop, where the left side is null, and an
        // open shop that does not list the ID.
        if (_shop?.Products.Any(product => product.Id == productId) != true)
        {
            Logger.Error("Adapter has not been initialized, returning empty subscription info object");
            return new StoreSubscriptionInfo(productId);
        }

        if (_shop.GetSubscription(productId) is not { } subscription)
        {
            Logger.Error("SubscriptionInfo argument is null, returning empty subscription info object");
            return new StoreSubscriptionInfo("");
        }

        return ConvertSubscription(subscription);
    }

    public async Task Initialize(IReadOnlyList<StoreProductDefinition> definitions)
    {
        if (Initialized)
        {
            return;
        }

        // The shop also works without the gaming services.
        if (!await InitializeNexoGamingServices())
        {
            Logger.Warn("Nexo Gaming Services initialization has failed.");
        }

        // The outcome arrives in OnOpened or OnUnavailable, so the end of this method does not
        // mean that the shop is open.
        PlatformServices.Shop.Open([.. definitions.Select(ConvertDefinition)], this);
    }

    public void Purchase(string productId)
    {
        if (_shop == null)
        {
            Logger.Error("Unable to purchase, adapter has not been initialized");
            _onPurchaseFailed?.Invoke(productId, StorePurchaseFailureReason.AdapterNotInitialized);
            return;
        }

        // The outcome arrives in OnPurchase, OnPurchaseFailed or OnDeferred.
        _shop.Buy(productId);
    }

    /// <summary>
    /// Call only after the shop has opened and the product has been granted: OnPurchase leaves
    /// purchases pending, and this call ends that.
    /// </summary>
    public void CompletePurchase(string productId) => _shop!.Confirm(productId);

    public void RestorePurchases()
    {
        if (_shop == null)
        {
            Logger.Error("Unable to restore purchases, adapter has not been initialized");
            _onRestoreProcessInitialized?.Invoke(false);
            return;
        }

        _shop.Restore((result, message) =>
        {
            Logger.Debug("Restore Transaction result: {0}, Error Message={1}", result, message);
            _onRestoreProcessInitialized?.Invoke(result);
        });
    }

    /// <summary>
    /// A readable receipt gives both keys, with an empty string for a part that is missing; an
    /// unreadable one gives no keys at all.
    /// </summary>
    public IDictionary<string, string?> GetReceiptDictionary(StoreProduct storeProduct)
    {
        var receipt = ParseReceiptObject(storeProduct.Receipt);
        if (receipt == null)
        {
            return new Dictionary<string, string?>();
        }

        return new OrderedDictionary<string, string?>
        {
            ["receipt"] = receipt.androidReceipt?.jsonObject?.purchaseToken ?? "",
            ["signature"] = receipt.androidReceipt?.Signature ?? "",
        };
    }

    public void AddInitializedHandler(Action handler) => _onInitialized += handler;

    public void AddInitializeFailedHandler(Action<StoreInitializationFailureReason> handler) => _onInitializeFailed += handler;

    public void AddPurchaseCompleteHandler(Action<StoreProduct> handler) => _onPurchaseComplete += handler;

    public void AddPurchaseFailedHandler(Action<string, StorePurchaseFailureReason> handler) => _onPurchaseFailed += handler;

    public void AddRestoreProcessInitializedHandler(Action<bool> handler) => _onRestoreProcessInitialized += handler;

    public void AddPurchaseDeferredHandler(Action<StoreProduct> handler) => _onPurchaseDeferred += handler;

    public void AddPromotionalPurchaseHandler(Action<StoreProduct> handler) => _onPromotionalPurchase += handler;

    /// <summary>Removes all handlers except those for deferred and promotional purchases.</summary>
    public void ClearListeners()
    {
        _onInitialized = null;
        _onInitializeFailed = null;
        _onPurchaseComplete = null;
        _onPurchaseFailed = null;
        _onRestoreProcessInitialized = null;
        Logger.Debug("All listeners have been removed");
    }

    public void SetPersistencyService(IPersistencyService persistence) => _persistencyService = persistence;

    /// <summary>
    /// Also used when the shop is open but lists no matching product. The placeholder is a disabled
    /// consumable with price 0, so lookups return a value and not null.
    /// </summary>
    private static StoreProduct CreatePlaceholder(string productId)
    {
        Logger.Error("Adapter has not been initialized, returning empty product object");
        return new StoreProduct(productId);
    }

    /// <summary>
    /// Tests the shop's own records and converts only the match, so the receipts of other products
    /// are not parsed.
    /// </summary>
    private StoreProduct? FindProduct(Func<ShopProduct, bool> predicate) =>
        _shop?.Products.FirstOrDefault(predicate) is { } product ? ConvertStoreProduct(product) : null;

    /// <summary>
    /// Starts the platform's online services, and returns whether they are running. The shop is opened even if they are not.
    /// </summary>
    private Task<bool> InitializeNexoGamingServices()
    {
        _gamingService ??= ServiceUtils.LoadDependency<INexoGamingService, NexoGamingService>();
        // Turns the callback into a task. SetResult throws on a second call, so this depends on
        // the service calling back just once. In sunset phase 2 no callback comes, so the task
        // stays pending and Initialize does not go on to open the shop.
        var completion = new TaskCompletionSource<bool>();
        _gamingService.Initialize(state =>
        {
            Logger.Debug("NexoService initialization result: {0}", state);
            completion.SetResult(state == NexoGamingServiceState.Initialized);
        });
        return completion.Task;
    }
}
