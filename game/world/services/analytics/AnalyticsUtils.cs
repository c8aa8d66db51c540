namespace Vrelworks.Orchado;

/// <summary>Reports what the player does.</summary>
public static class AnalyticsUtils
{
    public static void SendStartEvent(string type)
    {
    }

    public static void SendEndEvent(string type)
    {
    }

    public static void SendTutorialEvent(int tutorialStep, string id, string type)
    {
    }

    public static void SendUIEvent(string type, string screen)
    {
    }

    /// <summary>Reports what the harvester has taken in, if it was anything.</summary>
    public static void SendHarvestEvent()
    {
    }

    public static void SendNewOrderEvent(int orderId, int rewardGold, ulong rewardXp, Dictionary<string, int> requirementAmounts)
    {
    }

    public static void SendOrderCompleteEvent(int orderId, int rewardGold, ulong rewardXp, Dictionary<string, int> requirementAmounts)
    {
    }

    public static void SendDiscoverEvent(string itemId, int itemLevel)
    {
    }

    public static void SendEconSpendEvent(string type, string itemId, int itemLevel, int amount)
    {
    }

    public static void SendEconSpendEvent(string type, int amount)
    {
    }

    public static void SendEconEarnEvent(string type, string itemId, int itemLevel, int amount)
    {
    }

    public static void SendAccelerateEvent(string itemId, int itemLevel, int currencyAmount, float ripeness)
    {
    }

    public static void SendCraftEvent(string type, int craftedAmount, string ingredient, int ingredientAmount)
    {
    }

    public static void SendDailyChallengeEvent(string type, DailyChallenge dc)
    {
    }
}
