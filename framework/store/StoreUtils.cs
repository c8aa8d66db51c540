/*
 * Keeps the waiting purchases as one JSON list under a single persistence key. Each change reads
 * the whole list, edits it and writes it back, and nothing is cached between calls.
 */
using Newtonsoft.Json;
using Nexo;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Remembers over restarts which purchases wait for somebody's approval.</summary>
public static class StoreUtils
{
    private const string Key = "deferred_storeproduct_key";
    private static readonly TimeSpan LongestWait = TimeSpan.FromDays(60);

    public static void SavePersistDeferredProductId(IPersistencyService persistence, string productId)
    {
        var deferred = Read(persistence);
        // Adds without looking for duplicates, so saving the same product twice leaves two
        // entries, and one removal takes away only the earlier one.
        deferred.Add(new DeferredStoreData { ProductId = productId, UtcDateTime = Clock.UtcNow });
        Write(persistence, deferred);
    }

    /// <summary>
    /// Does not look at the age: an entry of 61 days still counts until a successful removal sweeps
    /// it out.
    /// </summary>
    public static bool IsPersistDeferredProductIdExist(IPersistencyService persistence, string productId) =>
        Read(persistence).Exists(entry => entry.ProductId == productId);

    /// <summary>Forgets a purchase that was waiting, and those that have waited too long; false when it was not waiting.</summary>
    public static bool RemovePersistDeferredProductId(IPersistencyService persistence, string productId)
    {
        var deferred = Read(persistence);
        var place = deferred.FindIndex(entry => entry.ProductId == productId);
        if (place < 0)
        {
            return false;
        }

        deferred.RemoveAt(place);
        // An entry of exactly 60 days is dropped too. This runs after RemoveAt, because it can
        // shift positions and make the found index wrong.
        deferred.RemoveAll(static entry => Clock.UtcNow - entry.UtcDateTime >= LongestWait);
        Write(persistence, deferred);
        return true;
    }

    private static void Write(IPersistencyService persistence, List<DeferredStoreData> deferred) =>
        persistence.SetString(Key, JsonConvert.SerializeObject(deferred), true);

    private static List<DeferredStoreData> Read(IPersistencyService persistence)
    {
        try
        {
            return JsonConvert.DeserializeObject<List<DeferredStoreData>>(persistence.GetString(Key, null) ?? "") ?? [];
        }
        catch (JsonException)
        {
            // Unreadable JSON counts as no waiting purchases, and the next Write replaces it.
            return [];
        }
    }

    /// <summary>
    /// The property names are also the JSON keys, so renaming one makes entries that are already
    /// saved lose that value.
    /// </summary>
    private sealed class DeferredStoreData
    {
        public string ProductId { get; set; } = "";

        public DateTime UtcDateTime { get; set; }
    }
}
