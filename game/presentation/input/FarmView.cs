using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Decides how near and how high the farm is seen. In a wide window, fields and land for sale fill the height between what the display covers;
/// in any other one it is the whole board, below a banner.
/// </summary>
public static class FarmView
{
    /// <summary>Half the height of the view for each unit of the board: its rows fill what the menus leave free.</summary>
    private const float ViewForBoard = 0.771f;
    private const float SmallestView = 9.6f;

    /// <summary>How much larger than in a view of the whole board a small farm is seen.</summary>
    private const float Nearest = 1.4f;

    /// <summary>The same for fields in a picture, which has no signs around them.</summary>
    private const float NearestFields = 2;

    /// <summary>World units of meadow beside the land.</summary>
    private const float Margin = 0.3f;

    /// <summary>The share of the height that a banner covers.</summary>
    private static float _banner;

    static FarmView() => ProcessState.OnReset(static () => _banner = 0);

    /// <summary>What decides where on the screen things of the farm are, but for the player's own way along it: whoever points at them compares it.</summary>
    public static (float Size, float Height) Seen => (Camera.Main.Size, Camera.Main.Object.Position.Y);

    /// <summary>How large a distance in the world has to be in order to look as it does in a view of the whole board.</summary>
    public static float Scale => Layout.IsWide && Pools.sharedInstance.game?.gridEntity is { } grid ? Camera.Main.Size / SizeFor(grid.gridConfig) : 1;

    /// <summary>Shows the farm as it is to be seen now, at once.</summary>
    public static void Take()
    {
        if (Pools.sharedInstance.game?.gridEntity is { } grid)
        {
            var camera = Camera.Main;
            (camera.Size, var height) = Aim(grid.gridConfig);
            camera.Object.Position = camera.Object.Position with { Y = height };
        }
    }

    /// <summary>Shows a farm that has just come into the scene.</summary>
    public static void Begin()
    {
        _banner = 0;
        Take();
    }

    /// <summary>Leaves room for a banner. In a wide window it takes none, and the view goes its own way.</summary>
    /// <param name="share">The share of the height that it covers.</param>
    public static void LeaveRoom(float share)
    {
        _banner = share;
        if (!Layout.IsWide)
        {
            Take();
        }
    }

    /// <summary>How a camera sees the fields alone in a wide window, with room for something below them.</summary>
    public static (float Size, float Height) FrameFields(GridConfigComponent board, Insets covered)
    {
        var whole = SizeFor(board);
        return Frame(LandOf(board, static tile => tile.isBought), covered, whole / NearestFields, whole);
    }

    /// <summary>The place of all tiles of a kind in the world; the middle of the board when there are none.</summary>
    public static Rect LandOf(GridConfigComponent board, Predicate<TileData> isMeant)
    {
        var (left, right, bottom, top) = (float.MaxValue, float.MinValue, float.MaxValue, float.MinValue);
        foreach (var tile in Pools.sharedInstance.game!.grid.tiles)
        {
            if (tile != null && isMeant(tile.tile.data))
            {
                var place = GridUtils.GetWorldGridPosition(board, tile.tile.position);
                (left, right) = (MathF.Min(left, place.X), MathF.Max(right, place.X));
                (bottom, top) = (MathF.Min(bottom, place.Y), MathF.Max(top, place.Y));
            }
        }

        var size = board.tileSize;
        return left > right
            ? new Rect(board.gridCenter.X, board.gridCenter.Y, 0, 0)
            : new Rect(left - (size.X / 2), bottom - (size.Y / 2), right - left + size.X, top - bottom + size.Y);
    }

    /// <summary>Half the height of the view, and the height of its middle, as they are to be now.</summary>
    private static (float Size, float Height) Aim(GridConfigComponent board)
    {
        var whole = SizeFor(board);
        if (!Layout.IsWide)
        {
            var size = whole / (1 - _banner);
            return (size, _banner * size);
        }

        return Frame(LandOf(board, static tile => tile.isBought || tile.isUnlocked), WideDisplay.Covered, whole / Nearest, whole);
    }

    /// <summary>Half the height of a view in the shape of the window, and the height of its middle, in which land fills what is not covered.</summary>
    private static (float Size, float Height) Frame(Rect land, Insets covered, float nearest, float farthest)
    {
        var height = (land.Height + (2 * Margin)) * Screen.Height / (Screen.Height - covered.Top - covered.Bottom);
        var width = (land.Width + (2 * Margin)) * Screen.Height / Drawing.Window.Width;
        var size = Math.Clamp(MathF.Max(height, width) / 2, nearest, farthest);
        return (size, land.Center.Y + ((covered.Top - covered.Bottom) / Screen.Height * size));
    }

    private static float SizeFor(GridConfigComponent board) => MathF.Max(SmallestView, GridUtils.GetBoardHeight(board) * ViewForBoard);
}
