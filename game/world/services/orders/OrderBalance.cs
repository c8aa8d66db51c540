using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Calculates the ordered amount for an order number. The curve that determines the amounts has several segments, each with its own
/// function.
/// </summary>
public delegate int RequirementCalculationFunc(string itemType, int orderNum, int startIndex, int startValue);

/// <summary>Calculates amounts, rewards and waiting times of orders from the player's progress.</summary>
public static partial class OrderBalance
{
    private const string BreadOrderTrigger = "received_first_order_for_bread";
    private const int FirstOrderWithNormalGold = 25;
    private const float EasyVariantGoldFactor = 2.5f;

    private static OrdersConfigData Config => ConfigUtils.config.orders;

    private static int CurrentOrderNumber => PlayerUtils.game.player.orders.lastGivenOrderId;

    /// <summary>Returns how much of a product the current order requires.</summary>
    public static int GetRequirementItemAmount(string itemType)
    {
        CheckAndApplyABTest();
        var product = ProductUtils.GetProductConfig(itemType);
        if (product.type != "basic")
        {
            return GetRequirementsForCraftComponent(itemType);
        }

        // The curve of each product starts with the first order that can contain the product.
        var orderNum = CurrentOrderNumber - product.unlockForOrdersAtOrderNumber + 1;
        var curveValue = GetCurveValue(itemType, orderNum, out var startIndex);
        var amount = Round(product.capacityModifier * curveValue);
        EngineConsole.Log($"[Orders] (sindex: {startIndex}) Final calculation for order #{orderNum}, of {itemType}: {amount}.");
        return amount;
    }

    /// <summary>
    /// Returns how much of a processed product the current order requires, at least 1. The amount is what the player can make from the
    /// quantity of the ingredient that an order would contain. The first order for bread also opens the shop, to show the bakery.
    /// </summary>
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

    /// <summary>Returns the gold that the current order pays for an amount of a product.</summary>
    public static int GetRewardGold(string itemType, int itemCount)
    {
        var gold = ProductUtils.GetProductConfig(itemType).rewardGold * itemCount;
        if (IsEasyVariant() && CurrentOrderNumber < FirstOrderWithNormalGold)
        {
            gold *= EasyVariantGoldFactor;
        }

        return (int)MathF.Ceiling(gold);
    }

    /// <summary>Returns the experience that an order gives at the player's level.</summary>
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
        var isEarly = ProductUtils.GetProductConfig("eggplant").unlockForOrdersAtOrderNumber >= CurrentOrderNumber;
        if (Main.DEBUG_MODE || isEarly)
        {
            return TimeSpan.FromSeconds(Config.earlyCooldown);
        }

        var cooldowns = Config.cooldowns;
        return TimeSpan.FromSeconds(cooldowns[Math.Min(count, cooldowns.Count - 1)]);
    }

    /// <summary>Opens the buildings in the shop, to show new players the bakery when bread is ordered for the first time.</summary>
    private static void ShowBakeryInShop()
    {
        Main.GetInstance().menuManager.PopToRoot();
        TutorialController.context.AddTrigger(BreadOrderTrigger);
        UiUtils.Shop.UpdateShopList("building");
        UiUtils.Shop.UpdateTabs("building");
    }
}
