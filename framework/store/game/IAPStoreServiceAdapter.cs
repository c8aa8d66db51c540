/*
 * Sells the game's products through IStoreService and turns that service's events into the
 * callbacks and the event that IStore promises. Awake registers the handlers and Start begins
 * loading the products, so Awake must run first. A purchase or restore call records its callbacks
 * and passes the request on. The result arrives in a handler, which finds purchase callbacks by
 * product ID and restore callbacks in calling order. Fetch callbacks wait together until the
 * initialization succeeds or fails.
 */
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Implements the game's store with <see cref="IStoreService"/>.</summary>
public class IAPStoreServiceAdapter(Config config) : IStore(config)
{
    /// <summary>
    /// Purchases that wait for a result, oldest first. An entry leaves the list with the first
    /// result for its product, be it completion, failure or deferral.
    /// </summary>
    private readonly List<PurchaseCallbackWrapper> _purchaseCallbackList = [];
    /// <summary>
    /// Holds one entry for each restore request that is passed on, even if its callback is null, so
    /// that results and requests stay paired.
    /// </summary>
    private readonly Queue<Action<bool, Product[]?>?> _restoreCallback = new();

    /// <summary>
    /// Must be set before Awake runs, because the methods use it without a null check.
    /// </summary>
    [ServiceDependency(typeof(IStoreService))]
    private readonly IStoreService? _storeService = null;

    private List<Action<bool>?> _fetchProductsCallback = [];
    private bool _isFetchingProducts;
    private bool _isPurchasingProduct;
    private bool _isRestoringPurchases;

    public override event OnPurchaseProductHandler? OnPurchaseProduct;

    public override bool isFetchingProducts => _isFetchingProducts;

    /// <summary>Whether a purchase is in progress. This includes purchases that are waiting for approval.</summary>
    public override bool isPurchasingProduct => _isPurchasingProduct;

    public override bool isRestoringPurchases => _isRestoringPurchases;

    public override void Awake()
    {
        logger.Debug("Awake() started");
        _storeService!.AddInitializedHandler(OnStoreServiceInitialized);
        _storeService.AddInitializeFailedHandler(OnStoreServiceInitializeFailed);
        _storeService.AddPurchaseFailedHandler(OnStoreServicePurchaseFailed);
        _storeService.AddPurchaseCompleteHandler(OnStoreServicePurchaseComplete);
        _storeService.AddRestoreProcessInitializedHandler(OnRestoreProcessInitialized);
        _storeService.AddPurchaseDeferredHandler(OnDeferredCompleted);
        _storeService.Awake();
        logger.Debug("Awake() finished");
    }

    public override void Start()
    {
        logger.Debug("Initializing Store Service...");

        // Start adds the handlers for the shop's response, so it must be called first.
        _storeService!.Start();
        Initialize();
    }

    public override void Destroy() => _storeService!.Destroy();

    public override void FetchProducts(Action<bool>? callback)
    {
        if (_storeService!.Initialized)
        {
            callback?.Invoke(true);
            return;
        }

        // The callback is stored first, so that it is also called if the result arrives before
        // Initialize returns. If a fetch is already running, Initialize does nothing and the
        // callback shares the result of that fetch.
        _fetchProductsCallback.Add(callback);
        Initialize();
    }

    public override void RestorePurchases(Action<bool, Product[]?>? callback)
    {
        if (!_storeService!.Initialized)
        {
            logger.Warn("Store Service restore failed due to Service not initialized.");
            callback?.Invoke(false, null);
            return;
        }

        _isRestoringPurchases = true;
        logger.Debug("Store Service restore process");
        _restoreCallback.Enqueue(callback);
        _storeService.RestorePurchases();
    }

    public override void PurchaseProductWithType(
        int productType, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback)
    {
        // Takes the first product of this type in the config. This happens before the
        // initialization check, so an unknown type gives PRODUCT_NOT_AVAILABLE even if the store
        // is not initialized, while an unknown ID then gives PRODUCTS_NOT_FETCHED.
        if (config.GetProductWithType(productType) is { } product)
        {
            PurchaseProductWithID(product.id, confirmCallback, failureCallback, deferredCallback);
            return;
        }

        logger.Warn("Store Service purchase failed due to product not found with type {0}.", productType);
        failureCallback?.Invoke(StoreError.PRODUCT_NOT_AVAILABLE);
    }

    public override void PurchaseProductWithID(
        string productID, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback)
    {
        if (!_storeService!.Initialized)
        {
            logger.Warn("Store Service purchase failed due to Service not initialized.");
            failureCallback?.Invoke(StoreError.PRODUCTS_NOT_FETCHED);
            return;
        }

        if (config.GetProductWithID(productID) is not { } product)
        {
            logger.Warn("Store Service purchase failed due to product not found with id " + productID + ".");
            failureCallback?.Invoke(StoreError.PRODUCT_NOT_AVAILABLE);
            return;
        }

        _isPurchasingProduct = true;
        logger.Debug("Store Service purchase item starting with product id " + productID);
        // The entry must be in the list before Purchase is called, because a failure that is
        // reported during that call looks for it there.
        _purchaseCallbackList.Add(new PurchaseCallbackWrapper(product, confirmCallback, failureCallback, deferredCallback));
        _storeService.Purchase(productID);
    }

