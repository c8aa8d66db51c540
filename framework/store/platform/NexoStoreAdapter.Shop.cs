using Outside.Shop;

namespace Vrelworks.Framework.Services.IAP;

/// <content>Handles the callbacks of the device's shop.</content>
public partial class NexoStoreAdapter : IShopCustomer
{
    void IShopCustomer.OnOpened(IShopCounter counter)
    {
        Logger.Debug("Initialized");
        _counter = counter;
        Logger.Debug("Adapter has been initialized");
        _onInitialized?.Invoke();
    }

    void IShopCustomer.OnClosed(ShopClosure reason, string? message)
    {
        const string Text = "Adapter initialization has failed with reason: {0}";
        Logger.Error(message == null ? Text : Text + " - {1}", reason, message);
        _onInitializeFailed?.Invoke(reason switch
        {
            ShopClosure.PurchasingUnavailable => StoreInitializationFailureReason.PurchasingUnavailable,
            ShopClosure.NoProductsAvailable => StoreInitializationFailureReason.NoProductsAvailable,
            ShopClosure.AppNotKnown => StoreInitializationFailureReason.AppNotKnown,
            _ => StoreInitializationFailureReason.Unknown,
        });
    }

    /// <summary>
    /// Always returns <see cref="PurchaseProcessing.Pending"/>. The store service closes the purchase once the player has received the product.
    /// </summary>
    PurchaseProcessing IShopCustomer.OnPurchase(ShopProduct product)
    {
        Logger.Debug(
            "Processing the Purchase: (PurchasedProduct: {0}, HasReceipt: {1}, TransactionId: {2})",
            product.Id,
            product.Receipt != null,
            product.TransactionId);
        _onPurchaseComplete?.Invoke(ConvertStoreProduct(product));
        return PurchaseProcessing.Pending;
    }

    void IShopCustomer.OnPurchaseFailed(ShopProduct product, PurchaseProblem reason, string? message)
    {
        if (reason != PurchaseProblem.UserCancelled)
        {
            const string Text = "Purchase for product {0} has failed, reason: {1}";
            Logger.Error(message == null ? Text : Text + ", message: {2}", product.Id, reason, message);
        }

        _onPurchaseFailed?.Invoke(product.Id, reason switch
        {
            PurchaseProblem.PurchasingUnavailable => StorePurchaseFailureReason.PurchasingUnavailable,
            PurchaseProblem.ExistingPurchasePending => StorePurchaseFailureReason.ExistingPurchasePending,
            PurchaseProblem.ProductUnavailable => StorePurchaseFailureReason.ProductUnavailable,
            PurchaseProblem.SignatureInvalid => StorePurchaseFailureReason.SignatureInvalid,
            PurchaseProblem.UserCancelled => StorePurchaseFailureReason.UserCancelled,
            PurchaseProblem.PaymentDeclined => StorePurchaseFailureReason.PaymentDeclined,
            PurchaseProblem.DuplicateTransaction => StorePurchaseFailureReason.DuplicateTransaction,
            _ => StorePurchaseFailureReason.Unknown,
        });
    }

    void IShopCustomer.OnDeferred(ShopProduct product)
    {
        StoreUtils.SavePersistDeferredProductId(_persistencyService!, product.Id);
        Logger.Debug("Purchase deferred: {0}", product.Id);
        _onPurchaseDeferred?.Invoke(ConvertStoreProduct(product));
    }

    void IShopCustomer.OnPromotion(ShopProduct product) => _onPromotionalPurchase?.Invoke(ConvertStoreProduct(product));
}
