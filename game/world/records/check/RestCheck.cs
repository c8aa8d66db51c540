/*
 * Checks four unrelated parts of the data, and files the findings for each under its own entry of
 * the shared FaultList. Demand notes a message when its condition is false and returns that
 * condition, but most checks carry on after a failure. Later steps must therefore cope with data
 * that has already failed, which is why missing arrays are replaced by empty ones. The player's
 * data is checked only if its file exists.
 */
using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Checks the board, the challenge of the day, advertisements, and with what a player begins.</summary>
internal static class RestCheck
{
    private const int SmallestBoard = 5;

    /// <summary>World units that the screen shows without scrolling.</summary>
    private const float NarrowestBoard = 10;

    public static void Run(ConfigData config, FaultList faults)
    {
        CheckGrid(faults.At("grid"), config.grid);
        CheckChallenge(faults.At("dailyChallenge"), config);
        CheckAds(faults.At("ads"), config.ads.adRules ?? []);
        // A null result has already been reported by ReadPlayer, so the player check is just
        // skipped.
        if (ReadPlayer(faults) is { } player)
        {
            CheckPlayer(faults.At("player"), player, config);
        }
    }

    /// <summary>With what a new player begins.</summary>
    public static PlayerData? ReadPlayer(FaultList faults) =>
        faults.At("player").Demand(Resources.ReadText("Data/player") != null, "the file is missing")
            ? ConfigFactory.Read<PlayerData>("Data/player")
            : null;

    private static void CheckGrid(DataEntry entry, GridConfigData grid)
    {
        var size = grid.gridSize;
        // Odd sizes give the board a single middle tile: 7 by 5 passes, 6 by 5 does not.
        var hasMiddle = Math.Min(size.x, size.y) >= SmallestBoard && size.x % 2 == 1 && size.y % 2 == 1;
        entry.Demand(hasMiddle, $"gridSize must be odd, and at least {SmallestBoard} by {SmallestBoard}");
        entry.Demand(grid.tileSize == new Vector2(2), "tileSize must be 2 by 2, as tiles are drawn");
        // There is one gap fewer than there are tiles. Five tiles of 2 units with a spacing of 0.5
        // are 2.5 * 5 - 0.5 = 12 units wide.
        var width = ((grid.tileSize.X + grid.spacing.X) * size.x) - grid.spacing.X;
        entry.Demand(width >= NarrowestBoard, $"the board is {width} units wide, but must be at least {NarrowestBoard}");
        var prices = grid.tierPrices ?? [];
        // Each price is compared with the next, so 10, 20, 20 fails. A single price has no
        // neighbour and needs only to be above 0; an empty list fails the pattern.
        var areRising = prices is [> 0, ..] && prices.Zip(prices.Skip(1)).All(static pair => pair.First < pair.Second);
        entry.Demand(areRising, "tierPrices must rise from above 0");
        foreach (var price in prices)
        {
            // If a price and the amount one below it are written alike, a player who is 1 short
            // sees the same figure as the price.
            var written = UiUtils.FormatGold(price);
            entry.Demand(written != UiUtils.FormatGold(price - 1), $"tierPrices has {price}, which is written {written}, and cannot be paid with that");
        }
    }

    private static void CheckChallenge(DataEntry entry, ConfigData config)
    {
        var challenge = config.dailyChallenges;
        var weights = challenge.cropWeights ?? [];
        var areFew = weights.Length > 0 && weights.Length <= config.crops.Count;
        entry.Demand(areFew, "cropWeights needs 1 to as many weights as there are crops");
        entry.Demand(Array.TrueForAll(weights, static weight => weight >= 0), "cropWeights must be 0 or more");
        foreach (var id in config.crops.Keys)
        {
            // A missing table gives null, and a comparison with null is false, so it is reported
            // for each crop.
            entry.Demand(challenge.rewardSaleModifier?.GetValueOrDefault(id) > 0, $"rewardSaleModifier for '{id}' must be above 0");
        }

        CheckAmounts(entry, challenge, weights);
        // The lowest maximum counts, so that every crop can reach the levels asked for. Without
        // crops it is 0, and each row of levelWeights fails instead of Min throwing.
        CheckLevels(entry, challenge, config.crops.Values.Select(static crop => crop.maxLevel).DefaultIfEmpty().Min());
    }

