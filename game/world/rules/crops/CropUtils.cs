using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules for crops: creation, growth, merging, harvest, buying and selling.</summary>
public static partial class CropUtils
{
    internal const string UnidentifiedId = "unidentified";
    private const string CatalogueTab = "catalogue_cropTab";

    private static Group CropGroup => Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop);

    public static CropGridData CreateCropData(string id, int level, bool hasSeedBoost) =>
        new() { id = id, level = level, hasSeedBoost = hasSeedBoost };

    public static UnidentifiedCropData CreateUnidentifiedCropData(int level) => new() { id = UnidentifiedId, level = level };

    public static Entity CreateCropEntity(Pool pool, IntVector2 position, CropGridData data) =>
        GridUtils.CreateItem(pool, "Crop", position, GetCropConfig(data).gridSize).AddCrop(data);

    /// <param name="isVisible">
    /// Whether the crop is visible. A seed that the player has caught is invisible until it lands on its tile.
    /// </param>
    public static Entity CreateUnidentifiedCropEntity(Pool pool, IntVector2 position, UnidentifiedCropData data, bool isVisible) =>
        GridUtils.CreateItem(pool, "UnidentifiedCrop", position, IntVector2.one).AddUnidentifiedCrop(data, isVisible);

    /// <summary>Creates a crop at a random free position, or returns null if there is not enough space.</summary>
    public static Entity? CreateCropEntityAtRandomPosition(Pool pool, CropGridData data) =>
        BoardItems.CreateAtRandomPosition(pool, GetCropConfig(data).gridSize, cell => CreateCropEntity(pool, cell, data));

    public static CropConfigData GetCropConfig(CropGridData data) => GetCropConfig(data.id);

    public static CropConfigData GetCropConfig(string id) => ConfigUtils.config.crops[id];

    /// <summary>Returns the first crop of the given kind and level on the board, or null if there is none.</summary>
    public static Entity? GetCrop(string id, int level) =>
        Array.Find(CropGroup.Entities, e => !e.isDestroy && e.crop.data.level == level && e.crop.data.id == id);

    public static int GetDiscoveredLevel(string id) =>
        PlayerUtils.game.player.crops.TryGetValue(id, out var crop) ? crop.discoveredLevel : 1;

    public static void SetDiscoveredLevel(string id, int level) =>
        PlayerUtils.game.player.crops[id] = new CropPlayerData { id = id, discoveredLevel = level };

    /// <summary>Returns whether the player's level is high enough to buy the crop.</summary>
    public static bool IsCropInStock(string id) => PlayerUtils.game.player.xpLevel >= GetCropConfig(id).stockLevel[0];

    /// <summary>
    /// Returns the first crop that becomes available at exactly the given player level, or an empty record (with a null ID) if there is
    /// none.
    /// </summary>
    public static CropConfigData GetUnlockedCrop(int level) =>
        ConfigUtils.config.crops.Values.FirstOrDefault(crop => crop.stockLevel[0] == level);

    public static void UpdateCropLocks() => UiUtils.UpdateCatalogueItems(CatalogueTab);

    /// <summary>Returns the number of seconds until every crop bears as much fruit as it can.</summary>
    public static float GetLongestRemainingFillTime()
    {
        var longest = 0f;
        foreach (var entity in CropGroup.Entities)
        {
            longest = MathF.Max(longest, GetRemainingFillTime(entity.crop.data));
        }

        return longest;
    }

    /// <summary>
    /// Returns how much fruit all plants of a kind can bear together. A seed, which bears no fruit yet, counts as a plant of level 2.
    /// </summary>
    public static int GetTotalCapacityOnFieldForPlantType(string type)
    {
        var capacity = GetCropConfig(type).capacity;
        var crops = CropGroup.Entities.Select(static e => e.crop.data).Where(crop => crop.id == type);
        return crops.Sum(crop => capacity[Math.Max(crop.level, 2) - 1]);
    }

    /// <summary>
    /// Returns the number of seconds until a plant bears as much fruit as it can. For a seed, returns the time until it grows into a plant.
    /// </summary>
    public static float GetRemainingFillTime(CropGridData crop)
    {
        var config = GetCropConfig(crop);
        var interval = config.yieldInterval[crop.level - 1];
        var isSeed = crop.level == 1;
        if (isSeed)
        {
            return interval - crop.timer;
        }

        var yield = config.yield[crop.level - 1];
        if (yield == 0)
        {
            // The plant never bears fruit. A time that is not positive means that there is nothing to wait for.
            return -crop.timer;
        }

        // Counts only complete yields, because fruit grows one yield at a time.
        var totalYieldCount = config.capacity[crop.level - 1] / yield;
        var finishedYieldCount = crop.fruitAmount / yield;
        return ((totalYieldCount - finishedYieldCount) * interval) - crop.timer;
    }
}
