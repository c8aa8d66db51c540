namespace Vrelworks.Orchado;

/// <summary>Sends analytics events about the player's actions.</summary>
public static partial class AnalyticsUtils
{
    /// <param name="type">
    /// Why the session starts: "newg" if the player has opened or resumed the game, "from_rewarded" after a rewarded video, or
    /// "from_interstitial" after a full-screen advertisement, even if the latter could not be shown.
    /// </param>
    public static void SendStartEvent(string type) => Send("start", AddOrderData(new() { ["type"] = type }));

    /// <param name="type">
    /// How the session ends: "endg" if the player leaves the game, or "rewarded" or "interstitial" if they watch an advertisement.
    /// </param>
    public static void SendEndEvent(string type)
    {
        var session = SessionUtils.sessionData!;
        var values = AddOrderData(new()
        {
            ["type"] = type,
            ["duration"] = $"{session.duration}",
            ["orders_completed"] = $"{session.ordersCompleted}",
            ["merge_count"] = $"{session.mergeCount}",
            ["gold_spent"] = $"{session.goldSpent}",
            ["gold_earned"] = $"{session.goldEarned}",
            ["xp_earned"] = $"{session.xpEarned}",
        });
        foreach (var crop in HarvestData.CropCounters.Keys)
        {
            values[$"cpm_{crop}"] = $"{SessionUtils.GetCpmForPlantType(crop)}";
        }

        values["tiles_bought"] = $"{session.tilesBought}";
        values["leaves_dropped"] = $"{session.leavesDropped}";
        values["leaves_caught"] = $"{session.leavesCaught}";
        values["l1_leaves_merged"] = $"{session.l1LeavesMerged}";
        values["l2_leaves_merged"] = $"{session.l2Leavesmerged}";
        values["bakery"] = $"{getNumberOfBuildings("bakery")}";
        values["juicery"] = $"{getNumberOfBuildings("juicery")}";
        values["cow"] = $"{getNumberOfAnimalPens("cow")}";
        values["chicken"] = $"{getNumberOfAnimalPens("chicken")}";
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            values[$"inv_{product}"] = $"{ProductUtils.GetNumberOfProduct(product)}";
        }

