/*
 * Turns the events of the store service into answers to the callbacks that the game passed in.
 * Awake subscribes, Start asks for the products and Destroy unsubscribes. Each request is
 * remembered first and then handed on, and the matching event takes it out again and calls back.
 * Purchases are matched by product ID, restores by their order, and waiting fetches are answered
 * together.
 */
using Outside.Shop;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>The game's store over the shop of the device.</summary>
public class IAPStoreServiceAdapter(Config config) : IStore(config)
{
    /// <summary>
    /// Purchases without an outcome, oldest first. The same product can be in here more than once.
    /// </summary>
    private readonly List<PendingPurchase> _purchases = [];
    /// <summary>
    /// Holds null for a request without a callback, so that later answers still meet their own
    /// requests.
    /// </summary>
    private readonly Queue<Action<bool, Product[]?>?> _restores = [];

    [ServiceDependency(typeof(IStoreService))]
    private readonly IStoreService? _storeService = null;

    private Action<bool>? _fetched;
    private bool _isFetchingProducts;

    public override event OnPurchaseProductHandler? OnPurchaseProduct;

    public override void Awake()
    {
        _storeService!.OnInitialized += TakeOffers;
        _storeService.OnPurchaseComplete += Complete;
        _storeService.OnPurchaseFailed += Fail;
        _storeService.OnPurchaseDeferred += Defer;
        _storeService.OnRestored += FinishRestore;
    }

    public override void Start() => Initialize();

    public override void Destroy()
    {
        _storeService!.OnInitialized -= TakeOffers;
        _storeService.OnPurchaseComplete -= Complete;
        _storeService.OnPurchaseFailed -= Fail;
        _storeService.OnPurchaseDeferred -= Defer;
        _storeService.OnRestored -= FinishRestore;
    }

    public override void FetchProducts(Action<bool>? callback)
    {
        if (_storeService!.IsInitialized)
        {
            callback?.Invoke(true);
            return;
        }

        // Waiting callbacks combine into one delegate, and adding null changes nothing. This comes
        // before Initialize so that an immediate answer reaches the callback too.
        _fetched += callback;
        Initialize();
    }

    public override void RestorePurchases(Action<bool, Product[]?>? callback)
    {
        if (!_storeService!.IsInitialized)
        {
            logger.Warn("Store Service restore failed due to Service not initialized.");
            callback?.Invoke(false, null);
            return;
        }

        _restores.Enqueue(callback);
        _storeService.RestorePurchases();
    }

    public override void PurchaseProductWithID(
        string productID, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback)
    {
        if (!_storeService!.IsInitialized)
        {
            logger.Warn("Store Service purchase failed due to Service not initialized.");
            failureCallback?.Invoke(StoreError.PRODUCTS_NOT_FETCHED);
            return;
        }

        if (config.GetProductWithID(productID) == null)
        {
            logger.Warn($"Store Service purchase failed due to product not found with id {productID}.");
            failureCallback?.Invoke(StoreError.PRODUCT_NOT_AVAILABLE);
            return;
        }

        // Added before the call, because a failure may be raised while Purchase is still running
        // and Fail has to find the entry.
        _purchases.Add(new PendingPurchase(productID, confirmCallback, failureCallback, deferredCallback));
        _storeService.Purchase(productID);
    }

    private void Initialize()
    {
        if (!_isFetchingProducts && !_storeService!.IsInitialized)
        {
            // Set before the call, because TakeOffers may run inside it. Set afterwards, the flag
            // would stay true and block later attempts.
            _isFetchingProducts = true;
            _storeService.Initialize([.. config.defaultProducts.Select(static product => product.id)]);
        }
    }

    private void TakeOffers(IReadOnlyList<ShopOffer>? offers)
    {
        // Null offers mean failure. The flag is cleared then too, so the next FetchProducts can
        // try again.
        _isFetchingProducts = false;
        products = offers?.Select(PriceOf).ToArray();
        var fetched = _fetched;
        // Cleared before the callbacks run, so that one that fetches again is kept for the next
        // answer.
        _fetched = null;
        Nexo.Guard.Raise(fetched, offers != null);
    }

    private Product PriceOf(ShopOffer offer) => config.GetProductWithID(offer.Id)!.Value with
    {
        priceText = offer.PriceText,
        localPrice = offer.PriceText,
        currencyText = offer.Currency,
    };

    private void Complete(string productId)
    {
        var product = config.GetProductWithID(productId)!.Value;
        // Without a waiting purchase or a confirm callback the result is null, which does not
        // equal false. A refusal is only logged, and the event below still follows.
        if (Take(product.id)?.Confirm?.Invoke(product) == false)
        {
            logger.Fatal($"Purchase not approved by the game logic: {product.id}.");
        }

        OnPurchaseProduct?.Invoke(product);
    }

    private void Fail(string productId, StoreError error) => Take(productId)?.Fail?.Invoke(error);

    /// <summary>
    /// Takes the entry out as well, so a later approval no longer reaches its confirm callback,
    /// only OnPurchaseProduct.
    /// </summary>
    private void Defer(string productId) => Take(productId)?.Defer?.Invoke();

    private void FinishRestore(bool hasWorked)
    {
        if (_restores.TryDequeue(out var callback))
        {
            callback?.Invoke(hasWorked, null);
        }
    }

    /// <summary>The oldest purchase of a product that still waits for its end.</summary>
    private PendingPurchase? Take(string productId)
    {
        var purchase = _purchases.Find(pending => pending.ProductId == productId);
        if (purchase != null)
        {
            _purchases.Remove(purchase);
        }

        return purchase;
    }

    private sealed record PendingPurchase(string ProductId, Func<Product, bool>? Confirm, Action<StoreError>? Fail, Action? Defer);
}
