using Nexo;

namespace Vrelworks.Orchado;

/// <content>Converts orders from older versions of the game.</content>
public partial class OrderProvider
{
    public const string activeOrdersDbKey = "QuestsProvider_activeQuests";
    public const string lastGivenOrderIdDbKey = "QuestsProvider_lastGivenOrderId";

    /// <summary>Converts the orders of an older version to the current format.</summary>
    public void Migrate()
    {
        if (Player.orders == null)
        {
            Player.orders = newOrdersData();
            Orders.activeOrders.AddRange(ReadOldOrders());
            Orders.lastGivenOrderId = GameServices.GetDB().GetInt(lastGivenOrderIdDbKey, 0);
            OnOrdersUpdated?.Invoke();
        }

        // In orders of version 1, only the time of the next order has to be replaced.
        if (Orders.version == 1)
        {
            RestartCooldown();
            Orders.version = 2;
        }
    }

    /// <summary>Returns the orders that were stored by the oldest version of the game, except expired and invalid ones.</summary>
    private IEnumerable<OrderData> ReadOldOrders()
    {
        var quests = SavedGame.Read<List<QuestData>>(activeOrdersDbKey) ?? [];
        return quests.Where(IsValidQuest).Select(quest => new OrderData
        {
            id = quest.id,
            rewardXp = quest.rewardXp,
            rewardGold = quest.rewardGold,
            requirements = quest.requirements,
            customer = getRandomCustomer(),
            // The customer's name is displayed before this text.
            story = "'s order",
        });
    }

    private static bool IsValidQuest(QuestData quest)
    {
        if (quest.completionTime.ToUniversalTime() <= Clock.UtcNow)
        {
            return false;
        }

        return quest.requirements is { Count: > 0 } && quest.requirements.Keys.All(ConfigUtils.config.products.ContainsKey);
    }
}
