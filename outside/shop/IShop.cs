namespace Outside.Shop;

/// <summary>The device's shop, in which people pay with real money. It speaks on the main thread, and never inside the call that asked it.</summary>
public interface IShop
{
    /// <summary>Opens the shop for a program, or tells it why that cannot be.</summary>
    void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer);
}

/// <summary>The program that sells something in the shop.</summary>
public interface IShopCustomer
{
    void OnOpened(IShopCounter counter);

    void OnClosed(ShopClosure reason, string? message);

    /// <summary>Something was paid: now, earlier, or on another device. What stays pending is told again at each start until it is confirmed.</summary>
    PurchaseProcessing OnPurchase(ShopProduct product);

    void OnPurchaseFailed(ShopProduct product, PurchaseProblem reason, string? message);

    /// <summary>Somebody else has to approve the purchase first. Then it is told as paid, or never again.</summary>
    void OnDeferred(ShopProduct product);

    /// <summary>The player wants to buy something that he has seen in the shop itself.</summary>
    void OnPromotion(ShopProduct product);
}

/// <summary>The open shop.</summary>
public interface IShopCounter
{
    /// <summary>Everything that was wanted and is known there.</summary>
    IReadOnlyList<ShopProduct> Products { get; }

    /// <summary>Has the player pay, which ends in one call to the customer.</summary>
    void Buy(string productId);

    /// <summary>The program has stored what was bought. Also from inside <see cref="IShopCustomer.OnPurchase"/>.</summary>
    void Confirm(string productId);

    /// <summary>Tells all lasting purchases of the player again, and then whether that went well.</summary>
    void Restore(Action<bool, string?> answer);

    /// <summary>None when the product is no subscription of the player.</summary>
    ShopSubscription? GetSubscription(string productId);
}
