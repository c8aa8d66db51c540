using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class WideWindowTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>In all windows that are narrower than 4:3, things lie where they lie on the screen alone.</summary>
    [Theory]
    [InlineData(540, 960, CanvasMode.Camera, 1080)]
    [InlineData(1023, 768, CanvasMode.Camera, 1080)]
    [InlineData(1024, 768, CanvasMode.Camera, 2560)]
    [InlineData(1280, 800, CanvasMode.Camera, 3072)]
    [InlineData(1280, 800, CanvasMode.Window, 3072)]
    public void WhatHoldsOnToTheWindowReachesItsEdgesWhereThatIsWide(int width, int height, CanvasMode mode, float expected)
    {
        Drawing.SetWindow(width, height);
        Ui.Canvas("interface").With<Canvas>(canvas => canvas.Mode = mode).Children(
            Ui.Box("whole").FillWindow().StoreIn(out Rectangle whole)).AddToScene();
        _host.RunFrames();
        Assert.Equal(expected, whole.Size.X, 1f);
        Assert.Equal(width >= 1024, Layout.IsWide);
    }

    /// <summary>The screen lies on whole pixels, here almost one to the left of the middle.</summary>
    [Fact]
    public void WhatFillsTheWindowLeavesNoStripAtItsEdges()
    {
        Drawing.SetWindow(1104, 690);
        Ui.Canvas("interface").Children(Ui.Box("whole").FillWindow().StoreIn(out Rectangle whole)).AddToScene();
        _host.RunFrames();
        var shown = whole.ToScreen(whole.Area);
        Assert.True(shown.X < Drawing.Window.X + 0.1f && shown.Right > Drawing.Window.Right - 0.1f);
    }

    [Fact]
    public void WhatACoverHidesIsInItsPlaceAsSoonAsTheWindowChanges()
    {
        Ui.Canvas("interface").Children(
            Ui.Box("whole").FillWindow().Children(Ui.Box("corner").Size(100, 100).TopRight().StoreIn(out SceneObject corner))).AddToScene();
        Overlay.Show(static _ => Ui.Box("advertisement").Fill());
        _host.Run(0.1);
        Drawing.SetWindow(1280, 800);
        Assert.Equal(Camera.Main.ScreenToWorld(new Vector2(Drawing.Window.Right, 0)).X, corner.Position.X, 0.1f);
    }
}
