/*
 * Translates the shop's products, subscriptions and receipts into the store service's records, and
 * product definitions in the other direction. ConvertStoreProduct uses ParseReceiptObject to look
 * for an order ID inside the receipt; parts that are missing come back as null, and the shop's
 * transaction ID is used instead. The conversions neither read nor change the adapter's fields.
 */
using Nexo;
using Outside.Shop;

namespace Vrelworks.Framework.Services.IAP;

/// <content>Converts between the records of the shop and those of the store service.</content>
public partial class NexoStoreAdapter
{
    /// <summary>Parses a receipt. Returns null if the text is not a receipt, and omits parts that cannot be read.</summary>
    public ReceiptObject? ParseReceiptObject(string? storeReceiptData)
    {
        var receipt = new ReceiptObject();
        if (string.IsNullOrEmpty(storeReceiptData) || !receipt.PopulateFromJson(storeReceiptData))
        {
            return null;
        }

        // Some stores return the payload without a surrounding receipt.
        receipt.Payload ??= storeReceiptData;
        var payload = new AndroidReceiptPayloadObject();
        if (!payload.PopulateFromJson(receipt.Payload))
        {
            // The receipt is still returned, with androidReceipt left null, so callers have to
            // reach the inner parts with null checks.
            return receipt;
        }

        receipt.androidReceipt = payload;
        var purchaseDetails = new AndroidReceiptJsonObject();
        // The purchase details are JSON text within the payload's text, hence one more parse. If
        // it fails, jsonObject stays null but the signature remains available.
        if (payload.Json != null && purchaseDetails.PopulateFromJson(payload.Json))
        {
            payload.jsonObject = purchaseDetails;
        }

        return receipt;
    }

    /// <summary>
    /// Types other than the two named become Consumable. Amazon gets the Google ID, so a product
    /// sold there needs the same ID in both shops.
    /// </summary>
    private static ShopProductDefinition ConvertDefinition(StoreProductDefinition definition) => new(
        definition.ProductId,
        definition.StoreProductType switch
        {
            StoreProductType.NonConsumable => ShopProductKind.NonConsumable,
            StoreProductType.Subscription => ShopProductKind.Subscription,
            _ => ShopProductKind.Consumable,
        },
        new Dictionary<string, string>
        {
            ["AppleAppStore"] = definition.AppleProductId,
            ["GooglePlay"] = definition.GoogleProductId,
            ["AmazonApps"] = definition.GoogleProductId,
        });

    /// <summary>
    /// The remaining time is computed here: with an expiry at 12:00 and the clock at 11:00 it is
    /// one hour, and once the expiry is reached it is the default value.
    /// </summary>
    private static StoreSubscriptionInfo ConvertSubscription(ShopSubscription subscription) => new(
        ToSubscriptionState(subscription.IsSubscribed),
        ToSubscriptionState(subscription.IsExpired),
        ToSubscriptionState(subscription.IsCancelled),
        ToSubscriptionState(subscription.IsFreeTrial),
        ToSubscriptionState(subscription.IsAutoRenewing),
        ToSubscriptionState(subscription.IsIntroductoryPrice),
        subscription.ProductId,
        subscription.PurchaseDate,
        subscription.ExpireDate,
        subscription.CancelDate,
        subscription.ExpireDate > Clock.UtcNow ? subscription.ExpireDate - Clock.UtcNow : default,
        subscription.IntroductoryPrice,
        subscription.IntroductoryPeriod,
        subscription.IntroductoryPeriods,
        subscription.TrialPeriod,
        subscription.Period,
        subscription.TrialPeriodText,
        subscription.Details);

    /// <summary>
    /// Keeps an unknown answer apart from a negative one: null becomes Unsupported, not False.
    /// </summary>
    private static SubscriptionInfoState ToSubscriptionState(bool? value) => value switch
    {
        true => SubscriptionInfoState.True,
        false => SubscriptionInfoState.False,
        null => SubscriptionInfoState.Unsupported,
    };

    private StoreProduct ConvertStoreProduct(ShopProduct product)
    {
        var productType = product.Kind switch
        {
            ShopProductKind.NonConsumable => StoreProductType.NonConsumable,
            ShopProductKind.Subscription => StoreProductType.Subscription,
            _ => StoreProductType.Consumable,
        };

        // If the receipt contains Google's order ID, this ID identifies the payment.
        var orderId = ParseReceiptObject(product.Receipt)?.androidReceipt?.jsonObject?.orderId;
        // With order ID "A1" and transaction ID "T9" the result is "A1"; with a null or empty
        // order ID it is "T9".
        var transactionId = string.IsNullOrEmpty(orderId) ? product.TransactionId : orderId;
        // The shop's single store ID fills the Apple, Google and standalone fields alike. A null
        // receipt becomes an empty string, which makes HasReceipt false.
        return new StoreProduct(
            new StoreProductDefinition(
                product.Id,
                productType,
                AppleProductId: product.StoreId,
                GoogleProductId: product.StoreId,
                StandaloneProductId: product.StoreId),
            product.IsEnabled,
            product.IsAvailable,
            product.PriceText,
            product.Title,
            product.Description,
            product.Currency,
            product.Price)
        {
            Receipt = product.Receipt ?? "",
            TransactionId = transactionId ?? "",
        };
    }
}
