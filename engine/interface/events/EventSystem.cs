using System.Numerics;

namespace Nexo;

/// <summary>Sends pointer events to UI elements.</summary>
public static class EventSystem
{
    private static readonly List<PointerEvent> Pointers = [];
    private static readonly List<int> UiPresses = [];
    private static readonly List<int> AccidentalPresses = [];
    private static readonly List<Graphic> FoundGraphics = [];
    private static DoubleClickFilter _doubleClickFilter;
    private static int? _dragThreshold;
    private static Pressable? _hoveredButton;

    static EventSystem() => StaticState.OnReset(() =>
    {
        Pointers.Clear();
        UiPresses.Clear();
        AccidentalPresses.Clear();
        _doubleClickFilter = default;
        _dragThreshold = null;
        _hoveredButton = null;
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
        FindGraphics(screenPoint, found, maxCount: int.MaxValue);
        return found;
    }

    /// <summary>Returns the topmost touchable element of the game at a screen position, or null. System canvases are ignored.</summary>
    public static Graphic? Raycast(Vector2 screenPoint)
    {
        FoundGraphics.Clear();
        FindGraphics(screenPoint, FoundGraphics, maxCount: 1, includesSystemCanvases: false);
        return FoundGraphics.Count > 0 ? FoundGraphics[0] : null;
    }

    /// <summary>Transfers presses from an element to its replacement, such as a rebuilt list entry.</summary>
    /// <remarks>If the player pressed the old element, their release clicks the new one.</remarks>
    public static void TransferPress(SceneObject oldElement, SceneObject newElement)
    {
        foreach (var pointer in Pointers)
        {
            pointer.ClickReceiver = FindCounterpart(pointer.ClickReceiver, oldElement, newElement) ?? pointer.ClickReceiver;

            var downReceiver = FindCounterpart(pointer.DownReceiver, oldElement, newElement);
            if (downReceiver != null)
            {
                pointer.DownReceiver = downReceiver;
                SendEvent<IPointerDown, PointerEvent>(downReceiver, pointer, static (handler, e) => handler.OnPointerDown(e));
            }
        }

        // The player has already seen the old element in the same place, so a click on the new one is not accidental.
        newElement.GetAllInChildren<Graphic>().ForEach(static graphic => graphic.MarkAsVisible());
    }

    internal static bool IsUiAt(Vector2 screenPoint) => FindTopmost(screenPoint) != null;

    /// <summary>Returns whether a press in this frame hit the UI, even if the press has already closed the element that it hit.</summary>
    internal static bool WasUiPressed(int pointer) => UiPresses.Contains(pointer);

    /// <summary>Returns whether a press in this frame was accidental and must be ignored.</summary>
    /// <remarks>
    /// Either the player could not see the element yet, or the press is the second half of a double click on a different element.
    /// </remarks>
    internal static bool WasAccidental(int pointer) => AccidentalPresses.Contains(pointer);

    /// <summary>Returns whether an object or one of its children is the topmost element at a screen position.</summary>
    public static bool IsTopmost(SceneObject target, Vector2 screenPoint)
    {
        var touched = FindTopmost(screenPoint)?.Object;
        while (touched != null && touched != target)
        {
            touched = touched.Parent;
        }

        return touched != null;
    }

    internal static SceneObject? FindClickReceiver(Vector2 screenPoint) => FindReceiver<IPointerClick>(FindTopmost(screenPoint)?.Object);

    internal static void Process()
    {
        HostInput.BeginFrame();
        UiPresses.Clear();
        AccidentalPresses.Clear();
        foreach (var input in HostInput.Events)
        {
            HandleInput(input);
        }

        for (var i = 0; i < Pointers.Count; i++)
        {
            UpdateDrag(Pointers[i]);
        }

        UpdateHover();
    }

    /// <summary>
    /// Ends all presses without clicks, because their release may not be received. Called when the game is paused or loses the focus, and
    /// when an overlay closes.
    /// </summary>
    internal static void ReleaseAll()
    {
        while (Pointers.Count > 0)
        {
            ReleasePointer(Pointers[^1], canClick: false);
        }
    }

    /// <summary>Updates which button is under the mouse. This is fast enough to be done in every frame.</summary>
    private static void UpdateHover()
    {
        var button = HostInput.MousePosition is { } mousePosition ? FindClickReceiver(mousePosition)?.Get<Pressable>() : null;
        if (button != _hoveredButton)
        {
            _hoveredButton?.IsHovered = false;
            _hoveredButton = button;
            _hoveredButton?.IsHovered = true;
        }
    }

    private static void HandleInput(in InputEvent input)
    {
        if (input.Kind is InputKind.Key or InputKind.Text or InputKind.Composition)
        {
            HostInput.HandleKeyboardInput(input);
            return;
        }

        if (input.Kind == InputKind.Wheel)
        {
            var receiver = FindReceiver<IPointerWheel>(FindTopmost(input.Point)?.Object);
            SendEvent<IPointerWheel, Vector2>(receiver, input.Wheel, static (handler, distance) => handler.OnScroll(distance));
            return;
        }

        var pointer = FindPointer(input.PointerId);
        if (pointer == null)
        {
            if (input.Kind == InputKind.PointerDown)
            {
                StartPress(input);
            }

            return;
        }

        if (input.Kind is InputKind.PointerMoved or InputKind.PointerUp)
        {
            pointer.Position = input.Point;
        }

        if (input.Kind is InputKind.PointerUp or InputKind.PointerCanceled)
        {
            // Other drags are updated after all input, but this pointer is removed now.
            UpdateDrag(pointer);
            ReleasePointer(pointer, input.Kind == InputKind.PointerUp);
        }
    }

    private static void StartPress(in InputEvent input)
    {
        var target = FindTopmost(input.Point);
        var clickReceiver = FindReceiver<IPointerClick>(target?.Object);
        var wasInvisible = target?.WasVisibleIn(input.VisibleFrame) == false;
        if (wasInvisible || !_doubleClickFilter.TryAccept(input.Point, clickReceiver ?? target?.Object))
        {
            AccidentalPresses.Add(input.PointerId);
            return;
        }

        Focus.HandlePress(target?.Object);
        if (target == null)
        {
            return;
        }

        UiPresses.Add(input.PointerId);

        // The element that receives the press also receives the release. If no element handles presses, one that handles releases is used.
        var pointer = new PointerEvent
        {
            PointerId = input.PointerId,
            PressPosition = input.Point,
            Position = input.Point,
            Camera = target.UiTransform.Canvas?.ViewCamera,
            PressedObject = target.Object,
            DownReceiver = FindReceiver<IPointerDown>(target.Object) ?? FindReceiver<IPointerUp>(target.Object),
            ClickReceiver = clickReceiver,
            DragReceiver = FindReceiver<IPointerDrag>(target.Object),
        };
        Pointers.Add(pointer);
        SendEvent<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragReady(e));
        SendEvent<IPointerDown, PointerEvent>(pointer.DownReceiver, pointer, static (handler, e) => handler.OnPointerDown(e));
    }

