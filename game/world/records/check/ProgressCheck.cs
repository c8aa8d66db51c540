namespace Vrelworks.Orchado;

/// <summary>Checks that customers order only what the player can already produce, from the first order onwards.</summary>
internal static class ProgressCheck
{
    private const int HighestCheckedOrder = 1000;

    /// <summary>
    /// Checks the first orders. Also checks that orders contain a crop only after the player has unlocked it, and never less than one unit
    /// of it.
    /// </summary>
    public static void Run(ConfigData config, DataErrorList errors)
    {
        CheckFirstOrders(errors.ForEntry("orders"), config);
        CheckTomatoAvailability(errors.ForEntry("product 'tomato'"), config.products["tomato"]);
        var highestLevel = config.crops.Values.Max(static crop => crop.stockLevel[0]);
        var lastOrderBeforeLevel = GetLastOrderBeforeEachLevel(config.orders, highestLevel);
        foreach (var (id, crop) in config.crops)
        {
            var entry = errors.ForEntry($"product '{id}'");
            var product = config.products[id];
            var unlockLevel = crop.stockLevel[0];
            var firstOrderNumber = product.unlockForOrdersAtOrderNumber;
            var lastOrderBeforeUnlock = lastOrderBeforeLevel[unlockLevel];
            entry.Expect(
                firstOrderNumber > lastOrderBeforeUnlock,
                $"unlockForOrdersAtOrderNumber is {firstOrderNumber}, but must be above {lastOrderBeforeUnlock}, "
                + $"because the crop needs level {unlockLevel}");

            var checkedOrderNumbers = Enumerable.Range(1, HighestCheckedOrder);
            var emptyOrderNumber = checkedOrderNumbers.FirstOrDefault(orderNumber => GetOrderedAmount(product, orderNumber) < 1);
            entry.Expect(emptyOrderNumber == 0, $"order number {emptyOrderNumber} would contain less than 1");
        }
    }

    /// <summary>
    /// Checks that the first harvest is sufficient for the first order, and that the first order does not complete the first level.
    /// </summary>
    private static void CheckFirstOrders(DataEntryCheck entry, ConfigData config)
    {
        var orderedAmount = GetOrderedAmount(config.products["tomato"], orderNumber: 1);

        // A new farm has two tomato plants of level 2.
        var harvestedAmount = 2 * config.crops["tomato"].capacity[1];
        entry.Expect(
            orderedAmount <= harvestedAmount,
            $"the first order contains {orderedAmount} tomatoes, but the first harvest yields only {harvestedAmount}");
        entry.Expect(config.orders.rewardXp[0] < config.orders.xpForNextLevel[1], "the first order must not complete the first level");

        var buildingLevels = config.buildings.Values.Select(static building => building.unlockLevel);
        var animalLevels = config.animals.Values.Select(static animal => animal.unlockLevel);
        var firstUnlockLevel = buildingLevels.Concat(animalLevels).Min();
        entry.Expect(
            firstUnlockLevel > 1, "the first orders can contain only tomatoes, so no building or animal may be unlocked at level 1");
    }

    private static void CheckTomatoAvailability(DataEntryCheck entry, ProductConfigData tomato)
    {
        entry.Expect(tomato.unlockForOrdersAtOrderNumber == 1, "unlockForOrdersAtOrderNumber must be 1");
        entry.Expect(tomato.includeChance > 1, "includeChance must be above 1, so that every order contains at least one product");
    }

    /// <summary>
    /// Returns the number of the last order that the player can receive before reaching each level, indexed by player level.
    /// </summary>
    /// <remarks>
    /// Assumes the worst case: the player always has the maximum number of orders, and delivers the oldest orders first, which give the
    /// least experience.
    /// </remarks>
    private static int[] GetLastOrderBeforeEachLevel(OrdersConfigData orders, int levelCount)
    {
        var lastOrderNumbers = new int[levelCount + 1];
        var openOrderRewards = new Queue<float>(Enumerable.Repeat(GetRewardXp(orders, 1), OrderProvider.MaxOrders));
        var level = 1;
        var xp = 0f;
        for (var lastOrderNumber = OrderProvider.MaxOrders; level < levelCount; lastOrderNumber++)
        {
            // The player delivers the oldest order, which may be enough for one or more levels.
            xp += openOrderRewards.Dequeue();
            while (level < levelCount && xp >= GetRequiredXp(orders, level))
            {
                xp -= GetRequiredXp(orders, level);
                level++;
                lastOrderNumbers[level] = lastOrderNumber;
            }

            // A new order replaces the delivered one.
            openOrderRewards.Enqueue(GetRewardXp(orders, level));
        }

        return lastOrderNumbers;
    }

    private static float GetRewardXp(OrdersConfigData orders, int level) =>
        MathF.Round(orders.rewardXp[Math.Min(level, orders.rewardXp.Length) - 1]);

    private static float GetRequiredXp(OrdersConfigData orders, int level) =>
        MathF.Round(orders.xpForNextLevel[Math.Min(level, orders.xpForNextLevel.Length - 1)]);

    private static int GetOrderedAmount(ProductConfigData product, int orderNumber)
    {
        var amount = product.capacityModifier * OrderBalance.GetCurveValue(product.id, orderNumber, out _);
        return (int)Math.Round((double)amount);
    }
}