    /// <summary>
    /// Starts a fetch unless one is running or the service is already initialized. A failure clears
    /// _isFetchingProducts, so a later FetchProducts can try again.
    /// </summary>
    private void Initialize()
    {
        if (_isFetchingProducts || _storeService!.Initialized)
        {
            return;
        }

        _isFetchingProducts = true;
        _storeService.Initialize(Array.ConvertAll(config.defaultProducts, CreateDefinition));
    }

    private static StoreProductDefinition CreateDefinition(Product product)
    {
        var productType = product.isConsumable ? StoreProductType.Consumable : StoreProductType.NonConsumable;
        return new StoreProductDefinition(product.id, productType);
    }

    private void OnStoreServiceInitialized(IReadOnlyList<StoreProduct> storeProducts)
    {
        logger.Debug("Store Service initialization successful.");
        // Each returned product ID must exist in the config, otherwise reading Value throws. ID,
        // price and currency come from the store, while type, reward and isConsumable keep the
        // config's values.
        products = [.. storeProducts.Select(product => new Product(product, config.GetProductWithID(product.ProductId)!.Value))];
        _isFetchingProducts = false;
        canMakePurchase = true;
        RunFetchProductsCallbacksAndClear(hasSucceeded: true);
    }

    private void OnStoreServiceInitializeFailed(StoreInitializationFailureReason reason)
    {
        logger.Debug("Store Service initialization failed with reason: {0}", reason);
        // Cleared before the callbacks run, so that a callback can retry at once with
        // FetchProducts.
        _isFetchingProducts = false;
        RunFetchProductsCallbacksAndClear(false);
    }

    private void RunFetchProductsCallbacksAndClear(bool hasSucceeded)
    {
        // The list is swapped before the loop, because a callback may call FetchProducts. Its new
        // entry then goes into the fresh list, whereas adding to the list being enumerated would
        // make the loop throw.
        var callbacks = _fetchProductsCallback;
        _fetchProductsCallback = [];
        foreach (var callback in callbacks)
        {
            // An exception from one callback is logged here, so the remaining callbacks still get
            // their result.
            try
            {
                callback?.Invoke(hasSucceeded);
            }
            catch (Exception e)
            {
                logger.Fatal("Fetch callback throws an exception: " + e.Message + " StackTrace: " + e.StackTrace);
            }
        }
    }

    private void OnStoreServicePurchaseComplete(StoreProduct storeProduct)
    {
        logger.Debug("Purchase successful for " + storeProduct.ProductId);
        _isPurchasingProduct = false;
        // This is the config's product, so its priceText is the default price and not the
        // localized one found in products.
        var product = config.GetProductWithID(storeProduct.ProductId)!.Value;
        // The entry is removed before OnConfirm runs. If OnConfirm starts another purchase of the
        // same product, only the new entry is left for the next result.
        var callbacks = DequeueCallbacks(product.id);

        // Purchases that are restored, or that another person has approved later, have no callbacks. The game logic cannot reject them.
        var isApproved = callbacks?.OnConfirm?.Invoke(product) ?? true;
        if (!isApproved)
        {
            logger.Fatal("Purchase not approved by the game logic: " + product.id + ".");
        }

        // The player has already paid, so listeners are notified even if the game logic rejects the purchase.
        OnPurchaseProduct?.Invoke(product);
    }

    private void OnStoreServicePurchaseFailed(string productId, StorePurchaseFailureReason reason)
    {
        logger.Debug("Purchase failed for " + productId + " with reason " + reason);
        _isPurchasingProduct = false;
        var error = reason switch
        {
            StorePurchaseFailureReason.UserCancelled => StoreError.PURCHASE_CANCELLED,
            StorePurchaseFailureReason.DuplicateTransaction => StoreError.ALREADY_OWNED,
            _ => StoreError.STORE_ERROR,
        };
        DequeueCallbacks(productId)?.OnFailure?.Invoke(error);
    }

    private void OnRestoreProcessInitialized(bool hasSucceeded)
    {
        logger.Debug("Restore initialization result is " + hasSucceeded);
        _isRestoringPurchases = false;
        // A result without a waiting request is ignored, where a plain Dequeue would throw on the
        // empty queue.
        if (_restoreCallback.TryDequeue(out var callback))
        {
            callback?.Invoke(hasSucceeded, null);
        }
    }

    /// <summary>
    /// Ends the callbacks' part in a purchase that needs approval. _isPurchasingProduct stays true,
    /// and a later completion finds no entry, so it counts as approved and only raises
    /// OnPurchaseProduct.
    /// </summary>
    private void OnDeferredCompleted(StoreProduct storeProduct)
    {
        logger.Debug("Deferred purchase for " + storeProduct.ProductId);
        DequeueCallbacks(storeProduct.ProductId)?.OnDeferred?.Invoke();
    }

    /// <summary>
    /// Removes and returns the callbacks of the oldest pending purchase of the product, or returns null if there is none.
    /// </summary>
    private PurchaseCallbackWrapper? DequeueCallbacks(string productId)
    {
        var purchase = _purchaseCallbackList.Find(pending => pending.Product.id == productId);
        if (purchase != null)
        {
            // Remove compares records by value, but an equal entry has the same product ID, and
            // Find has returned the first of those. The oldest entry is therefore the one removed.
            _purchaseCallbackList.Remove(purchase);
        }

        return purchase;
    }

    private sealed record PurchaseCallbackWrapper(Product Product, Func<Product, bool>? OnConfirm, Action<StoreError>? OnFailure, Action? OnDeferred);
}
