namespace Vrelworks.Orchado;

/// <summary>Checks products, orders and the way from level to level.</summary>
internal static class OrderCheck
{
    private const int FarOrder = 1000;

    public static void Run(ConfigData config, FaultList faults)
    {
        CheckOrders(config.orders, faults);
        foreach (var (id, product) in config.products)
        {
            CheckProduct($"product '{id}'", id, product, faults);
        }

        DemandTypes(config, faults);
        if (faults.All.Count == 0)
        {
            CheckFirstOrders(config, faults);
            CheckAmounts(config, faults);
            CheckOrderNumbers(config, faults);
        }
    }

    private static void CheckOrders(OrdersConfigData orders, FaultList faults)
    {
        const string Entry = "orders";
        var places = OrderProvider.MaxOrders + 1;
        faults.Demand(orders.cooldowns?.Count == places, Entry, $"cooldowns has {orders.cooldowns?.Count ?? 0} entries, but there can be 0 to {places - 1} orders");
        faults.Demand(orders.cooldowns?.TrueForAll(static seconds => seconds > 0) == true, Entry, "each of cooldowns must be above 0");
        faults.Demand(orders.everyNthOrderFailsafe >= 1, Entry, "everyNthOrderFailsafe must be at least 1");
        faults.Demand(orders.everyNthOrderWeighted >= 1, Entry, "everyNthOrderWeighted must be at least 1");
        faults.Demand(orders.rewardXp is { Length: > 0 } && Array.TrueForAll(orders.rewardXp, static xp => xp >= 1), Entry, "rewardXp needs at least 1 for each level");
        faults.Demand(orders.stories is { Count: > 0 }, Entry, "there must be stories");
        foreach (var story in orders.stories ?? [])
        {
            faults.Demand(HasPlaceForName(story), Entry, $"the story \"{story}\" needs {{0}} for the customer's name, or must go on after it with a space or 's");
        }
    }

    private static bool HasPlaceForName(string story)
    {
        var rest = story.Replace("{0}", "", StringComparison.Ordinal);
        return !rest.AsSpan().ContainsAny('{', '}') && (rest != story || story.StartsWith(' ') || story.StartsWith("'s", StringComparison.Ordinal));
    }

    private static void CheckProduct(string entry, string id, ProductConfigData product, FaultList faults)
    {
        faults.Demand(product.id == id, entry, $"its id is '{product.id}'");
        faults.DemandText(entry, "name", product.name);
        faults.Demand(product.capacityModifier > 0, entry, "capacityModifier must be above 0");
        faults.Demand(product.rewardGold >= 0, entry, "rewardGold must be 0 or more");
    }

    private static void DemandTypes(ConfigData config, FaultList faults)
    {
        var types = config.crops.Keys.Select(static id => (Id: id, Type: "basic"))
            .Concat(config.buildings.Values.SelectMany(static building => building.recipes?.Cast<RecipeData>() ?? [])
                .SelectMany(static recipe => recipe.outputId ?? []).Select(static id => (Id: id, Type: "recipe")))
            .Concat(config.animals.Values.Select(static animal => (Id: animal.productId, Type: "animal")))
            .Distinct().ToLookup(static product => product.Id, static product => product.Type);
        foreach (var id in types.Select(static product => product.Key).Union(config.products.Keys))
        {
            var type = config.products.GetValueOrDefault(id)?.type;
            faults.Demand(types[id].Contains(type), $"product '{id}'", types[id].FirstOrDefault() is { } right
                ? $"its type is '{type}', but must be '{right}'"
                : "nothing on the farm makes it");
        }
    }

    /// <summary>The very first harvest must be enough for any of the first orders.</summary>
    private static void CheckFirstOrders(ConfigData config, FaultList faults)
    {
        var tomato = config.products["tomato"];
        faults.Demand(tomato.unlockForOrdersAtOrderNumber == 1, "product 'tomato'", "unlockForOrdersAtOrderNumber must be 1");
        faults.Demand(tomato.includeChance > 1, "product 'tomato'", "includeChance must be above 1, so that there is always something to ask for");
        var (first, harvest) = (AmountOf("tomato", tomato, 1), 2 * config.crops["tomato"].capacity[1]);
        faults.Demand(first <= harvest, "orders", $"the first one asks for {first} tomatoes, but the first harvest gives {harvest}");
        faults.Demand(config.orders.rewardXp[0] < config.orders.xpForNextLevel[1], "orders", "the first one must not end the first level");
        var makers = config.buildings.Values.Select(static building => (building.id, building.unlockLevel))
            .Concat(config.animals.Values.Select(static animal => (animal.id, animal.unlockLevel)));
        foreach (var (id, _) in makers.Where(static maker => maker.unlockLevel < 2))
        {
            faults.Demand(false, "orders", $"the first ones may ask for tomatoes only, but '{id}' is there from the beginning");
        }
    }

    private static void CheckAmounts(ConfigData config, FaultList faults)
    {
        foreach (var (id, product) in config.products.Where(static product => product.Value.type == "basic"))
        {
            var wrong = Enumerable.Range(1, FarOrder).FirstOrDefault(number => AmountOf(id, product, number) < 1);
            faults.Demand(wrong == 0, $"product '{id}'", $"order {wrong} for it asks for less than 1");
        }
    }

    /// <summary>No order may ask for what cannot be bought yet, however long the player lets orders wait.</summary>
    private static void CheckOrderNumbers(ConfigData config, FaultList faults)
    {
        var last = LastOrdersBeforeLevels(config.orders, config.crops.Values.Max(static crop => crop.stockLevel[0]));
        foreach (var (id, crop) in config.crops.Where(static crop => crop.Key != "tomato"))
        {
            var (number, before) = (config.products[id].unlockForOrdersAtOrderNumber, last[crop.stockLevel[0]]);
            faults.Demand(number > before, $"product '{id}'", $"orders may ask for it from number {number} on, but up to {before} can come before level {crop.stockLevel[0]}");
        }
    }

    /// <summary>By level, the highest number of an order that can come before it: when all places are taken, and the oldest orders, which give the least experience, go first.</summary>
    private static int[] LastOrdersBeforeLevels(OrdersConfigData orders, int levels)
    {
        float RewardAt(int level) => MathF.Round(orders.rewardXp[Math.Min(level, orders.rewardXp.Length) - 1]);
        var last = new int[levels + 1];
        var open = new Queue<float>(Enumerable.Repeat(RewardAt(1), OrderProvider.MaxOrders));
        var (level, xp, number) = (1, 0f, OrderProvider.MaxOrders);
        while (level < levels)
        {
            xp += open.Dequeue();
            for (var needed = NeededAt(orders, level); level < levels && xp >= needed; needed = NeededAt(orders, level))
            {
                xp -= needed;
                last[++level] = number;
            }

            open.Enqueue(RewardAt(level));
            number++;
        }

        return last;
    }

    private static float NeededAt(OrdersConfigData orders, int level) => MathF.Round(orders.xpForNextLevel[Math.Min(level, orders.xpForNextLevel.Length - 1)]);

    private static int AmountOf(string id, ProductConfigData product, int number) =>
        (int)Math.Round((double)(product.capacityModifier * OrderBalance.GetCurveValue(id, number, out _)));
}
