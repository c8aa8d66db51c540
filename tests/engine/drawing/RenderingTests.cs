using System.Numerics;
using System.Runtime.CompilerServices;
using Xunit;

namespace Nexo.Tests;

public sealed class RenderingTests : IDisposable
{
    private static readonly Color Red = new(1, 0, 0);
    private static readonly Color Blue = new(0, 0, 1);
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void RenderersAreDrawnByLayerThenOrderThenHierarchy()
    {
        Camera.Main.Background = Color.Black;
        var red = CreateBlock(Red, Vector2.Zero);
        var blue = CreateBlock(Blue, Vector2.Zero);
        Assert.Equal(Blue, GetColorAt(0, 0));

        red.Object.MakeLastSibling();
        Assert.Equal(Red, GetColorAt(0, 0));

        blue.SortingOrder = 1;
        Assert.Equal(Blue, GetColorAt(0, 0));

        red.SortingLayer = SortingLayers.Foreground;
        Assert.Equal(Red, GetColorAt(0, 0));

        red.Enabled = false;
        Assert.Equal(Blue, GetColorAt(0, 0));

        blue.Object.SetActive(false);
        Assert.Equal(Color.Black, GetColorAt(0, 0));
    }

    [Fact]
    public void AFrameWithoutChangesAllocatesNoMemory()
    {
        CreateBlock(Red, Vector2.Zero);
        Ui.Canvas("interface").Children(Ui.Text("gold", TextStyle.Plain)).AddToScene();
        DrawFrame();

        Assert.Equal(0, AllocatedMemory.Measure(DrawFrame));

        void DrawFrame()
        {
            _host.RunFrames();
            _ = Rendering.DrawList;
        }
    }

    [Fact]
    public void AWideWindowShowsMoreOfTheSceneAndItsBackground()
    {
        Camera.Main.Background = Color.Black;
        var water = CreateBlock(Blue, new Vector2(20, 0));
        water.SortingLayer = SortingLayers.Background;
        water.Object.LocalScale = new Vector3(200, 200, 1);
        water.SortingOrder = 100;
        var island = CreateBlock(Red, Vector2.Zero);
        island.Object.LocalScale = new Vector3(200, 4, 1);

        var image = _host.RenderImage(1920, 960);

        // The island is a horizontal strip across the whole window. Without the wide window, the scene would end at x = 1230.
        Assert.Equal(Red, image.GetPixel(960, 480));
        Assert.Equal(Blue, image.GetPixel(960, 100));
        Assert.Equal(Red, image.GetPixel(1900, 480));
        Assert.Equal(Blue, image.GetPixel(1900, 100));
    }

    /// <param name="outerX">With <paramref name="outerY"/>, a point in the window that is outside the screen.</param>
    [Theory]
    [InlineData(1920, 960, 100, 480)]
    [InlineData(540, 1920, 270, 100)]
    public void ABoxThatCoversTheWindowDimsEveryPixelOnce(int width, int height, int outerX, int outerY)
    {
        Camera.Main.Background = Red;
        var dimming = new BoxStyle("") { Color = Color.Black.WithAlpha(0.6f), CoversWindow = true };
        Ui.Canvas("interface").Children(Ui.Box("dimming", dimming).Fill()).AddToScene();

        var image = _host.RenderImage(width, height);

        Assert.Equal(0.4f, image.GetPixel(width / 2, height / 2).R, 0.01);
        Assert.Equal(0.4f, image.GetPixel(outerX, outerY).R, 0.01);
    }

    [Fact]
    public void ADriftingPatternCoversAWideWindowAfterAnHour()
    {
        var water = SceneObject.Create("water");
        water.Add(new DriftingPattern { Sprite = new Sprite(new Texture(80, 10)) });
        _host.FrameDuration = 0.3;
        _host.Run(3600);
        const int SideWidth = 5000;
        Rendering.SetWindow(new Rect(-SideWidth, 0, Screen.Width + (2 * SideWidth), Screen.Height), 1);

        var leftEdges = Rendering.DrawList.Quads.ToArray().Select(static quad => quad.LowerLeft.X).Order().ToArray();

        // The pattern repeats every 360 pixels or less, from one edge of the window to the other.
        const int MaxDistance = 400;
        Assert.All(leftEdges.Zip(leftEdges.Skip(1)), static pair => Assert.InRange(pair.Second - pair.First, 0, MaxDistance));

        // The first and the last copy of the sprite are close to the edges of the window.
        Assert.InRange(leftEdges[0], -SideWidth - 200, -SideWidth + MaxDistance);
        Assert.InRange(leftEdges[^1], Screen.Width + SideWidth - 480, Screen.Width + SideWidth + 20);
    }

    [Fact]
    public void AStretchedSpriteKeepsItsBorders()
    {
        var framedTexture = new Texture(30, 30);
        framedTexture.Fill(Red);
        framedTexture.Fill(10, 10, 10, 10, Blue);
        var panel = SceneObject.Create("panel").Add<SpriteRenderer>();
        panel.Sprite = new Sprite(framedTexture) { Border = new Vector4(10) };
        panel.Size = new Vector2(4, 2);

        // The panel extends from (-2, -1) to (2, 1). Its red border is still ten pixels wide, which is 0.1 units. Without borders, it would
        // be stretched to 1.3 units.
        Assert.Equal(Red, GetColorAt(-1.95f, 0));
        Assert.Equal(Red, GetColorAt(0, 0.95f));
        Assert.Equal(Blue, GetColorAt(-1.65f, 0.78f));
        Assert.Equal(Blue, GetColorAt(1.65f, -0.78f));
    }

    [Fact]
    public void AnImageIsReleasedWhenItIsNoLongerDrawn()
    {
        var texture = DrawOnce();
        _host.RunFrames();
        _ = Rendering.DrawList;
        GC.Collect();
        Assert.False(texture.IsAlive);

        // The JIT compiler may keep references until the end of a method, so the image has a method of its own.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference DrawOnce()
        {
            var photo = SceneObject.Create("photo").Add<SpriteRenderer>();
            photo.Sprite = new Sprite(new Texture(10, 10));
            Assert.Equal(1, Rendering.DrawList.Quads.Length);
            photo.Object.Destroy();
            return new WeakReference(photo.Sprite.Texture);
        }
    }

    private static BlockRenderer CreateBlock(Color color, Vector2 position)
    {
        var block = SceneObject.Create("block").Add(new BlockRenderer(color));
        block.Object.LocalPosition = new Vector3(position, 0);
        return block;
    }

    /// <summary>Returns the colour that is drawn at a point of the scene.</summary>
    private Color GetColorAt(float x, float y)
    {
        var point = Camera.Main.WorldToScreen(new Vector2(x, y));
        return _host.RenderImage().GetPixel((int)point.X, (int)point.Y);
    }

    private sealed class BlockRenderer(Color color) : Renderer
    {
        private static readonly Texture White = new(1, 1, [255, 255, 255, 255]);

        public override void Draw(DrawList list) =>
            list.Add(White, new Rect(0, 0, 1, 1), new Rect(-0.5f, -0.5f, 1, 1), Object.WorldMatrix, color);
    }
}
