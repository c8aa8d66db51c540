using System.Numerics;

namespace Nexo;

/// <summary>The keyboard focus of the game or of one overlay.</summary>
internal sealed class FocusState
{
    private const int MaxHistoryLength = 16;

    /// <summary>The time until the layout is stable after the window was resized, in seconds.</summary>
    private const float LayoutSeconds = 0.5f;

    /// <summary>
    /// Detects accidental double presses of Enter and Space. Shared by the game and all overlays, so that a double press in an overlay does
    /// not affect the game below.
    /// </summary>
    private static DoubleClickFilter _doublePressFilter;

    /// <summary>The elements that have had the focus, the most recent last.</summary>
    private readonly List<FocusStop> _history = [];

    private Rect _lastWindow = Rendering.Window;
    private float _windowResizedAt = float.MinValue;

    static FocusState() => StaticState.OnReset(static () => _doublePressFilter = default);

    /// <summary>
    /// The most recently focused element that can still be reached. When a window closes, the focus returns to the previous window.
    /// </summary>
    public FocusStop? CurrentStop { get; private set; }

    /// <summary>Whether the frame around the focused element is visible, which is the case while the player uses the keyboard.</summary>
    public bool IsFocusFrameVisible { get; private set; }

    /// <summary>The time when the focus was last moved, in seconds.</summary>
    public float MovedAt { get; private set; }

    public void MoveTo(FocusStop stop)
    {
        _history.RemoveAll(other => other == stop || !other.Component.IsAlive);
        if (stop.IsReachable)
        {
            // An element above the new one, such as a banner, would still be reachable when a window opens. The focus must not jump there.
            _history.RemoveAll(other => other.SortingOrder > stop.SortingOrder);
        }

        _history.Add(stop);
        if (_history.Count > MaxHistoryLength)
        {
            _history.RemoveAt(0);
        }

        MovedAt = Time.RealTime;
        stop.ScrollIntoView();
        Refresh();
    }

    public void ReplaceOwner(IFocusable oldOwner, IFocusable newOwner)
    {
        for (var i = 0; i < _history.Count; i++)
        {
            if (_history[i].Owner == oldOwner)
            {
                _history[i] = new FocusStop(newOwner, _history[i].Index);
            }
        }
    }

    public void Clear()
    {
        _history.Clear();
        CurrentStop = null;
        IsFocusFrameVisible = false;
    }

    public void Refresh()
    {
        for (var i = _history.Count - 1; i >= 0; i--)
        {
            var stop = _history[i];
            if (!stop.Component.IsAlive)
            {
                _history.RemoveAt(i);
            }
            else if (stop.IsReachable)
            {
                CurrentStop = stop;
                return;
            }
        }

        CurrentStop = null;
    }

    /// <summary>
    /// Updates the focused element at the end of a frame. After the window was resized, also keeps this element in view until the layout is
    /// stable.
    /// </summary>
    public void Update()
    {
        Refresh();
        if (_lastWindow != Rendering.Window)
        {
            _lastWindow = Rendering.Window;
            _windowResizedAt = Time.RealTime;
        }

        if (IsFocusFrameVisible && Time.RealTime - _windowResizedAt < LayoutSeconds)
        {
            CurrentStop?.ScrollIntoView();
        }
    }

    /// <summary>
    /// Returns whether a press of Enter or Space is the second half of a double press that was meant for a different element.
    /// </summary>
    public bool IsAccidental(KeyPress press) =>
        press.Key is Key.Enter or Key.Space && !_doublePressFilter.TryAccept(Vector2.Zero, CurrentStop?.Component.Object);

    /// <summary>
    /// Passes a key to the focused element and then to its ancestors, until one of them handles the key. Returns whether the key was
    /// handled.
    /// </summary>
    public bool HandleKey(KeyPress press)
    {
        if (CurrentStop is not { } stop)
        {
            return HandleKeyInAncestors(Modal.Topmost?.Object, press);
        }

        // The player must see what they press.
        if (press.Key is Key.Enter or Key.Space && !stop.IsInView)
        {
            stop.ScrollIntoView();
            return true;
        }

        var isHandled = false;
        SafeInvoker.Run(() => isHandled = stop.Owner.OnKey(press, stop.Index));
        return isHandled || HandleKeyInAncestors(stop.Component.Object.Parent, press);
    }

    /// <summary>
    /// Moves the focus if the key is Tab or an arrow key. Returns false for other keys, or if no element can receive the focus.
    /// </summary>
    public bool MoveFocus(KeyPress press)
    {
        var isNavigationKey = press.Key is Key.Tab or Key.Left or Key.Right or Key.Up or Key.Down;
        if (!isNavigationKey || FocusNavigation.FindNext(CurrentStop, press) is not { } next)
        {
            return false;
        }

        IsFocusFrameVisible = true;

        // The player has moved the focus on purpose, so the next press of Enter or Space is meant for the new element.
        _doublePressFilter.Reset();
        MoveTo(next);
        return true;
    }

    private static bool HandleKeyInAncestors(SceneObject? lowest, KeyPress press)
    {
        for (var sceneObject = lowest; sceneObject.Exists(); sceneObject = sceneObject.Parent)
        {
            foreach (var component in sceneObject.Components.ToArray())
            {
                if (component is not IKeyHandler handler || !component.IsActive)
                {
                    continue;
                }

                var isHandled = false;
                SafeInvoker.Run(() => isHandled = handler.OnKey(press));
                if (isHandled)
                {
                    return true;
                }
            }
        }

        return false;
    }
}
