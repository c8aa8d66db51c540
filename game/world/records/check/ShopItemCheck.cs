/*
 * Validates each shop item on its own and against the crops, products, grid and templates that it
 * refers to. Run first looks at buildings and animals as groups, for required IDs and unlock
 * levels, and then goes through the items one by one. The three kinds share the purchase and ID
 * checks, followed by checks for their kind. Levels count from 1 while arrays count from 0, so the
 * value for a level is at index level - 1. Problems are added to the caller's list, and a helper
 * returns early only where its next steps need the data that failed.
 */
using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>Checks the items that are sold in the shop: buildings, animals and decorations.</summary>
internal static class ShopItemCheck
{
    /// <summary>The maximum number of animals that fit in a pen.</summary>
    private const int MaximumAnimalsPerPen = 5;

    public static void Run(ConfigData config, DataErrorList errors)
    {
        // Both kinds are reduced to pairs of ID and unlock level, so that one method can check
        // either of them.
        var buildings = config.buildings.Select(static building => (building.Key, building.Value.unlockLevel));
        var animals = config.animals.Select(static animal => (animal.Key, animal.Value.unlockLevel));
        CheckRequiredIds(errors.ForEntry("building"), ["juicery", "bakery"], [.. buildings]);
        CheckRequiredIds(errors.ForEntry("animal"), ["chicken", "cow"], [.. animals]);
        foreach (var (id, building) in config.buildings)
        {
            var entry = errors.ForEntry($"building '{id}'");
            CheckPurchase(entry, building.gridSize, building.purchaseCost, building.unlockLevel);
            entry.ExpectId(id, building.id);
            CheckTemplate(entry, id);
            CheckBuilding(entry, building);
            CheckRecipes(entry, building, config, errors);
        }

        foreach (var (id, animal) in config.animals)
        {
            var entry = errors.ForEntry($"animal '{id}'");
            CheckPurchase(entry, animal.gridSize, animal.purchaseCost, animal.unlockLevel);
            entry.ExpectId(id, animal.id);
            // A pen has a template for each level, such as "chicken1" and "chicken2". The limit
            // keeps a mistyped maxLevel of 500 from causing hundreds of lookups and messages;
            // CheckAnimal reports the wrong number itself.
            for (var level = 1; level <= Math.Min(animal.maxLevel, MaximumAnimalsPerPen); level++)
            {
                CheckTemplate(entry, $"{id}{level}");
            }

            CheckAnimal(entry, animal);
            CheckFeeding(entry, animal, config);
            CheckPenSize(entry, animal, config);
        }

        foreach (var (id, decoration) in config.decoration)
        {
            var entry = errors.ForEntry($"decoration '{id}'");
            CheckPurchase(entry, decoration.gridSize, decoration.purchaseCost, decoration.unlockLevel);
            entry.ExpectId(id, decoration.id);
            CheckDecoration(entry, decoration);
        }
    }

    private static void CheckRequiredIds(DataEntryCheck entry, string[] requiredIds, (string Id, int Level)[] unlocks)
    {
        foreach (var id in requiredIds)
        {
            entry.Expect(Array.Exists(unlocks, unlock => unlock.Id == id), $"'{id}' is missing, but the game refers to it");
        }

        // The method gets one kind of item per call, so a building is not compared with an animal
        // here.
        entry.ExpectDistinctUnlockLevels(unlocks);
    }

    private static void CheckTemplate(DataEntryCheck entry, string name) =>
        entry.Expect(PooledTemplates.Contains(name), $"PooledTemplates has no template '{name}'");

    private static void CheckPurchase(DataEntryCheck entry, IntVector2 size, int cost, int unlockLevel)
    {
        entry.Expect(size is { x: >= 1, y: >= 1 }, "gridSize must be at least 1 by 1");
        entry.Expect(cost > 0, "purchaseCost must be above 0");
        entry.Expect(unlockLevel >= 1, "unlockLevel must be at least 1");
    }

