using Nexo;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Adds and removes the platform's suffix of product IDs, and stores which purchases are waiting for approval.</summary>
public static class StoreUtils
{
    private const string PlayPointsPrefix = "playpoints_";
    private const string DeferredKey = "deferred_storeproduct_key";
    private static readonly TimeSpan MaxApprovalTime = TimeSpan.FromDays(60);

    /// <summary>Returns whether the player pays for the product with the platform's points instead of money.</summary>
    public static bool IsPlayPoints(string? productId) => productId?.StartsWith(PlayPointsPrefix, StringComparison.Ordinal) == true;

    public static bool IsPlayPoints(StoreProduct product) => IsPlayPoints(product.ProductId);

    public static bool IsPlayPoints(StoreProductDefinition definition) => IsPlayPoints(definition.ProductId);

    public static void SavePersistDeferredProductId(IPersistencyService persistence, string productId)
    {
        var deferredPurchases = ReadDeferredPurchases(persistence) ?? [];
        deferredPurchases.Add(new DeferredStoreData { ProductId = productId, UtcDateTime = Clock.UtcNow });
        WriteDeferredPurchases(persistence, deferredPurchases);
    }

    public static bool IsPersistDeferredProductIdExist(IPersistencyService persistence, string productId) =>
        ReadDeferredPurchases(persistence)?.Exists(entry => entry.ProductId == productId) == true;

    /// <summary>Removes a product from the purchases that await approval. Also removes purchases that have waited for too long.</summary>
    /// <param name="removeAll">Whether to remove all entries of the product instead of only the oldest.</param>
    public static void RemovePersistDeferredProductId(IPersistencyService persistence, string productId, bool removeAll = false)
    {
        if (ReadDeferredPurchases(persistence) is not { } deferredPurchases)
        {
            return;
        }

        if (removeAll)
        {
            deferredPurchases.RemoveAll(entry => entry.ProductId == productId);
        }
        else if (deferredPurchases.Find(entry => entry.ProductId == productId) is { } oldestEntry)
        {
            deferredPurchases.Remove(oldestEntry);
        }

        deferredPurchases.RemoveAll(static entry => Clock.UtcNow - entry.UtcDateTime >= MaxApprovalTime);
        WriteDeferredPurchases(persistence, deferredPurchases);
    }

    /// <summary>Returns the suffix that this platform appends to product IDs. Always empty.</summary>
    public static string GetProductIdSuffix() => "";

    public static string GetProductId(string idOrCode) => idOrCode + GetProductIdSuffix();

    public static string GetVanillaProductId(string idOrCode) =>
        idOrCode.EndsWith(GetProductIdSuffix(), StringComparison.Ordinal) ? idOrCode[..^GetProductIdSuffix().Length] : idOrCode;

    private static List<DeferredStoreData>? ReadDeferredPurchases(IPersistencyService persistence)
    {
        var json = persistence.GetString(DeferredKey, null);
        return string.IsNullOrEmpty(json) ? null : json.Deserialize<List<DeferredStoreData>>();
    }

    private static void WriteDeferredPurchases(IPersistencyService persistence, List<DeferredStoreData> deferred)
    {
        persistence.SetString(DeferredKey, deferred.Serialize(), flush: false);
        persistence.PersistData();
    }

    private sealed class DeferredStoreData
    {
        public string? ProductId { get; set; }

        public DateTime UtcDateTime { get; set; }
    }
}
