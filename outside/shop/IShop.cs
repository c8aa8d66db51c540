namespace Outside.Shop;

/// <summary>
/// The device's shop for purchases with real money. Callbacks run on the main thread, and never inside the call that caused them.
/// </summary>
public interface IShop
{
    /// <summary>Opens the shop for a program. The result is reported to <paramref name="listener"/>.</summary>
    void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener);
}

/// <summary>Receives the events of the shop. Implemented by the program that sells products.</summary>
public interface IShopListener
{
    void OnOpened(IShopConnection shop);

    void OnUnavailable(ShopUnavailableReason reason, string? message);

    /// <summary>
    /// Called when a product has been paid for, possibly in an earlier run or on another device. The call is repeated at each start until
    /// the purchase is confirmed.
    /// </summary>
    PurchaseProcessingResult OnPurchase(ShopProduct product);

    void OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message);

    /// <summary>
    /// Called when another person must approve the purchase first. If they approve it, <see cref="OnPurchase"/> is called later. If they do
    /// not, there is no further call.
    /// </summary>
    void OnDeferred(ShopProduct product);

    /// <summary>Called when the player has selected a product outside the program, in the shop itself.</summary>
    void OnPromotedPurchase(ShopProduct product);
}

/// <summary>The connection to an opened shop. The program uses it to sell its products.</summary>
public interface IShopConnection
{
    /// <summary>The products that the player can buy. Only includes requested products that the shop actually sells.</summary>
    IReadOnlyList<ShopProduct> Products { get; }

    /// <summary>
    /// Starts a purchase. The result is reported in one call to the <see cref="IShopListener"/>, or in two if the purchase is deferred and
    /// then approved.
    /// </summary>
    void Buy(string productId);

    /// <summary>
    /// Confirms that the program has stored what the player bought. Can be called inside <see cref="IShopListener.OnPurchase"/>.
    /// </summary>
    void Confirm(string productId);

    /// <summary>
    /// Reports each non-consumable product and subscription that the player owns to <see cref="IShopListener.OnPurchase"/> again. Then
    /// calls <paramref name="onFinished"/> with the result.
    /// </summary>
    void Restore(Action<bool, string?> onFinished);

    /// <summary>Returns the player's subscription to a product, or null if there is none.</summary>
    ShopSubscription? GetSubscription(string productId);
}
