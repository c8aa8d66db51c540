using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>The balance data of the game. Arrays with one entry per level start with level 1.</summary>
public class ConfigData
{
    public Dictionary<string, CropConfigData> crops = null!;
    public UnidentifiedCropConfigData unidentifiedCrop = null!;
    public Dictionary<string, BuildingConfigData> buildings = null!;
    public Dictionary<string, DecorationConfigData> decoration = null!;
    public Dictionary<string, AnimalConfigData> animals = null!;

    /// <summary>The lessons of the tutorial, or null until one frame after the start.</summary>
    public TutorialData[]? tutorials;
    public GridConfigData grid = null!;
    public OrdersConfigData orders = null!;
    public Dictionary<string, ProductConfigData> products = null!;
    public DailyChallengeConfigData dailyChallenges = null!;
    public AdsConfigData ads = null!;
}

public struct CropConfigData
{
    public string id;
    public string type;
    public int maxLevel;
    public IntVector2 gridSize;
    public int[] yield;
    public int[] yieldInterval;
    public int[] capacity;
    public float[] seedPercentage;
    public int[] quickGrowCost;
    public int[] purchaseCost;

    /// <summary>Has one entry: the player's level that unlocks the crop.</summary>
    public int[] stockLevel;
    public int[] sellReward;
    public string[] plantNames;
    public string resourceKey;
}

public class UnidentifiedCropConfigData
{
    public int maxLevel;
    public int[] sellReward = null!;
    public string[] plantNames = null!;
    public string plantNameWhileIdentifying = null!;
    public string resourceKey = null!;

    /// <summary>The weights of the crops that an unidentified crop can become, by the last crop that the player has unlocked.</summary>
    public Dictionary<string, Dictionary<string, int>> ratiosForHighestUnlocked = null!;
}

public struct BuildingConfigData
{
    public string id;
    public IntVector2 gridSize;
    public int purchaseCost;
    public int constructionTime;

    /// <summary>The recipes, with one row per level of the building.</summary>
    public RecipeData[,] recipes;
    public int unlockLevel;
    public int[] sellPrice;
    public int maxLevel;
    public string[] names;
}

public struct DecorationConfigData
{
    public string id;
    public string name;
    public string description;
    public IntVector2 gridSize;
    public int purchaseCost;
    public int unlockLevel;
    public int sellPrice;
}

public struct AnimalConfigData
{
    public string id;
    public string name;
    public string description;
    public IntVector2 gridSize;
    public int purchaseCost;
    public int unlockLevel;
    public int maxLevel;
    public int constructionTime;
    public int[] productInterval;
    public int[] activeInterval;
    public int[] capacity;
    public int[] sellReward;
    public int[] feedCost;
    public string[] penNames;
    public string animalFeed;
    public string productId;
    public string resourceKey;
}

public class ProductConfigData
{
    public string id = null!;
    public string name = null!;

    /// <summary>The origin of the product: "basic" (a crop), "recipe" (a building) or "animal".</summary>
    public string type = null!;
    public int unlockForOrdersAtOrderNumber;
    public float capacityModifier;
    public float rewardGold;
    public float includeChance;
    public float periodCoefficient;
    public float amplitudeCoefficient;
}

public class GridConfigData
{
    public IntVector2 gridSize;
    public Vector2 tileSize;
    public Vector2 spacing;
    public Vector2 gridCenter;

    /// <summary>The prices of tiles, by their distance from the first field in rings.</summary>
    public int[] tierPrices = null!;
    public int unlocksLevel;
}

public class OrdersConfigData
{
    /// <summary>Seconds until the next order, as long as orders cannot contain eggplants yet.</summary>
    public int earlyCooldown = 10;

    /// <summary>Seconds until the next order, by the number of open orders.</summary>
    public List<int> cooldowns = null!;
    public int everyNthOrderFailsafe;
    public int everyNthOrderWeighted;

    // Parameters of the curve that determines the amounts in orders. See assets/data/README.md.
    public float logA;
    public float logB;
    public float linM;
    public float linB;
    public float expoA;
    public float expoM;
    public float expoB;
    public float[] rewardXp = null!;
    public float[] xpForNextLevel = null!;

    /// <summary>Texts that any customer can say.</summary>
    public List<string> stories = null!;

    /// <summary>Texts that only a certain customer says, by customer ID.</summary>
    public Dictionary<string, List<string>>? words;
}

public class DailyChallengeConfigData
{
    public int dailyChallengesStartLevel;
    public float[][] amountChances = null!;
    public int[] xpRewards = null!;
    public int[] cropWeights = null!;
    public int[][] levelWeights = null!;
    public Dictionary<string, float> rewardSaleModifier = null!;
}

public class AdsConfigData
{
    public int initialCompletedOrderLimit;
    public bool showInterstitialAfterFirstOrderOfSession;
    public AdRule[] adRules = null!;
}

public class AdRule(int completedOrdersThreshold, int orderThreshold, int storeThreshold, int timeLimit)
{
    public int completedOrdersThreshold = completedOrdersThreshold;
    public int orderThreshold = orderThreshold;
    public int storeThreshold = storeThreshold;
    public int timeLimit = timeLimit;

    public AdRule()
        : this(0, 0, 0, 0)
    {
    }
}
