using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

/// <summary>Takes screenshots of the farm without menus.</summary>
public sealed class Screenshot : Component
{
    /// <summary>The name of the layer for objects that the player can see but that are left out of screenshots.</summary>
    public const string HiddenLayer = "Not in pictures";

    private const int ExtraColumnCount = 2;

    /// <summary>The space around the fields in a screenshot. The game's logo is shown in the space below them.</summary>
    private static readonly Insets FieldMargins = new(0, 350, 0, 230);
    private static Screenshot? _instance;

    /// <summary>The canvas with the game's logo. Visible only while a screenshot is being taken.</summary>
    private Canvas _canvas = null!;
    private Camera? _screenshotCamera;
    private Texture? _renderTexture;

    static Screenshot() => StaticState.OnReset(static () =>
    {
        _instance = null;
        isTakingScreenshot = false;
    });

    /// <summary>Whether a screenshot is being taken. Tiles that are for sale are hidden during this time.</summary>
    public static bool isTakingScreenshot { get; private set; }

    public static Screenshot Instance() => _instance ?? throw new InvalidOperationException("The scene has no Screenshot component.");

    public static WorldObjectBuilder Build()
    {
        var screenshot = new Screenshot();
        var canvas = Ui.Canvas("Canvas").StoreIn(out screenshot._canvas).Hidden().Children(
            Ui.Image("title/logo").Size(640, 306).BottomRight(40, 10));

        // The screenshot camera hides the layer of the menus, so this canvas needs another one.
        canvas.Object.Layer = "Default";
        return WorldObject.Empty("screenshot").With(screenshot).Children(canvas);
    }

    /// <summary>Takes a screenshot and shows it to the player.</summary>
    public void Take()
    {
        Texture texture;
        try
        {
            UpdateGame(isTaking: true);
            var area = GetPictureRect();
            SetupCam(area);
            SetupTexture(area);
            texture = RenderScreenshot();
        }
        finally
        {
            Cleanup();
            UpdateGame(isTaking: false);
        }

        var sprite = new Sprite(texture, new Rect(0, 0, 1, 1), Vector2.Zero);
        UiUtils.ShowScreenshotSharePopup(sprite, () => Share(texture));
    }

    protected override void OnCreated() => _instance = this;

    private static void Share(Texture texture)
    {
        var savedFile = ShareSheet.Share($"{Application.ProductName}.png", texture.ToPng());
        var folder = Path.GetDirectoryName(savedFile);
        Popup.ShowMessage("Share", savedFile == null ? "The picture could not be saved." : $"Your picture was saved in\n{folder}");
        AnalyticsUtils.SendUIEvent("share_screenshot", "screenshotshare_menu");
    }

    /// <summary>Returns the part of the farm that contains all columns with bought tiles, and an extra column on each side.</summary>
    /// <remarks>X is the centre of this part, not its left edge. Y and the height are 0.</remarks>
    private static Rect GetPictureRect()
    {
        var board = Pools.sharedInstance.game!.gridEntity!.gridConfig;
        var firstColumn = board.gridSize.x / 2;
        var lastColumn = firstColumn;
        foreach (var tile in Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities)
        {
            if (tile.tile.data.isBought)
            {
                firstColumn = Math.Min(firstColumn, tile.tile.position.x);
                lastColumn = Math.Max(lastColumn, tile.tile.position.x);
            }
        }

        var columnCount = lastColumn - firstColumn + 1;
        var centerX = GridUtils.GetWorldCenterOfNodes(board, new IntVector2(firstColumn, 0), new IntVector2(columnCount, 1)).X;

        // The width is that of a board that has only the columns in the picture.
        var pictureBoard = board.ShallowCopy();
        pictureBoard.gridSize = new IntVector2(columnCount + ExtraColumnCount, board.gridSize.y);
        return new Rect(centerX, 0, GridUtils.GetBoardWidth(pictureBoard), 0);
    }

    /// <summary>Prepares the farm for a screenshot, or restores it afterwards.</summary>
    private void UpdateGame(bool isTaking)
    {
        isTakingScreenshot = isTaking;
        _canvas.Object.SetActive(isTaking);
        GridUtils.UpdateAllTileVisuals();
    }

    /// <summary>
    /// Creates the screenshot's camera, which is centred on the player's land and shows everything except menus and objects on
    /// <see cref="HiddenLayer"/>.
    /// </summary>
    private void SetupCam(Rect area)
    {
        _screenshotCamera = SceneObject.Create("Camera", Object).Add<Camera>();
        _screenshotCamera.CopyFrom(Camera.Main);
        _screenshotCamera.HideLayer(Canvas.Layer);
        _screenshotCamera.HideLayer(HiddenLayer);
        var centerY = area.Y;
        if (Layout.IsWide)
        {
            var board = Pools.sharedInstance.game!.gridEntity!.gridConfig;
            (_screenshotCamera.HalfHeight, centerY) = FarmCamera.GetScreenshotView(board, FieldMargins);
        }

        _screenshotCamera.Object.Position = _screenshotCamera.Object.Position with { X = area.X, Y = centerY };
    }

    /// <summary>Creates the texture that the camera draws the screenshot into.</summary>
    /// <remarks>
    /// The texture is as wide as the screen, and high enough to show the area at full width, but not higher than the screen. In a wide
    /// window, the texture is as wide as the screen is high, and the window's aspect ratio sets the maximum height.
    /// </remarks>
    private void SetupTexture(Rect area)
    {
        var width = Screen.Width;
        float maxHeight = Screen.Height;
        if (Layout.IsWide)
        {
            // The screen is in portrait format, so its height is the longer side.
            var window = Rendering.Window;
            width = Screen.Height;
            maxHeight = MathF.Round(Screen.Height * window.Height / window.Width);
        }

        var fullHeight = MathF.Round(2 * _screenshotCamera!.HalfHeight / area.Width * width);
        var height = (int)MathF.Min(fullHeight, maxHeight);

        // Only one screenshot is shown at a time, so the next one can reuse the texture.
        if (_renderTexture?.Width != width || _renderTexture.Height != height)
        {
            _renderTexture = new Texture(width, height);
        }

        _screenshotCamera.Target = _renderTexture;
    }

    private Texture RenderScreenshot()
    {
        _canvas.Camera = _screenshotCamera;
        _screenshotCamera!.Render();
        _renderTexture!.UpdateHalfSizeVersion();
        return _renderTexture;
    }

    private void Cleanup()
    {
        _screenshotCamera?.Object.Destroy();
        _screenshotCamera = null;
    }
}
