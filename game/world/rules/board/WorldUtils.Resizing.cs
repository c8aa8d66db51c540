using Nexo;

namespace Vrelworks.Orchado;

/// <content>Adapts a saved farm to a larger board.</content>
public static partial class WorldUtils
{
    /// <summary>
    /// Adapts a saved farm to the board of the current version. A larger board gets new tiles around the farm. A smaller board keeps the
    /// saved size, because items would otherwise be lost.
    /// </summary>
    public static WorldData ResizeGrid(WorldData data)
    {
        var savedSize = GetSizeOfSavedGrid(data.tiles);
        var currentSize = ConfigUtils.config.grid.gridSize;
        var newSize = new IntVector2(Math.Max(savedSize.x, currentSize.x), Math.Max(savedSize.y, currentSize.y));
        if (savedSize != newSize)
        {
            EngineConsole.Log("[WorldUtils] Resizing grid!");
            MoveAllItems(data, GetShiftAmount(savedSize, newSize));
        }

        AddMissingTiles(data.tiles, newSize);
        return data;
    }

    /// <summary>Returns the size of the smallest board that contains all tiles.</summary>
    public static IntVector2 GetSizeOfSavedGrid(List<TileData> tiles)
    {
        if (tiles.Count == 0)
        {
            return IntVector2.zero;
        }

        return new IntVector2(tiles.Max(static tile => tile.position.x) + 1, tiles.Max(static tile => tile.position.y) + 1);
    }

    public static IntVector2 GetShiftAmount(IntVector2 oldGridSize, IntVector2 newGridSize) => (newGridSize - oldGridSize) / 2;

    /// <summary>Returns whether the player owns a tile next to the position, so that the tile at the position can be bought.</summary>
    public static bool IsTileUnlocked(IntVector2 boardSize, TileData?[,] tiles, IntVector2 position)
    {
        return Array.Exists(GridUtils.Directions, IsNeighbourBought);

        bool IsNeighbourBought(IntVector2 direction)
        {
            var neighbour = position + direction;
            return GridUtils.IsInBounds(boardSize, neighbour) && tiles[neighbour.x, neighbour.y] is { isBought: true };
        }
    }

    private static void MoveAllItems(WorldData data, IntVector2 shift)
    {
        data.tiles.ForEach(tile => tile.position += shift);
        data.crops.ForEach(crop => crop.gridPosition += shift);
        data.unidentifiedCrops.ForEach(crop => crop.gridPosition += shift);
        data.buildings.ForEach(building => building.gridPosition += shift);
        data.decorations.ForEach(decoration => decoration.gridPosition += shift);
        data.animals.ForEach(animal => animal.gridPosition += shift);
    }

    private static void AddMissingTiles(List<TileData> tiles, IntVector2 boardSize)
    {
        var tilesByPosition = new TileData?[boardSize.x, boardSize.y];
        foreach (var tile in tiles)
        {
            tilesByPosition[tile.position.x, tile.position.y] = tile;
        }

        for (var x = 0; x < boardSize.x; x++)
        {
            for (var y = 0; y < boardSize.y; y++)
            {
                if (tilesByPosition[x, y] != null)
                {
                    continue;
                }

                var position = new IntVector2(x, y);
                var tile = new TileData { position = position, isUnlocked = IsTileUnlocked(boardSize, tilesByPosition, position) };
                tilesByPosition[x, y] = tile;
                tiles.Add(tile);
            }
        }
    }
}
