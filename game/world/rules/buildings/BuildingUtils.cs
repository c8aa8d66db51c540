using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of buildings: construction, crafting, merging, buying and selling.</summary>
public static partial class BuildingUtils
{
    public static BuildingGridData CreateBuildingData(string id, int level) => new() { id = id, level = level, isUnderConstruction = true };

    public static Entity CreateBuildingEntity(Pool pool, IntVector2 position, BuildingGridData data) => pool.CreateEntity().AddBuilding(0, data);

    /// <summary>The new building, or none when no place is free.</summary>
    public static Entity? CreateBuildingEntityAtRandomPosition(Pool pool, BuildingGridData data) => null;

    public static BuildingConfigData GetBuildingConfig(string id) => default;

    public static bool IsMergeable(BuildingGridData i1, BuildingGridData i2) => false;

    public static void UpgradeBuilding(Entity e)
    {
    }

    public static void AddTimeForBuildings(Entity e, float timeDiff)
    {
    }

    public static void CollectProducts(Entity e)
    {
    }

    public static void StartCrafting(Entity buildingEntity, RecipeData recipe)
    {
    }

    /// <summary>Buys a building; false when the gold or the room for it is missing.</summary>
    public static bool BuyBuilding(string id) => false;

    /// <summary>Sells the building that is selected in the building menu.</summary>
    public static void SellBuilding(Entity e)
    {
    }

    public static void AccelerateBuilding(Entity e)
    {
    }

    public static int GetDiscoveredLevel(string id) => 1;

    public static void SetDiscoveredLevel(string id, int level)
    {
    }

    /// <summary>The first building that the shop offers from a player's level on; its id is none when there is none.</summary>
    public static BuildingConfigData GetUnlockedBuilding(int level) => default;

    public static bool IsBuildingUnlocked(string id) => false;

    public static void UpdateBuildingLocks()
    {
    }
}
