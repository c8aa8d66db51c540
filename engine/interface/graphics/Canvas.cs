using System.Numerics;

namespace Nexo;

/// <summary>Where a canvas is displayed.</summary>
public enum CanvasMode
{
    /// <summary>The canvas is part of the world. It fills the view of a camera and moves with the camera.</summary>
    Camera,

    /// <summary>The canvas covers the game area and needs no camera. World units are screen units.</summary>
    Overlay,

    /// <summary>The canvas covers the whole window, including the margins around the game area.</summary>
    Window,
}

/// <summary>The root of a user interface. Fills the view of its camera, and draws all graphics inside it in hierarchy order.</summary>
/// <remarks>
/// The units are those of a portrait screen of 1080 by 1920. A canvas in <see cref="CanvasMode.Window"/> mode uses the units of a landscape
/// screen of 1920 by 1080 if the window is wider than it is tall, but not wide enough for the layout of wide windows.
/// </remarks>
public sealed class Canvas : Renderer
{
    public const string Layer = "UI";
    public static readonly Vector2 ReferenceSize = new(1080, 1920);
    private static readonly Vector2 LandscapeReferenceSize = new(ReferenceSize.Y, ReferenceSize.X);
    private readonly List<Entry> _entries = [];
    private int _version = -1;

    public Canvas() => SortingLayer = SortingLayers.Ui;

    public CanvasMode Mode { get; set; }

    /// <summary>The camera whose view the canvas fills, or null for the main camera.</summary>
    public Camera? Camera { get; set; }

    /// <summary>
    /// Whether the canvas belongs to the system and not to the game. <see cref="EventSystem.Raycast"/> ignores such a canvas.
    /// </summary>
    public bool IsSystemCanvas { get; set; }

    /// <summary>The number of screen units per canvas unit.</summary>
    public float ScaleFactor { get; private set; } = 1;

    public Vector2 Size => UiTransform.Size;

    /// <summary>
    /// The width of the visible strip on each side of the canvas in a wide window, in canvas units. 0 in other windows, or if the canvas
    /// fills the window.
    /// </summary>
    public float SideMargin => Mode == CanvasMode.Window ? 0 : Layout.SideMargin;

    public UiTransform UiTransform => Object.UiTransform!;

    internal static List<Canvas> Active => Stage.Current.Canvases;

    /// <summary>The camera that shows this canvas, or null if the canvas is displayed without a camera.</summary>
    internal Camera? ViewCamera
    {
        get
        {
            if (Mode != CanvasMode.Camera)
            {
                return null;
            }

            return Camera.Exists() ? Camera : Camera.Main;
        }
    }

    public override void Draw(DrawList list)
    {
        AdaptToView();
        UpdateEntries();
        if (Mode == CanvasMode.Window)
        {
            list.ExtendToWindow();
        }

        // The world units of a canvas without a camera are screen units, but the draw list expects those of the camera.
        var toWorld = Matrix3x2.Identity;
        if (Mode != CanvasMode.Camera && Matrix3x2.Invert(list.View, out var screenToWorld))
        {
            toWorld = screenToWorld;
        }

        ClipArea? clip = null;
        foreach (var entry in _entries)
        {
            if (entry.Clip != clip)
            {
                ChangeClip(list, clip, entry.Clip, toWorld * list.View);
                clip = entry.Clip;
            }

            var tint = GraphicGroup.GetTint(entry.Group);
            if (tint.A > 0)
            {
                var transformation = GraphicGroup.ApplyVisualScale(entry.Graphic.Object.WorldMatrix, entry.Group) * toWorld;
                entry.Graphic.Draw(list, transformation, tint);
            }
        }

        ChangeClip(list, clip, to: null, toScreen: default);
        if (FocusFrame.IsOnCanvas(this))
        {
            DrawFocus(list, toWorld);
        }
    }

    internal override void OnAttached()
    {
        var transform = Object.GetOrAdd<UiTransform>();
        transform.FitsContentWidth = false;
        transform.FitsContentHeight = false;
        Object.Layer = Layer;
        AdaptToView();
    }

    /// <summary>Adapts the position and size of the canvas to the current view of its camera.</summary>
    internal void AdaptToView()
    {
        var camera = ViewCamera;
        var viewArea = Mode == CanvasMode.Window
            ? Rendering.Window
            : new Rect(0, 0, camera?.PixelWidth ?? Screen.Width, camera?.PixelHeight ?? Screen.Height);
        Resize(new Vector2(viewArea.Width, viewArea.Height));

        var center = camera?.ScreenToWorld(viewArea.Center) ?? viewArea.Center;
        var scale = camera == null ? ScaleFactor : 2 * camera.HalfHeight / UiTransform.SizeDelta.Y;
        Object.LocalScale = new Vector3(scale, scale, 1);
        Object.Position = new Vector3(center, Object.Position.Z);
    }

