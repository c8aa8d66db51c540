using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Keeps purchases that are paid but not yet granted, also over restarts.</summary>
public interface IPurchaseHandler
{
    /// <summary>Calls back once with whether the store has opened: at once when that is known.</summary>
    void EnsureStoreInitialization(Action<bool>? onInitialization);

    Task<bool> WaitForStoreInitialization();

    bool HasUnhandledPurchaseItem();

    /// <summary>All kept purchases, the oldest first; none when there are none.</summary>
    PurchaseInfo[]? GetPurchaseItemList();

    /// <summary>The kept purchases as the store sells them now; none when it has none of them.</summary>
    StoreProduct[]? GetStoreItemList();

    void CommitAll();

    bool Commit(StoreProduct storeProduct);

    /// <summary>Forgets the first kept purchase of a product; false when there is none.</summary>
    bool Commit(string storeProductId);
}

public interface IPurchaseHandlerService : IService, IPurchaseHandler;
