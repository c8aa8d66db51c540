using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Finds space for a bakery: free tiles, or a square that the player can clear by moving a few plants.</summary>
internal static class BakeryPlacement
{
    public const string BakeryId = "bakery";

    public static IntVector2 BakerySize => BuildingUtils.GetBuildingConfig(BakeryId).gridSize;

    public static bool HasFreeSite => GridUtils.HasSpace(Board, BakerySize);

    private static Entity Board => Pools.sharedInstance.game!.gridEntity!;

    private static List<IntVector2> AllCells => GridUtils.GetGridPositions(IntVector2.zero, Board.gridConfig.gridSize);

    /// <summary>
    /// Returns the lower left cell of the square that can be cleared for a bakery by moving the fewest plants, or null if the player's land
    /// has no suitable square or not enough free tiles.
    /// </summary>
    public static IntVector2? FindSiteToClear()
    {
        var freeCellCount = AllCells.Count(IsFree);
        if (freeCellCount < BakerySize.x * BakerySize.y)
        {
            return null;
        }

        var sites = AllCells.Where(static origin => GetCells(origin).TrueForAll(CanBeCleared)).ToList();
        if (sites.Count == 0)
        {
            return null;
        }

        return sites.MinBy(static origin => GetCells(origin).Count(static cell => !IsFree(cell)));
    }

    /// <summary>
    /// Returns a move that helps to clear the site for the bakery: the cell of a plant on the site, and a free cell elsewhere.
    /// </summary>
    public static (IntVector2 PlantCell, IntVector2 FreeCell) GetFirstMove(IntVector2 site)
    {
        var siteCells = GetCells(site);
        var plantCell = siteCells.Find(static cell => !IsFree(cell));
        var freeCell = AllCells.Except(siteCells).First(IsFree);
        return (plantCell, freeCell);
    }

    private static List<IntVector2> GetCells(IntVector2 site) => GridUtils.GetGridPositions(site, BakerySize);

    private static bool IsFree(IntVector2 cell) => GridUtils.IsAreaFree(Board, cell, IntVector2.one);

    private static bool CanBeCleared(IntVector2 cell)
    {
        if (!GridUtils.IsInBounds(Board.gridConfig.gridSize, cell) || !Board.grid.tiles[cell.x, cell.y].tile.data.isBought)
        {
            return false;
        }

        // The player is only asked to move items that occupy a single tile.
        var item = Board.grid.items[cell.x, cell.y];
        return item == null || item.gridElement.size == IntVector2.one;
    }
}
