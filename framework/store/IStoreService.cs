using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Buys, restores and lists at the platform's shop. Handlers run on the main thread, in the order in which they were added.</summary>
public interface IStoreService : IService
{
    /// <summary>Whether the shop is open.</summary>
    bool Initialized { get; }

    /// <summary>What the shop sells; nothing before it is open.</summary>
    IReadOnlyList<StoreProduct> Products { get; }

    /// <summary>Found by its id, then by that of the platform's store; a product that is not sold when there is none.</summary>
    StoreProduct GetProduct(string productId);

    StoreProduct GetProductWithId(string productId);

    StoreProduct GetProductWithStoreSpecificId(string productId);

    StoreSubscriptionInfo GetSubscriptionInfo(string productId);

    void Initialize(IReadOnlyList<StoreProductDefinition> definitions);

    void Purchase(string productId);

    void RestorePurchases();

    /// <summary>Has the last word on what a server learns of each payment.</summary>
    void SetCustomServerRevenueEventPropertiesFieldsSetter(Func<IDictionary<string, string?>, IDictionary<string, string?>> setter);

    void AddInitializedHandler(Action<IReadOnlyList<StoreProduct>> handler);

    void AddInitializeFailedHandler(Action<StoreInitializationFailureReason> handler);

    /// <summary>
    /// Told of each payment, whenever it was made. It is told again at a later start unless all handlers do their work and the disk has what
    /// they stored.
    /// </summary>
    void AddPurchaseCompleteHandler(Action<StoreProduct> handler);

    void AddPurchaseFailedHandler(Action<string, StorePurchaseFailureReason> handler);

    /// <summary>Told after the last restored product.</summary>
    void AddRestoreProcessInitializedHandler(Action<bool> handler);

    void AddPurchaseDeferredHandler(Action<StoreProduct> handler);

    void AddPromotionalPurchaseHandler(Action<StoreProduct> handler);

    void ClearListeners();

    ReceiptObject? ParseReceiptObject(string? storeReceiptData);
}
