using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>Checks the items that are sold in the shop: buildings, animals and decorations.</summary>
internal static class ShopItemCheck
{
    /// <summary>The maximum number of animals that fit in a pen.</summary>
    private const int MaximumAnimalsPerPen = 5;

    public static void Run(ConfigData config, DataErrorList errors)
    {
        var buildings = config.buildings.Select(static building => (building.Key, building.Value.unlockLevel));
        var animals = config.animals.Select(static animal => (animal.Key, animal.Value.unlockLevel));
        CheckRequiredIds(errors.CheckEntry("building"), ["juicery", "bakery"], [.. buildings]);
        CheckRequiredIds(errors.CheckEntry("animal"), ["chicken", "cow"], [.. animals]);
        foreach (var (id, building) in config.buildings)
        {
            var entry = errors.CheckEntry($"building '{id}'");
            CheckPurchase(entry, building.gridSize, building.purchaseCost, building.unlockLevel);
            entry.RequireId(id, building.id);
            CheckTemplate(entry, id);
            CheckBuilding(entry, building);
            CheckRecipes(entry, building, config, errors);
        }

        foreach (var (id, animal) in config.animals)
        {
            var entry = errors.CheckEntry($"animal '{id}'");
            CheckPurchase(entry, animal.gridSize, animal.purchaseCost, animal.unlockLevel);
            entry.RequireId(id, animal.id);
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
            var entry = errors.CheckEntry($"decoration '{id}'");
            CheckPurchase(entry, decoration.gridSize, decoration.purchaseCost, decoration.unlockLevel);
            entry.RequireId(id, decoration.id);
            CheckDecoration(entry, decoration);
        }
    }

    private static void CheckRequiredIds(DataEntryCheck entry, string[] requiredIds, (string Id, int Level)[] unlocks)
    {
        foreach (var id in requiredIds)
        {
            entry.Require(Array.Exists(unlocks, unlock => unlock.Id == id), $"'{id}' is missing, but the game refers to it");
        }

        entry.RequireDistinctUnlockLevels(unlocks);
    }

    private static void CheckTemplate(DataEntryCheck entry, string name) =>
        entry.Require(PooledTemplates.Contains(name), $"PooledTemplates has no template '{name}'");

    private static void CheckPurchase(DataEntryCheck entry, IntVector2 size, int cost, int unlockLevel)
    {
        entry.Require(size is { x: >= 1, y: >= 1 }, "gridSize must be at least 1 by 1");
        entry.Require(cost > 0, "purchaseCost must be above 0");
        entry.Require(unlockLevel >= 1, "unlockLevel must be at least 1");
    }

    private static void CheckBuilding(DataEntryCheck entry, BuildingConfigData building)
    {
        entry.Require(building.constructionTime > 0, "constructionTime must be above 0");
        entry.RequireNamePerLevel("names", building.names, building.maxLevel);
        CheckSellPrices(entry, "sellPrice", building.sellPrice, building.purchaseCost, building.maxLevel);
    }

    private static void CheckRecipes(DataEntryCheck entry, BuildingConfigData building, ConfigData config, DataErrorList errors)
    {
        var hasRowPerLevel = building.recipes is { Length: > 0 } && building.recipes.GetLength(0) == building.maxLevel;
        if (!entry.Require(hasRowPerLevel, "recipes must have one row for each level"))
        {
            return;
        }

        var recipes = building.recipes.Cast<RecipeData>().ToArray();
        foreach (var recipe in recipes)
        {
            CheckRecipe(errors.CheckEntry($"building '{building.id}', recipe {recipe.id}"), recipe, config);
        }

        foreach (var duplicates in recipes.GroupBy(static recipe => recipe.id))
        {
            entry.Require(duplicates.Count() == 1, $"{duplicates.Count()} recipes have the ID {duplicates.Key}");
        }

        var firstLevelRecipes = recipes.Take(building.recipes.GetLength(1));
        var hasBread = firstLevelRecipes.Any(static recipe => recipe.outputId is ["bread", ..]);
        entry.Require(building.id != "bakery" || hasBread, "the first level must have a recipe for bread, which a lesson needs");
    }

