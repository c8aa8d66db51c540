using Nexo;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>What all of the store knows of products, and which purchases wait for somebody's approval.</summary>
public static class StoreUtils
{
    private const string PlayPoints = "playpoints_";
    private const string DeferredKey = "deferred_storeproduct_key";
    private static readonly TimeSpan LongestDeferral = TimeSpan.FromDays(60);

    /// <summary>Whether a product is paid with the points of the platform.</summary>
    public static bool IsPlayPoints(string? productId) => productId?.StartsWith(PlayPoints, StringComparison.Ordinal) == true;

    public static bool IsPlayPoints(StoreProduct product) => IsPlayPoints(product.ProductId);

    public static bool IsPlayPoints(StoreProductDefinition definition) => IsPlayPoints(definition.ProductId);

    public static void SavePersistDeferredProductId(IPersistencyService persistence, string productId)
    {
        var deferred = Read(persistence) ?? [];
        deferred.Add(new DeferredStoreData { ProductId = productId, UtcDateTime = Clock.UtcNow });
        Write(persistence, deferred);
    }

    public static bool IsPersistDeferredProductIdExist(IPersistencyService persistence, string productId) =>
        Read(persistence)?.Exists(entry => entry.ProductId == productId) == true;

    /// <summary>Forgets a purchase that waited for approval, and others that nobody will approve any more.</summary>
    /// <param name="isOver">Whether nothing more can come of it, however often somebody was asked.</param>
    public static void RemovePersistDeferredProductId(IPersistencyService persistence, string productId, bool isOver = false)
    {
        if (Read(persistence) is not { } deferred)
        {
            return;
        }

        if (isOver)
        {
            deferred.RemoveAll(entry => entry.ProductId == productId);
        }
        else if (deferred.FindIndex(entry => entry.ProductId == productId) is >= 0 and var first)
        {
            deferred.RemoveAt(first);
        }

        deferred.RemoveAll(static entry => Clock.UtcNow - entry.UtcDateTime >= LongestDeferral);
        Write(persistence, deferred);
    }

    /// <summary>What this platform adds to the ids of products: nothing.</summary>
    public static string GetProductIdSuffix() => "";

    public static string GetProductId(string idOrCode) => idOrCode + GetProductIdSuffix();

    public static string GetVanillaProductId(string idOrCode) =>
        idOrCode.EndsWith(GetProductIdSuffix(), StringComparison.Ordinal) ? idOrCode[..^GetProductIdSuffix().Length] : idOrCode;

    private static List<DeferredStoreData>? Read(IPersistencyService persistence) =>
        persistence.GetString(DeferredKey, null) is { Length: > 0 } text ? text.Deserialize<List<DeferredStoreData>>() : null;

    private static void Write(IPersistencyService persistence, List<DeferredStoreData> deferred)
    {
        persistence.SetString(DeferredKey, deferred.Serialize(), false);
        persistence.PersistData();
    }

    private sealed class DeferredStoreData
    {
        public string? ProductId { get; set; }

        public DateTime UtcDateTime { get; set; }
    }
}
