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

    /// <summary>The amount of fruit that grows in each <see cref="yieldInterval"/>, by level.</summary>
    public int[] yield;

    /// <summary>The time in seconds between two yields, by level. For a seed, the time until it sprouts.</summary>
    public int[] yieldInterval;

    /// <summary>The maximum amount of fruit that the plant bears, by level.</summary>
    public int[] capacity;
    public float[] seedPercentage;

    /// <summary>The gold that the player must own to accelerate the plant, indexed by plant level. The gold is not spent.</summary>
    public int[] quickGrowCost;

    /// <summary>The price of the plant in gold, by level.</summary>
    public int[] purchaseCost;

    /// <summary>The player level that unlocks the crop, as the only element of an array.</summary>
    public int[] stockLevel;

    /// <summary>The gold that the player receives for selling the plant, by level.</summary>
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
    /// The weights for randomly selecting the crop that an unidentified crop turns into. The outer key is the newest crop that the player
    /// has unlocked, the inner key is the crop to select.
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

    /// <summary>The gold that the player receives for selling the building, by level.</summary>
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

    /// <summary>The amount of feed that all animals in the pen need for one feeding, by level.</summary>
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

    /// <summary>The multiplier for the amount of this product in orders.</summary>
    public float capacityModifier;

    /// <summary>The gold that customers pay for one unit of this product.</summary>
    public float rewardGold;

    /// <summary>The probability that the product is considered for a new order. Above 1, the product is always considered.</summary>
    public float includeChance;

    /// <summary>
    /// The amplitude of the sine wave that varies the amount of this product in later orders. Despite its name, this is not the period.
    /// </summary>
    public float periodCoefficient;

    /// <summary>
    /// The frequency of the sine wave that varies the amount of this product in later orders, in degrees per order. Despite its name, this
    /// is not the amplitude.
    /// </summary>
    public float amplitudeCoefficient;
}

public class GridConfigData
{
    public IntVector2 gridSize;
    public Vector2 tileSize;
    public Vector2 spacing;
    public Vector2 gridCenter;

    /// <summary>
    /// The price of a tile in each ring around the centre of the board, from the inside out. The first price applies to the three innermost
    /// rings.
    /// </summary>
    public int[] tierPrices = null!;
    public int unlocksLevel;
}

public class OrdersConfigData
{
    /// <summary>
    /// The time between orders at the start of the game, in seconds. As soon as orders can contain eggplants, the times in
    /// <see cref="cooldowns"/> are used instead.
    /// </summary>
    public int earlyCooldown = 10;

    /// <summary>The time until the next order, in seconds. The index is the number of open orders.</summary>
    public List<int> cooldowns = null!;

    /// <summary>How often an order contains only products that the player can make now. For example, 3 means every third order.</summary>
    public int everyNthOrderFailsafe;

    /// <summary>How often an order prefers products that the player has many of. For example, 3 means every third order.</summary>
    public int everyNthOrderWeighted;

    // Parameters of the curve that determines the amounts in orders. See assets/data/README.md.
    public float logA;
    public float logB;
    public float linM;
    public float linB;
    public float expoA;
    public float expoM;
    public float expoB;

    /// <summary>The experience that the player gets for completing an order, by player level.</summary>
    public float[] rewardXp = null!;

    /// <summary>The experience needed to complete each player level. The first entry is unused, so the index is the level.</summary>
    public float[] xpForNextLevel = null!;

    /// <summary>The texts that can accompany an order from any customer.</summary>
    public List<string> stories = null!;

    /// <summary>The texts that only accompany orders from a certain customer, by customer ID.</summary>
    public Dictionary<string, List<string>>? words;
}

public class DailyChallengeConfigData
{
    public int dailyChallengesStartLevel;

    /// <summary>The probabilities that a challenge has 1, 2, 3... crops, with one row per player level.</summary>
    public float[][] amountChances = null!;

    /// <summary>The experience for completing a challenge, by the number of crops. The first entry is for one crop.</summary>
    public int[] xpRewards = null!;

    /// <summary>
    /// The weights for randomly selecting the crops of a challenge. The last weight is for the newest crop that the player can buy.
    /// </summary>
    public int[] cropWeights = null!;

    /// <summary>
    /// The weights for randomly selecting the level of each plant in a challenge, with one row per player level. Each row starts with plant
    /// level 2.
    /// </summary>
    public int[][] levelWeights = null!;

    /// <summary>The gold reward for each plant of a challenge, as a multiple of the plant's value. The keys are crop IDs.</summary>
    public Dictionary<string, float> rewardSaleModifier = null!;
}

public class AdsConfigData
{
    /// <summary>The number of orders that the player can complete before the first full-screen advertisement.</summary>
    public int initialCompletedOrderLimit;
    public bool showInterstitialAfterFirstOrderOfSession;

    /// <summary>
    /// The rules for full-screen advertisements, from the highest to the lowest <see cref="AdRule.completedOrdersThreshold"/>.
    /// </summary>
    public AdRule[] adRules = null!;
}

/// <summary>Defines how often full-screen advertisements interrupt the player.</summary>
/// <param name="completedOrdersThreshold">The minimum number of completed orders for the rule to apply.</param>
/// <param name="orderThreshold">How many orders the player must complete before the next advertisement that follows an order.</param>
/// <param name="storeThreshold">
/// How many times the player must open the shop before the next advertisement that is shown on opening it.
/// </param>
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
