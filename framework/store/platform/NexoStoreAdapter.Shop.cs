/*
 * Receives what the device's shop reports once Initialize has passed this adapter to it as the
 * listener. The callbacks convert the shop's product or reason, where there is one, into the store
 * service's type and pass it to the handlers added for that event. Opening also stores the
 * connection that the rest of the adapter works with, and a deferred payment is also written to
 * persistent storage.
 */
using Outside.Shop;

namespace Vrelworks.Framework.Services.IAP;

/// <content>Handles the callbacks of the device's shop.</content>
public partial class NexoStoreAdapter : IShopListener
{
    void IShopListener.OnOpened(IShopConnection shop)
    {
        Logger.Debug("Initialized");
        // Set before the handlers run, because it makes Initialized true and they may read
        // products or buy straight away.
        _shop = shop;
        Logger.Debug("Adapter has been initialized");
        _onInitialized?.Invoke();
    }

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message)
    {
        const string MessageFormat = "Adapter initialization has failed with reason: {0}";
        Logger.Error(message == null ? MessageFormat : MessageFormat + " - {1}", reason, message);
        _onInitializeFailed?.Invoke(reason switch
        {
            ShopUnavailableReason.PurchasingUnavailable => StoreInitializationFailureReason.PurchasingUnavailable,
            ShopUnavailableReason.NoProductsAvailable => StoreInitializationFailureReason.NoProductsAvailable,
            ShopUnavailableReason.AppNotKnown => StoreInitializationFailureReason.AppNotKnown,
            _ => StoreInitializationFailureReason.Unknown,
        });
    }

    /// <summary>
    /// Always returns <see cref="PurchaseProcessingResult.Pending"/>. The store service completes the purchase once the player has received
    /// the product.
    /// </summary>
    PurchaseProcessingResult IShopListener.OnPurchase(ShopProduct product)
    {
        Logger.Debug(
            "Processing the Purchase: (PurchasedProduct: {0}, HasReceipt: {1}, TransactionId: {2})",
            product.Id,
            product.Receipt != null,
            product.TransactionId);
        // Handlers receive the converted product, whose transaction ID is the order ID if the
        // receipt has one. With no handler added, the purchase still stays pending.
        _onPurchaseComplete?.Invoke(ConvertStoreProduct(product));
        return PurchaseProcessingResult.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message)
    {
        // A cancellation is the player's choice and is not logged as an error, but the handlers
        // below are told of it as well.
        if (reason != PurchaseFailureReason.UserCancelled)
        {
            const string MessageFormat = "Purchase for product {0} has failed, reason: {1}";
            Logger.Error(message == null ? MessageFormat : MessageFormat + ", message: {2}", product.Id, reason, message);
        }

        _onPurchaseFailed?.Invoke(product.Id, reason switch
        {
            PurchaseFailureReason.PurchasingUnavailable => StorePurchaseFailureReason.PurchasingUnavailable,
            PurchaseFailureReason.ExistingPurchasePending => StorePurchaseFailureReason.ExistingPurchasePending,
            PurchaseFailureReason.ProductUnavailable => StorePurchaseFailureReason.ProductUnavailable,
            PurchaseFailureReason.SignatureInvalid => StorePurchaseFailureReason.SignatureInvalid,
            PurchaseFailureReason.UserCancelled => StorePurchaseFailureReason.UserCancelled,
            PurchaseFailureReason.PaymentDeclined => StorePurchaseFailureReason.PaymentDeclined,
            PurchaseFailureReason.DuplicateTransaction => StorePurchaseFailureReason.DuplicateTransaction,
            _ => StorePurchaseFailureReason.Unknown,
        });
    }

    void IShopListener.OnDeferred(ShopProduct product)
    {
        // Uses the service given to SetPersistencyService, which has to be called before a payment
        // can be deferred. The ID is saved first, so handlers run with it already stored.
        StoreUtils.SavePersistDeferredProductId(_persistencyService!, product.Id);
        Logger.Debug("Purchase deferred: {0}", product.Id);
        _onPurchaseDeferred?.Invoke(ConvertStoreProduct(product));
    }

    /// <summary>
    /// Does not buy anything itself: starting the purchase is left to a handler.
    /// </summary>
    void IShopListener.OnPromotedPurchase(ShopProduct product) => _onPromotionalPurchase?.Invoke(ConvertStoreProduct(product));
}
