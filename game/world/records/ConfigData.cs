using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>The game's balance data. Arrays with one entry per level start with level 1.</summary>
public class ConfigData
{
    public Dictionary<string, CropConfigData> crops = null!;
    public UnidentifiedCropConfigData unidentifiedCrop = null!;
    public Dictionary<string, BuildingConfigData> buildings = null!;
    public Dictionary<string, DecorationConfigData> decoration = null!;
    public Dictionary<string, AnimalConfigData> animals = null!;

    /// <summary>The tutorial lessons, or null until they are loaded, one frame after startup.</summary>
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

    /// <summary>The amount of fruit that grows at once, by level.</summary>
    public int[] yield;

    /// <summary>The time in seconds between two yields, by level. For a seed, the time until it sprouts.</summary>
    public int[] yieldInterval;

    /// <summary>The maximum amount of fruit that the plant bears, by level.</summary>
    public int[] capacity;
    public float[] seedPercentage;

    /// <summary>The gold that the player must own to accelerate the plant, by level.</summary>
    public int[] quickGrowCost;

    /// <summary>The price of the plant in gold, by level.</summary>
    public int[] purchaseCost;

    /// <summary>The player level that unlocks the crop. The array has only this entry.</summary>
    public int[] stockLevel;

    /// <summary>The sale price of the plant in gold, by level.</summary>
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

    /// <summary>
    /// The weights for randomly selecting the crop that an unidentified crop turns into. The keys of the outer dictionary are the newest
    /// crop that the player has unlocked.
    /// </summary>
    public Dictionary<string, Dictionary<string, int>> ratiosForHighestUnlocked = null!;
}

public struct BuildingConfigData
{
    public string id;
    public IntVector2 gridSize;
    public int purchaseCost;

    /// <summary>The construction time in seconds.</summary>
    public int constructionTime;

    /// <summary>The recipes, with one row per building level.</summary>
    public RecipeData[,] recipes;

    /// <summary>The player level that unlocks the building.</summary>
    public int unlockLevel;

    /// <summary>The sale price of the building in gold, by level.</summary>
    public int[] sellPrice;
    public int maxLevel;

    /// <summary>The names of the building, by level.</summary>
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

    /// <summary>The construction time of the pen in seconds.</summary>
    public int constructionTime;

    /// <summary>The time in seconds between two products, by level.</summary>
    public int[] productInterval;

    /// <summary>How long the animals produce after being fed, in seconds, by level.</summary>
    public int[] activeInterval;

    /// <summary>The maximum number of products that the pen can hold, by level.</summary>
    public int[] capacity;
    public int[] sellReward;

    /// <summary>The amount of feed for one feeding of all animals in the pen, by level.</summary>
    public int[] feedCost;
    public string[] penNames;

    /// <summary>The ID of the crop that the animals eat.</summary>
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

    /// <summary>The number of the first order that can contain the product.</summary>
    public int unlockForOrdersAtOrderNumber;

    /// <summary>A factor for the amount of this product in orders.</summary>
    public float capacityModifier;

    /// <summary>The gold that customers pay for one unit.</summary>
    public float rewardGold;

    /// <summary>The probability that an order may contain the product. Above 1, every order may contain it.</summary>
    public float includeChance;

    /// <summary>How far the amount of this product in later orders rises and falls. The changes follow a sine wave.</summary>
    public float periodCoefficient;

    /// <summary>How quickly the amount of this product in later orders rises and falls. The changes follow a sine wave.</summary>
    public float amplitudeCoefficient;
}

public class GridConfigData
{
    public IntVector2 gridSize;
    public Vector2 tileSize;
    public Vector2 spacing;
    public Vector2 gridCenter;

    /// <summary>The prices of tiles, by ring around the centre of the board. The first price applies to the three inner rings.</summary>
    public int[] tierPrices = null!;
    public int unlocksLevel;
}

public class OrdersConfigData
{
    /// <summary>The time until the next order in seconds, while orders cannot contain eggplants yet.</summary>
    public int earlyCooldown = 10;

    /// <summary>The time until the next order in seconds, by the number of open orders.</summary>
    public List<int> cooldowns = null!;

    /// <summary>Each order whose number is a multiple of this contains only products that the player can make now.</summary>
    public int everyNthOrderFailsafe;

    /// <summary>Each order whose number is a multiple of this prefers products that the player has many of.</summary>
    public int everyNthOrderWeighted;

    // Parameters of the curve that determines the amounts in orders. See assets/data/README.md.
    public float logA;
    public float logB;
    public float linM;
    public float linB;
    public float expoA;
    public float expoM;
    public float expoB;

    /// <summary>The experience for an order, by the player's level.</summary>
    public float[] rewardXp = null!;

    /// <summary>
    /// The experience that the player needs to complete each level. The first entry is unused, so the index is the level.
    /// </summary>
    public float[] xpForNextLevel = null!;

    /// <summary>Texts that any customer can say.</summary>
    public List<string> stories = null!;

    /// <summary>Texts that only a certain customer says, by customer ID.</summary>
    public Dictionary<string, List<string>>? words;
}

public class DailyChallengeConfigData
{
    public int dailyChallengesStartLevel;

    /// <summary>The probabilities of challenges with 1, 2, 3... crops, with one row per player level.</summary>
    public float[][] amountChances = null!;

    /// <summary>The experience for a challenge, by the number of its crops.</summary>
    public int[] xpRewards = null!;

    /// <summary>
    /// The weights for selecting the crops of a challenge. The last weight is for the newest crop that the player can buy.
    /// </summary>
    public int[] cropWeights = null!;

    /// <summary>
    /// The weights for selecting the plant levels of a challenge, starting with level 2. There is one row of weights per player level.
    /// </summary>
    public int[][] levelWeights = null!;

    /// <summary>The multiplier applied to a plant's value to calculate the reward, by crop ID.</summary>
    public Dictionary<string, float> rewardSaleModifier = null!;
}

public class AdsConfigData
{
    /// <summary>The number of orders that the player can complete before the first full-screen advertisement.</summary>
    public int initialCompletedOrderLimit;
    public bool showInterstitialAfterFirstOrderOfSession;

    /// <summary>The rules for full-screen advertisements, starting with the rule for the most advanced players.</summary>
    public AdRule[] adRules = null!;
}

/// <summary>Defines how often full-screen advertisements interrupt the player.</summary>
/// <param name="completedOrdersThreshold">The minimum number of completed orders for the rule to apply.</param>
/// <param name="orderThreshold">The number of orders between two advertisements after an order.</param>
/// <param name="storeThreshold">The number of visits to the shop between two advertisements after a visit.</param>
/// <param name="timeLimit">The minimum time between two advertisements, in seconds.</param>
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
