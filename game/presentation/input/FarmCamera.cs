using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Sets the zoom and vertical position of the camera. In a wide window, the player's land and the land for sale fill the space between the
/// UI elements. Otherwise, the board is visible in its full height below the ad banner.
/// </summary>
public static class FarmCamera
{
    /// <summary>
    /// The ratio of half the view's height to the board's height. With this value, the board fills the space between the upper and the
    /// lower part of the HUD.
    /// </summary>
    private const float HalfViewPerBoardHeight = 0.771f;
    private const float MinHalfHeightForBoard = 9.6f;

    /// <summary>The maximum zoom for a small farm, relative to a view of the whole board.</summary>
    private const float MaxZoom = 1.4f;

    /// <summary>The maximum zoom for a screenshot, relative to a view of the whole board.</summary>
    private const float MaxScreenshotZoom = 2;

    /// <summary>The width of the visible meadow around the land, in world units.</summary>
    private const float LandMargin = 0.3f;

    /// <summary>The fraction of the screen's height that the ad banner covers.</summary>
    private static float _bannerHeightFraction;

    static FarmCamera() => StaticState.OnReset(static () => _bannerHeightFraction = 0);

    /// <summary>
    /// The camera's zoom and vertical position. When they change, everything that points to objects on the farm must be moved.
    /// </summary>
    /// <remarks>The horizontal position is not included, because the player changes it by scrolling.</remarks>
    public static (float HalfHeight, float CenterY) CurrentView => (Camera.Main.HalfHeight, Camera.Main.Object.Position.Y);

    /// <summary>
    /// The height of the current view relative to a view of the whole board. Distances in the world that are multiplied by this factor look
    /// equally large in every view.
    /// </summary>
    public static float Scale
    {
        get
        {
            var grid = Pools.sharedInstance.game?.gridEntity;
            return Layout.IsWide && grid != null ? Camera.Main.HalfHeight / GetHalfHeightForBoard(grid.gridConfig) : 1;
        }
    }

    /// <summary>Sets the zoom and vertical position of the camera immediately.</summary>
    public static void Update()
    {
        var grid = Pools.sharedInstance.game?.gridEntity;
        if (grid == null)
        {
            return;
        }

        var (halfHeight, centerY) = GetView(grid.gridConfig);
        var camera = Camera.Main;
        camera.HalfHeight = halfHeight;
        camera.Object.Position = camera.Object.Position with { Y = centerY };
    }

    /// <summary>Sets the camera to its initial zoom and position when a farm is shown.</summary>
    public static void Initialize()
    {
        _bannerHeightFraction = 0;
        Update();
    }

    /// <summary>Moves the farm below an ad banner. Does nothing in a wide window, where the banner does not cover the farm.</summary>
    /// <param name="bannerHeightFraction">The fraction of the screen's height that the banner covers.</param>
    public static void ReserveBannerSpace(float bannerHeightFraction)
    {
        _bannerHeightFraction = bannerHeightFraction;
        if (!Layout.IsWide)
        {
            Update();
        }
    }

    /// <summary>
    /// Returns the zoom and vertical position of a camera that shows only the player's fields in a wide window, for screenshots.
    /// </summary>
    /// <param name="covered">
    /// The margins that something else covers, for example a logo, in canvas units. No fields are shown there.
    /// </param>
    public static (float HalfHeight, float CenterY) GetScreenshotView(GridConfigComponent board, Insets covered)
    {
        var boardHalfHeight = GetHalfHeightForBoard(board);
        return FitLand(GetLandArea(board, static tile => tile.isBought), covered, boardHalfHeight / MaxScreenshotZoom, boardHalfHeight);
    }

    /// <summary>
    /// Returns the area of all tiles that match a condition, in world units. If there are no such tiles, returns the centre of the board.
    /// </summary>
    public static Rect GetLandArea(GridConfigComponent board, Predicate<TileData> condition)
    {
        var left = float.MaxValue;
        var right = float.MinValue;
        var bottom = float.MaxValue;
        var top = float.MinValue;
        foreach (var tile in Pools.sharedInstance.game!.grid.tiles)
        {
            if (tile != null && condition(tile.tile.data))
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

        // The area ends at the edges of the outermost tiles, not at their centres.
        var tileSize = board.tileSize;
        return new Rect(left - (tileSize.X / 2), bottom - (tileSize.Y / 2), right - left + tileSize.X, top - bottom + tileSize.Y);
    }

    /// <summary>
    /// Returns the zoom (half the height of the view) and the vertical position of the camera for the current farm and window.
    /// </summary>
    private static (float HalfHeight, float CenterY) GetView(GridConfigComponent board)
    {
        var boardHalfHeight = GetHalfHeightForBoard(board);
        if (!Layout.IsWide)
        {
            // The view becomes higher by the height of the banner, so that the board fills the space below the banner.
            var halfHeight = boardHalfHeight / (1 - _bannerHeightFraction);
            return (halfHeight, _bannerHeightFraction * halfHeight);
        }

        var land = GetLandArea(board, static tile => tile.isBought || tile.isUnlocked);
        return FitLand(land, InGameLayout.CoveredInsets, boardHalfHeight / MaxZoom, boardHalfHeight);
    }

    /// <summary>
    /// Returns the zoom (half the height of the view) and the vertical position of the camera at which the land fills the uncovered part of
    /// the window.
    /// </summary>
    private static (float HalfHeight, float CenterY) FitLand(Rect land, Insets covered, float minHalfHeight, float maxHalfHeight)
    {
        var uncoveredHeight = Screen.Height - covered.Top - covered.Bottom;
        var halfHeightForLandHeight = (land.Height + (2 * LandMargin)) * Screen.Height / uncoveredHeight / 2;
        var halfHeightForLandWidth = (land.Width + (2 * LandMargin)) * Screen.Height / Rendering.Window.Width / 2;
        var halfHeight = Math.Clamp(MathF.Max(halfHeightForLandHeight, halfHeightForLandWidth), minHalfHeight, maxHalfHeight);
        var centerY = land.Center.Y + ((covered.Top - covered.Bottom) / Screen.Height * halfHeight);
        return (halfHeight, centerY);
    }

    private static float GetHalfHeightForBoard(GridConfigComponent board) =>
        MathF.Max(MinHalfHeightForBoard, GridUtils.GetBoardHeight(board) * HalfViewPerBoardHeight);
}
