/*
 * Collects problems with order settings, order texts, customer names and products in the
 * DataErrorList that the caller passes in, instead of stopping at the first one. Run hands each
 * helper an entry of that list, such as "orders", under which its messages are filed.
 * ProgressCheck comes last and starts only while the list is empty, so an error that an earlier
 * check left in the same list also holds it back.
 */
namespace Vrelworks.Orchado;

/// <summary>Checks the balance data of products and orders.</summary>
internal static class OrderCheck
{
    public static void Run(ConfigData config, DataErrorList errors)
    {
        var orders = config.orders;
        CheckOrderSettings(errors.ForEntry("orders"), orders);

        var customerStories = orders.words ?? [];
        var allStories = (orders.stories ?? []).Concat(customerStories.Values.SelectMany(static stories => stories));
        CheckStories(errors.ForEntry("orders"), [.. allStories]);
        CheckCustomers(errors.ForEntry("orders"), customerStories.Keys);

        foreach (var (id, product) in config.products)
        {
            CheckProduct(errors.ForEntry($"product '{id}'"), id, product);
        }

        CheckProductTypes(config, errors);

        // This check calculates with the data, so the data must be valid.
        if (errors.All.Count == 0)
        {
            ProgressCheck.Run(config, errors);
        }
    }

    private static void CheckCustomers(DataEntryCheck entry, IReadOnlyCollection<string> customerNames)
    {
        // Without texts for single customers there is nothing to compare, and the customer file is
        // not read.
        if (customerNames.Count == 0)
        {
            return;
        }

        foreach (var name in customerNames.Except(ConfigFactory.Read<string[]>("Data/customers")))
        {
            entry.AddError($"words contains '{name}', which is not a customer");
        }
    }

    private static void CheckOrderSettings(DataEntryCheck entry, OrdersConfigData orders)
    {
        // Zero orders need an entry too, so a maximum of 3 orders takes 4 cooldowns. A missing
        // list counts as empty and fails by its count, as TrueForAll below accepts an empty list.
        var cooldowns = orders.cooldowns ?? [];
        var maxOrderCount = OrderProvider.MaxOrders;
        entry.Expect(
            cooldowns.Count == maxOrderCount + 1,
            $"cooldowns has {cooldowns.Count} entries, but must have one for each of 0 to {maxOrderCount} orders");

        var areCooldownsPositive = orders.earlyCooldown > 0 && cooldowns.TrueForAll(static seconds => seconds > 0);
        entry.Expect(areCooldownsPositive, "earlyCooldown and all cooldowns must be above 0");
        entry.Expect(orders.everyNthOrderFailsafe >= 1, "everyNthOrderFailsafe must be at least 1");
        entry.Expect(orders.everyNthOrderWeighted >= 1, "everyNthOrderWeighted must be at least 1");
        // The pattern rejects null before TrueForAll could throw on it. ProgressCheck adds up
        // these rewards until the highest level is reached, so rewards of 0 could keep its loop
        // from ending.
        var hasValidRewardXp = orders.rewardXp is { Length: > 0 } && Array.TrueForAll(orders.rewardXp, static xp => xp >= 1);
        entry.Expect(hasValidRewardXp, "rewardXp must have entries, all of them at least 1");
        entry.Expect(orders.xpForNextLevel is { Length: > 1 }, "xpForNextLevel must have an unused entry and then one for each level");
    }

    private static void CheckStories(DataEntryCheck entry, List<string> stories)
    {
        entry.Expect(stories.Count > 0, "stories is empty");
        foreach (var story in stories)
        {
            var hasName = CanContainName(story);
            entry.Expect(hasName, $"the story \"{story}\" must contain {{0}} for the customer's name, or start with a space or 's");
        }
    }

    /// <summary>
    /// Returns whether the customer's name can be inserted into the text of an order. The name replaces {0}, or precedes a text that starts
    /// with a space or "'s".
    /// </summary>
    private static bool CanContainName(string story)
    {
        // With {0} removed, a brace that is left belongs to something else. "{0} needs eggs"
        // leaves " needs eggs" and passes, while "{1} needs eggs" and "{{0}}" still have braces
        // and fail.
        var textWithoutName = story.Replace("{0}", "", StringComparison.Ordinal);
        if (textWithoutName.AsSpan().ContainsAny('{', '}'))
        {
            return false;
        }

        var hasName = textWithoutName != story;
        return hasName || story.StartsWith(' ') || story.StartsWith("'s", StringComparison.Ordinal);
    }

    private static void CheckProduct(DataEntryCheck entry, string id, ProductConfigData product)
    {
        entry.ExpectId(id, product.id);
        entry.ExpectText("name", product.name);
        entry.Expect(product.capacityModifier > 0, "capacityModifier must be above 0");
        entry.Expect(product.rewardGold >= 0, "rewardGold must be 0 or more");
    }

    /// <summary>Checks that each product has the right type, that the farm can produce it, and that no product is missing.</summary>
    private static void CheckProductTypes(ConfigData config, DataErrorList errors)
    {
        // Maps each product ID to the type that its producer demands. Later entries overwrite
        // earlier ones, so an ID that is both a crop and the output of a recipe must have the type
        // "recipe".
        var expectedTypes = new Dictionary<string, string>();
        foreach (var crop in config.crops.Keys)
        {
            expectedTypes[crop] = "basic";
        }

        // Cast is needed because a two-dimensional array offers only non-generic enumeration. Only
        // the first output of a recipe counts here.
        foreach (var recipe in config.buildings.Values.SelectMany(static building => building.recipes?.Cast<RecipeData>() ?? []))
        {
            var outputId = recipe.outputId?.FirstOrDefault() ?? "";
            expectedTypes[outputId] = "recipe";
        }

        foreach (var animal in config.animals.Values)
        {
            expectedTypes[animal.productId ?? ""] = "animal";
        }

        // The union covers both directions: products that nothing produces, and produced IDs
        // without an entry in products.
        foreach (var id in expectedTypes.Keys.Union(config.products.Keys))
        {
            var entry = errors.ForEntry($"product '{id}'");
            if (!expectedTypes.TryGetValue(id, out var expectedType))
            {
                entry.AddError("nothing on the farm produces it");
                continue;
            }

            // Expect returns its condition, so the type is compared only after the lookup has
            // found a product.
            if (entry.Expect(config.products.TryGetValue(id, out var product), "the entry is missing, but the farm produces this product"))
            {
                entry.Expect(product!.type == expectedType, $"type is '{product.type}', but must be '{expectedType}'");
            }
        }
    }
}
