using System.Numerics;

namespace Nexo;

/// <summary>The focus on a stage.</summary>
internal sealed class FocusState
{
    private const int LongestMemory = 16;

    /// <summary>One for all stages: the second half of a double press on what covers the game is not for the game.</summary>
    private static ClickSeries _confirmations;

    /// <summary>What had the focus, the last one last.</summary>
    private readonly List<FocusStop> _had = [];

    static FocusState() => ProcessState.OnReset(static () => _confirmations = default);

    /// <summary>What has the focus now: the last one that can still be reached. When a window closes, the one behind it goes on where it was.</summary>
    public FocusStop? Present { get; private set; }

    /// <summary>Whether the player moves with the keyboard, so that the focus is framed.</summary>
    public bool IsFramed { get; private set; }

    /// <summary>When the focus was moved last.</summary>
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

    /// <summary>Whether a key that confirms came too soon after another one that was meant for something else.</summary>
    public bool IsStray(KeyPress press) =>
        press.Key is Key.Enter or Key.Space && _confirmations.IsStray(Vector2.Zero, Present?.Component.Object);

    /// <summary>Asks what has the focus, and then those above it, to use a key.</summary>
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
