using Nexo;

namespace Outside.Shop;

/// <summary>Represents a device without a shop. Opening the shop always fails.</summary>
public sealed class UnavailableShop : IShop
{
    public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener) =>
        MainThread.Post(() => listener.OnUnavailable(ShopUnavailableReason.PurchasingUnavailable, "This device has no shop."));
}
