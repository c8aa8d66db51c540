using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

public static class CatalogUtils
{
    /// <summary>Whether a store sells a product.</summary>
    public static bool IsValidStore(VIAPProduct record, StoreType storeType) => IsValidStore(record, storeType, out _);

    /// <inheritdoc cref="IsValidStore(VIAPProduct, StoreType)"/>
    /// <param name="storeProductId">The id of the product there.</param>
    public static bool IsValidStore(VIAPProduct record, StoreType storeType, out string? storeProductId)
    {
        storeProductId = null;
        var key = storeType.ToStoreString();
        return record.Stores?.Contains(key) == true && record.StoreProductIds?.TryGetValue(key, out storeProductId) == true;
    }
}

public static class CatalogProductExtensions
{
    /// <summary>What kind of product the text of a catalogue means. What nobody knows can be bought again and again.</summary>
    public static StoreProductType ToStoreProductType(this string? storeType) => storeType?.ToUpperInvariant() switch
    {
        "DURABLE" => StoreProductType.NonConsumable,
        "SUBSCRIPTION" => StoreProductType.Subscription,
        _ => StoreProductType.Consumable,
    };
}
