using Outside.Shop;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Something that was paid.</summary>
/// <param name="WasDeferred">Whether somebody had to approve it first, perhaps in an earlier run.</param>
public readonly record struct StorePurchase(string ProductId, bool WasDeferred);

/// <summary>Buys and restores at the device's shop.</summary>
public interface IStoreService : IService
{
    /// <summary>Raised with what the shop sells, or with none when it is closed.</summary>
    event Action<IReadOnlyList<ShopOffer>?>? OnInitialized;

    event Action<StorePurchase>? OnPurchaseComplete;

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
