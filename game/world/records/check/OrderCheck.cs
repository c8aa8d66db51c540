namespace Vrelworks.Orchado;

/// <summary>Checks the products and the customers' orders.</summary>
internal static class OrderCheck
{
    public static void Run(ConfigData config, FaultList faults)
    {
        CheckPace(faults.At("orders"), config.orders);
        CheckStories(faults.At("orders"), [.. config.orders.stories ?? [], .. config.orders.words?.Values.SelectMany(static words => words) ?? []]);
        foreach (var customer in config.orders.words?.Keys.Except(ConfigFactory.Read<string[]>("Data/customers")) ?? [])
        {
            faults.At("orders").Demand(false, $"words are for '{customer}', but there is no such customer");
        }

        foreach (var (id, product) in config.products)
        {
            CheckProduct(faults.At($"product '{id}'"), id, product);
        }

        CheckTypes(config, faults);

        // This check calculates with the data, so the data must be valid.
        if (faults.All.Count == 0)
        {
            ProgressCheck.Run(config, faults);
        }
    }

    private static void CheckPace(DataEntry entry, OrdersConfigData orders)
    {
        var (cooldowns, places) = (orders.cooldowns ?? [], OrderProvider.MaxOrders);
        entry.Demand(cooldowns.Count == places + 1, $"cooldowns has {cooldowns.Count} entries, but there can be 0 to {places} orders");
        entry.Demand(orders.earlyCooldown > 0 && cooldowns.TrueForAll(static seconds => seconds > 0), "earlyCooldown and each of cooldowns must be above 0");
        entry.Demand(orders.everyNthOrderFailsafe >= 1, "everyNthOrderFailsafe must be at least 1");
        entry.Demand(orders.everyNthOrderWeighted >= 1, "everyNthOrderWeighted must be at least 1");
        var hasXp = orders.rewardXp is { Length: > 0 } && Array.TrueForAll(orders.rewardXp, static xp => xp >= 1);
        entry.Demand(hasXp, "rewardXp needs at least 1 for each level");
        entry.Demand(orders.xpForNextLevel is { Length: > 1 }, "xpForNextLevel needs an entry for each level, and one before them");
    }

    private static void CheckStories(DataEntry entry, List<string> stories)
    {
        entry.Demand(stories.Count > 0, "there must be stories");
        foreach (var story in stories)
        {
            entry.Demand(
                HasPlaceForName(story),
                $"the story \"{story}\" needs {{0}} for the customer's name, or must go on after it with a space or 's");
        }
    }

    private static bool HasPlaceForName(string story)
    {
        var rest = story.Replace("{0}", "", StringComparison.Ordinal);
        return !rest.AsSpan().ContainsAny('{', '}')
            && (rest != story || story.StartsWith(' ') || story.StartsWith("'s", StringComparison.Ordinal));
    }

    private static void CheckProduct(DataEntry entry, string id, ProductConfigData product)
    {
        entry.DemandId(id, product.id);
        entry.DemandText("name", product.name);
        entry.Demand(product.capacityModifier > 0, "capacityModifier must be above 0");
        entry.Demand(product.rewardGold >= 0, "rewardGold must be 0 or more");
    }

    /// <summary>Checks that each product has the right type, that the farm can produce it, and that no product is missing.</summary>
    private static void CheckTypes(ConfigData config, FaultList faults)
    {
        var types = new Dictionary<string, string>();
        foreach (var crop in config.crops.Keys)
        {
            types[crop] = "basic";
        }

        foreach (var recipe in config.buildings.Values.SelectMany(static building => building.recipes?.Cast<RecipeData>() ?? []))
        {
            types[recipe.outputId is [var output, ..] ? output : ""] = "recipe";
        }

        foreach (var animal in config.animals.Values)
        {
            types[animal.productId ?? ""] = "animal";
        }

        foreach (var id in types.Keys.Union(config.products.Keys))
        {
            var (type, right) = (config.products.GetValueOrDefault(id)?.type, types.GetValueOrDefault(id));
            faults.At($"product '{id}'").Demand(
                right != null && type == right,
                right == null ? "nothing on the farm makes it" : $"its type is '{type}', but must be '{right}'");
        }
    }
}
