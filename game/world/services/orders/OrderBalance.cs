using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Calculates how much of a product an order requires. Each segment of the curve that determines the amounts has its own function.
/// </summary>
/// <param name="orderNum">The number of the order, counted from the first one that can contain the product.</param>
/// <param name="startIndex">The last order number of the previous segment.</param>
/// <param name="startValue">The amount at the end of the previous segment.</param>
public delegate int RequirementCalculationFunc(string itemType, int orderNum, int startIndex, int startValue);

/// <summary>Calculates amounts, rewards and waiting times of orders from the player's progress.</summary>
public static partial class OrderBalance
{
    private const string BreadOrderTrigger = "received_first_order_for_bread";
    private const int FirstOrderWithNormalGold = 25;
    private const float ProgressionTestGoldFactor = 2.5f;

    private static OrdersConfigData Config => ConfigUtils.config.orders;

    private static int CurrentOrderNumber => PlayerUtils.game.player.orders.lastGivenOrderId;

    /// <summary>Returns how much of a product a new order requires.</summary>
    public static int GetRequirementItemAmount(string itemType)
    {
        CheckAndApplyABTest();
        var product = ProductUtils.GetProductConfig(itemType);
        if (product.type != "basic")
        {
            return GetRequirementsForCraftComponent(itemType);
        }

        // Each product has its own order numbers. Number 1 is the first order that can contain the product.
        var orderNum = CurrentOrderNumber - product.unlockForOrdersAtOrderNumber + 1;
        var curveValue = GetCurveValue(itemType, orderNum, out var startIndex);
        var amount = Round(product.capacityModifier * curveValue);
        EngineConsole.Log($"[Orders] (sindex: {startIndex}) Final calculation for order #{orderNum}, of {itemType}: {amount}.");
        return amount;
    }

    /// <summary>
    /// Returns how much of a processed product, such as bread, a new order requires: the usual amount of its ingredient, divided by the
    /// amount that one recipe needs, but at least 1.
    /// </summary>
    /// <remarks>The first order for bread also selects the buildings in the shop, to show the bakery.</remarks>
    public static int GetRequirementsForCraftComponent(string itemType)
    {
        var ingredient = ProductUtils.GetIngredient(itemType);
        if (ingredient == null)
        {
            return 1;
        }

        var amount = GetRequirementItemAmount(ingredient.Value.Id) / ingredient.Value.Amount;
        var isFirstBread = itemType == "bread" && !TutorialController.context.HasTrigger(BreadOrderTrigger);
        if (isFirstBread && !Lessons.IsDone(Lessons.Bakery))
        {
            ShowBakeryInShop();
        }

        return Math.Max(1, amount);
    }

    /// <summary>Returns the gold that a new order pays for the given amount of a product.</summary>
    public static int GetRewardGold(string itemType, int itemCount)
    {
        var gold = ProductUtils.GetProductConfig(itemType).rewardGold * itemCount;
        if (IsInProgressionTest() && CurrentOrderNumber < FirstOrderWithNormalGold)
        {
            gold *= ProgressionTestGoldFactor;
        }

        return (int)MathF.Ceiling(gold);
    }

    /// <summary>Returns the experience for completing an order, which depends on the player's level.</summary>
    public static ulong GetRewardXp()
    {
        var rewards = Config.rewardXp;
        var index = Math.Clamp(PlayerUtils.game.player.xpLevel - 1, 0, rewards.Length - 1);
        return (ulong)Math.Round((double)rewards[index]);
    }

    /// <summary>Returns the time until the next order arrives, which depends on the number of open orders.</summary>
    public static TimeSpan GetCooldownForActiveOrdersCount(int count)
    {
        // Orders arrive more quickly until they can contain eggplants.
        var isBeforeEggplants = ProductUtils.GetProductConfig("eggplant").unlockForOrdersAtOrderNumber >= CurrentOrderNumber;
        if (Main.DEBUG_MODE || isBeforeEggplants)
        {
            return TimeSpan.FromSeconds(Config.earlyCooldown);
        }

        var cooldowns = Config.cooldowns;
        return TimeSpan.FromSeconds(cooldowns[Math.Min(count, cooldowns.Count - 1)]);
    }

    /// <summary>
    /// Closes all menus and selects the buildings in the shop, so that new players find the bakery when bread is ordered for the first
    /// time.
    /// </summary>
    private static void ShowBakeryInShop()
    {
        Main.GetInstance().menuManager.PopToRoot();
        TutorialController.context.AddTrigger(BreadOrderTrigger);
        UiUtils.Shop.UpdateShopList("building");
        UiUtils.Shop.UpdateTabs("building");
    }
}
