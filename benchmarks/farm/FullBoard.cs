/*
 * Prepares the balance data and the entities for benchmarks on a crowded farm. MakeAllItemsSmall
 * has to change the configuration before the farm is created from it, while FillFarm needs the
 * loaded farm. The items take 150 + 20 + 20 + 10 = 200 of the 15 * 15 tiles, which only works
 * because each has been shrunk to one tile.
 */
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Creates an almost full farm: 225 tiles with 150 crops, 20 pens, 10 buildings and 20 decorations, each on a single tile.
/// </summary>
internal static class FullBoard
{
    private const int GridSize = 15;

    public static void MakeAllItemsSmall(ConfigData config)
    {
        config.grid.gridSize = new IntVector2(GridSize, GridSize);
        // Replaces the values of existing keys with changed copies, and neither adds nor removes a
        // key during the enumeration.
        foreach (var (id, animal) in config.animals)
        {
            config.animals[id] = animal with { gridSize = IntVector2.one };
        }

        foreach (var (id, building) in config.buildings)
        {
            config.buildings[id] = building with { gridSize = IntVector2.one };
        }
    }

    /// <param name="penLevel">The level of each pen, which is also its number of animals.</param>
    public static void FillFarm(Pool pool, int penLevel = 1)
    {
        const int CropCount = 150;
        const int CropCountOfNewFarm = 2;
        const int PenCount = 20;
        const int BuildingCount = 10;
        Array.ForEach(pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);
        var cropIds = ConfigUtils.config.crops.Keys.ToArray();
        var decorationId = ConfigUtils.config.decoration.Keys.First();

        for (var i = CropCountOfNewFarm; i < CropCount; i++)
        {
            // Cycles through the plants and the levels 2 to 6, for example level 4 for i = 2 and
            // level 2 for i = 5. Level 1 is left out because it has no yield.
            var crop = CropUtils.CreateCropData(cropIds[i % cropIds.Length], level: 2 + (i % 5), hasSeedBoost: false);
            CropUtils.CreateCropEntityAtRandomPosition(pool, crop);
        }

        // Creates ten pens of each kind, and one decoration along with each pen.
        for (var i = 0; i < PenCount; i++)
        {
            var pen = AnimalUtils.CreateAnimalData(i % 2 == 0 ? "cow" : "chicken");
            pen.level = penLevel;
            pen.isUnderConstruction = false;
            pen.isActive = true;
            AnimalUtils.CreateAnimalEntityAtRandomPosition(pool, pen);
            DecorationUtils.CreateDecorationEntityAtRandomPosition(pool, DecorationUtils.CreateDecorationData(decorationId));
        }

        for (var i = 0; i < BuildingCount; i++)
        {
            var buildingId = i % 2 == 0 ? "bakery" : "juicery";
            BuildingUtils.CreateBuildingEntityAtRandomPosition(pool, BuildingUtils.CreateBuildingData(buildingId, level: 1));
        }
    }

    /// <summary>Changes the balance data so that all crops can be harvested again after the same time.</summary>
    public static void SetYieldIntervals(int seconds)
    {
        var config = ConfigUtils.config;
        foreach (var (id, crop) in config.crops)
        {
            // The array needs an entry for each level up to the maximum, because it is indexed by
            // level - 1.
            config.crops[id] = crop with { yieldInterval = [.. Enumerable.Repeat(seconds, crop.maxLevel)] };
        }
    }
}
