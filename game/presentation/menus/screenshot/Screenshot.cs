using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

/// <summary>Takes a picture of the farm without the menus.</summary>
public sealed class Screenshot : Component
{
    private const int SpareColumns = 3;
    private static Screenshot? _instance;

    /// <summary>What is written on each picture; shown only while one is taken.</summary>
    private SceneObject _canvas = null!;

    static Screenshot() => ProcessState.OnReset(static () =>
    {
        _instance = null;
        isTakingScreenshot = false;
    });

    /// <summary>True while a picture is taken; tiles that were not bought hide meanwhile.</summary>
    public static bool isTakingScreenshot { get; private set; }

    public static Screenshot Instance() => _instance ?? throw new InvalidOperationException("Nobody in the scene takes pictures.");

    public static ThingPart Build()
    {
        var screenshot = new Screenshot();
        var canvas = Ui.Canvas("Canvas").Out(out screenshot._canvas).Hidden().Children(
            Ui.Image("title/logo").Size(900, 430).BottomRight(50, 30));

        // Cameras that leave out the menus still see this one.
        screenshot._canvas.Layer = "Default";
        return Thing.Empty("screenshot").With(screenshot).Children(canvas);
    }

    /// <summary>Takes the picture and shows it to the player.</summary>
    public void Take()
    {
        Sprite picture;
        UpdateGame(true);
        try
        {
            picture = new Sprite(Render());
        }
        finally
        {
            UpdateGame(false);
        }

        UiUtils.ShowScreenshotSharePopup(picture, () => Share(picture.Texture));
    }

    protected override void OnCreated() => _instance = this;

    private static void Share(Texture picture)
    {
        ShareSheet.Share($"{Application.ProductName}.png", picture.ToPng());
        AnalyticsUtils.SendUIEvent("share_screenshot", "screenshotshare_menu");
    }

    /// <summary>The middle and the width of the strip that holds all bought tiles, with a spare column on each side.</summary>
    private static (float Middle, float Width) GetPictureRect()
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
        return (middle, GridUtils.GetBoardWidth(strip));
    }

    /// <summary>As wide as the screen and as high as the strip then needs, but never higher than the screen.</summary>
    private Texture Render()
    {
        var main = Camera.Main;
        var (middle, width) = GetPictureRect();
        var height = MathF.Round(2 * main.Size / width * main.PixelWidth);
        var carrier = SceneObject.Create("Camera", Object);
        try
        {
            var camera = carrier.Add<Camera>();
            camera.CopyFrom(main);
            camera.Hide(Canvas.Layer);
            camera.Target = new Texture(main.PixelWidth, (int)MathF.Min(height, main.PixelHeight));
            carrier.Position = new Vector3(middle, carrier.Position.Y, carrier.Position.Z);
            _canvas.Get<Canvas>()!.Camera = camera;
            camera.Render();
            return camera.Target;
        }
        finally
        {
            carrier.Destroy();
        }
    }

    private void UpdateGame(bool isTaking)
    {
        isTakingScreenshot = isTaking;
        _canvas.SetActive(isTaking);
        GridUtils.UpdateAllTileVisuals();
    }
}
