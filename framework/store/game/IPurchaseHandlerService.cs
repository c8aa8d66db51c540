using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Stores paid purchases until the game has granted them. Stored purchases survive a restart of the game.</summary>
public interface IPurchaseHandler
{
    /// <summary>Calls back once, with true if the store has opened. If this is already known, calls back immediately.</summary>
    void EnsureStoreInitialization(Action<bool>? onInitialization);

    Task<bool> WaitForStoreInitialization();

    bool HasUnhandledPurchaseItem();

    /// <summary>Returns all stored purchases, oldest first, or null if there are none.</summary>
    PurchaseInfo[]? GetPurchaseItemList();

    /// <summary>
    /// Returns the products of all stored purchases, except products that are no longer for sale. Returns null if there are none.
    /// </summary>
    StoreProduct[]? GetStoreItemList();

    void CommitAll();

    bool Commit(StoreProduct storeProduct);

    /// <summary>
    /// Records that the game has granted the product, by deleting its oldest stored purchase. Returns false if there is none.
    /// </summary>
    bool Commit(string storeProductId);
}

public interface IPurchaseHandlerService : IService, IPurchaseHandler;
