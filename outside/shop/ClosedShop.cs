using Nexo;

namespace Outside.Shop;

/// <summary>Represents a device without a shop. Opening the shop always fails.</summary>
public sealed class ClosedShop : IShop
{
    public void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer) =>
        MainThread.Post(() => customer.OnClosed(ShopClosure.PurchasingUnavailable, "This device has no shop."));
}
