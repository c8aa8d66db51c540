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
        player.harvestAccelerateTimer = TimeAway.Limit(player.harvestAccelerateTimer, least: WithoutEnd);
        player.seedBoostTimer = TimeAway.Limit(player.seedBoostTimer, least: WithoutEnd);
        player.begunPurchases ??= [];
        player.takenGifts ??= [];
        player.crops = WithoutGaps(player.crops);
        player.buildings = WithoutGaps(player.buildings);
        player.animals = WithoutGaps(player.animals);
        player.products = WithoutGaps(player.products);
        LeaveOutUnknown(player.products, config);
        if (player.orders is { } orders)
        {
            orders.activeOrders ??= [];
            orders.nextStories ??= [];
            orders.activeOrders.RemoveAll(order => !CanBeFilled(order, config));
        }

        if (player.dailyChallenge is { } challenge && !CanBeMet(challenge, config))
        {
            EngineConsole.LogWarning("The stored daily challenge asks for crops that are not known, and is drawn anew.");
            player.dailyChallenge = null;
        }
    }

    private static Dictionary<string, T> WithoutGaps<T>(Dictionary<string, T>? records) =>
        records?.Where(static record => record.Value != null).ToDictionary() ?? [];

    private static void LeaveOutUnknown(Dictionary<string, ProductData> products, ConfigData config)
    {
        foreach (var (id, product) in products)
        {
            product.id = id;
            if (!config.products.ContainsKey(id))
            {
                EngineConsole.LogWarning($"The stored product '{id}' is not known and left out.");
                products.Remove(id);
            }
        }
    }

    private static bool CanBeFilled(OrderData? order, ConfigData config) =>
        order is { rewardGold: >= 0, requirements: { Count: > 0 } wishes } && wishes.Keys.All(config.products.ContainsKey);

    private static bool CanBeMet(DailyChallenge challenge, ConfigData config) =>
        challenge.orders is { Count: > 0 } wishes && wishes.TrueForAll(order =>
            order?.type is { } type && config.crops.TryGetValue(type, out var crop) && order.level > 0 && order.level <= crop.maxLevel);
}
