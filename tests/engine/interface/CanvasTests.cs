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
        var red = CreateBlock(_canvas.Object, Red, 200);
        CreateBlock(red.Object, Blue, 100);

        Assert.Equal([Blue, Red, Color.White], GetColors(540, 600, 700));

        red.Object.SetActive(false);
        Assert.Equal([Color.White, Color.White], GetColors(540, 600));
    }

    [Fact]
    public void AGraphicGroupAppliesItsAlphaTintAndScaleToItsChildren()
    {
        var group = SceneObject.Create("group", _canvas.Object).Add<GraphicGroup>();
        CreateBlock(group.Object, Color.White, 200);
        group.Alpha = 0.5f;
        group.Tint = Red;
        Assert.Equal(0.5f, GetColors(540)[0].R, 2);
        Assert.Equal(0, GetColors(540)[0].G);

        group.Object.Add<Clip>().Object.Get<Rectangle>()!.SizeDelta = new Vector2(200);
        group.VisualScale = new Vector2(2, 1);
        Assert.Equal(0.5f, GetColors(700)[0].R, 2);
    }

    [Fact]
    public void NestedClipsHideEverythingOutsideTheirIntersection()
    {
        var outer = CreateBlock(_canvas.Object, Blue, 400);
        outer.Object.Add<Clip>();
        var inner = CreateBlock(outer.Object, Color.Black, 200);
        inner.Rectangle.AnchoredPosition = new Vector2(150, 0);
        inner.Object.Add<Clip>();
        CreateBlock(inner.Object, Red, 800);
        CreateBlock(_canvas.Object, Color.White, 40).Rectangle.AnchoredPosition = new Vector2(300, 0);

        Assert.Equal([Blue, Red, Red, Color.Black, Color.White], GetColors(580, 600, 730, 770, 840));
    }

    [Fact]
    public void AnImageAppliesItsBordersAspectRatioAndFillAmount()
    {
        var texture = new Texture(30, 30);
        texture.Fill(Red);
        texture.Fill(10, 10, 10, 10, Blue);
        var image = CreateBlock(_canvas.Object, Color.White, 300);
        image.Sprite = new Sprite(texture) { Border = new Vector4(10) };
        Assert.Equal([Red, Blue, Blue, Red], GetColors(395, 430, 650, 685));

        image.FillAmount = 0.5f;
        Assert.Equal([Red, Blue, Blue, Red, Color.Black], GetColors(395, 430, 500, 535, 545));

        image.Sprite = new Sprite(texture);
        Assert.Equal([Red, Blue, Color.Black], GetColors(440, 530, 545));

        image.FillAmount = 1;
        image.KeepsAspectRatio = true;
        image.Rectangle.Size = new Vector2(300, 90);
        Assert.Equal([Color.Black, Red, Blue, Red, Color.Black], GetColors(490, 500, 540, 580, 590));

        image.SetNativeSize();
        Assert.Equal(new Vector2(30, 30), image.Rectangle.Size);
    }

    [Fact]
    public void AnOverlayCanvasIgnoresTheCamera()
    {
        CreateBlock(_canvas.Object, Red, 100);
        _canvas.Mode = CanvasMode.Overlay;
        Camera.Main.Object.Position = new Vector3(50, 20, -10);
        Camera.Main.HalfHeight = 3;
        Assert.Equal([Red, Color.Black], GetColors(580, 600));
    }

    [Fact]
    public void AWindowCanvasFillsTheWindowAndReceivesTouchesBesideTheScreen()
    {
        var clicks = 0;
        var block = CreateBlock(_canvas.Object, Red, 200);
        block.Rectangle.AnchoredPosition = new Vector2(-800, 0);
        block.Object.Add<Button>().Clicked += () => clicks++;
        _canvas.Mode = CanvasMode.Window;
        Drawing.SetWindow(1200, 960);
        _host.RunFrames();
        Assert.Equal(new Vector2(1920, 1536), _canvas.Size);
        Assert.Equal(Red, _host.RenderImage(1200, 960).GetPixel(100, 480));
        Drawing.SetWindow(1200, 960);
        _host.Tap(block.Object);
        Assert.Equal(1, clicks);

        Drawing.SetWindow(540, 960);
        _host.RunFrames();
        Assert.Equal(new Vector2(1080, 1920), _canvas.Size);
    }

    [Fact]
    public void RenderingAnImageDoesNotChangeTheWindow()
    {
        Drawing.SetWindow(1280, 800);
        var window = Drawing.Window;
        var scale = Drawing.Frame.PixelScale;
        _host.RenderImage(540, 960);
        Assert.Equal(window, Drawing.Window);
        Assert.Equal(scale, Drawing.Frame.PixelScale);
    }

    [Fact]
    public void ACapturedImageShowsItsOwnCanvasButNotTheInterface()
    {
        CreateBlock(_canvas.Object, Red, 2000);
        var capture = SceneObject.Create("capture").Add<Camera>();
        capture.CopyFrom(Camera.Main);
        capture.HideLayer(Canvas.Layer);
        capture.Target = new Texture(540, 270);
        capture.Object.Position = new Vector3(30, 0, -10);

        var captureCanvas = SceneObject.Create("capture canvas").Add<Canvas>();
        captureCanvas.Object.Layer = "Default";
        CreateBlock(captureCanvas.Object, Blue, 300);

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
        image.Rectangle.SizeDelta = new Vector2(size);
        return image;
    }

    /// <summary>Returns the colours of these pixels in the middle row of the screen.</summary>
    private Color[] GetColors(params int[] xs)
    {
        _host.RunFrames();
        var image = _host.RenderImage();
        return [.. xs.Select(x => image.GetPixel(x, 960))];
    }
}
