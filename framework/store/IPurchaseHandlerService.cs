using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Keeps purchases that are paid but not yet granted, also over restarts.</summary>
public interface IPurchaseHandler
{
    bool HasUnhandledPurchaseItem();

    /// <summary>All kept purchases, the oldest first; none when there are none.</summary>
    PurchaseInfo[]? GetPurchaseItemList();

    /// <summary>Forgets the first kept purchase of a product; false when there is none.</summary>
    bool Commit(string storeProductId);

    void CommitAll();
}

public interface IPurchaseHandlerService : IService, IPurchaseHandler;

/// <summary>A purchase as it is kept.</summary>
public class PurchaseInfo
{
    public string ProductId = "";
}
