using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

/// <summary>Takes a picture of the farm without the menus.</summary>
public sealed class Screenshot : Component
{
    /// <summary>The layer of what only the player needs to know and no picture shows.</summary>
    public const string HiddenLayer = "Not in pictures";

    private const int SpareColumns = 3;

    /// <summary>Below the fields there is room for the name of the game.</summary>
    private static readonly Insets AroundFields = new(0, 350, 0, 230);
    private static Screenshot? _instance;

    /// <summary>What is written on each picture; shown only while one is taken.</summary>
    private Canvas _canvas = null!;
    private Camera? _cam;
    private Texture? _renderTexture;

    static Screenshot() => ProcessState.OnReset(static () =>
    {
        _instance = null;
        isTakingScreenshot = false;
    });

    /// <summary>True while a picture is taken; tiles that were not bought hide meanwhile.</summary>
    public static bool isTakingScreenshot { get; private set; }

    public static Screenshot Instance() => _instance ?? throw new InvalidOperationException("Nobody in the scene takes pictures.");

    public static WorldObjectBuilder Build()
    {
        var screenshot = new Screenshot();
        var canvas = Ui.Canvas("Canvas").StoreIn(out screenshot._canvas).Hidden().Children(
            Ui.Image("title/logo").Size(640, 306).BottomRight(40, 10));

        // Cameras that leave out the menus still see this one.
        canvas.Object.Layer = "Default";
        return WorldObject.Empty("screenshot").With(screenshot).Children(canvas);
    }

    /// <summary>Takes the picture and shows it to the player.</summary>
    public void Take()
    {
        Texture picture;
        try
        {
            UpdateGame(true);
            var strip = GetPictureRect();
            SetupCam(strip);
            SetupTexture(strip);
            picture = RenderScreenshot();
        }
        finally
        {
            Cleanup();
            UpdateGame(false);
        }

        var sprite = new Sprite(picture, new Rect(0, 0, 1, 1), Vector2.Zero);
        UiUtils.ShowScreenshotSharePopup(sprite, () => Share(picture));
    }

    protected override void OnCreated() => _instance = this;

    private static void Share(Texture picture)
    {
        var file = ShareSheet.Share($"{Application.ProductName}.png", picture.ToPng());
        Popup.Tell("Share", file == null ? "The picture could not be saved." : $"Your picture was saved in\n{Path.GetDirectoryName(file)}");
        AnalyticsUtils.SendUIEvent("share_screenshot", "screenshotshare_menu");
    }

    /// <summary>The middle and the width of the strip that holds all bought tiles, with a spare column on each side.</summary>
    private static Rect GetPictureRect()
    {
        var board = Pools.sharedInstance.game!.gridEntity!.gridConfig;
        var (left, right) = (board.gridSize.x / 2, board.gridSize.x / 2);
        foreach (var tile in Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities)
        {
            if (tile.tile.data.isBought)
            {
                left = Math.Min(left, tile.tile.position.x);
                right = Math.Max(right, tile.tile.position.x);
            }
        }

        var strip = board.ShallowCopy();
        strip.gridSize = new IntVector2(right - left + SpareColumns, board.gridSize.y);
        var middle = GridUtils.GetWorldCenterOfNodes(board, new IntVector2(left, 0), new IntVector2(right - left + 1, 1)).X;
        return new Rect(middle, 0, GridUtils.GetBoardWidth(strip), 0);
    }

    private void UpdateGame(bool isTaking)
    {
        isTakingScreenshot = isTaking;
        _canvas.Object.SetActive(isTaking);
        GridUtils.UpdateAllTileVisuals();
    }

    /// <summary>A camera over the strip that sees what the player sees, but for the menus.</summary>
    private void SetupCam(Rect strip)
    {
        _cam = SceneObject.Create("Camera", Object).Add<Camera>();
        _cam.CopyFrom(Camera.Main);
        _cam.HideLayer(Canvas.Layer);
        _cam.HideLayer(HiddenLayer);
        var height = strip.Y;
        if (Layout.IsWide)
        {
            (_cam.Size, height) = FarmView.FrameFields(Pools.sharedInstance.game!.gridEntity!.gridConfig, AroundFields);
        }

        _cam.Object.Position = _cam.Object.Position with { X = strip.X, Y = height };
    }

    /// <summary>
    /// So high that the strip fills the width, but never higher than the screen; in a wide window, which gives its shape in place of the
    /// screen, as wide as that is high.
    /// </summary>
    private void SetupTexture(Rect strip)
    {
        var window = Drawing.Window;
        var (columns, highest) = Layout.IsWide
            ? (Screen.Height, MathF.Round(Screen.Height * window.Height / window.Width))
            : (Screen.Width, Screen.Height);
        var rows = (int)MathF.Min(MathF.Round(2 * _cam!.Size / strip.Width * columns), highest);

        // Only one picture is looked at: the next one takes its room.
        if (_renderTexture?.Width != columns || _renderTexture.Height != rows)
        {
            _renderTexture = new Texture(columns, rows);
        }

        _cam.Target = _renderTexture;
    }

    private Texture RenderScreenshot()
    {
        _canvas.Camera = _cam;
        _cam!.Render();
        _renderTexture!.UpdateHalf();
        return _renderTexture;
    }

    private void Cleanup()
    {
        _cam?.Object.Destroy();
        _cam = null;
    }
}
