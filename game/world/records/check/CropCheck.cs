namespace Vrelworks.Orchado;

/// <summary>Checks the balance data of the crops, including the "unidentified" crop, whose kind the player does not know yet.</summary>
internal static class CropCheck
{
    public static void Run(ConfigData config, DataErrorList errors)
    {
        var fileCheck = errors.ForEntry("crop");
        fileCheck.Expect(config.crops.ContainsKey("tomato"), "'tomato' is missing, but the game refers to it");
        fileCheck.Expect(config.crops.ContainsKey("eggplant"), "'eggplant' is missing, but the game refers to it");
        fileCheck.ExpectDistinctUnlockLevels(config.crops.Select(static crop => (crop.Key, crop.Value.stockLevel?.FirstOrDefault() ?? 0)));
        var previousUnlockLevel = 0;
        foreach (var (id, crop) in config.crops)
        {
            var cropCheck = errors.ForEntry($"crop '{id}'");
            cropCheck.ExpectId(id, crop.id);
            CheckGrowth(cropCheck, crop, previousUnlockLevel);
            CheckFruit(cropCheck, crop);
            CheckPrices(cropCheck, crop);
            previousUnlockLevel = crop.stockLevel?.FirstOrDefault() ?? previousUnlockLevel;
        }

        CheckUnidentified(errors.ForEntry("unidentifiedCrop"), config);
    }

    /// <param name="previousUnlockLevel">The player level that unlocks the previous crop, or 0 for the first crop.</param>
    private static void CheckGrowth(DataEntryCheck entry, CropConfigData crop, int previousUnlockLevel)
    {
        var isReported = HarvestData.CropCounters.ContainsKey(crop.id ?? "");
        entry.Expect(isReported, "HarvestData has no counter for this crop, so its harvest would not be reported");
        var sproutedLevel = CropUtils.GetSproutedLevel(hasSeedBoost: true);
        entry.Expect(crop.maxLevel >= sproutedLevel, $"maxLevel is {crop.maxLevel}, but a boosted seed sprouts to level {sproutedLevel}");
        entry.Expect(crop.gridSize == IntVector2.one, "gridSize must be 1 by 1");
        entry.ExpectValuePerLevel("yieldInterval", crop.yieldInterval, crop.maxLevel, static seconds => seconds > 0, "above 0");
        entry.ExpectNamePerLevel("plantNames", crop.plantNames, crop.maxLevel);

        // The daily challenge selects from the first crops, and assumes that they are unlocked in this order.
        var isUnlockedLater = crop.stockLevel is [var unlockLevel] && unlockLevel > previousUnlockLevel;
        var example = $"[{previousUnlockLevel + 1}]";
        entry.Expect(
            isUnlockedLater, $"stockLevel must be one number above {previousUnlockLevel}, the level of the previous crop, such as {example}");
    }

    private static void CheckFruit(DataEntryCheck entry, CropConfigData crop)
    {
        var isYieldValid = entry.ExpectValuePerLevel("yield", crop.yield, crop.maxLevel);
        var isCapacityValid = entry.ExpectValuePerLevel("capacity", crop.capacity, crop.maxLevel);
        if (!isYieldValid || !isCapacityValid || crop.maxLevel < 1)
        {
            return;
        }

        entry.Expect(crop.yield[0] == 0 && crop.capacity[0] == 0, "a seed must have yield and capacity 0");
        for (var level = 2; level <= crop.maxLevel; level++)
        {
            // The first entry of each array is for level 1.
            var previousYield = crop.yield[level - 2];
            var yield = crop.yield[level - 1];
            var capacity = crop.capacity[level - 1];
            var isMultiple = yield > 0 && capacity > 0 && capacity % yield == 0;
            entry.Expect(isMultiple, $"capacity of level {level} is {capacity}, but must be a multiple of the yield {yield}");
            entry.Expect(yield > previousYield, $"yield of level {level} is {yield}; it must be above that of level {level - 1}");
        }
    }

    /// <summary>Checks that every plant sells for less than it cost to grow, even if the player used boosted seeds.</summary>
    private static void CheckPrices(DataEntryCheck entry, CropConfigData crop)
    {
        // Players pay for quick growth by watching a video, so it must cost no gold.
        var levelCount = crop.maxLevel;
        var isQuickGrowthFree = entry.ExpectValuePerLevel("quickGrowCost", crop.quickGrowCost, levelCount, static cost => cost == 0, "0");
        var areCostsValid = entry.ExpectValuePerLevel("purchaseCost", crop.purchaseCost, levelCount, static cost => cost > 0, "above 0");
        var areRewardsValid = entry.ExpectValuePerLevel("sellReward", crop.sellReward, levelCount, static gold => gold >= 0, "0 or more");
        if (!isQuickGrowthFree || !areCostsValid || !areRewardsValid)
        {
            return;
        }

        var sproutedLevel = CropUtils.GetSproutedLevel(hasSeedBoost: true);
        for (var level = 1; level <= crop.maxLevel; level++)
        {
            // One boosted seed is enough for a plant of the sprouted level. Each further level needs twice as many seeds.
            var seedCount = Math.Pow(2, Math.Max(0, level - sproutedLevel));
            var cost = crop.purchaseCost[0] * seedCount;
            var reward = crop.sellReward[level - 1];
            entry.Expect(reward < cost, $"level {level} sells for {reward}, but must sell for less than {cost}, the cost of growing it");
        }
    }

    private static void CheckUnidentified(DataEntryCheck entry, ConfigData config)
    {
        var unidentified = config.unidentifiedCrop;
        var levelCount = unidentified.maxLevel;
        entry.Expect(levelCount == 2, $"maxLevel is {levelCount}, but there are images for 2 levels");
        entry.ExpectValuePerLevel(
            "sellReward", unidentified.sellReward, levelCount, static gold => gold == 0, "0, because the crop is free");
        entry.ExpectNamePerLevel("plantNames", unidentified.plantNames, levelCount);
        entry.ExpectText("plantNameWhileIdentifying", unidentified.plantNameWhileIdentifying);

        var crops = config.crops.Keys.ToList();
        foreach (var newestCrop in crops)
        {
            var weights = unidentified.ratiosForHighestUnlocked?.GetValueOrDefault(newestCrop) ?? [];
            var areWeightsValid = weights.Values.All(static weight => weight >= 0) && weights.Values.Sum() > 0;
            entry.Expect(areWeightsValid, $"the weights for '{newestCrop}' must be 0 or more, and at least one must be above 0");
            foreach (var id in weights.Keys)
            {
                entry.Expect(crops.Contains(id), $"the weights for '{newestCrop}' contain '{id}', which is not a crop");

                // The player may already find the next crop as a surprise, but no later one.
                var isTooLate = crops.IndexOf(id) > crops.IndexOf(newestCrop) + 1;
                entry.Expect(!isTooLate, $"the weights for '{newestCrop}' contain '{id}', which comes after the next crop");
            }
        }
    }
}