        Send("endgame", values);
    }

    /// <summary>
    /// Reports to analytics what the player has harvested since picking up the harvester. Does nothing if they have not harvested anything.
    /// </summary>
    public static void SendHarvestEvent()
    {
        var harvest = SessionUtils.harvestData;
        if (harvest is not { plantCount: > 0 })
        {
            return;
        }

        var values = HarvestData.CropCounters.ToDictionary(static counter => counter.Key, counter => (string?)$"{counter.Value(harvest)}");
        values["ripeness"] = $"{harvest.ripeness / harvest.plantCount}";
        Send("harvest", values);
    }

    /// <summary>Reports to analytics that the player has used a button in a menu.</summary>
    public static void SendUIEvent(string type, string screen) => Send("ui", new() { ["type"] = type, ["screen"] = screen });

    public static void SendTutorialEvent(int tutorialStep, string id, string type) =>
        Send("tutorial_funnel", new() { ["step"] = $"{tutorialStep}", ["id"] = id, ["type"] = $"{type}_tutorial" });

    public static void SendNewOrderEvent(int orderId, int rewardGold, ulong rewardXp, Dictionary<string, int> requirementAmounts) =>
        SendOrderEvent("new_order", orderId, rewardGold, rewardXp, requirementAmounts);

    public static void SendOrderCompleteEvent(int orderId, int rewardGold, ulong rewardXp, Dictionary<string, int> requirementAmounts) =>
        SendOrderEvent("order_complete", orderId, rewardGold, rewardXp, requirementAmounts);

    /// <summary>Reports to analytics that the player has reached a level of an item for the first time.</summary>
    public static void SendDiscoverEvent(string itemId, int itemLevel) =>
        Send("discover", new() { ["item_fid"] = itemId, ["item_level"] = $"{itemLevel}" });

    public static void SendEconSpendEvent(string type, string itemId, int itemLevel, int amount) =>
        SendSpending(type, itemId, $"{itemLevel}", amount);

    /// <summary>Reports to analytics that the player has spent gold on something other than an item.</summary>
    public static void SendEconSpendEvent(string type, int amount) => SendSpending(type, null, null, amount);

    public static void SendEconEarnEvent(string type, string itemId, int itemLevel, int amount)
    {
        var isWorthless = type == "sell" && amount == 0;
        var values = new Dictionary<string, string?> { ["type"] = isWorthless ? "destroy" : type, ["amount"] = $"{amount}" };
        if (type != "order_complete")
        {
            values["item_fid"] = itemId;
            values["item_level"] = $"{itemLevel}";
        }

        Send("econ_earn", values);
    }

    /// <param name="ripeness">The progress of the item before the acceleration, from 0 to 1.</param>
    public static void SendAccelerateEvent(string itemId, int itemLevel, int currencyAmount, float ripeness) => Send("accelerate", new()
    {
        ["item_fid"] = itemId,
        ["item_level"] = $"{itemLevel}",
        ["amount"] = $"{currencyAmount}",
        ["ripeness"] = $"{ripeness}",
    });

    public static void SendCraftEvent(string type, int craftedAmount, string ingredient, int ingredientAmount) => Send("craft", new()
    {
        ["type"] = type,
        ["crafted_amount"] = $"{craftedAmount}",
        ["ingredient"] = ingredient,
        ["ingredient_amount"] = $"{ingredientAmount}",
    });

    /// <param name="state">"final_offer" when the offer is shown for the last time, otherwise "first_time".</param>
    /// <param name="timeleft">The remaining time in seconds.</param>
    public static void SendOfferEvent(string type, string state, int timeleft, string offerName) =>
        Send("offers", new() { ["type"] = type, ["state"] = state, ["timeleft"] = $"{timeleft}", ["name"] = offerName });

    /// <param name="type">"generate" or "collect".</param>
    public static void SendDailyChallengeEvent(string type, DailyChallenge challenge)
    {
        var values = new Dictionary<string, string?>
        {
            ["type"] = type,
            ["amount"] = $"{DailyChallengeUtils.GetCoinReward(challenge)}",
            ["cooldown"] = $"{challenge.GetRemainingTime().TotalSeconds}",
        };
        for (var i = 0; i < challenge.orders.Count; i++)
        {
            values[$"plant_{i + 1}"] = challenge.orders[i].type;
            values[$"plant_{i + 1}_level"] = $"{challenge.orders[i].level}";
        }

        Send("daily_challenges", values);
    }

    private static void SendOrderEvent(string eventName, int orderId, int gold, ulong xp, Dictionary<string, int> requirements)
    {
        var values = new Dictionary<string, string?> { ["order_id"] = $"{orderId}", ["gold_reward"] = $"{gold}", ["xp_reward"] = $"{xp}" };
        foreach (var (product, amount) in requirements)
        {
            values[product] = $"{amount}";
        }

        Send(eventName, values);
    }

    private static void SendSpending(string type, string? itemId, string? itemLevel, int amount) =>
        Send("econ_spend", new() { ["type"] = type, ["item_fid"] = itemId, ["item_level"] = itemLevel, ["amount"] = $"{amount}" });

    private static Dictionary<string, string?> AddOrderData(Dictionary<string, string?> values)
    {
        values["active_orders"] = $"{PlayerUtils.game.player.orders.activeOrders.Count}";
        values["next_order_cd"] = $"{GameServices.GetOrders().getNextOrderCooldownForAnalytics()}";
        return values;
    }

    private static void Send(string name, Dictionary<string, string?> values) => GameServices.GetAnalytics().TrackEvent(name, values);
}