    private static void CheckRecipe(DataEntryCheck entry, RecipeData recipe, ConfigData config)
    {
        entry.Require(recipe.inputId is [var input] && config.crops.ContainsKey(input), "inputId must be exactly one crop");
        var isOutputValid = recipe.outputId is [var output] && IsOfType(output, "recipe", config);
        entry.Require(isOutputValid, "outputId must be one product of type 'recipe'");
        entry.Require(recipe.inputAmount is [>= 1], "inputAmount must be one number, at least 1");
        entry.Require(recipe.outputAmount is [>= 1], "outputAmount must be one number, at least 1");
        entry.Require(recipe.requiredTime >= 1, "requiredTime must be at least 1");
    }

    private static void CheckAnimal(DataEntryCheck entry, AnimalConfigData animal)
    {
        var levelCount = animal.maxLevel;
        entry.Require(levelCount is >= 1 and <= MaximumAnimalsPerPen, $"maxLevel is {levelCount}, but must be 1 to {MaximumAnimalsPerPen}");
        entry.RequireText("name", animal.name);
        entry.RequireText("description", animal.description);
        entry.RequireNamePerLevel("penNames", animal.penNames, levelCount);
        entry.Require(animal.constructionTime > 0, "constructionTime must be above 0");
        entry.RequireValuePerLevel("productInterval", animal.productInterval, levelCount, static seconds => seconds > 0, "above 0");
        entry.RequireValuePerLevel("activeInterval", animal.activeInterval, levelCount, static seconds => seconds > 0, "above 0");
        entry.RequireValuePerLevel("capacity", animal.capacity, levelCount, static productCount => productCount > 0, "above 0");
        CheckSellPrices(entry, "sellReward", animal.sellReward, animal.purchaseCost, levelCount);
    }

    private static void CheckFeeding(DataEntryCheck entry, AnimalConfigData animal, ConfigData config)
    {
        entry.RequireValuePerLevel("feedCost", animal.feedCost, animal.maxLevel, static amount => amount > 0, "above 0");
        entry.Require(config.crops.ContainsKey(animal.animalFeed ?? ""), $"animalFeed is '{animal.animalFeed}', which is not a crop");
        var isAnimalProduct = IsOfType(animal.productId, "animal", config);
        entry.Require(isAnimalProduct, $"productId is '{animal.productId}', which is not a product of type 'animal'");
    }

    private static void CheckPenSize(DataEntryCheck entry, AnimalConfigData animal, ConfigData config)
    {
        // The template of a pen has one image, whose size does not depend on the data.
        var imageSize = new Vector2(4);
        var penSize = new Vector2(animal.gridSize.x, animal.gridSize.y) * config.grid.tileSize;
        var fitsImage = Vector2.Distance(penSize, imageSize) < 1;
        entry.Require(fitsImage, $"the pen covers {penSize.X} by {penSize.Y} units, but its image covers {imageSize.X} by {imageSize.Y}");
    }

    private static void CheckDecoration(DataEntryCheck entry, DecorationConfigData decoration)
    {
        entry.RequireText("name", decoration.name);
        entry.RequireText("description", decoration.description);

        var price = decoration.sellPrice;
        var cost = decoration.purchaseCost;
        entry.Require(price >= 0 && price <= cost, $"sellPrice is {price}, but must be between 0 and purchaseCost ({cost})");
    }

    /// <summary>
    /// Checks that an item never sells for more than it cost. Each level requires two items of the level below, so the cost doubles with
    /// each level.
    /// </summary>
    private static void CheckSellPrices(DataEntryCheck entry, string fieldName, int[]? rewards, int cost, int levelCount)
    {
        if (!entry.RequireValuePerLevel(fieldName, rewards, levelCount, static reward => reward >= 0, "0 or more"))
        {
            return;
        }

        for (var level = 1; level <= levelCount; level++)
        {
            var reward = rewards![level - 1];
            var totalCost = (long)cost << (level - 1);
            entry.Require(reward <= totalCost, $"level {level} sells for {reward}, but costs only {totalCost}");
        }
    }

    private static bool IsOfType(string? product, string type, ConfigData config) =>
        config.products.GetValueOrDefault(product ?? "")?.type == type;
}
