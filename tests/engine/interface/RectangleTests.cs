/*
 * Checks how rectangles on a canvas relate to the scene, the camera and the screen. Each test
 * places rectangles under _canvas, changes anchors, sizes or the camera, and compares the results
 * with numbers for a window of 1080 by 1920. Changes to rectangles take effect on the next read,
 * whereas the tests run a frame before they check a canvas that has to follow a changed camera or
 * mode.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class RectangleTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Canvas _canvas = SceneObject.Create("canvas").Add<Canvas>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AUiObjectHasAScenePositionThatFollowsTheCamera()
    {
        var corner = AddRectangle(_canvas.Object);
        corner.AnchorMin = corner.AnchorMax = Anchor.TopRight;
        // The top right corner is at (540, 960) from the centre, so the rectangle is at (440, 760)
        // on the canvas.
        corner.AnchoredPosition = new Vector2(-100, -200);

        // One unit of the scene is 100 units of the canvas.
        Assert.Equal(4.4f, corner.Object.Position.X, 4);
        Assert.Equal(7.6f, corner.Object.Position.Y, 4);

        Camera.Main.Object.Position = new Vector3(3, 0, -10);
        _host.RunFrames();
        Assert.Equal(7.4f, corner.Object.Position.X, 4);

        // This is the centre of the moved camera's view, so the offset from the top right corner
        // is half the canvas in each direction.
        corner.Object.Position = new Vector3(3, 0, 0);
        Assert.Equal(-540, corner.AnchoredPosition.X, 2);
        Assert.Equal(-960, corner.AnchoredPosition.Y, 2);
    }

    [Fact]
    public void AnInactiveObjectHasItsPositionAtOnce()
    {
        _canvas.Object.SetActive(false);
        var panel = AddRectangle(_canvas.Object);
        panel.Object.SetActive(false);
        panel.AnchorMin = Vector2.Zero;
        panel.AnchorMax = Vector2.One;
        panel.SizeDelta = new Vector2(-80, -120);
        var button = AddRectangle(panel.Object);
        button.AnchorMin = button.AnchorMax = button.Pivot = Anchor.BottomLeft;
        // The canvas measures 1080 by 1920, and the stretched panel is 80 and 120 units smaller.
        // The button's pivot is on the panel's lower left corner, at -500 units or -5 in the
        // scene.
        Assert.Equal(new Rect(-500, -900, 1000, 1800), panel.Area);
        Assert.Equal(-5, button.Object.Position.X, 4);

        panel.SizeDelta = new Vector2(-280, -120);
        Assert.Equal(-4, button.Object.Position.X, 4);

        // Unlike SizeDelta, Size is the final size even for stretched anchors, so the corner is at
        // (-100, -150).
        panel.Size = new Vector2(200, 300);
        Assert.Equal(-1, button.Object.Position.X, 4);
        Assert.Equal(-1.5f, button.Object.Position.Y, 4);
    }

    [Fact]
    public void TryGetLocalPointConvertsScreenPointsUnlessTheScaleIsZero()
    {
        var rectangle = AddRectangle(_canvas.Object);
        rectangle.AnchoredPosition = new Vector2(100, 0);
        rectangle.Object.LocalScale = new Vector3(2, 2, 1);
        Camera.Main.Object.Position = new Vector3(-2, 0, -10);

        // The point is 680 - 540 = 140 units right of the centre, thus 40 from the rectangle, or
        // 20 at double scale. The camera's offset must not matter.
        Assert.True(rectangle.TryGetLocalPoint(new Vector2(680, 960), out var point));
        Assert.Equal(20, point.X, 2);
        Assert.Equal(0, point.Y, 2);

        rectangle.Object.LocalScale = Vector3.Zero;
        Assert.False(rectangle.TryGetLocalPoint(new Vector2(680, 960), out _));
    }

    [Fact]
    public void ACanvasFillsTheViewOfItsCameraAndIsNeverSmallerThanTheReference()
    {
        var camera = SceneObject.Create("capture").Add<Camera>();
        camera.HalfHeight = 2;
        camera.Target = new Texture(1080, 960);
        _canvas.Camera = camera;
        _host.RunFrames();
        // The target has half the reference height, so the scale is 0.5 and the width becomes 1080
        // / 0.5 = 2160. The camera's HalfHeight has no influence on this.
        Assert.Equal(new Vector2(2160, 1920), _canvas.Size);
        Assert.Equal(0.5f, _canvas.ScaleFactor);

        _canvas.Mode = CanvasMode.Overlay;
        _host.RunFrames();
        Assert.Equal(new Vector2(1080, 1920), _canvas.Size);
        // An overlay is measured in pixels of the window, so its centre is at 540 instead of at
        // the camera.
        Assert.Equal(540, _canvas.Object.Position.X);
    }

    private static Rectangle AddRectangle(SceneObject parent) => SceneObject.Create("rectangle", parent).Add<Rectangle>();
}