    /// <summary>
    /// Finds the touchable graphics at a screen position, the topmost first, and adds them to a list until it contains
    /// <paramref name="maxCount"/> graphics.
    /// </summary>
    /// <remarks>A button is added as a whole, whichever of its graphics is hit.</remarks>
    internal void FindGraphics(Vector2 screenPoint, List<Graphic> found, int maxCount)
    {
        AdaptToView();
        UpdateEntries();
        var point = ViewCamera?.ScreenToWorld(screenPoint) ?? screenPoint;
        for (var i = _entries.Count - 1; i >= 0 && found.Count < maxCount; i--)
        {
            var (graphic, group, clip) = _entries[i];
            if (!graphic.IsTouchable || !graphic.IsActive || !GraphicGroup.CanTouch(group))
            {
                continue;
            }

            var isHit = (Contains(graphic, point) && ClipArea.IsVisible(clip, point)) || CoversMarginAt(graphic, screenPoint);
            if (!isHit)
            {
                continue;
            }

            var target = FindButtonGraphic(graphic);
            if (!found.Contains(target))
            {
                found.Add(target);
            }
        }
    }

    /// <summary>Returns whether a point is in the margin around the game area, and the graphic extends over this margin.</summary>
    private static bool CoversMarginAt(Graphic graphic, Vector2 screenPoint) =>
        graphic is Image { OpacityOutsideScreen: > 0 } && !new Rect(0, 0, Screen.Width, Screen.Height).Contains(screenPoint);

    protected override void OnEnabled() => Active.Add(this);

    protected override void OnDisabled() => Active.Remove(this);

    /// <summary>Draws the focus frame above all other graphics, but clips it like the focused element, for example inside a list.</summary>
    private void DrawFocus(DrawList list, in Matrix3x2 toWorld)
    {
        var focused = FocusFrame.FramedElement;
        foreach (var entry in _entries)
        {
            if (entry.Graphic.UiTransform != focused)
            {
                continue;
            }

            // The frame is around the element, so the clip area is enlarged by the same distance.
            var clipArea = entry.Clip == null ? list.Window : FocusFrame.GetFrameArea(entry.Clip.GetVisibleArea(toWorld * list.View));
            var elementToCanvas = GraphicGroup.ApplyVisualScale(focused.Object.WorldMatrix, entry.Group);
            list.PushClip(clipArea);
            FocusFrame.Draw(list, elementToCanvas * toWorld);
            list.PopClip();

            // Each element has only one entry.
            return;
        }
    }

    private void Resize(Vector2 viewSize)
    {
        // Windows for the wide layout keep the portrait units and show elements next to each other instead.
        var usesLandscapeUnits = Mode == CanvasMode.Window && viewSize.X > viewSize.Y && !Layout.IsWide;
        var referenceSize = usesLandscapeUnits ? LandscapeReferenceSize : ReferenceSize;
        ScaleFactor = MathF.Min(viewSize.X / referenceSize.X, viewSize.Y / referenceSize.Y);
        UiTransform.SizeDelta = viewSize / ScaleFactor;
    }

    /// <summary>
    /// Returns the graphic of the button that a graphic belongs to. If it does not belong to a button, returns the given graphic.
    /// </summary>
    private static Graphic FindButtonGraphic(Graphic graphic)
    {
        var receiver = EventSystem.FindReceiver<IPointerHandler>(graphic.Object);
        if (receiver?.Get<Pressable>() == null)
        {
            return graphic;
        }

        return receiver.UiTransform?.Graphic ?? graphic;
    }

    private static bool Contains(Graphic graphic, Vector2 worldPoint) =>
        Matrix3x2.Invert(graphic.Object.WorldMatrix, out var toLocal)
        && graphic.UiTransform.Area.Contains(Vector2.Transform(worldPoint, toLocal));

    private static void ChangeClip(DrawList list, ClipArea? from, ClipArea? to, in Matrix3x2 toScreen)
    {
        if (from != null)
        {
            list.PopClip();
        }

        if (to != null)
        {
            list.PushClip(to.GetVisibleArea(toScreen));
        }
    }

    private void UpdateEntries()
    {
        if (_version != Scene.Version)
        {
            _version = Scene.Version;
            _entries.Clear();
            AddEntries(Object, group: null, clip: null);
        }
    }

    private void AddEntries(SceneObject sceneObject, GraphicGroup? group, ClipArea? clip)
    {
        var components = sceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is GraphicGroup { IsActive: true } innerGroup)
            {
                innerGroup.Outer = group;
                group = innerGroup;
            }
        }

        if (sceneObject.UiTransform?.Graphic is { IsActive: true } graphic)
        {
            _entries.Add(new Entry(graphic, group, clip));
        }

        // A clip does not affect the graphic of its own object, only those of the children.
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is ClipArea { IsActive: true } innerClip)
            {
                innerClip.Outer = clip;
                innerClip.Group = group;
                clip = innerClip;
            }
        }

        for (var i = 0; i < sceneObject.ChildCount; i++)
        {
            var child = sceneObject.GetChild(i);
            var hasOwnCanvas = child.TryGet<Canvas>(out _);
            if (child.ActiveInHierarchy && child.IsAlive && !hasOwnCanvas)
            {
                AddEntries(child, group, clip);
            }
        }
    }

    private readonly record struct Entry(Graphic Graphic, GraphicGroup? Group, ClipArea? Clip);
}
