using System.Numerics;

namespace Nexo;

/// <summary>The keyboard focus of one stage.</summary>
internal sealed class FocusState
{
    private const int LongestMemory = 16;

    /// <summary>Shared by all stages, so that a double press in an overlay does not affect the game below.</summary>
    private static ClickSeries _confirmations;

    /// <summary>The elements that had the focus, the latest last.</summary>
    private readonly List<FocusStop> _had = [];

    static FocusState() => ProcessState.OnReset(static () => _confirmations = default);

    /// <summary>
    /// The latest focused element that can still be reached. When a window closes, the previous window has its old focus again.
    /// </summary>
    public FocusStop? Present { get; private set; }

    /// <summary>Whether the player is using the keyboard, so that the focus is visible.</summary>
    public bool IsFramed { get; private set; }

    /// <summary>The time when the focus was last moved, in seconds.</summary>
    public float MovedAt { get; private set; }

    public void Enter(FocusStop stop)
    {
        _had.Remove(stop);
        _had.Add(stop);
        if (_had.Count > LongestMemory)
        {
            _had.RemoveAt(0);
        }

        MovedAt = Time.RealTime;
        stop.ScrollIntoView();
        Refresh();
    }

    public void Replace(IFocusable from, IFocusable to)
    {
        for (var i = 0; i < _had.Count; i++)
        {
            if (_had[i].Owner == from)
            {
                _had[i] = new FocusStop(to, _had[i].Number);
            }
        }
    }

    public void Forget()
    {
        _had.Clear();
        Present = null;
        IsFramed = false;
    }

    public void Refresh()
    {
        Present = null;
        for (var i = _had.Count - 1; i >= 0; i--)
        {
            var stop = _had[i];
            if (!stop.Component.IsAlive)
            {
                _had.RemoveAt(i);
            }
            else if (stop.IsReachable)
            {
                Present = stop;
                return;
            }
        }
    }

    /// <summary>Returns whether a confirmation key is the second half of a double press that was meant for a different element.</summary>
    public bool IsStray(KeyPress press) =>
        press.Key is Key.Enter or Key.Space && _confirmations.IsStray(Vector2.Zero, Present?.Component.Object);

    /// <summary>Passes a key to the focused element and then to its ancestors until one of them handles the key.</summary>
    public bool Offer(KeyPress press)
    {
        if (Present is not { } stop)
        {
            return OfferFrom(Modal.Uppermost?.Object, press);
        }

        var isHandled = false;
        Guard.Run(() => isHandled = stop.Owner.OnKey(press, stop.Number));
        return isHandled || OfferFrom(stop.Component.Object.Parent, press);
    }

    /// <summary>Moves the focus if the key is Tab or an arrow key. Returns whether there is an element that can have the focus.</summary>
    public bool Move(KeyPress press)
    {
        var isNavigationKey = press.Key is Key.Tab or Key.Left or Key.Right or Key.Up or Key.Down;
        if (!isNavigationKey || FocusWay.Next(Present, press) is not { } next)
        {
            return false;
        }

        IsFramed = true;
        _confirmations.End();
        Enter(next);
        return true;
    }

    private static bool OfferFrom(SceneObject? lowest, KeyPress press)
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
                Guard.Run(() => isHandled = handler.OnKey(press));
                if (isHandled)
                {
                    return true;
                }
            }
        }

        return false;
    }
}
