using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Checks the board, the challenge of the day, advertisements, and with what a player begins.</summary>
internal static class RestCheck
{
    private const int SmallestBoard = 5;

    /// <summary>What the screen shows of a board without scrolling.</summary>
    private const float NarrowestBoard = 10;

    public static void Run(ConfigData config, FaultList faults)
    {
        CheckGrid(config.grid, faults);
        CheckChallenge(config, faults);
        CheckAds(config.ads, faults);
        CheckPlayer(config, faults);
    }

    /// <summary>With what a new player begins.</summary>
    public static PlayerData? ReadPlayer(FaultList faults) =>
        faults.Demand(Resources.Text("Data/player") != null, "player", "the file is missing") ? ConfigFactory.Read<PlayerData>("Data/player") : null;

    private static void CheckGrid(GridConfigData grid, FaultList faults)
    {
        var size = grid.gridSize;
        faults.Demand(Math.Min(size.x, size.y) >= SmallestBoard && size.x % 2 == 1 && size.y % 2 == 1, "grid", $"gridSize must be odd, and at least {SmallestBoard} by {SmallestBoard}");
        var width = ((grid.tileSize.X + grid.spacing.X) * size.x) - grid.spacing.X;
        faults.Demand(width >= NarrowestBoard, "grid", $"the board is {width} units wide, but must be at least {NarrowestBoard}");
        faults.Demand(grid.tileSize == new Vector2(2), "grid", "tileSize must be 2 by 2, as tiles are drawn");
        var prices = grid.tierPrices ?? [];
        faults.Demand(prices.Length > 0 && prices[0] > 0 && prices.Zip(prices.Skip(1)).All(static pair => pair.First < pair.Second), "grid", "tierPrices must rise from above 0");
    }

    private static void CheckChallenge(ConfigData config, FaultList faults)
    {
        const string Entry = "dailyChallenge";
        var challenge = config.dailyChallenges;
        var weights = challenge.cropWeights ?? [];
        faults.Demand(weights.Length > 0 && weights.Length <= config.crops.Count, Entry, "cropWeights needs 1 to as many weights as there are crops");
        faults.Demand(Array.TrueForAll(weights, static weight => weight >= 0), Entry, "cropWeights must be 0 or more");
        foreach (var id in config.crops.Keys)
        {
            faults.Demand(challenge.rewardSaleModifier?.GetValueOrDefault(id) > 0, Entry, $"rewardSaleModifier for '{id}' must be above 0");
        }

        faults.Demand(challenge.amountChances is { Length: > 0 }, Entry, "amountChances needs a row");
        for (var level = 1; level <= challenge.amountChances?.Length; level++)
        {
            var chances = challenge.amountChances[level - 1];
            var kinds = weights.TakeLast(level).Count(static weight => weight > 0);
            faults.Demand(MathF.Abs(chances.Sum() - 1) < 0.001f, Entry, $"amountChances of level {level} add up to {chances.Sum()}, but must to 1");
            var most = Math.Min(challenge.xpRewards?.Length ?? 0, level < challenge.dailyChallengesStartLevel ? chances.Length : kinds);
            faults.Demand(chances.Length <= most, Entry, $"amountChances of level {level} has {chances.Length} entries, but only {most} crops can be asked for");
        }

        var highest = config.crops.Values.Select(static crop => crop.maxLevel).DefaultIfEmpty().Min();
        faults.Demand(challenge.levelWeights is { Length: > 0 }, Entry, "levelWeights needs a row");
        for (var level = 1; level <= challenge.levelWeights?.Length; level++)
        {
            var row = challenge.levelWeights[level - 1];
            faults.Demand(row.Length < highest, Entry, $"levelWeights of level {level} asks for crops above level {highest}");
            faults.Demand(Array.TrueForAll(row, static weight => weight >= 0) && row.Sum() > 0, Entry, $"levelWeights of level {level} must be 0 or more, and one above 0");
        }
    }

    private static void CheckAds(AdsConfigData ads, FaultList faults)
    {
        var thresholds = (ads.adRules ?? []).Select(static rule => rule.completedOrdersThreshold).ToArray();
        var areSorted = thresholds.Zip(thresholds.Skip(1)).All(static pair => pair.First > pair.Second);
        faults.Demand(thresholds is [.., 0] && areSorted, "ads", "adRules must go from the highest completedOrdersThreshold down to 0");
    }

    private static void CheckPlayer(ConfigData config, FaultList faults)
    {
        if (ReadPlayer(faults) is not { } player)
        {
            return;
        }

        faults.Demand(player.xpLevel == 1, "player", $"xpLevel is {player.xpLevel}, but must be 1");
        faults.Demand(player.buildings != null, "player", "buildings is missing");
        faults.Demand(player is { permanentHarvestMultiplier: 1, permanentTimeBoost: 1 }, "player", "permanent boosts must be 1 or left out");
        if (config.crops.GetValueOrDefault("tomato").purchaseCost is [var seed, ..])
        {
            faults.Demand(player.softCurrency >= seed, "player", $"softCurrency is {player.softCurrency}, but a tomato seed costs {seed}");
        }
    }
}
