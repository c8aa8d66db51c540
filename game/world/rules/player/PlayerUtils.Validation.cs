/*
 * Edits a PlayerData in place so that its collections can be used without null checks and its
 * product and crop IDs exist in the ConfigData. UpdateRecord first fills or rebuilds the
 * collections, then checks their content against the configuration. An invalid product or active
 * order is dropped on its own, but one invalid entry discards the whole daily challenge. The
 * IsValid methods and CanBeGrown only judge.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <content>Repairs or removes invalid values in a player's saved data.</content>
public static partial class PlayerUtils
{
    /// <summary>The timer value that marks the seed boost as permanent. No lower value is valid for either boost.</summary>
    private const float PermanentTimer = -1;

    /// <summary>
    /// Adds missing values to a player's saved data, and removes items that the game no longer has, because they would cause errors.
    /// </summary>
    private static void UpdateRecord(PlayerData player, ConfigData config)
    {
        // A negative level would make xpForNextLevel read outside its array. Level 0 stays, and
        // AddXp raises it to 1.
        player.xpLevel = Math.Max(0, player.xpLevel);
        player.harvestAccelerateTimer = OfflineProgress.LimitTimer(player.harvestAccelerateTimer, minimum: PermanentTimer);
        player.seedBoostTimer = OfflineProgress.LimitTimer(player.seedBoostTimer, minimum: PermanentTimer);
        player.begunPurchases ??= [];
        player.takenGifts ??= [];
        player.crops = RemoveNullValues(player.crops);
        player.buildings = RemoveNullValues(player.buildings);
        player.animals = RemoveNullValues(player.animals);
        player.products = RemoveNullValues(player.products);
        // Must follow the removal of null values, because it writes to each product.
        RemoveUnknownProducts(player.products, config);

        var orders = player.orders;
        if (orders != null)
        {
            orders.activeOrders ??= [];
            orders.nextStories ??= [];
            orders.activeOrders.RemoveAll(order => !IsValidOrder(order, config));
        }

        if (player.dailyChallenge != null && !IsValidChallenge(player.dailyChallenge, config))
        {
            EngineConsole.LogWarning("The stored daily challenge contains unknown crops and is replaced with a new one.");
            player.dailyChallenge = null;
        }
    }

    /// <summary>
    /// Builds a new dictionary, so the caller must store the result. Null becomes an empty one.
    /// </summary>
    private static Dictionary<string, T> RemoveNullValues<T>(Dictionary<string, T>? records) =>
        records?.Where(static record => record.Value != null).ToDictionary() ?? [];

    private static void RemoveUnknownProducts(Dictionary<string, ProductData> products, ConfigData config)
    {
        foreach (var (id, product) in products)
        {
            // The key decides if the stored ID differs.
            product.id = id;
            if (!config.products.ContainsKey(id))
            {
                EngineConsole.LogWarning($"The stored product '{id}' is unknown and is ignored.");
                // Dictionary allows removal during enumeration, but adding an entry here would
                // throw.
                products.Remove(id);
            }
        }
    }

    private static bool IsValidOrder(OrderData? order, ConfigData config)
    {
        if (order?.requirements == null)
        {
            return false;
        }

        // All is true for an empty collection, so the count is checked separately. A reward of 0
        // is valid.
        return order.rewardGold >= 0 && order.requirements.Count > 0 && order.requirements.Keys.All(config.products.ContainsKey);
    }

    private static bool IsValidChallenge(DailyChallenge challenge, ConfigData config) =>
        challenge.orders is { Count: > 0 } && challenge.orders.TrueForAll(order => CanBeGrown(order, config));

    private static bool CanBeGrown(DailyChallengeOrder? order, ConfigData config)
    {
        // The null check comes first because TryGetValue throws on a null key.
        if (order?.type == null || !config.crops.TryGetValue(order.type, out var crop))
        {
            return false;
        }

        // With a maxLevel of 3, levels 1 to 3 pass, while 0 and 4 fail.
        return order.level > 0 && order.level <= crop.maxLevel;
    }
}
