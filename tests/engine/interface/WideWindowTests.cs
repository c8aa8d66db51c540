using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class WideWindowTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The interface is 1920 units high and as wide as the window, but only 1080 units wide if the window is narrower than 4:3.
    /// </summary>
    [Theory]
    [InlineData(540, 960, CanvasMode.Camera, 1080)]
    [InlineData(1023, 768, CanvasMode.Camera, 1080)]
    [InlineData(1024, 768, CanvasMode.Camera, 2560)]
    [InlineData(1280, 800, CanvasMode.Camera, 3072)]
    [InlineData(1280, 800, CanvasMode.Window, 3072)]
    public void ABoxThatFillsTheWindowReachesTheEdgesOfAWideWindow(int width, int height, CanvasMode mode, float expectedBoxWidth)
    {
        Rendering.SetWindow(width, height);
        Ui.Canvas("interface").With<Canvas>(canvas => canvas.Mode = mode).Children(
            Ui.Box("box").FillWindow().StoreIn(out UiTransform box)).AddToScene();
        _host.RunFrames();
        Assert.Equal(expectedBoxWidth, box.Size.X, 1f);
        Assert.Equal(width >= 1024, Layout.IsWide);
    }

    /// <summary>In this window, aligning the screen to whole pixels moves it almost one pixel to the left of the centre.</summary>
    [Fact]
    public void ABoxThatFillsTheWindowLeavesNoGapAtTheEdges()
    {
        Rendering.SetWindow(1104, 690);
        Ui.Canvas("interface").Children(Ui.Box("box").FillWindow().StoreIn(out UiTransform box)).AddToScene();
        _host.RunFrames();
        var areaOnScreen = box.ToScreen(box.Area);
        Assert.True(areaOnScreen.X < Rendering.Window.X + 0.1f);
        Assert.True(areaOnScreen.Right > Rendering.Window.Right - 0.1f);
    }

    [Fact]
    public void TheInterfaceBelowAnOverlayFollowsTheWindowSizeAtOnce()
    {
        Ui.Canvas("interface").Children(
                Ui.Box("box").FillWindow().Children(
                    Ui.Box("corner").Size(100, 100).TopRight().StoreIn(out SceneObject corner))).AddToScene();
        Overlay.Show(static _ => Ui.Box("advertisement").Fill());
        _host.Run(0.1);
        Rendering.SetWindow(1280, 800);
        var rightEdge = Camera.Main.ScreenToWorld(new Vector2(Rendering.Window.Right, 0)).X;
        Assert.Equal(rightEdge, corner.Position.X, 0.1f);
    }
}
