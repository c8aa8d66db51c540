using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class UiTransformTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Canvas _canvas = SceneObject.Create("canvas").Add<Canvas>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AUiObjectHasAScenePositionThatFollowsTheCamera()
    {
        // The canvas extends from (-540, -960) to (540, 960). One unit of the scene is 100 units of the canvas.
        var corner = AddElement(_canvas.Object);
        corner.AnchorMin = corner.AnchorMax = Anchor.TopRight;
        corner.AnchoredPosition = new Vector2(-100, -200);
        Assert.Equal((540 - 100) / 100f, corner.Object.Position.X, 4);
        Assert.Equal((960 - 200) / 100f, corner.Object.Position.Y, 4);

        Camera.Main.Object.Position = new Vector3(3, 0, -10);
        _host.RunFrames();
        Assert.Equal(3 + ((540 - 100) / 100f), corner.Object.Position.X, 4);
    }

    [Fact]
    public void SettingTheScenePositionOfAUiObjectUpdatesItsAnchoredPosition()
    {
        var corner = AddElement(_canvas.Object);
        corner.AnchorMin = corner.AnchorMax = Anchor.TopRight;
        corner.Object.Position = Vector3.Zero;

        // The middle of the canvas, seen from its upper-right corner.
        Assert.Equal(-540, corner.AnchoredPosition.X, 2);
        Assert.Equal(-960, corner.AnchoredPosition.Y, 2);
    }

    [Fact]
    public void AnInactiveObjectHasItsPositionAtOnce()
    {
        // The panel is 80 units narrower and 120 units lower than the canvas, which has 1080 x 1920 units.
        _canvas.Object.SetActive(false);
        var panel = AddElement(_canvas.Object);
        panel.Object.SetActive(false);
        panel.AnchorMin = Vector2.Zero;
        panel.AnchorMax = Vector2.One;
        panel.SizeDelta = new Vector2(-80, -120);
        Assert.Equal(new Rect(-500, -900, 1000, 1800), panel.Area);

        // One unit of the scene is 100 units of the canvas.
        var button = AddElement(panel.Object);
        button.AnchorMin = button.AnchorMax = button.Pivot = Anchor.BottomLeft;
        Assert.Equal(-5, button.Object.Position.X, 4);

        panel.SizeDelta = new Vector2(-280, -120);
        Assert.Equal(-4, button.Object.Position.X, 4);

        panel.Size = new Vector2(200, 300);
        Assert.Equal(-1, button.Object.Position.X, 4);
        Assert.Equal(-1.5f, button.Object.Position.Y, 4);
    }

    [Fact]
    public void TryGetLocalPointConvertsScreenPointsUnlessTheScaleIsZero()
    {
        var transform = AddElement(_canvas.Object);
        transform.AnchoredPosition = new Vector2(100, 0);
        transform.Object.LocalScale = new Vector3(2, 2, 1);
        Camera.Main.Object.Position = new Vector3(-2, 0, -10);

        // The centre of the rectangle is at x = 640. At its scale, the 40 pixels to the right of that are 20 units.
        var screenPoint = new Vector2(680, 960);
        Assert.True(transform.TryGetLocalPoint(screenPoint, out var localPoint));
        Assert.Equal(20, localPoint.X, 2);
        Assert.Equal(0, localPoint.Y, 2);

        transform.Object.LocalScale = Vector3.Zero;
        Assert.False(transform.TryGetLocalPoint(screenPoint, out _));
    }

    [Fact]
    public void ACanvasFillsTheViewOfItsCameraAndIsNeverSmallerThanTheReference()
    {
        _canvas.Camera = SceneObject.Create("capture").Add<Camera>();
        _canvas.Camera.HalfHeight = 2;
        _canvas.Camera.Target = new Texture(1080, 960);
        _host.RunFrames();

        // At the width of the reference, 1080, the view would be only 960 units high.
        Assert.Equal(new Vector2(2160, Canvas.ReferenceSize.Y), _canvas.Size);
        Assert.Equal(0.5f, _canvas.ScaleFactor);
    }

    [Fact]
    public void AnOverlayCanvasFillsTheScreenInsteadOfTheViewOfItsCamera()
    {
        _canvas.Camera = SceneObject.Create("capture").Add<Camera>();
        _canvas.Camera.Target = new Texture(1080, 960);
        _canvas.Mode = CanvasMode.Overlay;
        _host.RunFrames();
        Assert.Equal(new Vector2(1080, 1920), _canvas.Size);
        Assert.Equal(540, _canvas.Object.Position.X);
    }

    private static UiTransform AddElement(SceneObject parent) => SceneObject.Create("rectangle", parent).Add<UiTransform>();
}
