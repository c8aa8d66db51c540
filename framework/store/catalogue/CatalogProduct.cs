using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A product that players buy directly from the studio.</summary>
public sealed class CatalogProduct
{
    public int Amount { get; private init; }

    public string? ProductName { get; private init; }

    public string? ProductCode { get; private init; }

    public string? StoreProductId { get; private init; }

    /// <summary>The contents of a bundle, with the amount of each item.</summary>
    public Dictionary<string, int>? BundleItemList { get; private init; }

    public float Price { get; private init; }

    public string? IconPrefab { get; private init; }

    public string? ParticlePrefab { get; private init; }

    public string? SaveId { get; private init; }

    /// <summary>The type of the product, for example "consumable".</summary>
    public string? StoreType { get; private init; }

    public string[]? Tags { get; private init; }

    public bool IsCurrencyPack { get; private init; }

    public int SubscriptionDays { get; private init; }

    public bool LimitToOne { get; private init; }

    public string ValueStampText { get; private init; } = "";

    public string? DebugAnalyticsStoreItemName { get; private init; }

    /// <summary>Converts the records. Omits products that players cannot buy directly from the studio.</summary>
    public static CatalogProduct[]? FromProductDataList(IEnumerable<VIAPProduct>? records) =>
        records == null ? null : [.. records.OfType<VIAPProduct>().Select(FromProductData).OfType<CatalogProduct>()];

    /// <summary>Converts a record. Returns null if players can buy the product only in a platform's store.</summary>
    public static CatalogProduct? FromProductData(VIAPProduct record)
    {
        if (!CatalogUtils.IsValidStore(record, IAP.StoreType.DirectPayAndroid, out var storeProductId))
        {
            return null;
        }

        return new CatalogProduct
        {
            Amount = record.Amount,
            ProductName = record.ProductName,
            ProductCode = record.ProductCode,
            StoreProductId = storeProductId,
            BundleItemList = record.Adjustments,
            Price = record.Price,
            IconPrefab = record.IconPrefab,
            ParticlePrefab = record.ParticlePrefab,
            SaveId = record.SaveId,
            StoreType = record.StoreType,
            Tags = record.Tags?.OfType<string>().Select(static tag => tag.Trim()).Where(static tag => tag.Length > 0).ToArray(),
            IsCurrencyPack = record.IsCurrencyPack,
            SubscriptionDays = record.SubscriptionDays,
            LimitToOne = record.LimitToOne,
            ValueStampText = record.ValueStampText,
            DebugAnalyticsStoreItemName = record.DebugAnalyticsStoreItemName,
        };
    }
}
