using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void OrdersUpdated();

/// <summary>The customers: when orders come, and how they are delivered.</summary>
public partial class OrderProvider : AbstractService, IService
{
    public const int InitialOrdersCount = 4;
    public const int MaxOrders = 10;
    public const int MaxRequirements = 3;

    private int _lastServed = -1;

    static OrderProvider() => ProcessState.OnReset(static () => OnOrdersUpdated = null);

    /// <summary>Raised after orders came, went or were taken over from an older version.</summary>
    public static event OrdersUpdated? OnOrdersUpdated;

    public bool isInited { get; private set; }

    private static PlayerData Player => PlayerUtils.game.player;

    private static OrdersData Orders => Player.orders;

    private static int OpenOrders => Orders.activeOrders.Count;

    private static DateTime NextGenerationTime
    {
        get => Orders.nextGenerationTime.ToUniversalTime();
        set => Orders.nextGenerationTime = value;
    }

    /// <summary>Whether the player has learned enough for orders to come by themselves.</summary>
    private static bool IsGateOpen => Lessons.IsDone(Lessons.Seed);

    public static OrdersData newOrdersData() => new() { activeOrders = [], nextGenerationTime = Clock.UtcNow, version = 2 };

    public static OrdersConfigData CreateConfigData(string path) => ConfigFactory.Read<OrdersConfigData>(path);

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
    public void Init()
    {
        if (isInited)
        {
            return;
        }

        Migrate();
        if (Orders.lastGivenOrderId == 0)
        {
            for (var i = 0; i < InitialOrdersCount; i++)
            {
                generate();
            }

            Announce();
        }

        controlledGenerate();
        Main.GetInstance().StartRoutine(GenerateForEver());
        isInited = true;
    }

    /// <summary>Lets the orders that are due come; after a long absence these are several at once.</summary>
    public void controlledGenerate()
    {
        MendGenerationTime();
        var hasNew = false;
        while (OpenOrders < MaxOrders && IsGateOpen && Clock.UtcNow >= NextGenerationTime)
        {
            NextGenerationTime += OrderBalance.GetCooldownForActiveOrdersCount(OpenOrders);
            generate();
            hasNew = true;
        }

        if (hasNew)
        {
            Announce();
        }
    }

    public void update() => controlledGenerate();

    /// <summary>Lets up to that many orders come at once.</summary>
    public void bulkGenerate(int count)
    {
        count = Math.Min(count, MaxOrders - OpenOrders);
        for (var i = 0; i < count; i++)
        {
            RestartCooldown();
            generate();
        }

        if (count > 0)
        {
            Announce();
        }
    }

    public OrderData? getOrderWithId(int orderId) => Orders.activeOrders.Find(order => order.id == orderId);

    public bool isOrderFullfilled(int orderId) => getOrderWithId(orderId) is { } order && IsOrderReady(order);

    public bool IsOrderReady(OrderData order) =>
        order.requirements.Keys.All(requirement => IsOrderRequirementCompleted(order, requirement));

    public bool IsOrderRequirementCompleted(OrderData order, string requirement) =>
        ProductUtils.GetNumberOfProduct(requirement) >= order.requirements[requirement];

    /// <summary>Delivers an order when storage holds all of it.</summary>
    public bool tryCompleteQuest(int orderId)
    {
        if (getOrderWithId(orderId) is not { } order || !IsOrderReady(order))
        {
            return false;
        }

        foreach (var (product, amount) in order.requirements)
        {
            ProductUtils.AddRemoveProduct(product, -amount);
        }

        Pay(order);
        if (OpenOrders == MaxOrders)
        {
            RestartCooldown();
        }

        Orders.activeOrders.Remove(order);
        _lastServed = order.customer;
        OnOrdersUpdated?.Invoke();
        save();
        GameServices.GetAdManager().ShowInterstitialFromOrder();
        return true;
    }

    /// <summary>Time until the next order comes by itself.</summary>
    public TimeSpan? getCooldownUntilNextOrNull()
    {
        var isWaiting = OpenOrders < MaxOrders && (ConfigUtils.config.tutorials == null || IsGateOpen);
        var left = NextGenerationTime - Clock.UtcNow;
        return isWaiting && left >= TimeSpan.Zero ? left : null;
    }

    public int getNextOrderCooldownForAnalytics() => (int)(getCooldownUntilNextOrNull()?.TotalSeconds ?? 0);

    /// <summary>Estimated time until no more orders fit.</summary>
    public TimeSpan? getCooldownUntilFullOrNull()
    {
        var time = getCooldownUntilNextOrNull();
        for (var i = 1; i < MaxOrders - OpenOrders; i++)
        {
            time += OrderBalance.GetCooldownForActiveOrdersCount(Orders.lastGivenOrderId + i);
        }

        return time;
    }

    public void save() => PlayerUtils.Save();

    private static void Pay(OrderData order)
    {
        Orders.completedOrders++;
        PlayerUtils.EarnSoftCurrency(order.rewardGold);
        PlayerUtils.AddXp(order.rewardXp);
        SessionUtils.IncreaseCompletedOrders();
        AnalyticsUtils.SendEconEarnEvent("order_complete", "", 0, order.rewardGold);
        GameServices.PlayEffect("ordercompleted");
        AnalyticsUtils.SendOrderCompleteEvent(order.id, order.rewardGold, order.rewardXp, order.requirements);
    }

    private static void Announce()
    {
        GameServices.PlayEffect("cropavailable");
        OnOrdersUpdated?.Invoke();
    }

    private static void RestartCooldown() =>
        NextGenerationTime = Clock.UtcNow + OrderBalance.GetCooldownForActiveOrdersCount(OpenOrders);

    /// <summary>A time that no cooldown can have led to comes from a clock that was wrong and has been set back.</summary>
    private static void MendGenerationTime()
    {
        var longest = TimeSpan.Zero;
        for (var open = 0; open <= MaxOrders; open++)
        {
            var cooldown = OrderBalance.GetCooldownForActiveOrdersCount(open);
            longest = cooldown > longest ? cooldown : longest;
        }

        if (NextGenerationTime - Clock.UtcNow > longest)
        {
            RestartCooldown();
        }
    }

    private IEnumerator GenerateForEver()
    {
        var second = Wait.Seconds(1);
        while (true)
        {
            yield return second;
            Guard.Run(controlledGenerate);
        }
    }
}
