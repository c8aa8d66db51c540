using Outside.Shop;

namespace Vrelworks.Framework.Services.IAP;

/// <content>What the device's shop tells.</content>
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
        Logger.Error($"Adapter initialization has failed with reason: {{0}}{(message == null ? "" : " - {1}")}", reason, message);
        _onInitializeFailed?.Invoke(reason switch
        {
            ShopClosure.PurchasingUnavailable => StoreInitializationFailureReason.PurchasingUnavailable,
            ShopClosure.NoProductsAvailable => StoreInitializationFailureReason.NoProductsAvailable,
            ShopClosure.AppNotKnown => StoreInitializationFailureReason.AppNotKnown,
            _ => StoreInitializationFailureReason.Unknown,
        });
    }

    /// <summary>Always pending: the store service confirms it when the player has what he paid for.</summary>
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
            Logger.Error(
                $"Purchase for product {{0}} has failed, reason: {{1}}{(message == null ? "" : ", message: {2}")}", product.Id, reason, message);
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
