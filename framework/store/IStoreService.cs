using Outside.Shop;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Buys and restores at the device's shop.</summary>
public interface IStoreService : IService
{
    /// <summary>Raised with what the shop sells, or with none when it is closed.</summary>
    event Action<IReadOnlyList<ShopOffer>?>? OnInitialized;

    /// <summary>Raised with what was paid, now or earlier. It is raised again at a later start unless all listeners could do their work.</summary>
    event Action<string>? OnPurchaseComplete;

    event Action<string, StoreError>? OnPurchaseFailed;

    event Action<string>? OnPurchaseDeferred;

    /// <summary>Raised after all earlier purchases were told of as complete.</summary>
    event Action<bool>? OnRestored;

    /// <summary>Whether the shop is open.</summary>
    bool IsInitialized { get; }

    void Initialize(IReadOnlyList<string> productIds);

    void Purchase(string productId);

    void RestorePurchases();
}
