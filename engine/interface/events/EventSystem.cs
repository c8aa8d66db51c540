using System.Numerics;

namespace Nexo;

/// <summary>Sends pointer events to UI elements.</summary>
public static class EventSystem
{
    private static readonly List<PointerEvent> Pointers = [];
    private static readonly List<int> PressedInterface = [];
    private static readonly List<int> Stray = [];
    private static readonly List<Graphic> Found = [];
    private static ClickSeries _clicks;
    private static int? _dragThreshold;
    private static Pressable? _hovered;

    static EventSystem() => ProcessState.OnReset(() =>
    {
        Pointers.Clear();
        PressedInterface.Clear();
        Stray.Clear();
        _clicks = default;
        _dragThreshold = null;
        _hovered = null;
    });

    /// <summary>
    /// The distance after which a press becomes a drag, in screen units. The default is the same physical length on every display.
    /// </summary>
    public static int DragThreshold
    {
        get => _dragThreshold ?? (int)MathF.Round(8 * Screen.Dpi / 100);
        set => _dragThreshold = value;
    }

    /// <summary>Returns all touchable elements at a screen position, the topmost first.</summary>
    public static List<Graphic> RaycastAll(Vector2 screenPoint)
    {
        var found = new List<Graphic>();
        Find(screenPoint, found, int.MaxValue);
        return found;
    }

    /// <summary>Returns the topmost touchable element of the game at a screen position, or null. System overlays are ignored.</summary>
    public static Graphic? Raycast(Vector2 screenPoint)
    {
        Found.Clear();
        Find(screenPoint, Found, maxCount: 1, includesForeign: false);
        return Found.Count > 0 ? Found[0] : null;
    }

    /// <summary>Transfers presses from an element to its replacement, such as a rebuilt list entry.</summary>
    /// <remarks>If the player pressed the old element, their release clicks the new one.</remarks>
    public static void Pass(SceneObject from, SceneObject to)
    {
        foreach (var pointer in Pointers)
        {
            pointer.ClickReceiver = Counterpart(pointer.ClickReceiver, from, to) ?? pointer.ClickReceiver;

            var downReceiver = Counterpart(pointer.DownReceiver, from, to);
            if (downReceiver != null)
            {
                pointer.DownReceiver = downReceiver;
                Deliver<IPointerDown, PointerEvent>(downReceiver, pointer, static (handler, e) => handler.OnPointerDown(e));
            }
        }

        to.GetAllInChildren<Graphic>().ForEach(static graphic => graphic.WasSeen());
    }

    internal static bool IsInterfaceAt(Vector2 screenPoint) => Topmost(screenPoint) != null;

    /// <summary>Returns whether a press in this frame hit the UI, even if the element has closed because of the press.</summary>
    internal static bool WasInterfacePressed(int pointer) => PressedInterface.Contains(pointer);

    /// <summary>Returns whether a press in this frame was accidental and must be ignored.</summary>
    /// <remarks>
    /// Either the player could not see the element yet, or the press is the second half of a double click on a different element.
    /// </remarks>
    internal static bool WasStray(int pointer) => Stray.Contains(pointer);

    /// <summary>Returns whether an object or one of its children is the topmost element at a screen position.</summary>
    public static bool IsTopmost(SceneObject target, Vector2 screenPoint)
    {
        var touched = Topmost(screenPoint)?.Object;
        while (touched != null && touched != target)
        {
            touched = touched.Parent;
        }

        return touched != null;
    }

    internal static SceneObject? ClickReceiverAt(Vector2 screenPoint) => Receiver<IPointerClick>(Topmost(screenPoint)?.Object);

    internal static void Process()
    {
        HostInput.BeginFrame();
        PressedInterface.Clear();
        Stray.Clear();
        foreach (var input in HostInput.Events)
        {
            Take(input);
        }

        for (var i = 0; i < Pointers.Count; i++)
        {
            Drag(Pointers[i]);
        }

        Hover();
    }

    /// <summary>Ends all presses without clicks, because the engine will not receive their release.</summary>
    internal static void ReleaseAll()
    {
        while (Pointers.Count > 0)
        {
            Release(Pointers[^1], false);
        }
    }

    /// <summary>Updates which button is under the mouse. This is fast enough to be done in every frame.</summary>
    private static void Hover()
    {
        var button = HostInput.Mouse is { } mousePosition ? ClickReceiverAt(mousePosition)?.Get<Pressable>() : null;
        if (button != _hovered)
        {
            _hovered?.IsHovered = false;
            _hovered = button;
            _hovered?.IsHovered = true;
        }
    }

    private static void Take(in InputEvent input)
    {
        if (input.Kind is InputKind.Key or InputKind.Text or InputKind.Composition)
        {
            HostInput.TakeTyped(input);
            return;
        }

        if (input.Kind == InputKind.Wheel)
        {
            var receiver = Receiver<IPointerWheel>(Topmost(input.Point)?.Object);
            Deliver<IPointerWheel, Vector2>(receiver, input.Wheel, static (handler, distance) => handler.OnWheel(distance));
            return;
        }

        var pointer = Find(input.Pointer);
        if (pointer == null)
        {
            if (input.Kind == InputKind.PointerDown)
            {
                Press(input);
            }

            return;
        }

        if (input.Kind is InputKind.PointerMoved or InputKind.PointerUp)
        {
            pointer.Position = input.Point;
        }

        if (input.Kind is InputKind.PointerUp or InputKind.PointerLost)
        {
            Drag(pointer);
            Release(pointer, input.Kind == InputKind.PointerUp);
        }
    }

