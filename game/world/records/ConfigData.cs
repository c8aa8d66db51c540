using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>All balance of the game. Arrays by level begin with level 1.</summary>
public class ConfigData
{
    public Dictionary<string, CropConfigData> crops = null!;
    public UnidentifiedCropConfigData unidentifiedCrop = null!;
    public Dictionary<string, BuildingConfigData> buildings = null!;
    public Dictionary<string, DecorationConfigData> decoration = null!;
    public Dictionary<string, AnimalConfigData> animals = null!;

    /// <summary>None until one frame after the start.</summary>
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

    /// <summary>The first entry is the player's level at which the crop becomes available.</summary>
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

    /// <summary>By the player's last unlocked crop, the weights of what an unidentified crop may turn into.</summary>
    public Dictionary<string, Dictionary<string, int>> ratiosForHighestUnlocked = null!;
}

public struct BuildingConfigData
{
    public string id;
    public IntVector2 gridSize;
    public int purchaseCost;
    public int constructionTime;

    /// <summary>A row for each level of the building.</summary>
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

    /// <summary>"basic", "recipe" or "animal".</summary>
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

    /// <summary>The price of a tile by its ring around the first field.</summary>
    public int[] tierPrices = null!;
    public int unlocksLevel;
}

public class OrdersConfigData
{
    /// <summary>Seconds to the next order before eggplants are asked for.</summary>
    public int earlyCooldown = 10;

    /// <summary>Seconds to the next order by the number of open ones.</summary>
    public List<int> cooldowns = null!;
    public int everyNthOrderFailsafe;
    public int everyNthOrderWeighted;

    // The curve of amounts, explained in assets/data/README.md.
    public float logA;
    public float logB;
    public float linM;
    public float linB;
    public float expoA;
    public float expoM;
    public float expoB;
    public float[] rewardXp = null!;
    public float[] xpForNextLevel = null!;

    /// <summary>What anybody may say.</summary>
    public List<string> stories = null!;

    /// <summary>What only one customer would say, by their ids.</summary>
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
