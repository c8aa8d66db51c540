using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Calculates what the customers' orders still need, and estimates how long the farm will take to produce it.</summary>
internal static class OrderDemand
{
    /// <summary>The time for an order that needs a building or pen which the player does not have.</summary>
    public const double Never = double.PositiveInfinity;

    private static Pool Pool => Pools.sharedInstance.game!;

    private static ConfigData Config => ConfigUtils.config;

    private static int TimeBoost => PlayerUtils.game.player.permanentTimeBoost;

    private static List<OrderData> Orders => PlayerUtils.game.player.orders.activeOrders;

    private static IEnumerable<BuildingGridData> Buildings =>
        Pool.GetGroup(GameMatcher.Building).Entities.Select(static e => e.building.data);

    /// <summary>
    /// Returns how many fruits of a crop can be used for other purposes while still leaving enough for the smallest order.
    /// </summary>
    public static int GetSpareAmount(string crop)
    {
        var requiredAmounts = Orders.Select(order => order.requirements.GetValueOrDefault(crop)).Where(static amount => amount > 0);
        return ProductUtils.GetNumberOfProduct(crop) - requiredAmounts.DefaultIfEmpty(0).Min();
    }

    /// <summary>
    /// Returns how many units of a product the orders need beyond those in stock and in production. Negative if there are more than enough.
    /// </summary>
    public static int GetMissingAmount(string product)
    {
        var required = Orders.Sum(order => order.requirements.GetValueOrDefault(product));
        var inProduction = Buildings.Sum(building => GetAmountInProduction(building, product));
        return required - ProductUtils.GetNumberOfProduct(product) - inProduction;
    }

    /// <summary>Returns the time in seconds until enough of a crop has grown for all orders, including its use as an ingredient.</summary>
    public static double GetGrowingSeconds(string crop)
    {
        var missingAsIngredient = 0;
        foreach (var product in Orders.SelectMany(static order => order.requirements.Keys).Distinct())
        {
            if (ProductUtils.GetIngredient(product) is { } ingredient && ingredient.Id == crop)
            {
                missingAsIngredient += Math.Max(0, GetMissingAmount(product)) * ingredient.Amount / 3;
            }
        }

        return GetBoostedSeconds(GetMissingAmount(crop) + missingAsIngredient, GetYieldPerSecond(crop));
    }

    /// <summary>Estimates the time in seconds until an order can be completed, if the farm only works for this order.</summary>
    public static double GetCompletionSeconds(OrderData order) =>
        order.requirements.Max(static requirement => GetProductionSeconds(requirement.Key, requirement.Value));

    /// <summary>Returns the recipes that a building offers at the given level.</summary>
    public static IEnumerable<RecipeData> GetRecipes(this BuildingConfigData building, int level) =>
        Enumerable.Range(0, building.recipes.GetLength(1)).Select(column => building.recipes[level - 1, column]);

    private static double GetProductionSeconds(string product, int amount)
    {
        var missing = amount - ProductUtils.GetNumberOfProduct(product);
        if (missing <= 0)
        {
            return 0;
        }

        return ProductUtils.GetProductConfig(product).type switch
        {
            "recipe" => GetCraftingSeconds(product, missing),
            "animal" => GetAnimalProductSeconds(product, missing),
            _ => GetHarvestSeconds(product, missing),
        };
    }

    private static double GetHarvestSeconds(string id, int amount)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data).Where(crop => crop.id == id)
            .ToArray();
        if (plants.Length > 0)
        {
            return GetBoostedSeconds(amount - plants.Sum(static plant => plant.fruitAmount), GetYieldPerSecond(id));
        }

        var config = Config.crops[id];
        var canPlant = CropUtils.IsCropInStock(id) && PlayerUtils.game.player.softCurrency >= config.purchaseCost[0];
        return canPlant ? config.yieldInterval[0] + GetBoostedSeconds(amount - config.capacity[1], GetYieldPerSecond(config, 2)) : Never;
    }

    private static double GetCraftingSeconds(string product, int amount)
    {
        var config = ProductUtils.GetProductBuildingConfig(product)!.Value;
        var buildings = Buildings.Where(building => building.id == config.id).ToArray();
        if (buildings.Length == 0)
        {
            return Never;
        }

        var readyAmount = buildings.Sum(building => building.readyRecipe?.outputId[0] == product ? building.readyAmount : 0);
        var missing = amount - readyAmount;
        var highestLevel = buildings.Max(static building => building.level);
        var recipe = config.GetRecipes(highestLevel).First(recipe => recipe.outputId[0] == product);
        var batches = Math.Max(0, missing + recipe.outputAmount[0] - 1) / recipe.outputAmount[0];
        if (batches == 0)
        {
            return 0;
        }

        var craftingTime = missing * recipe.requiredTime / (double)TimeBoost;
        return craftingTime + GetProductionSeconds(recipe.inputId[0], batches * recipe.inputAmount[0]);
    }

    private static double GetAnimalProductSeconds(string product, int amount)
    {
        var config = AnimalUtils.GetProductAnimalConfig(product)!.Value;
        var pens = Pool.GetGroup(GameMatcher.Animal).Entities.Select(static entity => entity.animal.data).Where(pen => pen.id == config.id)
            .ToArray();
        if (pens.Length == 0)
        {
            return Never;
        }

        var isFed = Array.Exists(pens, static pen => pen.isActive);
        var feedingTime = isFed ? 0 : GetProductionSeconds(config.animalFeed, config.feedCost[pens[0].level - 1]);
        var perSecond = pens.Sum(pen => 1.0 / config.productInterval[pen.level - 1]);
        return GetBoostedSeconds(amount - pens.Sum(static pen => pen.productAmount), perSecond) + feedingTime;
    }

    /// <summary>Returns how many units of a product a building is making or has ready.</summary>
    private static int GetAmountInProduction(BuildingGridData building, string product)
    {
        var activeAmount = building.activeRecipe?.outputId[0] == product ? building.activeAmount : 0;
        var readyAmount = building.readyRecipe?.outputId[0] == product ? building.readyAmount : 0;
        return activeAmount + readyAmount;
    }

    /// <summary>Returns the total yield per second of all plants of a kind. Seeds count as the plants that they will become.</summary>
    private static double GetYieldPerSecond(string crop)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data).Where(plant => plant.id == crop);
        return plants.Sum(plant => GetYieldPerSecond(Config.crops[crop], Math.Max(plant.level, 2)));
    }

    private static double GetYieldPerSecond(CropConfigData crop, int level) =>
        crop.yield[level - 1] / (double)crop.yieldInterval[level - 1];

    /// <summary>Returns the time in seconds to produce an amount, including the player's boosts.</summary>
    private static double GetBoostedSeconds(int amount, double perSecond) =>
        amount <= 0 ? 0 : amount / (perSecond * TimeBoost * ProductUtils.CurrentHarvestMultiplier());
}
