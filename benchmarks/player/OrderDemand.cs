using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Calculates what the customers' orders still need, and estimates how long the farm will take to produce it.</summary>
internal static class OrderDemand
{
    /// <summary>The approximate number of products that a building makes from one batch of ingredients.</summary>
    private const int ProductsPerBatch = 3;

    /// <summary>The time returned for orders that cannot be completed, for example because the player lacks a building or a pen.</summary>
    public const double Never = double.PositiveInfinity;

    private static Pool Pool => Pools.sharedInstance.game!;

    private static ConfigData Config => ConfigUtils.config;

    private static int TimeBoost => PlayerUtils.game.player.permanentTimeBoost;

    private static List<OrderData> Orders => PlayerUtils.game.player.orders.activeOrders;

    private static IEnumerable<BuildingGridData> Buildings =>
        Pool.GetGroup(GameMatcher.Building).Entities.Select(static e => e.building.data);

    /// <summary>Returns how much of a crop's harvest can be used as ingredients while keeping enough for the smallest order.</summary>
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

    /// <summary>
    /// Returns the time in seconds until the plants of a crop have yielded enough for all orders, including orders for products that are
    /// made from the crop.
    /// </summary>
    public static double GetGrowingSeconds(string crop)
    {
        var amountAsIngredient = 0;
        foreach (var product in Orders.SelectMany(static order => order.requirements.Keys).Distinct())
        {
            if (ProductUtils.GetIngredient(product) is { } ingredient && ingredient.Id == crop)
            {
                amountAsIngredient += Math.Max(0, GetMissingAmount(product)) * ingredient.Amount / ProductsPerBatch;
            }
        }

        return GetSecondsToYield(GetMissingAmount(crop) + amountAsIngredient, GetYieldPerSecond(crop));
    }

    /// <summary>Estimates the time in seconds until an order can be completed, if the farm works only on this order.</summary>
    public static double GetCompletionSeconds(OrderData order) =>
        order.requirements.Max(static requirement => GetProductionSeconds(requirement.Key, requirement.Value));

    /// <summary>Returns the recipes that a building offers at the given level.</summary>
    public static IEnumerable<RecipeData> GetRecipes(this BuildingConfigData building, int level) =>
        Enumerable.Range(0, building.recipes.GetLength(1)).Select(column => building.recipes[level - 1, column]);

    /// <summary>Estimates the time in seconds until the given amount of a product is in stock.</summary>
    private static double GetProductionSeconds(string product, int requiredAmount)
    {
        var missingAmount = requiredAmount - ProductUtils.GetNumberOfProduct(product);
        if (missingAmount <= 0)
        {
            return 0;
        }

        return ProductUtils.GetProductConfig(product).type switch
        {
            "recipe" => GetCraftingSeconds(product, missingAmount),
            "animal" => GetAnimalProductSeconds(product, missingAmount),
            _ => GetHarvestSeconds(product, missingAmount),
        };
    }

    private static double GetHarvestSeconds(string cropId, int amount)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data)
            .Where(crop => crop.id == cropId)
            .ToArray();
        if (plants.Length > 0)
        {
            var missingAmount = amount - plants.Sum(static plant => plant.fruitAmount);
            return GetSecondsToYield(missingAmount, GetYieldPerSecond(cropId));
        }

        var config = Config.crops[cropId];
        var canPlant = CropUtils.IsCropInStock(cropId) && PlayerUtils.game.player.softCurrency >= config.purchaseCost[0];
        if (!canPlant)
        {
            return Never;
        }

        // A new seed first grows into a plant of level 2, which already bears its maximum amount of fruit.
        var growingSeconds = config.yieldInterval[0];
        return growingSeconds + GetSecondsToYield(amount - config.capacity[1], GetYieldPerSecond(config, level: 2));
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
        var missingAmount = amount - readyAmount;
        var highestLevel = buildings.Max(static building => building.level);
        var recipe = config.GetRecipes(highestLevel).First(recipe => recipe.outputId[0] == product);
        var batchCount = (int)Math.Ceiling(Math.Max(0, missingAmount) / (double)recipe.outputAmount[0]);
        if (batchCount == 0)
        {
            return 0;
        }

        var craftingSeconds = missingAmount * recipe.requiredTime / (double)TimeBoost;
        return craftingSeconds + GetProductionSeconds(recipe.inputId[0], batchCount * recipe.inputAmount[0]);
    }

    private static double GetAnimalProductSeconds(string product, int amount)
    {
        var config = AnimalUtils.GetProductAnimalConfig(product)!.Value;
        var pens = Pool.GetGroup(GameMatcher.Animal).Entities.Select(static entity => entity.animal.data)
            .Where(pen => pen.id == config.id)
            .ToArray();
        if (pens.Length == 0)
        {
            return Never;
        }

        // For this estimate, all pens count as fed as soon as one is.
        var isFed = Array.Exists(pens, static pen => pen.isActive);
        var feedProductionSeconds = isFed ? 0 : GetProductionSeconds(config.animalFeed, config.feedCost[pens[0].level - 1]);
        var productsPerSecond = pens.Sum(pen => 1.0 / config.productInterval[pen.level - 1]);
        var readyAmount = pens.Sum(static pen => pen.productAmount);
        return feedProductionSeconds + GetSecondsToYield(amount - readyAmount, productsPerSecond);
    }

    /// <summary>Returns how many units of a product are being made or are ready in a building.</summary>
    private static int GetAmountInProduction(BuildingGridData building, string product)
    {
        var activeAmount = building.activeRecipe?.outputId[0] == product ? building.activeAmount : 0;
        var readyAmount = building.readyRecipe?.outputId[0] == product ? building.readyAmount : 0;
        return activeAmount + readyAmount;
    }

    /// <summary>Returns the total yield per second of all plants of a crop. Seeds count as the plants into which they will grow.</summary>
    private static double GetYieldPerSecond(string crop)
    {
        var plants = Pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data).Where(plant => plant.id == crop);
        return plants.Sum(plant => GetYieldPerSecond(Config.crops[crop], Math.Max(plant.level, 2)));
    }

    private static double GetYieldPerSecond(CropConfigData crop, int level) =>
        crop.yield[level - 1] / (double)crop.yieldInterval[level - 1];

    /// <summary>Returns the time in seconds in which the farm produces the given amount, taking the player's boosts into account.</summary>
    /// <param name="yieldPerSecond">The amount that is produced per second without boosts.</param>
    private static double GetSecondsToYield(int amount, double yieldPerSecond) =>
        amount <= 0 ? 0 : amount / (yieldPerSecond * TimeBoost * ProductUtils.CurrentHarvestMultiplier());
}
