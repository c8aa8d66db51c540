using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void OrdersUpdated();

/// <summary>The customers: which orders come, what they ask for and what they pay.</summary>
public partial class OrderProvider : AbstractService, IService
{
    public const int InitialOrdersCount = 4;
    public const int MaxOrders = 10;
    public const int MaxRequirements = 3;

    public bool isInited { get; private set; }

    /// <summary>Raised after orders came, went or were taken over from an older version.</summary>
    public static event OrdersUpdated? OnOrdersUpdated;

    public static OrdersData newOrdersData() => new() { activeOrders = [], nextGenerationTime = Nexo.Clock.UtcNow, version = 2 };

    public static OrdersConfigData CreateConfigData(string path) => new();

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    /// <summary>Begins the orders of this run; called once the world stands.</summary>
    public void Init() => isInited = true;

    /// <summary>Lets the orders that are due come.</summary>
    public void controlledGenerate() => OnOrdersUpdated?.Invoke();

    public void update() => controlledGenerate();

    /// <summary>Lets up to that many orders come at once.</summary>
    public void bulkGenerate(int count)
    {
    }

    public void generate()
    {
    }

    public string GetOrderType() => "OrderType_random";

    /// <summary>What an ordinary order may ask for; drawn anew with each call.</summary>
    public string[] getUnlockedItemTypes() => [];

    /// <summary>What the player can make now from what stands on the farm.</summary>
    public string[] getFailsafeItemTypes() => ["tomato"];

    public int getRequirementCount() => Math.Min(MaxRequirements, getUnlockedItemTypes().Length);

    public int getNewOrderId() => 0;

    public int getRandomCustomer() => 0;

    public OrderData? getOrderWithId(int orderId) => null;

    public bool isOrderFullfilled(int orderId) => false;

    public bool IsOrderReady(OrderData order) => false;

    public bool IsOrderRequirementCompleted(OrderData order, string requirement) => false;

    /// <summary>Delivers an order when storage holds all of it.</summary>
    public bool tryCompleteQuest(int orderId) => false;

    /// <summary>Time until the next order comes by itself.</summary>
    public TimeSpan? getCooldownUntilNextOrNull() => null;

    public int getNextOrderCooldownForAnalytics() => 0;

    /// <summary>Estimated time until no more orders fit.</summary>
    public TimeSpan? getCooldownUntilFullOrNull() => null;

    public void save()
    {
    }
}