    /// <summary>Sends drag events for the movement since the last call.</summary>
    private static void UpdateDrag(PointerEvent pointer)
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
            _doubleClickFilter.Reset();
            pointer.LastPosition = pointer.Position;
            EndPress(pointer);
            SendEvent<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragBegin(e));
        }

        if (pointer.Position != pointer.LastPosition)
        {
            pointer.Delta = pointer.Position - pointer.LastPosition;
            pointer.LastPosition = pointer.Position;
            SendEvent<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDrag(e));
        }
    }

    private static void ReleasePointer(PointerEvent pointer, bool canClick)
    {
        Pointers.Remove(pointer);
        var isClick = canClick && pointer.IsOnTarget;
        EndPress(pointer);
        if (isClick)
        {
            _doubleClickFilter.RestartInterval();
            SendEvent<IPointerClick, PointerEvent>(pointer.ClickReceiver, pointer, static (handler, e) => handler.OnPointerClick(e));
        }

        if (pointer.IsDragging)
        {
            SendEvent<IPointerDrag, PointerEvent>(pointer.DragReceiver, pointer, static (handler, e) => handler.OnDragEnd(e));
        }
    }

    private static void EndPress(PointerEvent pointer)
    {
        var receiver = pointer.DownReceiver;
        pointer.DownReceiver = null;
        SendEvent<IPointerUp, PointerEvent>(receiver, pointer, static (handler, e) => handler.OnPointerUp(e));
    }

    private static Graphic? FindTopmost(Vector2 screenPoint)
    {
        FoundGraphics.Clear();
        FindGraphics(screenPoint, FoundGraphics, maxCount: 1);
        return FoundGraphics.Count > 0 ? FoundGraphics[0] : null;
    }

    /// <summary>
    /// Finds the touchable graphics at a screen position, the topmost first, and adds them to a list until it contains
    /// <paramref name="maxCount"/> graphics.
    /// </summary>
    private static void FindGraphics(Vector2 screenPoint, List<Graphic> found, int maxCount, bool includesSystemCanvases = true)
    {
        var renderers = DrawingOrder.ActiveRenderers;
        for (var i = renderers.Length - 1; i >= 0 && found.Count < maxCount; i--)
        {
            if (renderers[i] is not Canvas { IsActive: true } canvas || (canvas.IsSystemCanvas && !includesSystemCanvases))
            {
                continue;
            }

            canvas.FindGraphics(screenPoint, found, maxCount);
            if (Modal.BlocksBelow(canvas))
            {
                return;
            }
        }
    }

    /// <summary>
    /// Finds the replacement of a pressed object after its tree has been rebuilt: the object at the same place in the new hierarchy, or
    /// null.
    /// </summary>
    private static SceneObject? FindCounterpart(SceneObject? pressedObject, SceneObject oldRoot, SceneObject newRoot)
    {
        if (pressedObject == oldRoot)
        {
            return newRoot;
        }

        if (pressedObject?.Parent == null)
        {
            return null;
        }

        var newParent = FindCounterpart(pressedObject.Parent, oldRoot, newRoot);
        var index = pressedObject.SiblingIndex;
        return newParent != null && index < newParent.Children.Count ? newParent.Children[index] : null;
    }

    private static PointerEvent? FindPointer(int id)
    {
        foreach (var pointer in Pointers)
        {
            if (pointer.PointerId == id)
            {
                return pointer;
            }
        }

        return null;
    }

    /// <summary>
    /// Returns the given object or its nearest ancestor that has an active component of a type, or null.
    /// </summary>
    internal static SceneObject? FindReceiver<T>(SceneObject? innermost)
        where T : class
    {
        for (var candidate = innermost; candidate != null; candidate = candidate.Parent)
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

    /// <summary>
    /// Calls a handler method of all active components of type <typeparamref name="T"/> on the receiver. Exceptions are logged.
    /// </summary>
    private static void SendEvent<T, TEvent>(SceneObject? receiver, TEvent eventData, Action<T, TEvent> callHandler)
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
                SafeInvoker.Run(arguments => callHandler(arguments.handler, arguments.eventData), (handler, eventData));
            }
        }
    }
}
