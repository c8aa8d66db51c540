namespace Outside.Shop;

/// <summary>A store that a program provides, with its own way to pay.</summary>
/// <remarks>
/// All methods are called on the main thread. They must return immediately, and pass their results to the <see cref="IStoreCallback"/>.
/// </remarks>
public interface ICustomStore
{
    void Initialize(IStoreCallback callback);

    void RetrieveProducts(IReadOnlyList<CustomStoreProduct> products);

    void Purchase(CustomStoreProduct product, string? developerPayload);

    /// <summary>Called when the program has stored what the player bought. The store then no longer reports the purchase.</summary>
    void FinishTransaction(CustomStoreProduct product, string? transactionId);
}

/// <summary>A product for sale, with its ID in the program and in the store.</summary>
public sealed record CustomStoreProduct(string Id, string StoreId, ShopProductKind Kind);

/// <summary>A product with the price and the texts that a store has sent.</summary>
/// <param name="Currency">The three-letter currency code.</param>
public sealed record StoreOffer(string StoreId, string PriceText, string Title, string Description, string Currency, decimal Price);

/// <summary>Receives the results of an <see cref="ICustomStore"/>. Products are identified by their IDs in the store.</summary>
public interface IStoreCallback
{
    /// <summary>The products that the store sells. Empty until the store has reported them.</summary>
    IReadOnlyList<ShopProduct> Products { get; }

    void OnSetupFailed(ShopUnavailableReason reason, string? message);

    void OnProductsRetrieved(IReadOnlyList<StoreOffer> offers);

    /// <summary>Reports a paid purchase. A store must repeat this after each start until the transaction is finished.</summary>
    void OnPurchaseSucceeded(string? storeId, string receipt, string transactionId);

    void OnPurchaseFailed(string? storeId, PurchaseFailureReason reason, string? message);
}
