using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>
/// Connects the store service to the platform's shop. Handlers run on the main thread, in the order in which they were added.
/// </summary>
public interface IStoreAdapter
{
    bool Initialized { get; }

    IReadOnlyList<StoreProduct> Products { get; }

    StoreProduct GetProduct(string productId);

    StoreProduct GetProductWithId(string productId);

    StoreProduct GetProductWithStoreSpecificId(string productId);

    StoreSubscriptionInfo GetSubscriptionInfo(string productId);

    /// <summary>Starts connecting to the platform's shop. The result is reported to the handlers, not by the returned task.</summary>
    Task Initialize(IReadOnlyList<StoreProductDefinition> definitions);

    void Purchase(string productId);

    /// <summary>
    /// Tells the platform's shop that the player has received the product. Until then, the shop reports the payment again at each start.
    /// </summary>
    void CompletePurchase(string productId);

    void RestorePurchases();

    /// <summary>Returns the data that proves a payment to a server. Empty if the receipt cannot be read.</summary>
    IDictionary<string, string?> GetReceiptDictionary(StoreProduct storeProduct);

    void AddInitializedHandler(Action handler);

    void AddInitializeFailedHandler(Action<StoreInitializationFailureReason> handler);

    void AddPurchaseCompleteHandler(Action<StoreProduct> handler);

    void AddPurchaseFailedHandler(Action<string, StorePurchaseFailureReason> handler);

    void AddRestoreProcessInitializedHandler(Action<bool> handler);

    void AddPurchaseDeferredHandler(Action<StoreProduct> handler);

    void AddPromotionalPurchaseHandler(Action<StoreProduct> handler);

    void ClearListeners();

    ReceiptObject? ParseReceiptObject(string? storeReceiptData);

    void SetPersistencyService(IPersistencyService persistence);
}
