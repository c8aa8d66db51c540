using Nexo;

namespace Vrelworks.Orchado;

public static partial class WorldUtils
{
    /// <summary>
    /// Centres a saved farm on the board if the board has become larger since. The board never becomes smaller, because items would be
    /// lost.
    /// </summary>
    public static WorldData ResizeGrid(WorldData data)
    {
        var saved = GetSizeOfSavedGrid(data.tiles);
        var grid = ConfigUtils.config.grid;
        grid.gridSize = new IntVector2(Math.Max(saved.x, grid.gridSize.x), Math.Max(saved.y, grid.gridSize.y));
        if (saved != grid.gridSize)
        {
            EngineConsole.Log("[WorldUtils] Resizing grid!");
            Move(data, GetShiftAmount(saved, grid.gridSize));
        }

        AddMissingTiles(data.tiles, grid.gridSize);
        return data;
    }

    public static IntVector2 GetSizeOfSavedGrid(List<TileData> tiles) => tiles.Count == 0
        ? IntVector2.zero
        : new IntVector2(tiles.Max(static tile => tile.position.x) + 1, tiles.Max(static tile => tile.position.y) + 1);

    public static IntVector2 GetShiftAmount(IntVector2 oldGridSize, IntVector2 newGridSize) => (newGridSize - oldGridSize) / 2;

    /// <summary>Returns whether a tile next to the position is bought.</summary>
    public static bool IsTileUnlocked(IntVector2 size, TileData?[,] grid, IntVector2 position) => Array.Exists(GridUtils.Sides, side =>
    {
        var beside = position + side;
        return GridUtils.IsInBounds(size, beside) && grid[beside.x, beside.y] is { isBought: true };
    });

    private static void Move(WorldData data, IntVector2 shift)
    {
        data.tiles.ForEach(tile => tile.position += shift);
        data.crops.ForEach(crop => crop.gridPosition += shift);
        data.unidentifiedCrops.ForEach(crop => crop.gridPosition += shift);
        data.buildings.ForEach(building => building.gridPosition += shift);
        data.decorations.ForEach(decoration => decoration.gridPosition += shift);
        data.animals.ForEach(animal => animal.gridPosition += shift);
    }

    private static void AddMissingTiles(List<TileData> tiles, IntVector2 size)
    {
        var table = new TileData?[size.x, size.y];
        tiles.ForEach(tile => table[tile.position.x, tile.position.y] = tile);
        for (var x = 0; x < size.x; x++)
        {
            for (var y = 0; y < size.y; y++)
            {
                if (table[x, y] == null)
                {
                    var position = new IntVector2(x, y);
                    table[x, y] = new TileData { position = position, isUnlocked = IsTileUnlocked(size, table, position) };
                    tiles.Add(table[x, y]!);
                }
            }
        }
    }
}
