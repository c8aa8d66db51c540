using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>Checks the balance data of the board, the daily challenge and the advertisements.</summary>
internal static class MiscellaneousCheck
{
    private const int MinimumBoardSize = 5;

    /// <summary>The minimum width of the board, in world units. A narrower board would not fill the screen.</summary>
    private const float MinimumBoardWidth = 10;

    public static void Run(ConfigData config, DataErrorList errors)
    {
        CheckGrid(errors.ForEntry("grid"), config.grid);
        CheckChallenge(errors.ForEntry("dailyChallenge"), config);
        CheckAds(errors.ForEntry("ads"), config.ads.adRules ?? []);
    }

    private static void CheckGrid(DataEntryCheck entry, GridConfigData grid)
    {
        var size = grid.gridSize;
        var isOdd = size.x % 2 == 1 && size.y % 2 == 1;
        var isLargeEnough = Math.Min(size.x, size.y) >= MinimumBoardSize;
        entry.Expect(isOdd && isLargeEnough, $"gridSize must be odd, and at least {MinimumBoardSize} by {MinimumBoardSize}");
        entry.Expect(grid.tileSize == new Vector2(2), "tileSize must be 2 by 2, like the images of tiles");

        var boardWidth = ((grid.tileSize.X + grid.spacing.X) * size.x) - grid.spacing.X;
        entry.Expect(boardWidth >= MinimumBoardWidth, $"the board is {boardWidth} units wide, but must be at least {MinimumBoardWidth}");

        var tilePrices = grid.tierPrices ?? [];
        var arePricesRising = tilePrices is [> 0, ..] && tilePrices.Zip(tilePrices.Skip(1)).All(static pair => pair.First < pair.Second);
        entry.Expect(arePricesRising, "tierPrices must be above 0 and rise");
        foreach (var price in tilePrices)
        {
            // A player who has one coin less would see the same rounded number as the price.
            var priceText = UiUtils.FormatGold(price);
            var isShownExactly = priceText != UiUtils.FormatGold(price - 1);
            entry.Expect(isShownExactly, $"tierPrices contains {price}, which is shown as {priceText}, like a slightly smaller amount");
        }
    }

    private static void CheckChallenge(DataEntryCheck entry, ConfigData config)
    {
        var challenge = config.dailyChallenges;
        var cropWeights = challenge.cropWeights ?? [];
        var hasValidLength = cropWeights.Length > 0 && cropWeights.Length <= config.crops.Count;
        entry.Expect(hasValidLength, $"cropWeights must have 1 to {config.crops.Count} entries");
        entry.Expect(Array.TrueForAll(cropWeights, static weight => weight >= 0), "cropWeights must be 0 or more");
        foreach (var id in config.crops.Keys)
        {
            entry.Expect(challenge.rewardSaleModifier?.GetValueOrDefault(id) > 0, $"rewardSaleModifier for '{id}' must be above 0");
        }

        CheckCropCounts(entry, challenge, cropWeights);
        var lowestMaxLevel = config.crops.Values.Select(static crop => crop.maxLevel).DefaultIfEmpty().Min();
        CheckPlantLevels(entry, challenge, lowestMaxLevel);
    }

    /// <summary>
    /// Checks that each player level has enough unlocked crops for the largest possible challenge, and that there is a reward for each
    /// possible number of crops.
    /// </summary>
    private static void CheckCropCounts(DataEntryCheck entry, DailyChallengeConfigData challenge, int[] cropWeights)
    {
        var chancesByPlayerLevel = challenge.amountChances ?? [];
        entry.Expect(chancesByPlayerLevel.Length > 0, "amountChances must have at least one row");
        for (var playerLevel = 1; playerLevel <= chancesByPlayerLevel.Length; playerLevel++)
        {
            var chances = chancesByPlayerLevel[playerLevel - 1];
            var rowName = $"amountChances of level {playerLevel}";
            entry.Expect(MathF.Abs(chances.Sum() - 1) < 0.001f, $"{rowName} add up to {chances.Sum()}, but must add up to 1");

            var rewardCount = challenge.xpRewards?.Length ?? 0;
            entry.Expect(chances.Length <= rewardCount, $"{rowName} has {chances.Length} entries, but xpRewards has only {rewardCount}");

            // Each player level unlocks at most one crop, so this is the maximum number of crops that can be selected. The last weight
            // always belongs to the newest crop.
            var selectableCropCount = cropWeights.TakeLast(playerLevel).Count(static weight => weight > 0);
            var isRowUsed = playerLevel >= challenge.dailyChallengesStartLevel;
            var hasEnoughCrops = chances.Length <= selectableCropCount;
            entry.Expect(
                !isRowUsed || hasEnoughCrops,
                $"{rowName} has {chances.Length} entries, but only {selectableCropCount} crops can be selected");
        }
    }

    /// <summary>
    /// Checks the weights of the plant levels in challenges. Levels that boosted seeds skip must have a weight of 0, because players with
    /// the seed boost cannot grow such plants.
    /// </summary>
    private static void CheckPlantLevels(DataEntryCheck entry, DailyChallengeConfigData challenge, int lowestMaxLevel)
    {
        // A challenge never asks for seeds, so the first weight in each row is for level 2.
        const int FirstPlantLevel = 2;
        var skippedLevelCount = CropUtils.GetSproutedLevel(hasSeedBoost: true) - FirstPlantLevel;
        var weightsByPlayerLevel = challenge.levelWeights ?? [];
        entry.Expect(weightsByPlayerLevel.Length > 0, "levelWeights must have at least one row");
        for (var playerLevel = 1; playerLevel <= weightsByPlayerLevel.Length; playerLevel++)
        {
            var weights = weightsByPlayerLevel[playerLevel - 1];
            var rowName = $"levelWeights of level {playerLevel}";
            entry.Expect(weights.Length < lowestMaxLevel, $"{rowName} contains crops above level {lowestMaxLevel}");

            var areWeightsValid = Array.TrueForAll(weights, static weight => weight >= 0) && weights.Sum() > 0;
            entry.Expect(areWeightsValid, $"{rowName} must be 0 or more, and at least one must be above 0");

            // The last row is also used for all higher player levels.
            var isRowUsed = playerLevel >= Math.Min(challenge.dailyChallengesStartLevel, weightsByPlayerLevel.Length);
            var hasSkippedLevels = weights.Take(skippedLevelCount).Sum() != 0;
            entry.Expect(!isRowUsed || !hasSkippedLevels, $"{rowName} contains crop levels that boosted seeds skip");
        }
    }

    private static void CheckAds(DataEntryCheck entry, AdRule[] rules)
    {
        var thresholds = Array.ConvertAll(rules, static rule => rule.completedOrdersThreshold);
        var areThresholdsFalling = thresholds.Zip(thresholds.Skip(1)).All(static pair => pair.First > pair.Second);
        entry.Expect(
            thresholds is [.., 0] && areThresholdsFalling, "adRules must be sorted from the highest completedOrdersThreshold down to 0");
    }
}
