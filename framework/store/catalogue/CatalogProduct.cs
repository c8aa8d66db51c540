using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A product that is sold directly, with what it gives.</summary>
public sealed class CatalogProduct
{
    public int Amount { get; private init; }

    public string? ProductName { get; private init; }

    public string? ProductCode { get; private init; }

    public string? StoreProductId { get; private init; }

    /// <summary>What a bundle holds, and how much of it.</summary>
    public Dictionary<string, int>? BundleItemList { get; private init; }

    public float Price { get; private init; }

    public string? IconPrefab { get; private init; }

    public string? ParticlePrefab { get; private init; }

    public string? SaveId { get; private init; }

    /// <summary>Such as "consumable".</summary>
    public string? StoreType { get; private init; }

    public string[]? Tags { get; private init; }

    public bool IsCurrencyPack { get; private init; }

    public int SubscriptionDays { get; private init; }

    public bool LimitToOne { get; private init; }

    public string ValueStampText { get; private init; } = "";

    public string? DebugAnalyticsStoreItemName { get; private init; }

    /// <summary>The products among the records that are sold directly.</summary>
    public static CatalogProduct[]? FromProductDataList(IEnumerable<VIAPProduct>? records) =>
        records == null ? null : [.. records.OfType<VIAPProduct>().Select(FromProductData).OfType<CatalogProduct>()];

    /// <summary>None for a product that is not sold directly.</summary>
    public static CatalogProduct? FromProductData(VIAPProduct record) =>
        !CatalogUtils.IsValidStore(record, IAP.StoreType.DirectPayAndroid, out var storeProductId) ? null : new CatalogProduct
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
