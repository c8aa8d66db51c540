using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class CanvasTests : IDisposable
{
    private static readonly Color Red = new(1, 0, 0);
    private static readonly Color Blue = new(0, 0, 1);
    private readonly HeadlessHost _host = new();
    private readonly Canvas _canvas = SceneObject.Create("canvas").Add<Canvas>();

    public CanvasTests() => Camera.Main.Background = Color.Black;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void GraphicsAreDrawnInHierarchyOrderAboveTheScene()
    {
        Camera.Main.Object.Position = new Vector3(4, 0, -10);
        var world = SceneObject.Create("world").Add<SpriteRenderer>();
        world.Sprite = Image.WhiteSprite;
        world.Size = new Vector2(100, 100);
        world.SortingLayer = SortingLayers.Foreground;
        var redBlock = CreateBlock(_canvas.Object, Red, size: 200);
        CreateBlock(redBlock.Object, Blue, size: 100);

        // The blue block ends 50 pixels to the right of the centre, and the red one 100 pixels.
        Assert.Equal([Blue, Red, Color.White], GetColorsRightOfCenter(0, 60, 160));

        redBlock.Object.SetActive(false);
        Assert.Equal([Color.White, Color.White], GetColorsRightOfCenter(0, 60));
    }

    [Fact]
    public void AGraphicGroupAppliesItsAlphaTintAndScaleToItsChildren()
    {
        var group = SceneObject.Create("group", _canvas.Object).Add<GraphicGroup>();
        CreateBlock(group.Object, Color.White, size: 200);
        group.Alpha = 0.5f;
        group.Tint = Red;
        var color = GetColorsRightOfCenter(0)[0];
        Assert.Equal(0.5f, color.R, 2);
        Assert.Equal(0, color.G);

        // A clip is scaled together with the graphics that it clips.
        group.Object.Add<ClipArea>().Object.Get<UiTransform>()!.SizeDelta = new Vector2(200);
        group.VisualScale = new Vector2(2, 1);
        Assert.Equal(0.5f, GetColorsRightOfCenter(160)[0].R, 2);
    }

    [Fact]
    public void NestedClipsHideEverythingOutsideTheirIntersection()
    {
        var outer = CreateBlock(_canvas.Object, Blue, size: 400);
        outer.Object.Add<ClipArea>();
        var inner = CreateBlock(outer.Object, Color.Black, size: 200);
        inner.UiTransform.AnchoredPosition = new Vector2(150, 0);
        inner.Object.Add<ClipArea>();
        CreateBlock(inner.Object, Red, size: 800);
        CreateBlock(_canvas.Object, Color.White, size: 40).UiTransform.AnchoredPosition = new Vector2(300, 0);

        // Red is visible from 50, where the inner clip begins, to 200, where the outer one ends.
        Assert.Equal([Blue, Red, Red, Color.Black, Color.White], GetColorsRightOfCenter(40, 60, 190, 230, 300));
    }

    [Fact]
    public void AStretchedImageKeepsItsBorders()
    {
        CreateFramedImage(borderWidth: 10);

        // The frame is still ten pixels wide. Without borders, it would be stretched to 100 pixels.
        Assert.Equal([Red, Blue, Blue, Red], GetColorsRightOfCenter(-145, -110, 110, 145));
    }

    [Fact]
    public void AHalfFilledImageWithBordersIsNarrowerButComplete()
    {
        CreateFramedImage(borderWidth: 10).FillAmount = 0.5f;

        // The image ends at the centre, with the right side of its frame.
        Assert.Equal([Red, Blue, Blue, Red, Color.Black], GetColorsRightOfCenter(-145, -110, -40, -5, 5));
    }

    [Fact]
    public void AHalfFilledImageWithoutBordersIsCutOff()
    {
        CreateFramedImage(borderWidth: 0).FillAmount = 0.5f;

        // The image ends at the centre, in the middle of its blue area.
        Assert.Equal([Red, Blue, Color.Black], GetColorsRightOfCenter(-100, -10, 5));
    }

    [Fact]
    public void AnImageCanKeepItsAspectRatio()
    {
        var image = CreateFramedImage(borderWidth: 0);
        image.KeepsAspectRatio = true;
        image.UiTransform.Size = new Vector2(300, 90);

        // The texture is a square, so the image is drawn with a size of 90 x 90.
        Assert.Equal([Color.Black, Red, Blue, Red, Color.Black], GetColorsRightOfCenter(-50, -40, 0, 40, 50));
    }

    [Fact]
    public void SetNativeSizeGivesAnImageTheSizeOfItsTexture()
    {
        var image = CreateFramedImage(borderWidth: 0);
        image.SetNativeSize();
        Assert.Equal(new Vector2(30, 30), image.UiTransform.Size);
    }

    [Fact]
    public void AnOverlayCanvasIgnoresTheCamera()
    {
        CreateBlock(_canvas.Object, Red, size: 100);
        _canvas.Mode = CanvasMode.Overlay;
        Camera.Main.Object.Position = new Vector3(50, 20, -10);
        Camera.Main.HalfHeight = 3;
        Assert.Equal([Red, Color.Black], GetColorsRightOfCenter(40, 60));
    }

    [Fact]
    public void AWindowCanvasFillsTheWindowAndReceivesTouchesBesideTheScreen()
    {
        var clickCount = 0;
        var block = CreateBlock(_canvas.Object, Red, size: 200);
        block.UiTransform.AnchoredPosition = new Vector2(-800, 0);
        block.Object.Add<Button>().Clicked += () => clickCount++;
        _canvas.Mode = CanvasMode.Window;
        Rendering.SetWindow(1200, 960);
        _host.RunFrames();

        // A window that is wider than high has a width of at least 1920 units.
        Assert.Equal(new Vector2(1920, 1920 * 960 / 1200), _canvas.Size);

        // The block is 800 units or 500 pixels to the left of the centre.
        Assert.Equal(Red, _host.RenderImage(1200, 960).GetPixel(600 - 500, 480));
        _host.Tap(block.Object);
        Assert.Equal(1, clickCount);

        Rendering.SetWindow(540, 960);
        _host.RunFrames();
        Assert.Equal(new Vector2(1080, 1920), _canvas.Size);
    }

    [Fact]
    public void RenderingAnImageDoesNotChangeTheWindow()
    {
        Rendering.SetWindow(1280, 800);
        var window = Rendering.Window;
        var scale = Rendering.DrawList.PixelScale;
        _host.RenderImage(540, 960);
        Assert.Equal(window, Rendering.Window);
        Assert.Equal(scale, Rendering.DrawList.PixelScale);
    }

    [Fact]
    public void ACapturedImageShowsItsOwnCanvasButNotTheInterface()
    {
        CreateBlock(_canvas.Object, Red, size: 2000);
        var capture = SceneObject.Create("capture").Add<Camera>();
        capture.CopyFrom(Camera.Main);
        capture.HideLayer(Canvas.Layer);
        capture.Target = new Texture(540, 270);
        capture.Object.Position = new Vector3(30, 0, -10);

        var captureCanvas = SceneObject.Create("capture canvas").Add<Canvas>();
        captureCanvas.Object.Layer = "Default";
        CreateBlock(captureCanvas.Object, Blue, size: 300);

        // The camera may be assigned while the canvas is in a mode that does not use it.
        captureCanvas.Mode = CanvasMode.Overlay;
        captureCanvas.Camera = capture;
        captureCanvas.Mode = CanvasMode.Camera;
        capture.Render();

        // The block covers only the middle of the image.
        Assert.Equal(Blue, capture.Target.GetPixel(270, 135));
        Assert.Equal(Color.Black, capture.Target.GetPixel(500, 135));
    }

    private static Image CreateBlock(SceneObject parent, Color color, float size)
    {
        var image = SceneObject.Create("block", parent).Add<Image>();
        image.Sprite = Image.WhiteSprite;
        image.Color = color;
        image.UiTransform.SizeDelta = new Vector2(size);
        return image;
    }

    /// <summary>Creates an image of 300 by 300 units whose texture has a red frame around a blue centre, each ten pixels wide.</summary>
    /// <param name="borderWidth">The width of the borders that are not stretched, in pixels of the texture.</param>
    private Image CreateFramedImage(float borderWidth)
    {
        var texture = new Texture(30, 30);
        texture.Fill(Red);
        texture.Fill(10, 10, 10, 10, Blue);
        var image = CreateBlock(_canvas.Object, Color.White, size: 300);
        image.Sprite = new Sprite(texture) { Border = new Vector4(borderWidth) };
        return image;
    }

    /// <summary>Returns the colours at the given distances to the right of the screen's centre, in pixels.</summary>
    private Color[] GetColorsRightOfCenter(params int[] distances)
    {
        _host.RunFrames();
        var image = _host.RenderImage();
        return [.. distances.Select(distance => image.GetPixel(540 + distance, 960))];
    }
}
