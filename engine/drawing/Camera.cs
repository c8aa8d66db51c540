using System.Numerics;

namespace Nexo;

/// <summary>Shows the scene from the position of its object.</summary>
/// <remarks>
/// The main camera draws into the window. Other cameras draw into their <see cref="Target"/> when <see cref="Render"/> is called.
/// </remarks>
public sealed class Camera : Component
{
    private readonly List<string> _hiddenLayers = [];

    /// <summary>The camera that draws into the window. Each scene has one main camera, which starts at (0, 0, -10).</summary>
    public static Camera Main
    {
        get
        {
            var stage = Stage.Current;
            if (!stage.MainCamera.Exists())
            {
                var cameraObject = SceneObject.Create("Main Camera");
                cameraObject.LocalPosition = new Vector3(0, 0, -10);
                stage.MainCamera = cameraObject.Add<Camera>();
            }

            return stage.MainCamera;
        }
    }

    /// <summary>Half the height of the visible area, in world units.</summary>
    public float HalfHeight { get; set; } = 9.6f;

    /// <summary>The colour of areas that no object covers.</summary>
    public Color Background { get; set; } = Color.Parse("#6abcdf");

    /// <summary>The texture that <see cref="Render"/> draws into, or null for the screen.</summary>
    public Texture? Target { get; set; }

    public int PixelWidth => Target?.Width ?? Screen.Width;

    public int PixelHeight => Target?.Height ?? Screen.Height;

    private Vector2 ViewCenter => new(Object.Position.X, Object.Position.Y);

    private Vector2 ScreenCenter => new(PixelWidth / 2f, PixelHeight / 2f);

    /// <summary>The number of pixels per world unit.</summary>
    private float Scale => PixelHeight / (2 * HalfHeight);

    /// <summary>Hides all objects on a layer from this camera.</summary>
    public void HideLayer(string layer)
    {
        if (IsLayerVisible(layer))
        {
            _hiddenLayers.Add(layer);
        }
    }

    public bool IsLayerVisible(string layer) => !_hiddenLayers.Contains(layer);

    /// <summary>Copies all settings and the position of another camera.</summary>
    public void CopyFrom(Camera source)
    {
        HalfHeight = source.HalfHeight;
        Background = source.Background;
        Target = source.Target;
        _hiddenLayers.Clear();
        _hiddenLayers.AddRange(source._hiddenLayers);
        Object.Position = source.Object.Position;
    }

    /// <summary>Converts screen coordinates to world coordinates.</summary>
    public Vector2 ScreenToWorld(Vector2 point) => ((point - ScreenCenter) / Scale) + ViewCenter;

    public Vector2 WorldToScreen(Vector2 point) => ((point - ViewCenter) * Scale) + ScreenCenter;

    /// <summary>
    /// Converts world coordinates to viewport coordinates, which range from (0, 0) at the lower left to (1, 1) at the upper right.
    /// </summary>
    public Vector2 WorldToViewport(Vector2 point) => WorldToScreen(point) / new Vector2(PixelWidth, PixelHeight);

    public Vector2 ViewportToWorld(Vector2 point) => ScreenToWorld(point * new Vector2(PixelWidth, PixelHeight));

    /// <summary>Draws the current scene into <see cref="Target"/>.</summary>
    public void Render()
    {
        var target = Target
            ?? throw new InvalidOperationException($"Cannot render the camera '{Object.Name}' because it has no target texture.");
        var drawList = new DrawList();
        Draw(drawList, new Rect(0, 0, target.Width, target.Height), pixelScale: 1);
        SkiaPainter.Paint(drawList, target);

        // Images are rendered so rarely that keeping the pixels of the textures in memory is not worthwhile.
        foreach (ref readonly var quad in drawList.Quads)
        {
            quad.Texture.ReleasePixels();
        }
    }

    /// <summary>Clears a draw list and adds everything that this camera sees, including the parts outside the game area.</summary>
    internal void Draw(DrawList list, Rect window, float pixelScale)
    {
        list.Reset(Matrix3x2.Identity, window, pixelScale);
        list.Background = Background;
        DrawWithoutClearing(list);
    }

    /// <summary>Adds everything that this camera sees to a draw list, on top of the list's current content.</summary>
    internal void DrawWithoutClearing(DrawList list)
    {
        list.View = Matrix3x2.CreateTranslation(-ViewCenter) * Matrix3x2.CreateScale(Scale) * Matrix3x2.CreateTranslation(ScreenCenter);
        list.ViewArea = new Rect(0, 0, PixelWidth, PixelHeight);
        foreach (var renderer in DrawingOrder.ActiveRenderers)
        {
            if (renderer.IsActive && (_hiddenLayers.Count == 0 || IsLayerVisible(renderer.Object.Layer)))
            {
                list.Draw(renderer);
            }
        }
    }
}
