using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

public delegate void OnPurchaseProductHandler(Product product);

/// <summary>Why a purchase did not come about.</summary>
public enum StoreError
{
    PRODUCTS_NOT_FETCHED = 0,
    PRODUCT_NOT_AVAILABLE = 1,
    PURCHASE_CANCELLED = 2,
    ALREADY_OWNED = 3,
    STORE_ERROR = 4,
}

/// <summary>The store as the game sees it.</summary>
public abstract class IStore(Config config) : AbstractService, IService
{
    private readonly Queue<IStoreRequest> _requests = new();
    private IStoreRequest? _currentRequest;

    /// <summary>Raised for each purchase that is complete, also for one that was approved later or restored.</summary>
    public abstract event OnPurchaseProductHandler? OnPurchaseProduct;

    public Config config { get; } = config;

    /// <summary>What the shop sells; none until it has answered.</summary>
    public virtual Product[]? products { get; set; }

    public virtual bool canMakePurchase { get; set; }

    public virtual bool didFetchProducts => products != null;

    public virtual bool isFetchingProducts => _currentRequest is QueryInventory;

    public virtual bool isPurchasingProduct => _currentRequest is Purchase;

    public virtual bool isRestoringPurchases => false;

    public Product? GetProductWithType(int type) => Product.Find(products, product => product.type == type);

    public Product? GetProductWithID(string id) => Product.Find(products, product => product.id == id);

    /// <summary>Calls back with whether the shop sells anything: at once when that is known.</summary>
    public abstract void FetchProducts(Action<bool>? callback);

    /// <summary>Asks the shop for earlier purchases, of which <see cref="OnPurchaseProduct"/> tells. Then it calls back with whether that went well.</summary>
    public abstract void RestorePurchases(Action<bool, Product[]?>? callback);

    /// <inheritdoc cref="PurchaseProductWithID"/>
    public abstract void PurchaseProductWithType(
        int productType, Func<Product, bool>? confirmCallback, Action<StoreError>? failureCallback, Action? deferredCallback);

    /// <summary>Starts a purchase, which ends in exactly one of the callbacks; a failure may be told before this returns.</summary>
    /// <param name="confirmCallback">Grants what was bought and answers whether that went well.</param>
    /// <param name="deferredCallback">Told when somebody else has to approve the purchase first.</param>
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

    /// <summary>For stores that can do only one thing at a time.</summary>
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
        if (_requests.TryDequeue(out var next))
        {
            _currentRequest = next;
            next.Execute();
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
