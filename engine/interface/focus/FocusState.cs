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

    /// <summary>The latest focused element that can still be reached. When a window closes, the previous window has its old focus again.</summary>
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
            _had[i] = _had[i].Owner == from ? new FocusStop(to, _had[i].Number) : _had[i];
        }
    }

    public void Forget()
    {
        _had.Clear();
        (Present, IsFramed) = (null, false);
    }

    public void Refresh()
    {
        Present = null;
        for (var i = _had.Count - 1; i >= 0 && Present == null; i--)
        {
            if (!_had[i].Component.IsAlive)
            {
                _had.RemoveAt(i);
            }
            else if (_had[i].IsReachable)
            {
                Present = _had[i];
            }
        }
    }

    /// <summary>Returns whether a confirmation key is the second half of a double press that was meant for a different element.</summary>
    public bool IsStray(KeyPress press) =>
        press.Key is Key.Enter or Key.Space && _confirmations.IsStray(Vector2.Zero, Present?.Component.Object);

    /// <summary>Passes a key to the focused element and then to its ancestors until one of them handles the key.</summary>
    public bool Offer(KeyPress press)
    {
        var isUsed = false;
        if (Present is { } stop)
        {
            Guard.Run(() => isUsed = stop.Owner.OnKey(press, stop.Number));
            return isUsed || OfferFrom(stop.Component.Object.Parent, press);
        }

        return OfferFrom(Modal.Uppermost?.Object, press);
    }

    public bool Move(KeyPress press)
    {
        if (press.Key is not (Key.Tab or Key.Left or Key.Right or Key.Up or Key.Down) || FocusWay.Next(Present, press) is not { } next)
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
        var isUsed = false;
        for (var from = lowest; from.Exists() && !isUsed; from = from.Parent)
        {
            foreach (var component in from.Components.ToArray())
            {
                if (!isUsed && component is IKeyHandler handler && component.IsActive)
                {
                    Guard.Run(() => isUsed = handler.OnKey(press));
                }
            }
        }

        return isUsed;
    }
}
