using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The value of a curve's segment at an order number.</summary>
public delegate int RequirementCalculationFunc(string itemType, int orderNum, int startIndex, int startValue);

/// <summary>Turns the player's progress into the numbers of an order.</summary>
public static partial class OrderBalance
{
    private const string BreadWanted = "received_first_order_for_bread";
    private const int NumberWithoutVariantGold = 25;
    private const float VariantGold = 2.5f;

    private static OrdersConfigData Config => ConfigUtils.config.orders;

    private static int OrderNumber => PlayerUtils.game.player.orders.lastGivenOrderId;

    /// <summary>How much of a product the order that is being made asks for.</summary>
    public static int GetRequirementItemAmount(string itemType)
    {
        CheckAndApplyABTest();
        var product = ProductUtils.GetProductConfig(itemType);
        if (product.type != "basic")
        {
            return GetRequirementsForCraftComponent(itemType);
        }

        // Each product begins the curve with the first order that may ask for it.
        var orderNum = OrderNumber - product.unlockForOrdersAtOrderNumber + 1;
        var value = GetCurveValue(itemType, orderNum, out var startIndex);
        var amount = Round(product.capacityModifier * value);
        EngineConsole.Log($"[Orders] (sindex: {startIndex}) Final calculation for order #{orderNum}, of {itemType}: {amount}.");
        return amount;
    }

    /// <summary>As much of a processed product as can be made of what an order would ask of its ingredient; at least 1.</summary>
    public static int GetRequirementsForCraftComponent(string itemType)
    {
        if (ProductUtils.GetIngredient(itemType) is not { } ingredient)
        {
            return 1;
        }

        var amount = GetRequirementItemAmount(ingredient.Id) / ingredient.Amount;
        if (itemType == "bread" && !Lessons.IsDone(Lessons.Bakery) && !TutorialController.context.HasTrigger(BreadWanted))
        {
            LeadToBakery();
        }

        return Math.Max(1, amount);
    }

    /// <summary>What the order that is being made pays for some units of a product.</summary>
    public static int GetRewardGold(string itemType, int itemCount)
    {
        var gold = ProductUtils.GetProductConfig(itemType).rewardGold * itemCount;
        return (int)MathF.Ceiling(IsVariant() && OrderNumber < NumberWithoutVariantGold ? gold * VariantGold : gold);
    }

    /// <summary>The experience of an order at the player's level.</summary>
    public static ulong GetRewardXp()
    {
        var rewards = Config.rewardXp;
        return (ulong)Math.Round((double)rewards[Math.Clamp(PlayerUtils.game.player.xpLevel - 1, 0, rewards.Length - 1)]);
    }

    /// <summary>Time to the next order while that many are open. At first orders come quickly.</summary>
    public static TimeSpan GetCooldownForActiveOrdersCount(int count)
    {
        var isEarly = ProductUtils.GetProductConfig("eggplant").unlockForOrdersAtOrderNumber >= OrderNumber;
        var cooldowns = Config.cooldowns;
        return TimeSpan.FromSeconds(Main.DEBUG_MODE || isEarly ? Config.earlyCooldown : cooldowns[Math.Min(count, cooldowns.Count - 1)]);
    }

    /// <summary>The first order for bread shows a new player the bakery in the shop.</summary>
    private static void LeadToBakery()
    {
        Main.GetInstance().menuManager.PopToRoot();
        TutorialController.context.AddTrigger(BreadWanted);
        UiUtils.Shop.UpdateShopList("building");
        UiUtils.Shop.UpdateTabs("building");
    }
}
