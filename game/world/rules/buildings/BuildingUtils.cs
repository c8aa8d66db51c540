using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of buildings: construction, crafting, merging, buying and selling.</summary>
public static partial class BuildingUtils
{
    private const string ShopTab = "building";

    private static Dictionary<string, BuildingPlayerData> Discoveries => PlayerUtils.game.player.buildings ??= [];

    public static BuildingGridData CreateBuildingData(string id, int level) => new() { id = id, level = level, isUnderConstruction = true };

    public static Entity CreateBuildingEntity(Pool pool, IntVector2 position, BuildingGridData data) =>
        GridUtils.CreateItem(pool, "Building", position, GetBuildingConfig(data.id).gridSize).AddBuilding(0, data);

    /// <summary>The new building, or none when no place is free.</summary>
    public static Entity? CreateBuildingEntityAtRandomPosition(Pool pool, BuildingGridData data) =>
        BoardItems.CreateAnywhere(pool, GetBuildingConfig(data.id).gridSize, cell => CreateBuildingEntity(pool, cell, data));

    public static BuildingConfigData GetBuildingConfig(string id) => ConfigUtils.config.buildings[id];

    public static int GetDiscoveredLevel(string id) => Discoveries.TryGetValue(id, out var building) ? building.discoveredLevel : 1;

    public static void SetDiscoveredLevel(string id, int level) =>
        Discoveries[id] = new BuildingPlayerData { id = id, discoveredLevel = level };

    /// <summary>The first building that the shop offers from a player's level on; its id is none when there is none.</summary>
    public static BuildingConfigData GetUnlockedBuilding(int level) =>
        ConfigUtils.config.buildings.Values.FirstOrDefault(building => building.unlockLevel == level);

    public static bool IsBuildingUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetBuildingConfig(id).unlockLevel;

    /// <summary>Shows newly unlocked buildings when the shop has them on display.</summary>
    public static void UpdateBuildingLocks()
    {
        if (UiUtils.Shop.GetCurrentTab() == ShopTab)
        {
            UiUtils.Shop.UpdateShopList(ShopTab);
        }
    }

    /// <summary>Buys a building; false when the gold or the room for it is missing.</summary>
    public static bool BuyBuilding(string id) => BoardItems.Buy(
        id, GetBuildingConfig(id).gridSize, GetBuildingConfig(id).purchaseCost, pool => CreateBuildingEntityAtRandomPosition(pool, CreateBuildingData(id, 1)));

    /// <summary>Sells the building that is selected in the building menu; what it makes or still holds is lost.</summary>
    public static void SellBuilding(Entity e)
    {
        if (UiUtils.Building.GetCurrentBuilding() is { hasBuilding: true, isDestroy: false } selected)
        {
            var building = selected.building.data;
            BoardItems.Sell(selected, building.id, building.level, GetBuildingConfig(building.id).sellPrice[building.level - 1]);
        }
    }
}
