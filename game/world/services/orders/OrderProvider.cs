using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void OrdersUpdated();

/// <summary>Creates customers' orders at regular intervals, and pays the reward when the player delivers an order.</summary>
public partial class OrderProvider : AbstractService, IService
{
    public const int InitialOrdersCount = 4;
    public const int MaxOrders = 10;
    public const int MaxRequirements = 3;

    private int _lastCustomerIndex = -1;

    static OrderProvider() => StaticState.OnReset(static () => OnOrdersUpdated = null);

    /// <summary>Raised after orders were added or delivered, or were converted from an older version of the game.</summary>
    public static event OrdersUpdated? OnOrdersUpdated;

    public bool isInited { get; private set; }

    private static PlayerData Player => PlayerUtils.game.player;

    private static OrdersData Orders => Player.orders;

    private static int OpenOrderCount => Orders.activeOrders.Count;

    private static DateTime NextOrderTime
    {
        get => Orders.nextGenerationTime.ToUniversalTime();
        set => Orders.nextGenerationTime = value;
    }

    /// <summary>Whether the player has completed enough lessons for new orders to arrive automatically.</summary>
    private static bool AreOrdersUnlocked => Lessons.IsDone(Lessons.Seed);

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

    /// <summary>
    /// Creates the first orders and starts the coroutine that creates further orders. Must be called after the farm was created.
    /// </summary>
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

            NotifyNewOrders();
        }

        controlledGenerate();
        Main.GetInstance().StartCoroutine(CreateOrdersRegularly());
        isInited = true;
    }

    /// <summary>Creates all orders that are due, which can be several after a long absence.</summary>
    public void controlledGenerate()
    {
        CorrectNextOrderTime();
        var hasNewOrders = false;
        while (OpenOrderCount < MaxOrders && AreOrdersUnlocked && Clock.UtcNow >= NextOrderTime)
        {
            NextOrderTime += OrderBalance.GetCooldownForActiveOrdersCount(OpenOrderCount);
            generate();
            hasNewOrders = true;
        }

        if (hasNewOrders)
        {
            NotifyNewOrders();
        }
    }

    public void update() => controlledGenerate();

    /// <summary>Creates the given number of orders immediately, up to the maximum number of open orders.</summary>
    public void bulkGenerate(int count)
    {
        var newOrderCount = Math.Min(count, MaxOrders - OpenOrderCount);
        for (var i = 0; i < newOrderCount; i++)
        {
            // The waiting time for the next order depends on the number of open orders.
            RestartCooldown();
            generate();
        }

        if (newOrderCount > 0)
        {
            NotifyNewOrders();
        }
    }

    public OrderData? getOrderWithId(int orderId) => Orders.activeOrders.Find(order => order.id == orderId);

    public bool isOrderFullfilled(int orderId)
    {
        var order = getOrderWithId(orderId);
        return order != null && IsOrderReady(order);
    }

    public bool IsOrderReady(OrderData order) =>
        order.requirements.Keys.All(requirement => IsOrderRequirementCompleted(order, requirement));

    public bool IsOrderRequirementCompleted(OrderData order, string requirement) =>
        ProductUtils.GetNumberOfProduct(requirement) >= order.requirements[requirement];

    /// <summary>Delivers an order and pays the reward. Returns false if the order does not exist or products are missing.</summary>
    public bool tryCompleteQuest(int orderId)
    {
        var order = getOrderWithId(orderId);
        if (order == null || !IsOrderReady(order))
        {
            return false;
        }

        foreach (var (product, amount) in order.requirements)
        {
            ProductUtils.AddRemoveProduct(product, -amount);
        }

        PayReward(order);
        // No new order was on its way while the maximum number of orders was open, so the waiting time starts now.
        if (OpenOrderCount == MaxOrders)
        {
            RestartCooldown();
        }

        Orders.activeOrders.Remove(order);
        _lastCustomerIndex = order.customer;
        OnOrdersUpdated?.Invoke();
        save();
        GameServices.GetAdManager().ShowInterstitialFromOrder();
        return true;
    }

    /// <summary>Returns the time until the next order arrives. Returns null if no order will arrive, or if one is already due.</summary>
    public TimeSpan? getCooldownUntilNextOrNull()
    {
        // The lessons are loaded just before the farm is created, but the game can be paused earlier.
        var canOrdersArrive = ConfigUtils.config.tutorials == null || AreOrdersUnlocked;
        if (!canOrdersArrive || OpenOrderCount >= MaxOrders)
        {
            return null;
        }

        var remaining = NextOrderTime - Clock.UtcNow;
        return remaining >= TimeSpan.Zero ? remaining : null;
    }

    public int getNextOrderCooldownForAnalytics() => (int)(getCooldownUntilNextOrNull()?.TotalSeconds ?? 0);

    /// <summary>
    /// Returns the estimated time until the player has the maximum number of open orders. Returns null if no order will arrive, or if the
    /// next one is already due.
    /// </summary>
    public TimeSpan? getCooldownUntilFullOrNull()
    {
        var timeUntilFull = getCooldownUntilNextOrNull();
        for (var i = 1; i < MaxOrders - OpenOrderCount; i++)
        {
            // This is only an estimate. Order numbers soon exceed the length of the cooldown table, so its last cooldown is used.
            timeUntilFull += OrderBalance.GetCooldownForActiveOrdersCount(Orders.lastGivenOrderId + i);
        }

        return timeUntilFull;
    }

    public void save() => PlayerUtils.Save();

    private static void PayReward(OrderData order)
    {
        Orders.completedOrders++;
        PlayerUtils.EarnSoftCurrency(order.rewardGold);
        PlayerUtils.AddXp(order.rewardXp);
        SessionUtils.IncreaseCompletedOrders();
        AnalyticsUtils.SendEconEarnEvent("order_complete", itemId: "", itemLevel: 0, order.rewardGold);
        GameServices.PlayEffect("ordercompleted");
        AnalyticsUtils.SendOrderCompleteEvent(order.id, order.rewardGold, order.rewardXp, order.requirements);
    }

    private static void NotifyNewOrders()
    {
        GameServices.PlayEffect("cropavailable");
        OnOrdersUpdated?.Invoke();
    }

    private static void RestartCooldown() =>
        NextOrderTime = Clock.UtcNow + OrderBalance.GetCooldownForActiveOrdersCount(OpenOrderCount);

    /// <summary>
    /// Corrects the time of the next order if it is too far in the future, because the clock was ahead when the time was stored.
    /// </summary>
    private static void CorrectNextOrderTime()
    {
        var longestCooldown = TimeSpan.Zero;
        for (var openOrderCount = 0; openOrderCount <= MaxOrders; openOrderCount++)
        {
            var cooldown = OrderBalance.GetCooldownForActiveOrdersCount(openOrderCount);
            if (cooldown > longestCooldown)
            {
                longestCooldown = cooldown;
            }
        }

        if (NextOrderTime - Clock.UtcNow > longestCooldown)
        {
            RestartCooldown();
        }
    }

    private IEnumerator CreateOrdersRegularly()
    {
        var oneSecond = Wait.Seconds(1);
        while (true)
        {
            yield return oneSecond;
            SafeInvoker.Run(controlledGenerate);
        }
    }
}
