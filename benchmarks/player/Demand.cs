using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Calculates what the customers' orders still need, and estimates how long the farm will take to produce it.</summary>
internal static class Demand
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
    public static int Spare(string crop)
    {
        var requiredAmounts = Orders.Select(order => order.requirements.GetValueOrDefault(crop)).Where(static amount => amount > 0);
        return ProductUtils.GetNumberOfProduct(crop) - requiredAmounts.DefaultIfEmpty(0).Min();
    }

    /// <summary>
    /// Returns how many units of a product the orders need beyond those in stock and in production. Negative if there are more than enough.
    /// </summary>
    public static int Missing(string product)
    {
        var required = Orders.Sum(order => order.requirements.GetValueOrDefault(product));
        var inProduction = Buildings.Sum(building => InWork(building, product));
        return required - ProductUtils.GetNumberOfProduct(product) - inProduction;
    }

    /// <summary>Returns the time in seconds until enough of a crop has grown for all orders, including its use as an ingredient.</summary>
    public static double SecondsToGrow(string crop)
    {
        var missingAsIngredient = 0;
        foreach (var product in Orders.SelectMany(static order => order.requirements.Keys).Distinct())
        {
            if (ProductUtils.GetIngredient(product) is { } ingredient && ingredient.Id == crop)
            {
                missingAsIngredient += Math.Max(0, Missing(product)) * ingredient.Amount / 3;
            }
        }

        return At(Missing(crop) + missingAsIngredient, PerSecond(crop));
    }

    /// <summary>Estimates the time in seconds until an order can be completed, if the farm only works for this order.</summary>
    public static double SecondsToFill(OrderData order) =>
        order.requirements.Max(static requirement => SecondsTo(requirement.Key, requirement.Value));

    /// <summary>Returns the recipes that a building offers at the given level.</summary>
    public static IEnumerable<RecipeData> RecipesAt(this BuildingConfigData building, int level) =>
        Enumerable.Range(0, building.recipes.GetLength(1)).Select(column => building.recipes[level - 1, column]);

    private static double SecondsTo(string product, int amount)
    {
        var missing = amount - ProductUtils.GetNumberOfProduct(product);
        if (missing <= 0)
        {
            return 0;
        }

        return ProductUtils.GetProductConfig(product).type switch
        {
            "recipe" => SecondsToCraft(product, missing),
            "animal" => SecondsToGet(product, missing),
            _ => SecondsToPick(product, missing),
        };
    }

    private static double SecondsToPick(string id, int amount)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data).Where(crop => crop.id == id).ToArray();
        if (plants.Length > 0)
        {
            return At(amount - plants.Sum(static plant => plant.fruitAmount), PerSecond(id));
        }

        var config = Config.crops[id];
        var canPlant = CropUtils.IsCropInStock(id) && PlayerUtils.game.player.softCurrency >= config.purchaseCost[0];
        return canPlant ? config.yieldInterval[0] + At(amount - config.capacity[1], PerSecond(config, 2)) : Never;
    }

    private static double SecondsToCraft(string product, int amount)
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
        var recipe = config.RecipesAt(highestLevel).First(recipe => recipe.outputId[0] == product);
        var batches = Math.Max(0, missing + recipe.outputAmount[0] - 1) / recipe.outputAmount[0];
        if (batches == 0)
        {
            return 0;
        }

        var craftingTime = missing * recipe.requiredTime / (double)TimeBoost;
        return craftingTime + SecondsTo(recipe.inputId[0], batches * recipe.inputAmount[0]);
    }

    private static double SecondsToGet(string product, int amount)
    {
        var config = AnimalUtils.GetProductAnimalConfig(product)!.Value;
        var pens = Pool.GetGroup(GameMatcher.Animal).Entities.Select(static entity => entity.animal.data).Where(pen => pen.id == config.id).ToArray();
        if (pens.Length == 0)
        {
            return Never;
        }

        var isFed = Array.Exists(pens, static pen => pen.isActive);
        var feedingTime = isFed ? 0 : SecondsTo(config.animalFeed, config.feedCost[pens[0].level - 1]);
        var perSecond = pens.Sum(pen => 1.0 / config.productInterval[pen.level - 1]);
        return At(amount - pens.Sum(static pen => pen.productAmount), perSecond) + feedingTime;
    }

    /// <summary>Returns how many units of a product a building is making or has ready.</summary>
    private static int InWork(BuildingGridData building, string product)
    {
        var activeAmount = building.activeRecipe?.outputId[0] == product ? building.activeAmount : 0;
        var readyAmount = building.readyRecipe?.outputId[0] == product ? building.readyAmount : 0;
        return activeAmount + readyAmount;
    }

    /// <summary>Returns the total yield per second of all plants of a kind. Seeds count as the plants that they will become.</summary>
    private static double PerSecond(string crop)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data).Where(plant => plant.id == crop);
        return plants.Sum(plant => PerSecond(Config.crops[crop], Math.Max(plant.level, 2)));
    }

    private static double PerSecond(CropConfigData crop, int level) => crop.yield[level - 1] / (double)crop.yieldInterval[level - 1];

    /// <summary>Returns the time in seconds to produce an amount, including the player's boosts.</summary>
    private static double At(int amount, double perSecond) =>
        amount <= 0 ? 0 : amount / (perSecond * TimeBoost * ProductUtils.CurrentHarvestMultiplier());
}
