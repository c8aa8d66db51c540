using System.Numerics;

namespace Nexo;

/// <summary>
/// Looks straight at the scene from its object's place. The main camera shows it in the window; any other one draws into its
/// <see cref="Target"/> when asked to.
/// </summary>
public sealed class Camera : Component
{
    private readonly List<string> _hiddenLayers = [];

    /// <summary>The camera of the window; each scene has one, at (0, 0, -10) until it is moved.</summary>
    public static Camera Main
    {
        get
        {
            var stage = Stage.Current;
            if (!stage.MainCamera.Exists())
            {
                var carrier = SceneObject.Create("Main Camera");
                carrier.LocalPosition = new Vector3(0, 0, -10);
                stage.MainCamera = carrier.Add<Camera>();
            }

            return stage.MainCamera;
        }
    }

    /// <summary>Half the height of the view in world units.</summary>
    public float Size { get; set; } = 9.6f;

    /// <summary>Fills what nothing is drawn on.</summary>
    public Color Background { get; set; } = Color.Parse("#6abcdf");

    /// <summary>Where <see cref="Render"/> draws; none for the screen.</summary>
    public Texture? Target { get; set; }

    public int PixelWidth => Target?.Width ?? Screen.Width;

    public int PixelHeight => Target?.Height ?? Screen.Height;

    private Vector2 Place => new(Object.Position.X, Object.Position.Y);

    private Vector2 Middle => new(PixelWidth / 2f, PixelHeight / 2f);

    /// <summary>Pixels for each world unit.</summary>
    private float Scale => PixelHeight / (2 * Size);

    /// <summary>Leaves out the objects on a layer.</summary>
    public void Hide(string layer)
    {
        if (Shows(layer))
        {
            _hiddenLayers.Add(layer);
        }
    }

    public bool Shows(string layer) => !_hiddenLayers.Contains(layer);

    /// <summary>Takes over all settings and the place of another camera.</summary>
    public void CopyFrom(Camera other)
    {
        Size = other.Size;
        Background = other.Background;
        Target = other.Target;
        _hiddenLayers.Clear();
        _hiddenLayers.AddRange(other._hiddenLayers);
        Object.Position = other.Object.Position;
    }

    /// <summary>The world point that is seen at a screen point.</summary>
    public Vector2 ScreenToWorld(Vector2 point) => ((point - Middle) / Scale) + Place;

    public Vector2 WorldToScreen(Vector2 point) => ((point - Place) * Scale) + Middle;

    /// <summary>Viewport points run from (0, 0) at the lower left to (1, 1) at the upper right.</summary>
    public Vector2 WorldToViewport(Vector2 point) => WorldToScreen(point) / new Vector2(PixelWidth, PixelHeight);

    public Vector2 ViewportToWorld(Vector2 point) => ScreenToWorld(point * new Vector2(PixelWidth, PixelHeight));

    /// <summary>Draws the scene as it is now into the target.</summary>
    public void Render()
    {
        var target = Target ?? throw new InvalidOperationException($"The camera '{Object.Name}' has no target to render into.");
        var list = new DrawList();
        DrawInto(list, new Rect(0, 0, target.Width, target.Height), 1);
        SkiaPainter.Paint(list, target);

        // Pictures are taken now and then; nobody needs all the pixels until the next one.
        foreach (ref readonly var quad in list.Quads)
        {
            quad.Texture.Release();
        }
    }

    /// <summary>Fills a list with what this camera sees, also beside the screen.</summary>
    internal void DrawInto(DrawList list, Rect visible, float pixelScale)
    {
        list.Clear(Matrix3x2.Identity, visible, pixelScale);
        list.Background = Background;
        DrawOnto(list);
    }

    /// <summary>Adds what this camera sees to what a list shows already.</summary>
    internal void DrawOnto(DrawList list)
    {
        list.View = Matrix3x2.CreateTranslation(-Place) * Matrix3x2.CreateScale(Scale) * Matrix3x2.CreateTranslation(Middle);
        list.ViewArea = new Rect(0, 0, PixelWidth, PixelHeight);
        foreach (var renderer in DrawingOrder.Shown)
        {
            if (renderer.IsActive && (_hiddenLayers.Count == 0 || Shows(renderer.Object.Layer)))
            {
                list.Draw(renderer);
            }
        }
    }
}
