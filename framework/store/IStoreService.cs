using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>
/// Sells, restores and lists products through the platform's shop. Handlers run on the main thread, in the order in which they were added.
/// </summary>
public interface IStoreService : IService
{
    /// <summary>Whether the shop is open.</summary>
    bool Initialized { get; }

    /// <summary>The products for sale. Empty until the shop is open.</summary>
    IReadOnlyList<StoreProduct> Products { get; }

    /// <summary>
    /// Returns the product with the given ID or store-specific ID. If there is none, returns a placeholder that cannot be purchased.
    /// </summary>
    StoreProduct GetProduct(string productId);

    StoreProduct GetProductWithId(string productId);

    StoreProduct GetProductWithStoreSpecificId(string productId);

    StoreSubscriptionInfo GetSubscriptionInfo(string productId);

    void Initialize(IReadOnlyList<StoreProductDefinition> definitions);

    void Purchase(string productId);

    void RestorePurchases();

    /// <summary>
    /// Adds a function that can change the fields of each revenue event before the event is sent. If there are several functions, the
    /// result of the last one is sent.
    /// </summary>
    void SetCustomServerRevenueEventPropertiesFieldsSetter(Func<IDictionary<string, string?>, IDictionary<string, string?>> setter);

    void AddInitializedHandler(Action<IReadOnlyList<StoreProduct>> handler);

    void AddInitializeFailedHandler(Action<StoreInitializationFailureReason> handler);

    /// <summary>
    /// Adds a handler that is called for each payment, including payments from earlier runs. If a handler throws or the data cannot be
    /// saved, the handlers are called again for this payment at the next start.
    /// </summary>
    void AddPurchaseCompleteHandler(Action<StoreProduct> handler);

    void AddPurchaseFailedHandler(Action<string, StorePurchaseFailureReason> handler);

    /// <summary>
    /// Adds a handler that is called after the last product has been restored. The handler receives true if the restore succeeded.
    /// </summary>
    void AddRestoreProcessInitializedHandler(Action<bool> handler);

    void AddPurchaseDeferredHandler(Action<StoreProduct> handler);

    void AddPromotionalPurchaseHandler(Action<StoreProduct> handler);

    void ClearListeners();

    ReceiptObject? ParseReceiptObject(string? storeReceiptData);
}
