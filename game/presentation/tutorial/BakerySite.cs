using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Finds space for a bakery: free tiles, or a square that the player can clear by moving a few plants.</summary>
internal static class BakerySite
{
    public const string Bakery = "bakery";

    public static IntVector2 Size => BuildingUtils.GetBuildingConfig(Bakery).gridSize;

    public static bool HasRoom => GridUtils.HasRoom(Board, Size);

    private static Entity Board => Pools.sharedInstance.game!.gridEntity!;

    private static List<IntVector2> AllCells => GridUtils.GetGridPositions(IntVector2.zero, Board.gridConfig.gridSize);

    /// <summary>
    /// Returns the origin of the square with the fewest plants to move, or null if the player's land has no suitable square or not enough
    /// free tiles.
    /// </summary>
    public static IntVector2? FindCrowded()
    {
        var freeCells = AllCells.Count(IsFree);
        if (freeCells < Size.x * Size.y)
        {
            return null;
        }

        var sites = AllCells.Where(static origin => CellsOf(origin).TrueForAll(CanBeFree)).ToList();
        if (sites.Count == 0)
        {
            return null;
        }

        return sites.MinBy(static origin => CellsOf(origin).Count(static cell => !IsFree(cell)));
    }

    /// <summary>Returns the position of a plant in the square, and a free position outside the square.</summary>
    public static (IntVector2 Plant, IntVector2 Free) FirstMove(IntVector2 square)
    {
        var cells = CellsOf(square);
        var plant = cells.Find(static cell => !IsFree(cell));
        var free = AllCells.Except(cells).First(IsFree);
        return (plant, free);
    }

    private static List<IntVector2> CellsOf(IntVector2 square) => GridUtils.GetGridPositions(square, Size);

    private static bool IsFree(IntVector2 cell) => GridUtils.IsFree(Board, cell, IntVector2.one);

    private static bool CanBeFree(IntVector2 cell)
    {
        if (!GridUtils.IsInBounds(Board.gridConfig.gridSize, cell) || !Board.grid.tiles[cell.x, cell.y].tile.data.isBought)
        {
            return false;
        }

        // Only items of one tile are to be moved away.
        var item = Board.grid.items[cell.x, cell.y];
        return item == null || item.gridElement.size == IntVector2.one;
    }
}
