/*
 * Builds the balance data that a test farm runs on. Create assembles the whole configuration and
 * calls one small factory for each kind of entry, so entries of a kind share their numbers and
 * differ only in the arguments. Each call returns a new object graph, which lets a test change its
 * copy without affecting another farm. RunningFarm calls it on each start, then sets the grid and
 * decorations, and applies the test's own changes last.
 */
using Vrelworks.Orchado;

namespace Game.Tests;

/// <summary>Balance data with round numbers, which makes expected results easy to calculate.</summary>
internal static class TestBalance
{
    /// <summary>
    /// Entries refer to each other by string ID, so a renamed ID must change everywhere. For
    /// example, the chicken eats "wheat" and gives "egg", and both are keys in products; the
    /// bakery's recipes likewise turn "wheat" or "tomato" into "bread". Each dictionary key also
    /// repeats the ID passed to the factory. The pumpkin is a copy of the common crop data in which
    /// only the size differs, 2 × 2 instead of one cell. No grid is set here and decoration is
    /// empty, so a farm that needs them must add them, as RunningFarm does.
    /// </summary>
    public static ConfigData Create() => new()
    {
        crops = new()
        {
            ["tomato"] = CreateCrop("tomato", stockLevel: 1),
            ["wheat"] = CreateCrop("wheat", stockLevel: 2),
            ["eggplant"] = CreateCrop("eggplant", stockLevel: 3),
            ["pumpkin"] = CreateCrop("pumpkin", stockLevel: 4) with { gridSize = new IntVector2(2, 2) },
        },
        unidentifiedCrop = new UnidentifiedCropConfigData
        {
            maxLevel = 2,
            ratiosForHighestUnlocked = new()
            {
                ["tomato"] = new() { ["wheat"] = 1 },
                ["wheat"] = new() { ["pumpkin"] = 1 },
            },
        },
        buildings = new() { ["bakery"] = CreateBakery() },
        animals = new()
        {
            ["chicken"] = CreateAnimal("chicken", "wheat", "egg", unlockLevel: 3),
            ["cow"] = CreateAnimal("cow", "tomato", "milk", unlockLevel: 2),
        },
        decoration = [],
        ads = new AdsConfigData { adRules = [new AdRule { orderThreshold = 3, storeThreshold = 3, timeLimit = 60 }] },
        products = new()
        {
            ["tomato"] = CreateProduct("tomato", "basic", unlockOrderNumber: 1),
            ["wheat"] = CreateProduct("wheat", "basic", unlockOrderNumber: 5),
            ["eggplant"] = CreateProduct("eggplant", "basic", unlockOrderNumber: 8),
            ["bread"] = CreateProduct("bread", "recipe", unlockOrderNumber: 0),
            ["milk"] = CreateProduct("milk", "animal", unlockOrderNumber: 0),
            ["egg"] = CreateProduct("egg", "animal", unlockOrderNumber: 0),
        },
        orders = new OrdersConfigData
        {
            earlyCooldown = 10,
            cooldowns = [20, 30, 60, 120],
            everyNthOrderWeighted = 3,
            everyNthOrderFailsafe = 4,
            expoB = 1.1f,
            rewardXp = [2.5f, 3.5f, 10],
            xpForNextLevel = [1000, 1000],
            stories = ["{0} is hungry."],
        },
        dailyChallenges = new DailyChallengeConfigData
        {
            dailyChallengesStartLevel = 2,
            amountChances = [[1], [0.25f, 0.75f], [0, 0, 1]],
            xpRewards = [10, 25, 60],
            cropWeights = [1, 5, 10],
            levelWeights = [[1], [0, 1], [0, 0]],
            rewardSaleModifier = new() { ["tomato"] = 1.5f, ["wheat"] = 0.33f, ["eggplant"] = 1, ["pumpkin"] = 1 },
        },
    };

    /// <summary>Creates the data of a crop. Each array has one value for each level.</summary>
    private static CropConfigData CreateCrop(string id, int stockLevel) => new()
    {
        id = id,
        maxLevel = 4,
        gridSize = IntVector2.one,
        yield = [0, 2, 3, 5],
        yieldInterval = [30, 20, 10, 10],
        capacity = [0, 6, 9, 15],
        quickGrowCost = [0, 150, 0, 0],
        purchaseCost = [10, 20, 40, 80],
        stockLevel = [stockLevel],
        sellReward = [0, 8, 20, 50],
        plantNames = ["seed", "sprout", "plant", "bush"],
    };

    /// <summary>
    /// Creates a bakery that makes three loaves of bread from four units of wheat on level 1, and has another recipe on level 2.
    /// </summary>
    private static BuildingConfigData CreateBakery() => new()
    {
        id = "bakery",
        gridSize = new IntVector2(2, 2),
        purchaseCost = 60,
        constructionTime = 100,
        unlockLevel = 3,
        maxLevel = 2,
        sellPrice = [30, 70],
        names = ["Oven", "Bakery"],
        recipes = new[,] { { CreateRecipe(1, "wheat", 4, "bread", 3) }, { CreateRecipe(2, "tomato", 2, "bread", 5) } },
    };

    /// <summary>
    /// Wraps each argument in an array of one element, because a recipe holds lists in which an ID
    /// and its amount share an index: four wheat becomes inputId ["wheat"] and inputAmount [4]. The
    /// bakery puts its two recipes in a table of two rows and one column, one row for each building
    /// level. Both take the same time, 10.
    /// </summary>
    private static RecipeData CreateRecipe(int id, string input, int inputAmount, string output, int outputAmount) => new()
    {
        id = id,
        inputId = [input],
        inputAmount = [inputAmount],
        outputId = [output],
        outputAmount = [outputAmount],
        requiredTime = 10,
    };

    /// <summary>Creates the data of an animal. Each array has one value for each level of its pen.</summary>
    private static AnimalConfigData CreateAnimal(string id, string feed, string product, int unlockLevel) => new()
    {
        id = id,
        gridSize = new IntVector2(2, 2),
        purchaseCost = 50,
        unlockLevel = unlockLevel,
        maxLevel = 3,
        constructionTime = 100,
        productInterval = [10, 8, 6],
        activeInterval = [60, 80, 90],
        capacity = [4, 6, 8],
        sellReward = [25, 55, 110],
        feedCost = [5, 10, 15],
        penNames = ["Pen", "Stable", "Palace"],
        animalFeed = feed,
        productId = product,
    };

    /// <summary>
    /// The name is simply the ID, so a test can look for the same string in both places. Only the
    /// type and the order number vary: crops are "basic" and unlock at orders 1, 5 and 8, while
    /// bread is "recipe", milk and egg are "animal", and these three pass 0. The gold reward of 2.5
    /// is not a whole number, so expected totals can depend on rounding.
    /// </summary>
    private static ProductConfigData CreateProduct(string id, string type, int unlockOrderNumber) => new()
    {
        id = id,
        name = id,
        type = type,
        unlockForOrdersAtOrderNumber = unlockOrderNumber,
        capacityModifier = 1,
        rewardGold = 2.5f,
        includeChance = 2,
    };
}
