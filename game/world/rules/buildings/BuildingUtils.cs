using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules for buildings: construction, crafting, merging, buying and selling.</summary>
public static partial class BuildingUtils
{
    private const string BuildingTab = "building";

    private static Dictionary<string, BuildingPlayerData> Discoveries => PlayerUtils.game.player.buildings ??= [];

    public static BuildingGridData CreateBuildingData(string id, int level) => new() { id = id, level = level, isUnderConstruction = true };

    public static Entity CreateBuildingEntity(Pool pool, IntVector2 position, BuildingGridData data) =>
        GridUtils.CreateItem(pool, "Building", position, GetBuildingConfig(data.id).gridSize).AddBuilding(0, data);

    /// <summary>Creates a building at a random free position, or returns null if there is not enough space.</summary>
    public static Entity? CreateBuildingEntityAtRandomPosition(Pool pool, BuildingGridData data) =>
        BoardItems.CreateAtRandomPosition(pool, GetBuildingConfig(data.id).gridSize, cell => CreateBuildingEntity(pool, cell, data));

    public static BuildingConfigData GetBuildingConfig(string id) => ConfigUtils.config.buildings[id];

    public static int GetDiscoveredLevel(string id) => Discoveries.TryGetValue(id, out var building) ? building.discoveredLevel : 1;

    public static void SetDiscoveredLevel(string id, int level) =>
        Discoveries[id] = new BuildingPlayerData { id = id, discoveredLevel = level };

    /// <summary>
    /// Returns the first building that becomes available at exactly the given player level, or an empty record (with a null ID) if there is
    /// none.
    /// </summary>
    public static BuildingConfigData GetUnlockedBuilding(int level) =>
        ConfigUtils.config.buildings.Values.FirstOrDefault(building => building.unlockLevel == level);

    public static bool IsBuildingUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetBuildingConfig(id).unlockLevel;

    /// <summary>Updates which buildings the shop shows as locked. Does nothing if the shop does not currently show buildings.</summary>
    public static void UpdateBuildingLocks()
    {
        if (UiUtils.Shop.GetCurrentTab() == BuildingTab)
        {
            UiUtils.Shop.UpdateShopList(BuildingTab);
        }
    }

    /// <summary>Buys a building. Returns false if the player does not have enough gold or space.</summary>
    public static bool BuyBuilding(string id)
    {
        var config = GetBuildingConfig(id);
        return BoardItems.BuyItem(
            id, config.gridSize, config.purchaseCost, pool => CreateBuildingEntityAtRandomPosition(pool, CreateBuildingData(id, level: 1)));
    }

    /// <summary>Sells the building that the building menu shows. Unfinished and uncollected products are lost.</summary>
    /// <param name="entity">Ignored.</param>
    public static void SellBuilding(Entity entity)
    {
        var selectedBuilding = UiUtils.Building.GetCurrentBuilding();
        if (selectedBuilding is not { hasBuilding: true, isDestroy: false })
        {
            return;
        }

        var building = selectedBuilding.building.data;
        var reward = GetBuildingConfig(building.id).sellPrice[building.level - 1];
        BoardItems.Sell(selectedBuilding, building.id, building.level, reward);
    }
}
