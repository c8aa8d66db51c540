using Nexo;

namespace Vrelworks.Orchado;

/// <content>Repairs or removes invalid items of a saved farm.</content>
public static partial class WorldUtils
{
    /// <summary>Removes items with an invalid position or of an unknown kind, and corrects levels that no longer exist.</summary>
    private static void RemoveInvalidItems(WorldData world, ConfigData config)
    {
        world.tiles.RemoveAll(static tile => tile == null);
        RestoreTilePositions(world.tiles);

        ConvertUnreadableCrops(world);
        world.crops.RemoveAll(crop => !IsValidItem(crop?.id, crop?.gridPosition, config.crops.Keys));
        world.crops.ForEach(crop => FixInvalidValues(crop, config));
        world.unidentifiedCrops.RemoveAll(static crop => !IsValidItem(crop?.id, crop?.gridPosition, [CropUtils.UnidentifiedId]));
        world.unidentifiedCrops.ForEach(crop => crop.level = Math.Clamp(crop.level, 1, config.unidentifiedCrop.maxLevel));

        world.buildings.RemoveAll(building => !IsValidItem(building?.id, building?.gridPosition, config.buildings.Keys));
        world.buildings.ForEach(building => FixInvalidValues(building, config));
        world.decorations.RemoveAll(decoration => !IsValidItem(decoration?.id, decoration?.gridPosition, config.decoration.Keys));
        world.animals.RemoveAll(animal => !IsValidItem(animal?.id, animal?.gridPosition, config.animals.Keys));
        world.animals.ForEach(animal => FixInvalidValues(animal, config));
    }

    /// <summary>Moves tiles whose position is unreadable or outside the board to the cells that have no tile.</summary>
    /// <remarks>Because tiles are usually saved in order, each one usually gets its original position.</remarks>
    private static void RestoreTilePositions(List<TileData> tiles)
    {
        // All columns and rows of a board have several tiles, so a column or row with only one tile does not belong to the board.
        var columnCount = tiles.CountBy(static tile => tile.position.x).Count(static column => column.Value > 1);
        var rowCount = tiles.CountBy(static tile => tile.position.y).Count(static row => row.Value > 1);
        var misplacedTiles = tiles.FindAll(tile => !GridUtils.IsInBounds(new IntVector2(columnCount, rowCount), tile.position));
        tiles.RemoveAll(misplacedTiles.Contains);

        var size = GetSizeOfSavedGrid(tiles);
        var usedPositions = tiles.Select(static tile => tile.position).ToHashSet();
        var missingPositions = GridUtils.GetGridPositions(IntVector2.zero, size).Where(position => !usedPositions.Contains(position));
        foreach (var (tile, missingPosition) in misplacedTiles.Zip(missingPositions))
        {
            tile.position = missingPosition;
            tiles.Add(tile);
        }
    }

    /// <summary>Converts crops with an unreadable kind to unidentified crops.</summary>
    private static void ConvertUnreadableCrops(WorldData data)
    {
        data.unidentifiedCrops.RemoveAll(static crop => crop == null);

        var unreadableCrops = data.crops.Where(static crop => crop is { id: null, level: > 0 });
        data.unidentifiedCrops.AddRange(
            unreadableCrops.Select(static crop => new UnidentifiedCropData { level = crop.level, gridPosition = crop.gridPosition }));

        // All unidentified crops have the same ID, so an unreadable ID can be restored.
        data.unidentifiedCrops.ForEach(static crop => crop.id = CropUtils.UnidentifiedId);
    }

    private static bool IsValidItem(string? id, IntVector2? position, ICollection<string> knownIds)
    {
        var hasPosition = position is { x: >= 0, y: >= 0 };
        var isKnown = hasPosition && id != null && knownIds.Contains(id);
        if (!isKnown)
        {
            EngineConsole.LogWarning($"The saved item '{id}' at {position} is ignored, because its ID or position is invalid.");
        }

        return isKnown;
    }

    private static void FixInvalidValues(CropGridData crop, ConfigData config)
    {
        crop.level = Math.Clamp(crop.level, 1, config.crops[crop.id].maxLevel);
        crop.timer = OfflineProgress.LimitTimer(crop.timer);
    }

    // Buildings of the first version have level 0. They are updated when they are created on the board.
    private static void FixInvalidValues(BuildingGridData building, ConfigData config)
    {
        building.level = Math.Clamp(building.level, 0, config.buildings[building.id].maxLevel);
        building.timer = OfflineProgress.LimitTimer(building.timer);
        building.activeRecipe = GetValidRecipe(building.activeRecipe, config);
        building.readyRecipe = GetValidRecipe(building.readyRecipe, config);
        building.readyAmount = building.readyRecipe == null ? 0 : building.readyAmount;
    }

    private static void FixInvalidValues(AnimalGridData animal, ConfigData config)
    {
        animal.level = Math.Clamp(animal.level, 1, config.animals[animal.id].maxLevel);
        animal.generalTimer = OfflineProgress.LimitTimer(animal.generalTimer);
        animal.productTimer = OfflineProgress.LimitTimer(animal.productTimer);
    }

    private static RecipeData? GetValidRecipe(RecipeData? recipe, ConfigData config)
    {
        var isComplete = recipe is { inputId: [_, ..], inputAmount: [_, ..], outputId: [not null, ..], outputAmount: [_, ..] };
        return isComplete && config.products.ContainsKey(recipe!.outputId[0]) ? recipe : null;
    }
}
