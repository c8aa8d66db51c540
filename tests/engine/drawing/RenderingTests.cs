using System.Numerics;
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
        var first = CreateBlock(Red, default);
        var second = CreateBlock(Blue, default);
        Assert.Equal(Blue, GetColorAt(0, 0));

        first.Object.MoveToLast();
        Assert.Equal(Red, GetColorAt(0, 0));

        second.SortingOrder = 1;
        Assert.Equal(Blue, GetColorAt(0, 0));

        first.SortingLayer = SortingLayers.Foreground;
        Assert.Equal(Red, GetColorAt(0, 0));

        first.Enabled = false;
        Assert.Equal(Blue, GetColorAt(0, 0));

        second.Object.SetActive(false);
        Assert.Equal(Color.Black, GetColorAt(0, 0));
    }

    [Fact]
    public void AWideWindowShowsMoreOfTheSceneAndItsBackground()
    {
        Camera.Main.Background = Color.Black;
        var water = CreateBlock(Blue, new Vector2(20, 0));
        water.SortingLayer = SortingLayers.Background;
        water.Object.LocalScale = new Vector3(200, 200, 1);
        water.SortingOrder = 100;
        var island = CreateBlock(Red, default);
        island.Object.LocalScale = new Vector3(200, 4, 1);

        var image = _host.RenderImage(1920, 960);

        Assert.Equal(Red, image.GetPixel(960, 480));
        Assert.Equal(Blue, image.GetPixel(960, 100));
        Assert.Equal(Red, image.GetPixel(1900, 480));
        Assert.Equal(Blue, image.GetPixel(1900, 100));
    }

    [Theory]
    [InlineData(1920, 960, 100, 480)]
    [InlineData(540, 1920, 270, 100)]
    public void ABoxThatCoversTheWindowDimsEveryPixelOnce(int width, int height, int besideX, int besideY)
    {
        Camera.Main.Background = Red;
        var dimming = new BoxStyle("") { Color = Color.Black.WithAlpha(0.6f), CoversWindow = true };
        Ui.Canvas("interface").Children(Ui.Box("dimming", dimming).Fill()).AddToScene();

        var image = _host.RenderImage(width, height);

        Assert.Equal(0.4f, image.GetPixel(width / 2, height / 2).R, 0.01);
        Assert.Equal(0.4f, image.GetPixel(besideX, besideY).R, 0.01);
    }

    [Fact]
    public void ADriftingPatternCoversAWideWindowAfterAnHour()
    {
        var water = SceneObject.Create("water");
        water.Add(new DriftingPattern { Sprite = new Sprite(new Texture(80, 10)) });
        _host.FrameDuration = 0.3;
        _host.Run(3600);
        Drawing.SetWindow(new Rect(-5000, 0, 11080, Screen.Height), 1);

        var columns = Drawing.Frame.Quads.ToArray().Select(quad => quad.LowerLeft.X).Order().ToArray();

        Assert.All(columns.Zip(columns.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, 0, 400));
        Assert.InRange(columns[0], -5200, -4600);
        Assert.InRange(columns[^1], 5600, 6100);
    }

    [Fact]
    public void AStretchedSpriteKeepsItsBorders()
    {
        var framed = new Texture(30, 30);
        framed.Fill(Red);
        framed.Fill(10, 10, 10, 10, Blue);
        var panel = SceneObject.Create("panel").Add<SpriteRenderer>();
        panel.Sprite = new Sprite(framed) { Border = new Vector4(10) };
        panel.Size = new Vector2(4, 2);

        Assert.Equal(Red, GetColorAt(-1.95f, 0));
        Assert.Equal(Red, GetColorAt(0, 0.95f));
        Assert.Equal(Blue, GetColorAt(-1.65f, 0.78f));
        Assert.Equal(Blue, GetColorAt(1.65f, -0.78f));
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