    /// <summary>A challenge has each kind only once, and a reward for each number of crops.</summary>
    private static void CheckAmounts(DataEntry entry, DailyChallengeConfigData challenge, int[] weights)
    {
        var rows = challenge.amountChances ?? [];
        entry.Demand(rows.Length > 0, "amountChances needs a row");
        for (var level = 1; level <= rows.Length; level++)
        {
            var chances = rows[level - 1];
            var row = $"amountChances of level {level}";
            // Sums of floats are rarely exact, so a difference below 0.001 is accepted.
            entry.Demand(MathF.Abs(chances.Sum() - 1) < 0.001f, $"{row} add up to {chances.Sum()}, but must to 1");
            var rewards = challenge.xpRewards?.Length ?? 0;
            entry.Demand(chances.Length <= rewards, $"{row} has {chances.Length} entries, but xpRewards has {rewards}");
            // Only the last weights count, as many as the level. With weights 5, 0, 2, 1, level 3
            // looks at 0, 2, 1 and finds 2 kinds, so its row may have at most 2 entries.
            var kinds = weights.TakeLast(level).Count(static weight => weight > 0);
            var isDrawn = level >= challenge.dailyChallengesStartLevel;
            entry.Demand(!isDrawn || chances.Length <= kinds, $"{row} has {chances.Length} entries, but there are {kinds} kinds of crops");
        }
    }

    /// <summary>A challenge asks for no plant that double seeds leap over, as their owner could not grow it.</summary>
    private static void CheckLevels(DataEntry entry, DailyChallengeConfigData challenge, int highest)
    {
        var rows = challenge.levelWeights ?? [];
        // The first entry of a row stands for level 2, so a maximum level of 5 allows 4 entries.
        // If double seeds sprouted at level 4, they would leap over levels 2 and 3, and the first
        // 4 - 2 = 2 weights would have to be 0.
        var leaptOver = CropUtils.GetSproutedLevel(true) - 2;
        entry.Demand(rows.Length > 0, "levelWeights needs a row");
        for (var level = 1; level <= rows.Length; level++)
        {
            var row = rows[level - 1];
            entry.Demand(row.Length < highest, $"levelWeights of level {level} asks for crops above level {highest}");
            var canDraw = Array.TrueForAll(row, static weight => weight >= 0) && row.Sum() > 0;
            entry.Demand(canDraw, $"levelWeights of level {level} must be 0 or more, and one above 0");
            // The minimum keeps the last row checked even if challenges start at a level beyond
            // the rows: with 4 rows and a start at level 10, row 4 is still checked.
            var isDrawn = level >= Math.Min(challenge.dailyChallengesStartLevel, rows.Length);
            entry.Demand(!isDrawn || row.Take(leaptOver).Sum() == 0, $"levelWeights of level {level} asks for crops that double seeds leap over");
        }
    }

    private static void CheckAds(DataEntry entry, AdRule[] rules)
    {
        // The thresholds must fall strictly and end in 0, so 20, 5, 0 passes, but 20, 20, 0 and an
        // empty list fail.
        var thresholds = Array.ConvertAll(rules, static rule => rule.completedOrdersThreshold);
        var areFalling = thresholds.Zip(thresholds.Skip(1)).All(static pair => pair.First > pair.Second);
        entry.Demand(thresholds is [.., 0] && areFalling, "adRules must go from the highest completedOrdersThreshold down to 0");
    }

    private static void CheckPlayer(DataEntry entry, PlayerData player, ConfigData config)
    {
        entry.Demand(player.xpLevel == 1, $"xpLevel is {player.xpLevel}, but must be 1");
        entry.Demand(player.buildings != null, "buildings is missing");
        entry.Demand(player is { permanentHarvestMultiplier: 1, permanentTimeBoost: 1 }, "permanent boosts must be 1 or left out");
        // A missing or empty purchaseCost counts as 0, so then only a negative softCurrency is
        // reported.
        var seed = config.crops.GetValueOrDefault("tomato").purchaseCost is [var cost, ..] ? cost : 0;
        entry.Demand(player.softCurrency >= seed, $"softCurrency is {player.softCurrency}, but a tomato seed costs {seed}");
    }
}