    private static void CheckBuilding(DataEntryCheck entry, BuildingConfigData building)
    {
        entry.Expect(building.constructionTime > 0, "constructionTime must be above 0");
        entry.ExpectNamePerLevel("names", building.names, building.maxLevel);
        CheckSellPrices(entry, "sellPrice", building.sellPrice, building.purchaseCost, building.maxLevel);
    }

    private static void CheckRecipes(DataEntryCheck entry, BuildingConfigData building, ConfigData config, DataErrorList errors)
    {
        // Rows are levels and columns are the recipes of a level: a maxLevel of 3 with 2 recipes
        // each needs a 3 by 2 array. The pattern also rejects null and an array with rows but no
        // columns. The steps below need at least one recipe.
        var hasRowPerLevel = building.recipes is { Length: > 0 } && building.recipes.GetLength(0) == building.maxLevel;
        if (!entry.Expect(hasRowPerLevel, "recipes must have one row for each level"))
        {
            return;
        }

        // Cast goes through the array row by row, so the recipes of level 1 come first. The check
        // for bread below relies on this order.
        var recipes = building.recipes.Cast<RecipeData>().ToArray();
        foreach (var recipe in recipes)
        {
            CheckRecipe(errors.ForEntry($"building '{building.id}', recipe {recipe.id}"), recipe, config);
        }

        // IDs must be unique across all levels of one building, but two buildings may use the same
        // ID.
        foreach (var duplicates in recipes.GroupBy(static recipe => recipe.id))
        {
            entry.Expect(duplicates.Count() == 1, $"{duplicates.Count()} recipes have the ID {duplicates.Key}");
        }

        // The length of the second dimension is the number of recipes in a row, so this takes
        // exactly the first level. In a 3 by 2 array, it is the first 2 of 6 recipes.
        var firstLevelRecipes = recipes.Take(building.recipes.GetLength(1));
        var hasBread = firstLevelRecipes.Any(static recipe => recipe.outputId is ["bread", ..]);
        // This only restricts the bakery, as the first half of the condition is true for other
        // buildings.
        entry.Expect(building.id != "bakery" || hasBread, "the first level must have a recipe for bread, which a lesson needs");
    }

    private static void CheckRecipe(DataEntryCheck entry, RecipeData recipe, ConfigData config)
    {
        // A list pattern with one element matches only an array of exactly one entry, so null, an
        // empty array and two crops are all reported without an exception. The patterns below work
        // the same way.
        entry.Expect(recipe.inputId is [var input] && config.crops.ContainsKey(input), "inputId must be exactly one crop");
        var isOutputValid = recipe.outputId is [var output] && IsOfType(output, "recipe", config);
        entry.Expect(isOutputValid, "outputId must be one product of type 'recipe'");
        entry.Expect(recipe.inputAmount is [>= 1], "inputAmount must be one number, at least 1");
        entry.Expect(recipe.outputAmount is [>= 1], "outputAmount must be one number, at least 1");
        entry.Expect(recipe.requiredTime >= 1, "requiredTime must be at least 1");
    }

    private static void CheckAnimal(DataEntryCheck entry, AnimalConfigData animal)
    {
        var levelCount = animal.maxLevel;
        entry.Expect(levelCount is >= 1 and <= MaximumAnimalsPerPen, $"maxLevel is {levelCount}, but must be 1 to {MaximumAnimalsPerPen}");
        entry.ExpectText("name", animal.name);
        entry.ExpectText("description", animal.description);
        entry.ExpectNamePerLevel("penNames", animal.penNames, levelCount);
        entry.Expect(animal.constructionTime > 0, "constructionTime must be above 0");
        entry.ExpectValuePerLevel("productInterval", animal.productInterval, levelCount, static seconds => seconds > 0, "above 0");
        entry.ExpectValuePerLevel("activeInterval", animal.activeInterval, levelCount, static seconds => seconds > 0, "above 0");
        entry.ExpectValuePerLevel("capacity", animal.capacity, levelCount, static productCount => productCount > 0, "above 0");
        // Both arrays may be missing or empty, which the checks above have reported by now. The
        // pattern skips the comparison in that case, where reading the first entry would throw.
        if (animal is { capacity: [var firstCapacity, ..], productInterval: [var firstInterval, ..] })
        {
            // A video that the player watches during the construction advances the pen by the time needed to fill it.
            var secondsToFill = firstCapacity * firstInterval;
            // Only the first level matters, because that is the level under construction. A
            // capacity of 3 with an interval of 60 seconds fills the pen in 180 seconds, so a
            // constructionTime of 179 passes and 180 fails.
            entry.Expect(
                animal.constructionTime < secondsToFill,
                $"constructionTime is {animal.constructionTime}, but must be below {secondsToFill}, the time to fill the pen");
        }

        CheckSellPrices(entry, "sellReward", animal.sellReward, animal.purchaseCost, levelCount);
    }

