using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Places and removes items on the board, and finds free cells.</summary>
public static partial class GridUtils
{
    private static readonly IntVector2 NoPosition = IntVector2.one * -1;

    /// <summary>
    /// Returns whether the item fits at a position. An item that is still on the board must be removed first, because its own cells count
    /// as occupied.
    /// </summary>
    public static bool CanPlace(Entity gridEntity, Entity entity, IntVector2 newPosition) =>
        IsAreaFree(gridEntity, newPosition, entity.gridElement.size);

    /// <summary>Places an item on the board. Does nothing if the item does not fit there.</summary>
    public static void Place(Entity gridEntity, Entity entity, IntVector2 newPosition)
    {
        if (!CanPlace(gridEntity, entity, newPosition))
        {
            return;
        }

        var gridElement = entity.gridElement;
        SetCells(gridEntity.grid.items, newPosition, gridElement.size, entity);
        gridElement.gridEntity = gridEntity;
        gridElement.origin = newPosition;
    }

    /// <summary>Removes the item that occupies a cell. Does nothing if there is no board or no item.</summary>
    public static void Remove(Entity? gridEntity, IntVector2 position)
    {
        var items = gridEntity?.grid.items;
        var gridElement = items?[position.x, position.y]?.gridElement;
        if (gridElement == null)
        {
            return;
        }

        SetCells(items!, gridElement.origin, gridElement.size, item: null);
        gridElement.gridEntity = null;
        gridElement.origin = NoPosition;
    }

    /// <summary>
    /// Creates an item on the board from a template. The caller must add the component for the kind of item, such as a crop.
    /// </summary>
    public static Entity CreateItem(Pool pool, string template, IntVector2 origin, IntVector2 size)
    {
        var board = pool.gridEntity!;
        var item = pool.CreateEntity()
            .AddPrefab(template)
            .AddGridElement(null, NoPosition, size)
            .AddPosition(GetWorldCenterOfNodes(board.gridConfig, origin, size));
        Place(board, item, origin);
        return item;
    }

    public static bool IsInBounds(IntVector2 bounds, IntVector2 vector) =>
        vector.x >= 0 && vector.y >= 0 && vector.x < bounds.x && vector.y < bounds.y;

    public static bool HasEmptyTile(Entity gridEntity) => HasSpace(gridEntity, IntVector2.one);

    /// <summary>Returns whether the board has space for an item of the given size.</summary>
    public static bool HasSpace(Entity gridEntity, IntVector2 size) => FindFreePositions(gridEntity, size).Count > 0;

    /// <summary>Returns a random free cell on the player's land, or (-1, -1) if there is none.</summary>
    public static IntVector2 GetRandomEmptyTileFrom(Entity gridEntity) => GetRandomEmptyTileWithSize(gridEntity, IntVector2.one);

    /// <summary>Returns a random position with space for an item of the given size, or (-1, -1) if there is none.</summary>
    public static IntVector2 GetRandomEmptyTileWithSize(Entity gridEntity, IntVector2 size)
    {
        var free = FindFreePositions(gridEntity, size);
        return free.Count > 0 ? free[GameRandom.Range(0, free.Count)] : NoPosition;
    }

    /// <summary>Returns whether all cells of a block are on the board, bought and unoccupied.</summary>
    /// <param name="ignoredItem">An item that is about to be removed. Its cells count as free.</param>
    public static bool IsAreaFree(Entity gridEntity, IntVector2 origin, IntVector2 size, Entity? ignoredItem = null)
    {
        for (var x = origin.x; x < origin.x + size.x; x++)
        {
            for (var y = origin.y; y < origin.y + size.y; y++)
            {
                if (!IsCellFree(gridEntity, new IntVector2(x, y), ignoredItem))
                {
                    return false;
                }
            }
        }

        return true;
    }

    /// <summary>Returns all positions with space for an item of the given size.</summary>
    internal static List<IntVector2> FindFreePositions(Entity gridEntity, IntVector2 size)
    {
        var freePositions = new List<IntVector2>();
        var boardSize = gridEntity.gridConfig.gridSize;
        for (var x = 0; x < boardSize.x; x++)
        {
            for (var y = 0; y < boardSize.y; y++)
            {
                var origin = new IntVector2(x, y);
                if (IsAreaFree(gridEntity, origin, size))
                {
                    freePositions.Add(origin);
                }
            }
        }

        return freePositions;
    }

    private static bool IsCellFree(Entity gridEntity, IntVector2 cell, Entity? ignoredItem)
    {
        if (!IsInBounds(gridEntity.gridConfig.gridSize, cell))
        {
            return false;
        }

        var item = gridEntity.grid.items[cell.x, cell.y];
        var isOccupied = item != null && item != ignoredItem;
        return !isOccupied && gridEntity.grid.tiles[cell.x, cell.y].tile.data.isBought;
    }

    private static void SetCells(Entity?[,] items, IntVector2 origin, IntVector2 size, Entity? item)
    {
        for (var x = origin.x; x < origin.x + size.x; x++)
        {
            for (var y = origin.y; y < origin.y + size.y; y++)
            {
                items[x, y] = item;
            }
        }
    }
}
