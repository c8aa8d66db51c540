using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

public delegate void OnPurchaseProductHandler(Product product);

/// <summary>The reason why a purchase through <see cref="IStore"/> failed.</summary>
public enum StoreError
{
    PRODUCTS_NOT_FETCHED = 0,
    PRODUCT_NOT_AVAILABLE = 1,
    PURCHASE_CANCELLED = 2,
    ALREADY_OWNED = 3,
    STORE_ERROR = 4,
}

/// <summary>Base class of the shop in which players buy the game's products for real money.</summary>
public abstract class IStore(Config config) : AbstractService, IService
{
    private readonly Queue<IStoreRequest> _requests = new();
    private IStoreRequest? _currentRequest;

    /// <summary>Raised when a purchase is complete, including purchases that were restored or approved later.</summary>
    public abstract event OnPurchaseProductHandler? OnPurchaseProduct;

    public Config config { get; } = config;

    /// <summary>The products for sale, or null until the shop has responded.</summary>
    public virtual Product[]? products { get; set; }

    public virtual bool canMakePurchase { get; set; }

    public virtual bool didFetchProducts => products != null;

    public virtual bool isFetchingProducts => _currentRequest is QueryInventory;

    public virtual bool isPurchasingProduct => _currentRequest is Purchase;

    public virtual bool isRestoringPurchases => false;

    public Product? GetProductWithType(int type) => Product.FindFirst(products, product => product.type == type);

    public Product? GetProductWithID(string id) => Product.FindFirst(products, product => product.id == id);

    /// <summary>
    /// Loads the products. The callback receives true if this succeeded, and is called immediately if they are already loaded.
    /// </summary>
    public abstract void FetchProducts(Action<bool>? callback);

    /// <summary>
    /// Restores earlier purchases, and raises <see cref="OnPurchaseProduct"/> for each. The callback then receives true if this succeeded.
    /// </summary>
    /// <param name="callback">The second argument is always null, because the products have already been passed to the event.</param>
    public abstract void RestorePurchases(Action<bool, Product[]?>? callback);

    /// <inheritdoc cref="PurchaseProductWithID"/>
    public abstract void PurchaseProductWithType(
        int productType, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback);

    /// <summary>Starts a purchase. Exactly one of the callbacks is called, and a failure may be reported before this method returns.</summary>
    /// <param name="confirmCallback">Grants the product and returns whether this succeeded.</param>
    /// <param name="deferredCallback">Called when someone else must approve the purchase first.</param>
    public abstract void PurchaseProductWithID(
        string productID, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback);

    public virtual void Awake()
    {
    }

    public virtual void Start()
    {
    }

    public virtual void Destroy()
    {
    }

    /// <summary>Queues a request, for stores that can only process one request at a time.</summary>
    public void MakeRequest(IStoreRequest request)
    {
        _requests.Enqueue(request);
        if (_currentRequest == null)
        {
            ExecutePendingRequest();
        }
    }

    public void ExecutePendingRequest()
    {
        if (_requests.TryDequeue(out var nextRequest))
        {
            _currentRequest = nextRequest;
            nextRequest.Execute();
        }
    }

    public void OnRequestComplete()
    {
        _currentRequest?.Destroy();
        _currentRequest = null;
        ExecutePendingRequest();
    }

    public void ClearQueue() => _requests.Clear();
}
