using System.Numerics;

namespace Vrelworks.Orchado;

/// <content>Converts between cells on the board and positions in the world.</content>
public static partial class GridUtils
{
    /// <summary>Returns all cells of a rectangular block, column by column.</summary>
    public static List<IntVector2> GetGridPositions(IntVector2 origin, IntVector2 size)
    {
        var positions = new List<IntVector2>(size.x * size.y);
        for (var x = 0; x < size.x; x++)
        {
            for (var y = 0; y < size.y; y++)
            {
                positions.Add(origin + new IntVector2(x, y));
            }
        }

        return positions;
    }

    /// <summary>Returns the centre of a cell, relative to the centre of the board.</summary>
    public static Vector3 GetLocalGridPosition(GridConfigComponent config, IntVector2 position) =>
        GetLocalCenterOfNodes(config, position, IntVector2.one);

    public static Vector3 GetWorldGridPosition(GridConfigComponent config, IntVector2 position) =>
        GetWorldCenterOfNodes(config, position, IntVector2.one);

    /// <summary>Returns the centre of a rectangular block of cells, relative to the centre of the board.</summary>
    public static Vector3 GetLocalCenterOfNodes(GridConfigComponent config, IntVector2 origin, IntVector2 size)
    {
        var step = config.tileSize + config.spacing;
        var firstCellCenter = (config.tileSize / 2) + (step * origin);
        var offsetToCenter = step * (size - IntVector2.one) / 2;
        return new Vector3(firstCellCenter + offsetToCenter - (GetBoardSize(config) / 2), 0);
    }

    public static Vector3 GetWorldCenterOfNodes(GridConfigComponent config, IntVector2 origin, IntVector2 size) =>
        new Vector3(config.gridCenter, 0) + GetLocalCenterOfNodes(config, origin, size);

    public static float GetBoardWidth(GridConfigComponent config) => GetBoardSize(config).X;

    public static float GetBoardHeight(GridConfigComponent config) => GetBoardSize(config).Y;

    private static Vector2 GetBoardSize(GridConfigComponent config) =>
        ((config.tileSize + config.spacing) * config.gridSize) - config.spacing;
}
