using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Creates random daily challenges, and calculates their rewards.</summary>
public static class DailyChallengeUtils
{
    private static DailyChallengeConfigData Config => ConfigUtils.config.dailyChallenges;

    private static int Level => PlayerUtils.game.player.xpLevel;

    /// <summary>Creates a random challenge for today.</summary>
    public static DailyChallenge CreateDailyChallenge()
    {
        var today = Clock.Now.Date;
        var challenge = new DailyChallenge { startDate = today, endDate = today.AddDays(1), orders = [] };

        // Each kind of crop can occur only once.
        var availableCropCount = Math.Max(1, GetCropWeights().Values.Count(static weight => weight > 0));
        var orderCount = Math.Min(GetAmountOfOrders(), availableCropCount);
        for (var i = 0; i < orderCount; i++)
        {
            challenge.orders.Add(CreateUniqueOrder(challenge.orders));
        }

        return challenge;
    }

    /// <summary>Returns a random number of crops for a new challenge. The probabilities depend on the player's level.</summary>
    public static int GetAmountOfOrders()
    {
        var randomValue = GameRandom.Range(0f, 1f);
        var totalChance = 0f;
        var chances = GetRowForLevel(Config.amountChances);
        for (var i = 0; i < chances.Length; i++)
        {
            totalChance += chances[i];
            if (totalChance > randomValue)
            {
                return i + 1;
            }
        }

        return 1;
    }

    public static string GetOrderCropId() => Util.weightedRandom(GetCropWeights()) ?? "tomato";

    public static int GetOrderCropLevel()
    {
        // The first weight is for level 2.
        var weights = GetRowForLevel(Config.levelWeights).Select(static (weight, i) => (Level: i + 2, weight)).ToDictionary();
        return Math.Max(1, Util.weightedRandom(weights));
    }

    /// <summary>Returns whether an order can be added to a challenge, which can contain only one order for each kind of crop.</summary>
    public static bool IsOrderValid(List<DailyChallengeOrder> orders, DailyChallengeOrder newOrder) =>
        !orders.Exists(order => order.type == newOrder.type);

    public static int GetCoinReward(DailyChallenge challenge) => challenge.orders.Sum(GetOrderValue);

    public static int GetXPReward(DailyChallenge challenge) => Config.xpRewards[challenge.orders.Count - 1];

    private static int GetOrderValue(DailyChallengeOrder order)
    {
        // The value doubles with each level.
        var levelFactor = MathF.Pow(2, order.level - 1);
        return (int)(Config.rewardSaleModifier[order.type] * levelFactor * CropUtils.GetCropConfig(order.type).purchaseCost[0]);
    }

    private static DailyChallengeOrder CreateUniqueOrder(List<DailyChallengeOrder> existingOrders)
    {
        while (true)
        {
            var order = new DailyChallengeOrder { type = GetOrderCropId(), level = GetOrderCropLevel() };
            if (IsOrderValid(existingOrders, order))
            {
                return order;
            }
        }
    }

    /// <summary>
    /// Returns the weight of each crop that the player can buy, for randomly selecting the crops of a challenge. The last weight in the
    /// balance data always belongs to the crop that the player has unlocked most recently.
    /// </summary>
    private static Dictionary<string, int> GetCropWeights()
    {
        var weights = Config.cropWeights;
        var cropCount = Math.Min(PlayerUtils.getUnlockedItemTypes().Length, weights.Length);
        return ConfigUtils.config.crops.Keys.Take(cropCount).Zip(weights.TakeLast(cropCount)).ToDictionary();
    }

    private static T GetRowForLevel<T>(T[] rows) => rows[Math.Clamp(Level, 1, rows.Length) - 1];
}
