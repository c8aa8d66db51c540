namespace Vrelworks.Orchado;

/// <summary>Checks the crops and the unidentified crop.</summary>
internal static class CropCheck
{
    public static void Run(ConfigData config, FaultList faults)
    {
        var file = faults.At("crop");
        file.Demand(config.crops.ContainsKey("tomato"), "there must be a tomato");
        file.Demand(config.crops.ContainsKey("eggplant"), "there must be an eggplant");
        file.DemandOneUnlockForEachLevel(config.crops.Select(static crop => (crop.Key, crop.Value.stockLevel?.FirstOrDefault() ?? 0)));
        var before = 0;
        foreach (var (id, crop) in config.crops)
        {
            var entry = faults.At($"crop '{id}'");
            entry.DemandId(id, crop.id);
            CheckGrowth(entry, crop, before);
            before = crop.stockLevel?.FirstOrDefault() ?? before;
            CheckFruit(entry, crop);
            CheckPrices(entry, crop);
        }

        CheckUnidentified(faults.At("unidentifiedCrop"), config);
    }

    private static void CheckGrowth(DataEntry entry, CropConfigData crop, int before)
    {
        entry.Demand(HarvestData.Crops.ContainsKey(crop.id ?? ""), "its harvest is not reported, as HarvestData has no counter for it");
        entry.Demand(crop.maxLevel >= 3, $"maxLevel is {crop.maxLevel}, but a boosted seed sprouts to level 3");
        entry.Demand(crop.gridSize == IntVector2.one, "gridSize must be 1 by 1");
        entry.DemandByLevel("yieldInterval", crop.yieldInterval, crop.maxLevel, static seconds => seconds > 0, "above 0");
        entry.DemandNames("plantNames", crop.plantNames, crop.maxLevel);

        // The daily challenge selects from the first crops, and assumes that they are unlocked in this order.
        entry.Demand(crop.stockLevel is [var level] && level > before, $"stockLevel must be one level above {before}, that of the crop before");
    }

    private static void CheckFruit(DataEntry entry, CropConfigData crop)
    {
        var hasYield = entry.DemandByLevel("yield", crop.yield, crop.maxLevel);
        if (!entry.DemandByLevel("capacity", crop.capacity, crop.maxLevel) || !hasYield || crop.maxLevel < 1)
        {
            return;
        }

        entry.Demand(crop.yield[0] == 0 && crop.capacity[0] == 0, "a seed must have yield and capacity 0");
        for (var at = 1; at < crop.maxLevel; at++)
        {
            var (yield, capacity) = (crop.yield[at], crop.capacity[at]);
            var isMultiple = yield > 0 && capacity > 0 && capacity % yield == 0;
            entry.Demand(isMultiple, $"capacity of level {at + 1} is {capacity}, but must be a multiple of the yield {yield}");
            entry.Demand(yield > crop.yield[at - 1], $"yield of level {at + 1} is no more than before, so a merge would bring nothing");
        }
    }

    /// <summary>Checks that no plant sells for as much as it cost, even if it was merged from boosted seeds.</summary>
    private static void CheckPrices(DataEntry entry, CropConfigData crop)
    {
        var isVideoEnough = entry.DemandByLevel("quickGrowCost", crop.quickGrowCost, crop.maxLevel, static cost => cost == 0, "0");
        var hasCosts = entry.DemandByLevel("purchaseCost", crop.purchaseCost, crop.maxLevel, static cost => cost > 0, "above 0");
        var hasRewards = entry.DemandByLevel("sellReward", crop.sellReward, crop.maxLevel, static reward => reward >= 0, "0 or more");
        for (var level = 1; hasCosts && hasRewards && isVideoEnough && level <= crop.maxLevel; level++)
        {
            var (reward, cost) = (crop.sellReward[level - 1], crop.purchaseCost[0] * Math.Pow(2, Math.Max(0, level - 3)));
            entry.Demand(reward < cost, $"level {level} is sold for {reward}, but can be grown for {cost}: that is gold for nothing");
        }
    }

    private static void CheckUnidentified(DataEntry entry, ConfigData config)
    {
        var unknown = config.unidentifiedCrop;
        entry.Demand(unknown.maxLevel == 2, $"maxLevel is {unknown.maxLevel}, but there are pictures for 2");
        entry.DemandByLevel("sellReward", unknown.sellReward, unknown.maxLevel, static reward => reward == 0, "0, for it costs nothing");
        entry.DemandNames("plantNames", unknown.plantNames, unknown.maxLevel);
        entry.DemandText("plantNameWhileIdentifying", unknown.plantNameWhileIdentifying);
        var crops = config.crops.Keys.ToList();
        foreach (var last in crops)
        {
            var weights = unknown.ratiosForHighestUnlocked?.GetValueOrDefault(last) ?? [];
            var canDraw = weights.Values.All(static weight => weight >= 0) && weights.Values.Sum() > 0;
            entry.Demand(canDraw, $"the weights for '{last}' must be 0 or more, and one above 0");
            foreach (var id in weights.Keys)
            {
                // The player may already find the next crop as a surprise, but no later one.
                entry.Demand(crops.Contains(id), $"'{id}' among the weights for '{last}' is no crop");
                entry.Demand(crops.IndexOf(id) <= crops.IndexOf(last) + 1, $"'{id}' among the weights for '{last}' comes later than the next crop");
            }
        }
    }
}
