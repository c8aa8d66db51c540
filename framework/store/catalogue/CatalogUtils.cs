using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

public static class CatalogUtils
{
    /// <summary>Returns whether the store sells the product.</summary>
    public static bool IsValidStore(VIAPProduct record, StoreType storeType) => IsValidStore(record, storeType, out _);

    /// <inheritdoc cref="IsValidStore(VIAPProduct, StoreType)"/>
    /// <param name="storeProductId">The ID of the product in the store.</param>
    public static bool IsValidStore(VIAPProduct record, StoreType storeType, out string? storeProductId)
    {
        storeProductId = null;
        var storeName = storeType.ToStoreString();
        return record.Stores?.Contains(storeName) == true && record.StoreProductIds?.TryGetValue(storeName, out storeProductId) == true;
    }
}

public static class CatalogProductExtensions
{
    /// <summary>Converts a product type from the catalogue. Unknown types count as consumable.</summary>
    public static StoreProductType ToStoreProductType(this string? storeType) => storeType?.ToUpperInvariant() switch
    {
        "DURABLE" => StoreProductType.NonConsumable,
        "SUBSCRIPTION" => StoreProductType.Subscription,
        _ => StoreProductType.Consumable,
    };
}
