using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The ground that a bakery takes: free already, or a square from which a few plants can be carried away.</summary>
internal static class BakerySite
{
    public const string Bakery = "bakery";

    public static IntVector2 Size => BuildingUtils.GetBuildingConfig(Bakery).gridSize;

    public static bool HasRoom => GridUtils.HasRoom(Board, Size);

    private static Entity Board => Pools.sharedInstance.game!.gridEntity!;

    private static List<IntVector2> AllCells => GridUtils.GetGridPositions(IntVector2.zero, Board.gridConfig.gridSize);

    /// <summary>The square of the player's land with the fewest plants on it, if there are free tiles for them elsewhere.</summary>
    public static IntVector2? FindCrowded()
    {
        if (AllCells.Count(IsFree) < Size.x * Size.y)
        {
            return null;
        }

        var squares = AllCells.Where(static origin => CellsOf(origin).TrueForAll(CanBeFree)).ToList();
        return squares.Count > 0 ? squares.MinBy(static origin => CellsOf(origin).Count(static cell => !IsFree(cell))) : null;
    }

    /// <summary>A plant on a square, and a free tile beyond it.</summary>
    public static (IntVector2 Plant, IntVector2 Free) FirstMove(IntVector2 square)
    {
        var cells = CellsOf(square);
        return (cells.Find(static cell => !IsFree(cell)), AllCells.Except(cells).First(IsFree));
    }

    private static List<IntVector2> CellsOf(IntVector2 square) => GridUtils.GetGridPositions(square, Size);

    private static bool IsFree(IntVector2 cell) => GridUtils.IsFree(Board, cell, IntVector2.one);

    private static bool CanBeFree(IntVector2 cell) =>
        GridUtils.IsInBounds(Board.gridConfig.gridSize, cell)
        && Board.grid.tiles[cell.x, cell.y].tile.data.isBought
        && Board.grid.items[cell.x, cell.y] is null or { gridElement.size: { x: 1, y: 1 } };
}
