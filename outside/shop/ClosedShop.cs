using Nexo;

namespace Outside.Shop;

/// <summary>A device without a shop: nothing is sold there.</summary>
public sealed class ClosedShop : IShop
{
    public void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer) =>
        MainThread.Post(() => customer.OnClosed(ShopClosure.PurchasingUnavailable, "This device has no shop."));
}
