using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of crops: how they are made, found, grown, merged, harvested, bought and sold.</summary>
public static partial class CropUtils
{
    public static CropGridData CreateCropData(string id, int level, bool hasSpeedBoost) =>
        new() { id = id, level = level, hasSeedBoost = hasSpeedBoost };

    public static UnidentifiedCropData CreateUnidentifiedCropData(int level) => new() { id = "unidentified", level = level };

    public static Entity CreateCropEntity(Pool pool, IntVector2 position, CropGridData data) => pool.CreateEntity().AddCrop(data);

    public static Entity CreateUnidentifiedCropEntity(Pool pool, IntVector2 position, UnidentifiedCropData data, bool isVisible) =>
        pool.CreateEntity().AddUnidentifiedCrop(data, isVisible);

    /// <summary>The new crop, or none when no place is free.</summary>
    public static Entity? CreateCropEntityAtRandomPosition(Pool pool, CropGridData data) => null;

    public static CropConfigData GetCropConfig(CropGridData data) => GetCropConfig(data.id);

    public static CropConfigData GetCropConfig(string id) => default;

    /// <summary>The first crop of that kind and level on the board.</summary>
    public static Entity? GetCrop(string id, int level) => null;

    public static bool IsMergeable(CropGridData a, CropGridData b) => false;

    public static bool IsMergeable(UnidentifiedCropData a, UnidentifiedCropData b) => a.id == b.id && a.level == b.level;

    public static void UpgradeCrop(Entity e, int amount)
    {
    }

    public static void UpgradeSeedToPlant(Entity e)
    {
    }

    public static void CompleteYieldForCrop(Entity e)
    {
    }

    public static void CompleteAllYieldsForCrop(Entity e)
    {
    }

    public static void HarvestCrop(Entity e)
    {
    }

    public static void SellCrop(Entity e, bool takeReward)
    {
    }

    public static void BuyCrop(string id, int level, bool spendCoin)
    {
    }

    public static void AccelerateCrop(Entity e)
    {
    }

    public static int GetDiscoveredLevel(string id) => 1;

    public static void SetDiscoveredLevel(string id, int level)
    {
    }

    public static bool IsCropInStock(string id) => false;

    /// <summary>The first crop that becomes available at a player's level; its id is none when there is none.</summary>
    public static CropConfigData GetUnlockedCrop(int level) => default;

    public static void UpdateCropLocks()
    {
    }

    /// <summary>Seconds until every crop is full.</summary>
    public static float GetLongestRemainingFillTime() => 0;

    public static int GetTotalCapacityOnFieldForPlantType(string type) => 0;
}
