using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Sets the zoom and vertical position of the camera. In a wide window, the player's land and the land for sale fill the space between the
/// UI elements. Otherwise the whole board is visible below the banner.
/// </summary>
public static class FarmView
{
    /// <summary>
    /// Half the height of the view for each unit of the board's height. With this factor, the board fills the space between the menus.
    /// </summary>
    private const float ViewForBoard = 0.771f;
    private const float SmallestView = 9.6f;

    /// <summary>The maximum zoom for a small farm, relative to a view of the whole board.</summary>
    private const float Nearest = 1.4f;

    /// <summary>The maximum zoom for a screenshot, relative to a view of the whole board.</summary>
    private const float NearestFields = 2;

    /// <summary>The width of the visible meadow around the land in world units.</summary>
    private const float Margin = 0.3f;

    /// <summary>The share of the screen's height that the banner covers.</summary>
    private static float _banner;

    static FarmView() => ProcessState.OnReset(static () => _banner = 0);

    /// <summary>
    /// The camera's zoom and vertical position. If they change, objects of the farm appear elsewhere on the screen, so anything that points
    /// to them must be updated. The horizontal position is not included, because the player changes it by scrolling.
    /// </summary>
    public static (float Size, float Height) Seen => (Camera.Main.Size, Camera.Main.Object.Position.Y);

    /// <summary>The factor by which distances in the world must be multiplied to look as large as in a view of the whole board.</summary>
    public static float Scale
    {
        get
        {
            var grid = Pools.sharedInstance.game?.gridEntity;
            return Layout.IsWide && grid != null ? Camera.Main.Size / SizeFor(grid.gridConfig) : 1;
        }
    }

    /// <summary>Updates the camera immediately.</summary>
    public static void Take()
    {
        var grid = Pools.sharedInstance.game?.gridEntity;
        if (grid == null)
        {
            return;
        }

        var (size, height) = Aim(grid.gridConfig);
        var camera = Camera.Main;
        camera.Size = size;
        camera.Object.Position = camera.Object.Position with { Y = height };
    }

    /// <summary>Initialises the view for a new farm scene.</summary>
    public static void Begin()
    {
        _banner = 0;
        Take();
    }

    /// <summary>Moves the farm below a banner. In a wide window, the banner does not cover the farm.</summary>
    /// <param name="share">The share of the screen's height that the banner covers.</param>
    public static void LeaveRoom(float share)
    {
        _banner = share;
        if (!Layout.IsWide)
        {
            Take();
        }
    }

    /// <summary>
    /// Returns the zoom and vertical position of a camera that shows only the player's fields in a wide window, for screenshots.
    /// </summary>
    /// <param name="covered">The areas at the edges that must remain free, for example for a logo.</param>
    public static (float Size, float Height) FrameFields(GridConfigComponent board, Insets covered)
    {
        var whole = SizeFor(board);
        return Frame(LandOf(board, static tile => tile.isBought), covered, whole / NearestFields, whole);
    }

    /// <summary>
    /// Returns the area of all tiles that match a condition in world units. If there are none, returns the centre of the board.
    /// </summary>
    public static Rect LandOf(GridConfigComponent board, Predicate<TileData> isMeant)
    {
        var left = float.MaxValue;
        var right = float.MinValue;
        var bottom = float.MaxValue;
        var top = float.MinValue;
        foreach (var tile in Pools.sharedInstance.game!.grid.tiles)
        {
            if (tile != null && isMeant(tile.tile.data))
            {
                var center = GridUtils.GetWorldGridPosition(board, tile.tile.position);
                left = MathF.Min(left, center.X);
                right = MathF.Max(right, center.X);
                bottom = MathF.Min(bottom, center.Y);
                top = MathF.Max(top, center.Y);
            }
        }

        var hasNoTiles = left > right;
        if (hasNoTiles)
        {
            return new Rect(board.gridCenter.X, board.gridCenter.Y, 0, 0);
        }

        var size = board.tileSize;
        return new Rect(left - (size.X / 2), bottom - (size.Y / 2), right - left + size.X, top - bottom + size.Y);
    }

    /// <summary>Returns half the height of the view and the vertical position of its centre for the current farm and window.</summary>
    private static (float Size, float Height) Aim(GridConfigComponent board)
    {
        var boardSize = SizeFor(board);
        if (!Layout.IsWide)
        {
            var size = boardSize / (1 - _banner);
            return (size, _banner * size);
        }

        var land = LandOf(board, static tile => tile.isBought || tile.isUnlocked);
        return Frame(land, WideDisplay.Covered, boardSize / Nearest, boardSize);
    }

    /// <summary>Returns half the height and the vertical position of a view in which the land fills the area that is not covered.</summary>
    private static (float Size, float Height) Frame(Rect land, Insets covered, float smallestSize, float largestSize)
    {
        var sizeForHeight = (land.Height + (2 * Margin)) * Screen.Height / (Screen.Height - covered.Top - covered.Bottom) / 2;
        var sizeForWidth = (land.Width + (2 * Margin)) * Screen.Height / Drawing.Window.Width / 2;
        var size = Math.Clamp(MathF.Max(sizeForHeight, sizeForWidth), smallestSize, largestSize);
        var center = land.Center.Y + ((covered.Top - covered.Bottom) / Screen.Height * size);
        return (size, center);
    }

    private static float SizeFor(GridConfigComponent board) => MathF.Max(SmallestView, GridUtils.GetBoardHeight(board) * ViewForBoard);
}
