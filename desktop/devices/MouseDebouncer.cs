using Nexo;

namespace Orchado;

/// <summary>
/// Debounces the mouse button. The contact of a worn button can bounce, so a press or release that follows another one too quickly is
/// delayed until the button has settled.
/// </summary>
/// <remarks>
/// Events that follow a delayed event are delayed as well, to preserve the order. Some systems do not report the exact time of an event,
/// only the two frames between which it occurred. Intervals are therefore measured from the earlier frame, so that no real click is dropped
/// on a slow machine.
/// </remarks>
internal sealed class MouseDebouncer
{
    /// <summary>The minimum duration of a real press, in nanoseconds. An earlier release is delayed until then.</summary>
    private const ulong MinPressDuration = 60_000_000;

    /// <summary>
    /// The minimum time between the releases of two real clicks, in nanoseconds. If a press comes earlier than this after a release, it is
    /// delayed until the time has passed.
    /// </summary>
    private const ulong MinClickInterval = 90_000_000;

    /// <summary>
    /// The delayed press or release of the mouse button, followed by all later events. Each event is stored with the time of the previous
    /// frame, which is the earliest time at which it can have occurred.
    /// </summary>
    private readonly List<(InputEvent Input, ulong FrameTime)> _delayedEvents = [];
    private ulong _lastFrameTime;
    private ulong? _lastButtonChangeTime;

    /// <summary>
    /// Sends an input event to the engine. A press or release of the mouse button that may be a bounce is delayed, together with all later
    /// events.
    /// </summary>
    /// <param name="now">The current time in nanoseconds, from the same clock as in <see cref="Update"/>.</param>
    public void Handle(in InputEvent input, ulong now)
    {
        SendDueEvents(now);
        var isButtonChange = input is { PointerId: SdlInputHandler.MousePointer, Kind: InputKind.PointerDown or InputKind.PointerUp };
        var hasDelayedEvents = _delayedEvents.Count > 0;
        if (isButtonChange && hasDelayedEvents)
        {
            // The button is back in its earlier state, so both changes were a bounce.
            _delayedEvents.RemoveAt(0);
            SendDelayedEvents();
            return;
        }

        if (hasDelayedEvents || (isButtonChange && MayBounce(input, now)))
        {
            // The event may have occurred at any time since the last frame, so the earliest possible time is stored.
            _delayedEvents.Add((input, _lastFrameTime));
            return;
        }

        if (isButtonChange)
        {
            // The button may have changed at any time since the last frame.
            _lastButtonChangeTime = _lastFrameTime;
        }

        HostInput.Add(input);
    }

    /// <summary>Sends delayed events that are due. Called each frame, after all new events have been handled.</summary>
    /// <param name="now">The current time in nanoseconds.</param>
    public void Update(ulong now)
    {
        SendDueEvents(now);
        _lastFrameTime = now;
    }

    public void Reset() => _delayedEvents.Clear();

    /// <summary>
    /// Returns whether a press or release follows the previous one so quickly that the mouse button's contact may have bounced.
    /// </summary>
    private bool MayBounce(in InputEvent buttonChange, ulong now)
    {
        var minInterval = buttonChange.Kind == InputKind.PointerUp ? MinPressDuration : MinClickInterval;
        return now - _lastButtonChangeTime < minInterval;
    }

    private void SendDueEvents(ulong now)
    {
        if (_delayedEvents.Count > 0 && !MayBounce(_delayedEvents[0].Input, now))
        {
            _lastButtonChangeTime = _delayedEvents[0].FrameTime;
            SendDelayedEvents();
        }
    }

    private void SendDelayedEvents()
    {
        _delayedEvents.ForEach(static delayed => HostInput.Add(delayed.Input));
        _delayedEvents.Clear();
    }
}
