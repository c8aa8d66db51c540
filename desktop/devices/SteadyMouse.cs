using Nexo;

namespace Orchado;

/// <summary>
/// The mouse as the hand means it. The contact of a worn button flutters when it is pressed or let go, so a change that follows another at once waits
/// until it is clear whether the button stays so. Nothing overtakes it.
/// </summary>
/// <remarks>
/// Not every system tells when something happened, only that it was between two frames. What may have taken longer is no flutter, so on a slow machine
/// each click counts.
/// </remarks>
internal sealed class SteadyMouse
{
    /// <summary>Nanoseconds. A release that comes sooner waits as long, for the press that follows where the contact flutters.</summary>
    private const ulong ShortestPress = 60_000_000;

    /// <summary>Nanoseconds. After a release no hand presses and lets go again sooner.</summary>
    private const ulong ShortestClick = 90_000_000;

    /// <summary>A change of the button, and what has come since, each with the frame after which it happened.</summary>
    private readonly List<(InputEvent Input, ulong Frame)> _waiting = [];
    private ulong _frame;
    private ulong? _lastChange;

    /// <summary>Hands over what a device has done, now or soon.</summary>
    /// <param name="now">By the clock of <see cref="Look"/>.</param>
    public void Take(in InputEvent input, ulong now)
    {
        Settle(now);
        var isChange = input is { Pointer: 0, Kind: InputKind.PointerDown or InputKind.PointerUp };
        if (isChange && _waiting.Count > 0)
        {
            // The button is again as it was.
            _waiting.RemoveAt(0);
            HandOver();
        }
        else if (_waiting.Count > 0 || (isChange && MayFlutter(input, now)))
        {
            _waiting.Add((input, _frame));
        }
        else
        {
            _lastChange = isChange ? _frame : _lastChange;
            HostInput.Add(input);
        }
    }

    /// <summary>Called each frame, after all that has happened was taken.</summary>
    /// <param name="now">Nanoseconds.</param>
    public void Look(ulong now)
    {
        Settle(now);
        _frame = now;
    }

    public void Forget() => _waiting.Clear();

    private bool MayFlutter(in InputEvent change, ulong now) =>
        now - _lastChange < (change.Kind == InputKind.PointerUp ? ShortestPress : ShortestClick);

    /// <summary>Hands over what has waited long enough.</summary>
    private void Settle(ulong now)
    {
        if (_waiting.Count > 0 && !MayFlutter(_waiting[0].Input, now))
        {
            _lastChange = _waiting[0].Frame;
            HandOver();
        }
    }

    private void HandOver()
    {
        _waiting.ForEach(static waiting => HostInput.Add(waiting.Input));
        _waiting.Clear();
    }
}