    private static void Press(in InputEvent input)
    {
        var target = Topmost(input.Point);
        var clickReceiver = Receiver<IPointerClick>(target?.Object);
        var wasInvisible = target?.IsIn(input.Seen) == false;
        if (wasInvisible || _clicks.IsStray(input.Point, clickReceiver ?? target?.Object))
        {
            Stray.Add(input.Pointer);
            return;
        }

        Focus.Follow(target?.Object);
        if (target == null)
        {
            return;
        }

        PressedInterface.Add(input.Pointer);
        var pointer = new PointerEvent
        {
            Pointer = input.Pointer,
            PressPosition = input.Point,
            Position = input.Point,
            Camera = target.Rectangle.Canvas?.SeenBy,
            Pressed = target.Object,
            DownReceiver = Receiver<IPointerDown>(target.Object) ?? Receiver<IPointerUp>(target.Object),
            ClickReceiver = clickReceiver,
            DragReceiver = Receiver<IPointerDrag>(target.Object),
        };
        Pointers.Add(pointer);
        Deliver<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragReady(e));
        Deliver<IPointerDown, PointerEvent>(pointer.DownReceiver, pointer, static (handler, e) => handler.OnPointerDown(e));
    }

    /// <summary>Sends drag events for the movement since the last call.</summary>
    private static void Drag(PointerEvent pointer)
    {
        if (pointer.DragReceiver == null)
        {
            return;
        }

        if (!pointer.IsDragging)
        {
            if (Vector2.Distance(pointer.Position, pointer.PressPosition) <= DragThreshold)
            {
                return;
            }

            // The element under the finger is now dragged instead of pressed.
            pointer.IsDragging = true;
            _clicks.End();
            pointer.LastPosition = pointer.Position;
            EndPress(pointer);
            Deliver<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragBegin(e));
        }

        if (pointer.Position != pointer.LastPosition)
        {
            pointer.Delta = pointer.Position - pointer.LastPosition;
            pointer.LastPosition = pointer.Position;
            Deliver<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDrag(e));
        }
    }

    private static void Release(PointerEvent pointer, bool mayClick)
    {
        Pointers.Remove(pointer);
        var isClick = mayClick && pointer.IsOnTarget;
        EndPress(pointer);
        if (isClick)
        {
            _clicks.Answer();
            Deliver<IPointerClick, PointerEvent>(pointer.ClickReceiver, pointer, static (handler, e) => handler.OnPointerClick(e));
        }

        if (pointer.IsDragging)
        {
            Deliver<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragEnd(e));
        }
    }

    private static void EndPress(PointerEvent pointer)
    {
        var receiver = pointer.DownReceiver;
        pointer.DownReceiver = null;
        Deliver<IPointerUp, PointerEvent>(receiver, pointer, static (handler, e) => handler.OnPointerUp(e));
    }

    private static Graphic? Topmost(Vector2 screenPoint)
    {
        Found.Clear();
        Find(screenPoint, Found, 1);
        return Found.Count > 0 ? Found[0] : null;
    }

    /// <summary>
    /// Adds the touchable graphics at a screen position to a list, the topmost first, until the list has the given length.
    /// </summary>
    private static void Find(Vector2 screenPoint, List<Graphic> found, int maxCount, bool includesForeign = true)
    {
        var renderers = DrawingOrder.Shown;
        for (var i = renderers.Length - 1; i >= 0 && found.Count < maxCount; i--)
        {
            if (renderers[i] is not Canvas { IsActive: true } canvas || (canvas.IsForeign && !includesForeign))
            {
                continue;
            }

            canvas.Find(screenPoint, found, maxCount);
            if (Modal.IsOn(canvas))
            {
                return;
            }
        }
    }

    /// <summary>Returns the object in a new tree that has the same position as an object in the replaced tree, or null.</summary>
    private static SceneObject? Counterpart(SceneObject? pressed, SceneObject from, SceneObject to)
    {
        if (pressed == from)
        {
            return to;
        }

        if (pressed?.Parent == null)
        {
            return null;
        }

        var newParent = Counterpart(pressed.Parent, from, to);
        var index = pressed.SiblingIndex;
        return newParent != null && index < newParent.Children.Count ? newParent.Children[index] : null;
    }

    private static PointerEvent? Find(int id)
    {
        foreach (var pointer in Pointers)
        {
            if (pointer.Pointer == id)
            {
                return pointer;
            }
        }

        return null;
    }

    /// <summary>
    /// Returns the nearest object, starting with the given one and then its ancestors, that has an active component of a type.
    /// </summary>
    internal static SceneObject? Receiver<T>(SceneObject? from)
        where T : class
    {
        for (var candidate = from; candidate != null; candidate = candidate.Parent)
        {
            var components = candidate.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is T && components[i].IsActive)
                {
                    return candidate;
                }
            }
        }

        return null;
    }

    /// <summary>Calls a handler method of all active components of a type. Exceptions are logged.</summary>
    private static void Deliver<T, TEvent>(SceneObject? receiver, TEvent data, Action<T, TEvent> call)
        where T : class
    {
        if (!receiver.Exists())
        {
            return;
        }

        foreach (var component in receiver.Components.ToArray())
        {
            if (component is T handler && component.IsActive)
            {
                Guard.Run(arguments => call(arguments.handler, arguments.data), (handler, data));
            }
        }
    }
}
