using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The state that survives a restart. A new member of a record in it raises <see cref="Application.DataVersion"/>.</summary>
public class GameData
{
    public PlayerData player = null!;

    /// <summary>None while a new farm is being created.</summary>
    public WorldData? world;
}

/// <summary>The player's record: money, level, discoveries, stock, orders, boosts and purchases.</summary>
public class PlayerData
{
    public int softCurrency;
    public int xpLevel;
    public ulong xpAfterCurrentLevel;
    public Dictionary<string, CropPlayerData> crops = null!;
    public Dictionary<string, BuildingPlayerData> buildings = null!;
    public Dictionary<string, AnimalPlayerData> animals = null!;
    public Dictionary<string, ProductData> products = null!;
    public Dictionary<string, bool>? tutorialData;
    public OrdersData orders = null!;
    public float harvestAccelerateTimer;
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

    /// <summary>Whether the bonus of the present level is still to be paid.</summary>
    public bool isLevelBonusDue;

    /// <summary>Products that the player has gone to pay for. Granting one and taking it off this list are saved in one step.</summary>
    public List<string> begunPurchases = [];

    /// <summary>Gifts that the player has got, and orders whose goods he has, by their ids.</summary>
    public List<string> takenGifts = [];
}

/// <summary>How far the player has come with a crop.</summary>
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

/// <summary>The stock of a product.</summary>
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
    public DateTime nextGenerationTime;
    public int completedOrders;
    public int version;

    /// <summary>Which of their stories customers tell next, by their ids.</summary>
    public Dictionary<string, int> nextStories = [];
}

/// <summary>What a customer wants and pays.</summary>
public class OrderData
{
    public int id;
    public Dictionary<string, int> requirements = null!;
    public int customer;
    public int rewardGold;
    public ulong rewardXp;
    public string story = null!;
}

/// <summary>Milestones that attribution providers are told of once.</summary>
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

    /// <summary>Negative once the day is over.</summary>
    public TimeSpan GetRemainingTime() => endDate - Clock.Now;
}

/// <summary>A plant that the daily challenge asks for.</summary>
public class DailyChallengeOrder
{
    public string type { get; set; } = null!;

    public int level { get; set; }
}
