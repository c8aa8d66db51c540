using Nexo;
using Outside.Shop;

namespace Vrelworks.Framework.Services.IAP;

/// <content>The records of the shop as those of the store.</content>
public partial class NexoStoreAdapter
{
    /// <summary>None for a text that is no receipt. Parts that cannot be read are left out.</summary>
    public ReceiptObject? ParseReceiptObject(string? storeReceiptData)
    {
        var receipt = new ReceiptObject();
        if (string.IsNullOrEmpty(storeReceiptData) || !receipt.PopulateFromJson(storeReceiptData))
        {
            return null;
        }

        // A store that adds nothing of its own gives the payload alone.
        receipt.Payload ??= storeReceiptData;
        var payload = new AndroidReceiptPayloadObject();
        if (!payload.PopulateFromJson(receipt.Payload))
        {
            return receipt;
        }

        receipt.androidReceipt = payload;
        var json = new AndroidReceiptJsonObject();
        if (payload.Json != null && json.PopulateFromJson(payload.Json))
        {
            payload.jsonObject = json;
        }

        return receipt;
    }

    private static ShopArticle ConvertDefinition(StoreProductDefinition definition) => new(
        definition.ProductId,
        definition.StoreProductType switch
        {
            StoreProductType.NonConsumable => ShopArticleKind.NonConsumable,
            StoreProductType.Subscription => ShopArticleKind.Subscription,
            _ => ShopArticleKind.Consumable,
        },
        new Dictionary<string, string>
        {
            ["AppleAppStore"] = definition.AppleProductId,
            ["GooglePlay"] = definition.GoogleProductId,
            ["AmazonApps"] = definition.GoogleProductId,
        });

    private static StoreSubscriptionInfo ConvertSubscription(ShopSubscription subscription) => new(
        StateOf(subscription.IsSubscribed),
        StateOf(subscription.IsExpired),
        StateOf(subscription.IsCancelled),
        StateOf(subscription.IsFreeTrial),
        StateOf(subscription.IsAutoRenewing),
        StateOf(subscription.IsIntroductoryPrice),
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

    private static SubscriptionInfoState StateOf(bool? fact) => fact switch
    {
        true => SubscriptionInfoState.True,
        false => SubscriptionInfoState.False,
        null => SubscriptionInfoState.Unsupported,
    };

    private StoreProduct ConvertStoreProduct(ShopProduct product)
    {
        var type = product.Kind switch
        {
            ShopArticleKind.NonConsumable => StoreProductType.NonConsumable,
            ShopArticleKind.Subscription => StoreProductType.Subscription,
            _ => StoreProductType.Consumable,
        };
        return new StoreProduct(
            new StoreProductDefinition(product.Id, type, product.StoreId, product.StoreId, product.StoreId),
            product.IsEnabled,
            product.IsAvailable,
            product.PriceText,
            product.Title,
            product.Description,
            product.Currency,
            product.Price)
        {
            Receipt = product.Receipt ?? "",
            TransactionId = ParseReceiptObject(product.Receipt)?.androidReceipt?.jsonObject?.orderId is { Length: > 0 } order
                ? order
                : product.TransactionId ?? "",
        };
    }
}
