namespace Vrelworks.Orchado;

internal static class CropCheck
{
    // Others have no pictures, and harvests of them are not reported.
    private static readonly string[] Known =
    [
        "tomato", "wheat", "eggplant", "cucumber", "pepper", "pumpkin", "grape",
        "carrot", "blueberry", "cabbage", "corn", "potato", "strawberry", "watermelon",
    ];

    public static void Run(ConfigData config, FaultList faults)
    {
        faults.Demand(config.crops.ContainsKey("tomato"), "crop", "there must be a tomato");
        faults.Demand(config.crops.ContainsKey("eggplant"), "crop", "there must be an eggplant");
        var number = 0;
        foreach (var (id, crop) in config.crops)
        {
            Check($"crop '{id}'", id, crop, ++number, faults);
        }

        faults.DemandOneUnlockForEachLevel("crop", config.crops.Select(static crop => (crop.Key, crop.Value.stockLevel is [var level, ..] ? level : 0)));
        CheckUnidentified(config, faults);
    }

    private static void Check(string entry, string id, CropConfigData crop, int number, FaultList faults)
    {
        var levels = crop.maxLevel;
        faults.Demand(Known.Contains(id), entry, "no such crop is known");
        faults.Demand(crop.id == id, entry, $"its id is '{crop.id}'");
        faults.Demand(levels >= 3, entry, $"maxLevel is {levels}, but a boosted seed sprouts to level 3");
        faults.Demand(crop.gridSize == IntVector2.one, entry, "gridSize must be 1 by 1");
        faults.DemandByLevel(entry, "yieldInterval", crop.yieldInterval, levels, static seconds => seconds > 0, "above 0");
        faults.DemandByLevel(entry, "quickGrowCost", crop.quickGrowCost, levels, static cost => cost == 0, "0, for a watched video pays for it");
        faults.DemandNames(entry, "plantNames", crop.plantNames, levels);

        // The challenge of the day takes as many crops as the player has levels, whether they can be bought or not.
        var isInTime = crop.stockLevel is [var level] && level >= 1 && level <= number;
        faults.Demand(isInTime, entry, $"stockLevel must be one level, at most {number} for crop number {number}");
        CheckFruit(entry, crop, faults);
        CheckPrices(entry, crop, faults);
    }

    private static void CheckFruit(string entry, CropConfigData crop, FaultList faults)
    {
        var hasYield = faults.DemandByLevel(entry, "yield", crop.yield, crop.maxLevel, static fruit => fruit >= 0, "0 or more");
        if (!faults.DemandByLevel(entry, "capacity", crop.capacity, crop.maxLevel) || !hasYield || crop.maxLevel < 1)
        {
            return;
        }

        faults.Demand(crop.yield[0] == 0 && crop.capacity[0] == 0, entry, "a seed must have yield and capacity 0");
        for (var at = 1; at < crop.maxLevel; at++)
        {
            var (yield, capacity) = (crop.yield[at], crop.capacity[at]);
            faults.Demand(yield > 0 && capacity > 0 && capacity % yield == 0, entry, $"capacity of level {at + 1} is {capacity}, but must be a multiple of the yield {yield}");
        }
    }

    /// <summary>Whatever a plant costs, and be it merged of boosted seeds, it must not be sold for as much.</summary>
    private static void CheckPrices(string entry, CropConfigData crop, FaultList faults)
    {
        var hasCosts = faults.DemandByLevel(entry, "purchaseCost", crop.purchaseCost, crop.maxLevel, static cost => cost > 0, "above 0");
        if (!faults.DemandByLevel(entry, "sellReward", crop.sellReward, crop.maxLevel, static reward => reward >= 0, "0 or more") || !hasCosts)
        {
            return;
        }

        for (var level = 1; level <= crop.maxLevel; level++)
        {
            var (reward, cost) = (crop.sellReward[level - 1], crop.purchaseCost[0] * Math.Pow(2, Math.Max(0, level - 3)));
            faults.Demand(reward < cost, entry, $"level {level} is sold for {reward}, but can be grown for {cost}: that is gold for nothing");
        }
    }

    private static void CheckUnidentified(ConfigData config, FaultList faults)
    {
        const string Entry = "unidentifiedCrop";
        var unknown = config.unidentifiedCrop;
        faults.Demand(unknown.maxLevel == 2, Entry, $"maxLevel is {unknown.maxLevel}, but there are pictures for 2");
        faults.DemandByLevel(Entry, "sellReward", unknown.sellReward, unknown.maxLevel, static reward => reward == 0, "0, for it costs nothing");
        faults.DemandNames(Entry, "plantNames", unknown.plantNames, unknown.maxLevel);
        faults.DemandText(Entry, "plantNameWhileIdentifying", unknown.plantNameWhileIdentifying);
        foreach (var last in config.crops.Keys)
        {
            var weights = unknown.ratiosForHighestUnlocked?.GetValueOrDefault(last) ?? [];
            faults.Demand(weights.Values.All(static weight => weight >= 0) && weights.Values.Sum() > 0, Entry, $"the weights for '{last}' must be 0 or more, and one above 0");
            foreach (var id in weights.Keys.Where(id => !config.crops.ContainsKey(id)))
            {
                faults.Demand(false, Entry, $"'{id}' among the weights for '{last}' is no crop");
            }
        }
    }
}
