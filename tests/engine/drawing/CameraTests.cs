/*
 * Covers cameras from coordinate conversion to rendered pixels. The conversion test compares
 * points directly, while the others place white sprites in the scene, render an image and read
 * single pixels. BrokenRenderer throws while drawing, to show that one renderer cannot spoil the
 * result of another.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class CameraTests : IDisposable
{
    /// <summary>
    /// The texture takes four bytes per pixel: 100 x 100 x 4 = 40000. All are 255, which gives
    /// opaque white.
    /// </summary>
    private static readonly Sprite WhiteSprite = new(new Texture(100, 100, [.. Enumerable.Repeat((byte)255, 40000)]));
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void PointsAreConvertedBetweenScreenSceneAndViewport()
    {
        // A unit of the scene has 100 pixels, so the camera shows 10.8 x 19.2 units.
        var camera = Camera.Main;
        camera.Object.LocalPosition = new Vector3(2, 0, -10);

        // The camera is at x = 2, and half of the visible area is 5.4 x 9.6 units, so these are
        // the corners of the screen.
        var lowerLeft = new Vector2(2 - 5.4f, -9.6f);
        var upperRight = new Vector2(2 + 5.4f, 9.6f);
        AssertNear(lowerLeft, camera.ScreenToWorld(Vector2.Zero));
        AssertNear(new Vector2(1080, 1920), camera.WorldToScreen(upperRight));
        AssertNear(new Vector2(0.5f, 0.5f), camera.WorldToViewport(new Vector2(2, 0)));
        AssertNear(upperRight, camera.ViewportToWorld(Vector2.One));
    }

    [Fact]
    public void ASecondCameraRendersItsVisibleLayersIntoItsTarget()
    {
        var background = new Color(0, 0, 1);
        Camera.Main.Background = background;
        Camera.Main.Object.LocalPosition = new Vector3(3, 0, -10);
        AddSprite("farm", x: 3, "Default");
        AddSprite("menu", x: 4, "UI");

        var capture = SceneObject.Create("capture").Add<Camera>();
        // Copying comes first, because the lines below replace some of the copied settings. The
        // assertions rely on the copied background and on the view being centred at x = 3.
        capture.CopyFrom(Camera.Main);
        capture.HideLayer("UI");
        // Half a height of 2 shows 4 units on 200 pixels, which is 50 pixels per unit. The farm is
        // therefore at the centre, (200, 100).
        capture.HalfHeight = 2;
        capture.Target = new Texture(400, 200);
        capture.Render();

        // The menu is one unit to the right of the farm: 50 pixels in the captured image, but 100 on the screen.
        Assert.Equal(Color.White, capture.Target.GetPixel(200, 100));
        Assert.Equal(background, capture.Target.GetPixel(200 + 50, 100));
        Assert.Equal(Color.White, _host.RenderImage().GetPixel(540 + 100, 960));
    }

    [Fact]
    public void AFailingRendererDoesNotAffectOtherRenderers()
    {
        SceneObject.Create("broken").Add<BrokenRenderer>();
        AddSprite("farm", x: 0, "Default");

        Assert.Equal(Color.White, _host.RenderImage().GetPixel(540, 960));
    }

    /// <summary>
    /// Compares by distance, since the conversions work with floats and need not be exact.
    /// </summary>
    private static void AssertNear(Vector2 expected, Vector2 actual) => Assert.InRange(Vector2.Distance(expected, actual), 0, 1e-3f);

    private static void AddSprite(string name, float x, string layer)
    {
        var spriteObject = SceneObject.Create(name);
        spriteObject.Layer = layer;
        spriteObject.LocalPosition = new Vector3(x, 0, 0);
        spriteObject.Add<SpriteRenderer>().Sprite = WhiteSprite;
    }

    private sealed class BrokenRenderer : Renderer
    {
        public override void Draw(DrawList list)
        {
            // The clip is never popped before the exception, so the test also checks that a
            // leftover clip does not cut off the farm.
            list.PushClip(new Rect(0, 0, 1, 1));
            throw new InvalidOperationException("broken");
        }
    }
}
