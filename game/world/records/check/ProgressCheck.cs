namespace Vrelworks.Orchado;

/// <summary>Checks that customers only order what the player can already produce, from the first order on.</summary>
internal static class ProgressCheck
{
    private const int FarOrder = 1000;

    public static void Run(ConfigData config, FaultList faults)
    {
        CheckFirstOrders(faults.At("orders"), config);
        CheckTomato(faults.At("product 'tomato'"), config.products["tomato"]);
        var lastOrders = LastOrdersBeforeLevels(config.orders, config.crops.Values.Max(static crop => crop.stockLevel[0]));
        foreach (var (id, crop) in config.crops)
        {
            var (entry, product, level) = (faults.At($"product '{id}'"), config.products[id], crop.stockLevel[0]);
            var (first, last) = (product.unlockForOrdersAtOrderNumber, lastOrders[level]);
            entry.Demand(
                first > last,
                $"orders may ask for it from number {first} on, but up to {last} can come before level {level}, with which it is sold");
            var wrong = Enumerable.Range(1, FarOrder).FirstOrDefault(number => AmountOf(product, number) < 1);
            entry.Demand(wrong == 0, $"its order number {wrong} asks for less than 1");
        }
    }

    /// <summary>
    /// Checks that the first harvest is sufficient for the first order, and that the first order does not complete the first level.
    /// </summary>
    private static void CheckFirstOrders(DataEntry entry, ConfigData config)
    {
        var (first, harvest) = (AmountOf(config.products["tomato"], 1), 2 * config.crops["tomato"].capacity[1]);
        entry.Demand(first <= harvest, $"the first one asks for {first} tomatoes, but the first harvest gives {harvest}");
        entry.Demand(config.orders.rewardXp[0] < config.orders.xpForNextLevel[1], "the first one must not end the first level");
        var makers = config.buildings.Values.Select(static building => building.unlockLevel)
            .Concat(config.animals.Values.Select(static animal => animal.unlockLevel));
        entry.Demand(makers.Min() > 1, "the first ones may ask for tomatoes only, so no building and no animal may come with level 1");
    }

    private static void CheckTomato(DataEntry entry, ProductConfigData tomato)
    {
        entry.Demand(tomato.unlockForOrdersAtOrderNumber == 1, "unlockForOrdersAtOrderNumber must be 1");
        entry.Demand(tomato.includeChance > 1, "includeChance must be above 1, so that there is always something to ask for");
    }

    /// <summary>
    /// Returns the highest order number that can appear before each level, indexed by level. Assumes the worst case: the player always has
    /// the maximum number of orders, and delivers the oldest orders first, which give the least experience.
    /// </summary>
    private static int[] LastOrdersBeforeLevels(OrdersConfigData orders, int levels)
    {
        var last = new int[levels + 1];
        var open = new Queue<float>(Enumerable.Repeat(RewardAt(orders, 1), OrderProvider.MaxOrders));
        var (level, xp) = (1, 0f);
        for (var number = OrderProvider.MaxOrders; level < levels; number++)
        {
            xp += open.Dequeue();
            while (level < levels && xp >= NeededAt(orders, level))
            {
                xp -= NeededAt(orders, level);
                last[++level] = number;
            }

            open.Enqueue(RewardAt(orders, level));
        }

        return last;
    }

    private static float RewardAt(OrdersConfigData orders, int level) =>
        MathF.Round(orders.rewardXp[Math.Min(level, orders.rewardXp.Length) - 1]);

    private static float NeededAt(OrdersConfigData orders, int level) =>
        MathF.Round(orders.xpForNextLevel[Math.Min(level, orders.xpForNextLevel.Length - 1)]);

    private static int AmountOf(ProductConfigData product, int number) =>
        (int)Math.Round((double)(product.capacityModifier * OrderBalance.GetCurveValue(product.id, number, out _)));
}
