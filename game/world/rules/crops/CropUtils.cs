using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of crops: how they are made, found, grown, merged, harvested, bought and sold.</summary>
public static partial class CropUtils
{
    internal const string Unidentified = "unidentified";
    private const string CatalogueTab = "catalogue_cropTab";

    private static Group Crops => Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop);

    public static CropGridData CreateCropData(string id, int level, bool hasSpeedBoost) =>
        new() { id = id, level = level, hasSeedBoost = hasSpeedBoost };

    public static UnidentifiedCropData CreateUnidentifiedCropData(int level) => new() { id = Unidentified, level = level };

    public static Entity CreateCropEntity(Pool pool, IntVector2 position, CropGridData data) =>
        GridUtils.CreateItem(pool, "Crop", position, GetCropConfig(data).gridSize).AddCrop(data);

    /// <param name="isVisible">False while the caught seed still flies to its tile.</param>
    public static Entity CreateUnidentifiedCropEntity(Pool pool, IntVector2 position, UnidentifiedCropData data, bool isVisible) =>
        GridUtils.CreateItem(pool, "UnidentifiedCrop", position, IntVector2.one).AddUnidentifiedCrop(data, isVisible);

    /// <summary>The new crop, or none when no place is free.</summary>
    public static Entity? CreateCropEntityAtRandomPosition(Pool pool, CropGridData data) =>
        BoardItems.CreateAnywhere(pool, GetCropConfig(data).gridSize, cell => CreateCropEntity(pool, cell, data));

    public static CropConfigData GetCropConfig(CropGridData data) => GetCropConfig(data.id);

    public static CropConfigData GetCropConfig(string id) => ConfigUtils.config.crops[id];

    /// <summary>The first crop of that kind and level on the board.</summary>
    public static Entity? GetCrop(string id, int level) =>
        Array.Find(Crops.Entities, e => !e.isDestroy && e.crop.data.level == level && e.crop.data.id == id);

    public static int GetDiscoveredLevel(string id) =>
        PlayerUtils.game.player.crops.TryGetValue(id, out var crop) ? crop.discoveredLevel : 1;

    public static void SetDiscoveredLevel(string id, int level) =>
        PlayerUtils.game.player.crops[id] = new CropPlayerData { id = id, discoveredLevel = level };

    /// <summary>Whether the player has reached the level from which on the crop is sold.</summary>
    public static bool IsCropInStock(string id) => PlayerUtils.game.player.xpLevel >= GetCropConfig(id).stockLevel[0];

    /// <summary>The first crop that becomes available at a player's level; its id is none when there is none.</summary>
    public static CropConfigData GetUnlockedCrop(int level) =>
        ConfigUtils.config.crops.Values.FirstOrDefault(crop => crop.stockLevel[0] == level);

    public static void UpdateCropLocks() => UiUtils.UpdateCatalogueItems(CatalogueTab);

    /// <summary>Seconds until every crop is full.</summary>
    public static float GetLongestRemainingFillTime()
    {
        var longest = 0f;
        foreach (var e in Crops.Entities)
        {
            longest = MathF.Max(longest, GetRemainingFillTime(e.crop.data));
        }

        return longest;
    }

    /// <summary>What all crops of a kind hold when they are full; a seed counts as the plant that it becomes.</summary>
    public static int GetTotalCapacityOnFieldForPlantType(string type)
    {
        var capacity = GetCropConfig(type).capacity;
        return Crops.Entities.Select(e => e.crop.data).Where(crop => crop.id == type).Sum(crop => capacity[Math.Max(crop.level, 2) - 1]);
    }

    /// <summary>Seconds until a crop is full, or a seed sprouts.</summary>
    public static float GetRemainingFillTime(CropGridData crop)
    {
        var config = GetCropConfig(crop);
        var at = crop.level - 1;
        if (at == 0)
        {
            return config.yieldInterval[0] - crop.timer;
        }

        // Whole yields: what a plant lacks to a full one is no yield of its own.
        var yield = config.yield[at];
        var all = yield == 0 ? 0 : config.capacity[at] / yield;
        var done = yield == 0 ? 0 : crop.fruitAmount / yield;
        return (config.yieldInterval[at] * all) - (crop.timer + (done * config.yieldInterval[at]));
    }
}
