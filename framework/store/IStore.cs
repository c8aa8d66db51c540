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

/// <summary>What a game sells for real money.</summary>
public abstract class Config
{
    public abstract Product[] defaultProducts { get; }

    public Product? GetProductWithID(string productID) => Product.Find(defaultProducts, productID);
}

/// <summary>The store as the game sees it.</summary>
public abstract class IStore(Config config) : AbstractService, IService
{
    /// <summary>Raised for each purchase that is complete, also for one that was approved later or restored.</summary>
    public abstract event OnPurchaseProductHandler? OnPurchaseProduct;

    public Config config { get; } = config;

    /// <summary>What the shop sells; none until it has answered.</summary>
    public Product[]? products { get; protected set; }

    public bool didFetchProducts => products != null;

    public Product? GetProductWithID(string productID) => Product.Find(products, productID);

    /// <summary>Calls back with whether the shop sells anything: at once when that is known.</summary>
    public abstract void FetchProducts(Action<bool>? callback);

    /// <summary>Asks the shop for earlier purchases.</summary>
    public abstract void RestorePurchases(Action<bool, Product[]?>? callback);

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
}
