namespace Outside.Shop;

/// <summary>
/// A store that a program brings along, with its own way to pay. It is asked on the main thread, returns at once and tells the outcome to
/// the <see cref="IStoreCallback"/>.
/// </summary>
public interface ICustomStore
{
    void Initialize(IStoreCallback callback);

    void RetrieveProducts(IReadOnlyList<StoreArticle> products);

    void Purchase(StoreArticle product, string? developerPayload);

    /// <summary>The program has stored what was bought.</summary>
    void FinishTransaction(StoreArticle product, string? transactionId);
}

/// <summary>A thing to sell, under the id of the program and that of the store.</summary>
public sealed record StoreArticle(string Id, string StoreId, ShopArticleKind Kind);

/// <summary>How a store sells a thing here and now.</summary>
/// <param name="Currency">Three letters.</param>
public sealed record StoreOffer(string StoreId, string PriceText, string Title, string Description, string Currency, decimal Price);

/// <summary>To whom a store speaks. Products are named by their ids in the store.</summary>
public interface IStoreCallback
{
    /// <summary>What is sold, as far as the store has told.</summary>
    IReadOnlyList<ShopProduct> Products { get; }

    void OnSetupFailed(ShopClosure reason, string? message);

    void OnProductsRetrieved(IReadOnlyList<StoreOffer> offers);

    /// <summary>Something is paid. A store tells it again after each start until the transaction is finished.</summary>
    void OnPurchaseSucceeded(string? storeId, string receipt, string transactionId);

    void OnPurchaseFailed(string? storeId, PurchaseProblem reason, string? message);
}