    private static void CheckFeeding(DataEntryCheck entry, AnimalConfigData animal, ConfigData config)
    {
        entry.ExpectValuePerLevel("feedCost", animal.feedCost, animal.maxLevel, static amount => amount > 0, "above 0");
        // A missing animalFeed is replaced because a dictionary lookup throws on a null key.
        entry.Expect(config.crops.ContainsKey(animal.animalFeed ?? ""), $"animalFeed is '{animal.animalFeed}', which is not a crop");
        var isAnimalProduct = IsOfType(animal.productId, "animal", config);
        entry.Expect(isAnimalProduct, $"productId is '{animal.productId}', which is not a product of type 'animal'");
    }

    private static void CheckPenSize(DataEntryCheck entry, AnimalConfigData animal, ConfigData config)
    {
        // The template of a pen has one image, whose size does not depend on the data.
        var imageSize = new Vector2(4);
        // The size leaves out the spacing between tiles. With tiles of 2 units, a grid size of 2
        // by 2 covers 4 by 4 and fits exactly, while 3 by 2 covers 6 by 4, is 2 units off, and
        // fails.
        var penSize = new Vector2(animal.gridSize.x, animal.gridSize.y) * config.grid.tileSize;
        var fitsImage = Vector2.Distance(penSize, imageSize) < 1;
        entry.Expect(fitsImage, $"the pen covers {penSize.X} by {penSize.Y} units, but its image covers {imageSize.X} by {imageSize.Y}");
    }

    private static void CheckDecoration(DataEntryCheck entry, DecorationConfigData decoration)
    {
        entry.ExpectText("name", decoration.name);
        entry.ExpectText("description", decoration.description);

        var price = decoration.sellPrice;
        var cost = decoration.purchaseCost;
        // Decorations have a single price instead of one for each level, so it is compared with
        // the cost directly. Selling for the full cost is allowed.
        entry.Expect(price >= 0 && price <= cost, $"sellPrice is {price}, but must be between 0 and purchaseCost ({cost})");
    }

    /// <summary>
    /// Checks that an item never sells for more than it cost. Each level requires two items of the level below, so the cost doubles with
    /// each level.
    /// </summary>
    private static void CheckSellPrices(DataEntryCheck entry, string fieldName, int[]? rewards, int cost, int levelCount)
    {
        // Past this point there is one reward for each level, so rewards is not null and the index
        // in the loop stays within the array.
        if (!entry.ExpectValuePerLevel(fieldName, rewards, levelCount, static reward => reward >= 0, "0 or more"))
        {
            return;
        }

        for (var level = 1; level <= levelCount; level++)
        {
            var reward = rewards![level - 1];
            // Shifting by one bit doubles the cost: an item for 100 has cost 100 at level 1, 200
            // at level 2 and 400 at level 3. The cast must come before the shift, because an int
            // would overflow for a high cost or level, and the comparison would then use a wrong
            // total.
            var totalCost = (long)cost << (level - 1);
            entry.Expect(reward <= totalCost, $"level {level} sells for {reward}, but costs only {totalCost}");
        }
    }

    /// <summary>
    /// Returns false for a null or unknown product, as its type is then null. The type is taken as
    /// the product data states it; whether it suits the producer is for OrderCheck to find out.
    /// </summary>
    private static bool IsOfType(string? product, string type, ConfigData config) =>
        config.products.GetValueOrDefault(product ?? "")?.type == type;
}
