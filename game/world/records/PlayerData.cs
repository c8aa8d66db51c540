using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// The saved state of the game. Increase <see cref="Application.DataVersion"/> when you add a member to any record in it.
/// </summary>
public class GameData
{
    public PlayerData player = null!;

    /// <summary>The farm, or null while a new farm is being created.</summary>
    public WorldData? world;
}

/// <summary>The player's saved data: gold, level, discoveries, products, orders, boosts and purchases.</summary>
public class PlayerData
{
    /// <summary>The player's gold.</summary>
    public int softCurrency;
    public int xpLevel;

    /// <summary>The experience that the player has gained since the current level was reached.</summary>
    public ulong xpAfterCurrentLevel;
    public Dictionary<string, CropPlayerData> crops = null!;
    public Dictionary<string, BuildingPlayerData> buildings = null!;
    public Dictionary<string, AnimalPlayerData> animals = null!;
    public Dictionary<string, ProductData> products = null!;

    /// <summary>Maps the ID of each lesson to whether the player has completed the lesson.</summary>
    public Dictionary<string, bool>? tutorialData;
    public OrdersData orders = null!;

    /// <summary>The remaining time of the temporary harvest boost in seconds, or 0 if it is not active.</summary>
    public float harvestAccelerateTimer;

    /// <summary>The remaining time of the seed boost in seconds, -1 if it is permanent, or 0 if it is not active.</summary>
    public float seedBoostTimer;
    public bool hasRemoveAds;
    public bool hasPermanentSeedBoost;
    public bool hasPermanentHarvestBoost;
    public int permanentHarvestMultiplier = 1;
    public int permanentTimeBoost = 1;
    public bool hasStarterPack;
    public bool hasBoosterPack;
    public InnerMetrics? metrics;
    public DailyChallenge? dailyChallenge;

    /// <summary>Whether the player has yet to receive the bonus for the current level.</summary>
    public bool isLevelBonusDue;

    /// <summary>
    /// The IDs of the products that the player has started to buy but not yet received. An ID is removed in the same save that grants the
    /// product.
    /// </summary>
    public List<string> begunPurchases = [];

    /// <summary>The IDs of all received gifts, and the transaction IDs of all granted purchases. None of them is granted again.</summary>
    public List<string> takenGifts = [];
}

/// <summary>The highest level of a crop that the player has discovered.</summary>
public class CropPlayerData
{
    public string id = null!;
    public int discoveredLevel = 1;
}

public class BuildingPlayerData
{
    public string id = null!;
    public int discoveredLevel = 1;
}

public class AnimalPlayerData
{
    public string id = null!;
    public int discoveredLevel = 1;
}

/// <summary>The amount of a product that the player owns.</summary>
public class ProductData
{
    public string id = null!;
    public string? sourceType;
    public int amount;
}

public class OrdersData
{
    public List<OrderData> activeOrders = null!;
    public int lastGivenOrderId;

    /// <summary>The time when the next order will arrive.</summary>
    public DateTime nextGenerationTime;
    public int completedOrders;
    public int version;

    /// <summary>
    /// The index of the next text in each list of order texts. The key is the ID of the customer who says the texts, or "anybody" for the
    /// texts that fit any customer.
    /// </summary>
    public Dictionary<string, int> nextStories = [];
}

/// <summary>A customer's order: the requested products, and the reward for delivering them.</summary>
public class OrderData
{
    public int id;

    /// <summary>The ordered amounts, by product ID.</summary>
    public Dictionary<string, int> requirements = null!;

    /// <summary>The index of the customer who placed the order.</summary>
    public int customer;
    public int rewardGold;
    public ulong rewardXp;
    public string story = null!;
}

/// <summary>
/// The player's milestones, and which of them have been reported to the attribution providers. Each is reported only once.
/// </summary>
public class InnerMetrics
{
    public DateTime FirstSession;
    public int NumPurchasesMade;
    public bool EventSentDay7;
    public bool EventSentDay30;
    public bool EventSentFirstPurchase;
    public bool EventSentSecondPurchase;
    public bool EventSentThirdPurchase;
    public bool EventSentFourthPurchase;
    public bool EventSentTutorialComplete;
}

public class DailyChallenge
{
    public DateTime startDate;
    public DateTime endDate;
    public bool isCompleted;
    public List<DailyChallengeOrder> orders = null!;

    /// <summary>Returns the time until the challenge ends, which is negative after its end.</summary>
    public TimeSpan GetRemainingTime() => endDate - Clock.Now;
}

/// <summary>A plant that the player must have on the farm to complete the daily challenge.</summary>
public class DailyChallengeOrder
{
    public string type { get; set; } = null!;

    public int level { get; set; }
}
