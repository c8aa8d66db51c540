/*
 * Repairs a player's record in place, in two stages. Fit first bounds the numbers and replaces
 * null collections, then discards products, orders and the daily challenge that refer to ids
 * missing from the configuration. The second stage iterates over collections that the first has
 * made non-null, so the order matters. The predicates only judge; Fit does the discarding.
 */
using Nexo;

namespace Vrelworks.Orchado;

public static partial class PlayerUtils
{
    /// <summary>The timer value of a permanent boost.</summary>
    private const float WithoutEnd = -1;

    /// <summary>
    /// Adds missing values to the saved data of a player, and removes items that the game no longer has, because they would cause errors.
    /// </summary>
    private static void Fit(PlayerData player, ConfigData config)
    {
        player.xpLevel = Math.Max(0, player.xpLevel);
        // The lower bound is -1 instead of 0 so that the mark of a permanent boost is kept.
        player.harvestAccelerateTimer = TimeAway.Limit(player.harvestAccelerateTimer, least: WithoutEnd);
        player.seedBoostTimer = TimeAway.Limit(player.seedBoostTimer, least: WithoutEnd);
        player.begunPurchases ??= [];
        player.takenGifts ??= [];
        player.crops = WithoutGaps(player.crops);
        player.buildings = WithoutGaps(player.buildings);
        player.animals = WithoutGaps(player.animals);
        player.products = WithoutGaps(player.products);
        // Must follow WithoutGaps, because it writes to each product and would throw on a null
        // one.
        LeaveOutUnknown(player.products, config);

        var orders = player.orders;
        if (orders != null)
        {
            orders.activeOrders ??= [];
            orders.nextStories ??= [];
            orders.activeOrders.RemoveAll(order => !CanBeFilled(order, config));
        }

        // One unusable order discards the whole challenge, whereas above only the unusable order
        // is dropped.
        if (player.dailyChallenge != null && !CanBeMet(player.dailyChallenge, config))
        {
            EngineConsole.LogWarning("The stored daily challenge contains unknown crops and is replaced with a new one.");
            player.dailyChallenge = null;
        }
    }

    private static Dictionary<string, T> WithoutGaps<T>(Dictionary<string, T>? records) =>
        records?.Where(static record => record.Value != null).ToDictionary() ?? [];

    private static void LeaveOutUnknown(Dictionary<string, ProductData> products, ConfigData config)
    {
        foreach (var (id, product) in products)
        {
            // The dictionary key takes precedence over the id stored in the record.
            product.id = id;
            if (!config.products.ContainsKey(id))
            {
                EngineConsole.LogWarning($"The stored product '{id}' is unknown and is ignored.");
                // Dictionary tolerates Remove during its own enumeration; adding a key here would
                // throw.
                products.Remove(id);
            }
        }
    }

    private static bool CanBeFilled(OrderData? order, ConfigData config)
    {
        if (order?.requirements == null)
        {
            return false;
        }

        // All is true for an empty collection, so the count is checked separately.
        return order.rewardGold >= 0 && order.requirements.Count > 0 && order.requirements.Keys.All(config.products.ContainsKey);
    }

    private static bool CanBeMet(DailyChallenge challenge, ConfigData config) =>
        challenge.orders is { Count: > 0 } && challenge.orders.TrueForAll(order => CanBeGrown(order, config));

    private static bool CanBeGrown(DailyChallengeOrder? order, ConfigData config)
    {
        if (order?.type == null || !config.crops.TryGetValue(order.type, out var crop))
        {
            return false;
        }

        // With a maxLevel of 8, levels 1 to 8 pass, while 0 and 9 fail.
        return order.level > 0 && order.level <= crop.maxLevel;
    }
}
