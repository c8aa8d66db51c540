using System.Numerics;

namespace Nexo;

/// <summary>Where a canvas lives.</summary>
public enum CanvasMode
{
    /// <summary>In the world, filling the view of a camera and moving with it.</summary>
    Camera,

    /// <summary>On the screen itself; a unit of the world is a unit of the screen there.</summary>
    Overlay,

    /// <summary>On the whole window and in its shape, be it upright or wide, also beside the view of the game.</summary>
    Window,
}

/// <summary>
/// The root of an interface. It fills the view of its camera and draws the graphics below it in hierarchy order, in units of a
/// portrait screen of 1080 by 1920. On the whole window, which it may fill as well, they are the same where that is high or wide; in between
/// they are those of the same screen on its side.
/// </summary>
public sealed class Canvas : Renderer
{
    public const string Layer = "UI";
    public static readonly Vector2 Reference = new(1080, 1920);
    private static readonly Vector2 WideReference = new(Reference.Y, Reference.X);
    private readonly List<Entry> _entries = [];
    private int _version = -1;

    public Canvas() => SortingLayer = SortingLayers.Interface;

    public CanvasMode Mode { get; set; }

    /// <summary>The camera whose view the canvas fills; the main camera when there is none.</summary>
    public Camera? Camera { get; set; }

    /// <summary>Belongs to the phone and only lies over the game, which does not find it when it asks what is seen of its own.</summary>
    public bool IsForeign { get; set; }

    /// <summary>Pixels of the view for each unit of the canvas.</summary>
    public float ScaleFactor { get; private set; } = 1;

    public Vector2 Size => Rectangle.Size;

    /// <summary>What a wide window shows beyond the left and the right edge of the canvas, in its units; nothing where it fills the window.</summary>
    public float Beside => Mode == CanvasMode.Window ? 0 : Layout.Beside;

    public Rectangle Rectangle => Object.Rectangle!;

    /// <summary>All active canvases.</summary>
    internal static List<Canvas> Active => Stage.Current.Canvases;

    /// <summary>The camera through which this canvas is seen; none when it lies on the screen.</summary>
    internal Camera? SeenBy => Mode != CanvasMode.Camera ? null : Camera.Exists() ? Camera : Camera.Main;

    public override void Draw(DrawList list)
    {
        Follow();
        Collect();
        if (Mode == CanvasMode.Window)
        {
            list.LeaveView();
        }

        var fromWorld = Mode != CanvasMode.Camera && Matrix3x2.Invert(list.View, out var screen) ? screen : Matrix3x2.Identity;
        Clip? clip = null;
        foreach (var entry in _entries)
        {
            if (entry.Clip != clip)
            {
                SwitchClip(list, clip, entry.Clip, fromWorld * list.View);
                clip = entry.Clip;
            }

            var tint = GraphicGroup.TintOf(entry.Group);
            if (tint.A > 0)
            {
                entry.Graphic.Draw(list, GraphicGroup.Seen(entry.Graphic.Object.World, entry.Group) * fromWorld, tint);
            }
        }

        SwitchClip(list, clip, null, default);
        if (FocusFrame.IsOn(this))
        {
            DrawFocus(list, fromWorld);
        }
    }

    internal override void OnAttached()
    {
        var rectangle = Object.GetOrAdd<Rectangle>();
        rectangle.FitsWidth = rectangle.FitsHeight = false;
        Object.Layer = Layer;
        Follow();
    }

    /// <summary>Moves to where the camera looks now, and takes the size of its view.</summary>
    internal void Follow()
    {
        var camera = SeenBy;
        var area = Mode == CanvasMode.Window
            ? Drawing.Window
            : new Rect(0, 0, camera?.PixelWidth ?? Screen.Width, camera?.PixelHeight ?? Screen.Height);
        var pixels = new Vector2(area.Width, area.Height);
        var reference = Mode == CanvasMode.Window && pixels.X > pixels.Y && !Layout.IsWide ? WideReference : Reference;
        ScaleFactor = MathF.Min(pixels.X / reference.X, pixels.Y / reference.Y);
        Rectangle.SizeDelta = pixels / ScaleFactor;
        var place = camera?.ScreenToWorld(area.Center) ?? area.Center;
        var scale = camera == null ? ScaleFactor : 2 * camera.Size / Rectangle.SizeDelta.Y;
        Object.LocalScale = new Vector3(scale, scale, 1);
        Object.Position = new Vector3(place, Object.Position.Z);
    }

