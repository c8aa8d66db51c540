using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Draws daily challenges and tells what they pay.</summary>
public static class DailyChallengeUtils
{
    /// <summary>A farm on which everything stands already must not keep the dice rolling.</summary>
    private const int MostDraws = 5;

    private static DailyChallengeConfigData Config => ConfigUtils.config.dailyChallenges;

    private static int Level => PlayerUtils.game.player.xpLevel;

    /// <summary>Draws the challenge of today, if chance allows one that takes some doing.</summary>
    public static DailyChallenge CreateDailyChallenge()
    {
        var challenge = DrawChallenge();
        for (var draws = 1; draws < MostDraws && IsMet(challenge); draws++)
        {
            challenge = DrawChallenge();
        }

        return challenge;
    }

    /// <summary>Whether all crops of a challenge stand on the farm.</summary>
    public static bool IsMet(DailyChallenge challenge) =>
        challenge.orders.TrueForAll(static order => CropUtils.GetCrop(order.type, order.level) != null);

    public static int GetAmountOfOrders()
    {
        var drawn = Dice.Range(0f, 1f);
        var sum = 0f;
        var chances = RowForLevel(Config.amountChances);
        for (var i = 0; i < chances.Length; i++)
        {
            sum += chances[i];
            if (sum > drawn)
            {
                return i + 1;
            }
        }

        return 1;
    }

    public static string GetOrderCropId() => Util.weightedRandom(WeighCrops()) ?? "tomato";

    public static int GetOrderCropLevel()
    {
        // The weights begin with level 2.
        var levels = RowForLevel(Config.levelWeights).Select(static (weight, i) => (Level: i + 2, weight));
        return Math.Max(1, Util.weightedRandom(levels.ToDictionary()));
    }

    /// <summary>Whether the kind is not asked for yet.</summary>
    public static bool IsOrderValid(List<DailyChallengeOrder> orders, DailyChallengeOrder newOrder) =>
        !orders.Exists(order => order.type == newOrder.type);

    /// <summary>Asks for no plant that the player's better seeds leap over, unless it stands there already: it could not be grown any more.</summary>
    public static void SuitSeeds(DailyChallenge challenge)
    {
        var first = CropUtils.GetSproutedLevel(PlayerUtils.game.player.hasPermanentSeedBoost);
        foreach (var order in challenge.orders.Where(order => order.level < first && CropUtils.GetCrop(order.type, order.level) == null))
        {
            order.level = first;
        }
    }

    /// <summary>Whether a plant is missing that no seed becomes while the seeds are doubled for a time.</summary>
    public static bool IsLeaptOver(DailyChallenge challenge) =>
        Pools.sharedInstance.game!.hasSeedBoost
        && challenge.orders.Exists(static order => order.level < CropUtils.GetSproutedLevel(true) && CropUtils.GetCrop(order.type, order.level) == null);

    public static int GetCoinReward(DailyChallenge dc) => dc.orders.Sum(GetValue);

    public static int GetXPReward(DailyChallenge dc) => Config.xpRewards[dc.orders.Count - 1];

    private static int GetValue(DailyChallengeOrder order) =>
        (int)(Config.rewardSaleModifier[order.type] * MathF.Pow(2, order.level - 1) * CropUtils.GetCropConfig(order.type).purchaseCost[0]);

    private static DailyChallenge DrawChallenge()
    {
        var today = Clock.Now.Date;
        var challenge = new DailyChallenge { startDate = today, endDate = today.AddDays(1), orders = [] };

        // A kind comes only once, so there cannot be more crops than kinds.
        var kinds = Math.Max(1, WeighCrops().Values.Count(static weight => weight > 0));
        for (var count = Math.Min(GetAmountOfOrders(), kinds); count > 0; count--)
        {
            challenge.orders.Add(DrawOrder(challenge.orders));
        }

        return challenge;
    }

    private static DailyChallengeOrder DrawOrder(List<DailyChallengeOrder> orders)
    {
        while (true)
        {
            var order = new DailyChallengeOrder { type = GetOrderCropId(), level = GetOrderCropLevel() };
            if (IsOrderValid(orders, order))
            {
                return order;
            }
        }
    }

    /// <summary>The crops that the player may buy; the newest has the last weight of the table.</summary>
    private static Dictionary<string, int> WeighCrops()
    {
        var weights = Config.cropWeights;
        var known = Math.Min(PlayerUtils.getUnlockedItemTypes().Length, weights.Length);
        return ConfigUtils.config.crops.Keys.Take(known).Select((id, i) => (id, weights[i + weights.Length - known])).ToDictionary();
    }

    private static T RowForLevel<T>(T[] rows) => rows[Math.Clamp(Level, 1, rows.Length) - 1];
}