    /// <summary>
    /// Adds the touchable graphics at a screen point, topmost first, until there are enough. What can be pressed is touched as a
    /// whole, whichever of its parts is hit.
    /// </summary>
    internal void Find(Vector2 screenPoint, List<Graphic> found, int enough)
    {
        Follow();
        Collect();
        var point = SeenBy?.ScreenToWorld(screenPoint) ?? screenPoint;
        for (var i = _entries.Count - 1; i >= 0 && found.Count < enough; i--)
        {
            var (graphic, group, clip) = _entries[i];
            var isTouchable = graphic is { IsTouchable: true, IsActive: true } && GraphicGroup.LetsTouch(group);
            if (isTouchable && ((Contains(graphic, point) && Clip.Shows(clip, point)) || IsVeiled(graphic, screenPoint)))
            {
                var whole = WholeOf(graphic);
                if (!found.Contains(whole))
                {
                    found.Add(whole);
                }
            }
        }
    }

    /// <summary>Whether a graphic lies over a point beside the screen.</summary>
    private static bool IsVeiled(Graphic graphic, Vector2 point) =>
        graphic is Image { Spill: > 0 } && !new Rect(0, 0, Screen.Width, Screen.Height).Contains(point);

    protected override void OnEnabled() => Active.Add(this);

    protected override void OnDisabled() => Active.Remove(this);

    /// <summary>Draws the frame around what has the focus over everything else, but within the list that it lies in.</summary>
    private void DrawFocus(DrawList list, in Matrix3x2 fromWorld)
    {
        var framed = FocusFrame.Part;
        foreach (var entry in _entries)
        {
            if (entry.Graphic.Rectangle == framed)
            {
                list.PushClip(entry.Clip == null ? list.Clips[0] : FocusFrame.Around(entry.Clip.SeenArea(fromWorld * list.View)));
                FocusFrame.Draw(list, GraphicGroup.Seen(framed.Object.World, entry.Group) * fromWorld);
                list.PopClip();
            }
        }
    }

    private static Graphic WholeOf(Graphic part)
    {
        var receiver = EventSystem.Receiver<IPointerHandler>(part.Object);
        return receiver?.Get<Pressable>() == null ? part : receiver.Rectangle?.Graphic ?? part;
    }

    private static bool Contains(Graphic graphic, Vector2 worldPoint) =>
        Matrix3x2.Invert(graphic.Object.World, out var inverse) && graphic.Rectangle.Area.Contains(Vector2.Transform(worldPoint, inverse));

    private static void SwitchClip(DrawList list, Clip? from, Clip? to, in Matrix3x2 toScreen)
    {
        if (from != null)
        {
            list.PopClip();
        }

        if (to != null)
        {
            list.PushClip(to.SeenArea(toScreen));
        }
    }

    private void Collect()
    {
        if (_version != Scene.Version)
        {
            _version = Scene.Version;
            _entries.Clear();
            Collect(Object, null, null);
        }
    }

    private void Collect(SceneObject from, GraphicGroup? group, Clip? clip)
    {
        var components = from.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is GraphicGroup { IsActive: true } inner)
            {
                inner.Outer = group;
                group = inner;
            }
        }

        if (from.Rectangle?.Graphic is { IsActive: true } graphic)
        {
            _entries.Add(new Entry(graphic, group, clip));
        }

        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Clip { IsActive: true } inner)
            {
                (inner.Outer, inner.Group) = (clip, group);
                clip = inner;
            }
        }

        for (var i = 0; i < from.ChildCount; i++)
        {
            var child = from.Child(i);
            if (child.ActiveInHierarchy && child.IsAlive && !child.TryGet<Canvas>(out _))
            {
                Collect(child, group, clip);
            }
        }
    }

    private readonly record struct Entry(Graphic Graphic, GraphicGroup? Group, Clip? Clip);
}
