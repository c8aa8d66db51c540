using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>
/// A timer for tests, whose time is advanced manually. Once the delay has passed, the action runs at each advance until the timer is
/// cancelled.
/// </summary>
public class MockTimer : TimerBase
{
    private static readonly TimeSpan TimerDisposed = TimeSpan.FromMilliseconds(-1);
    private TimeSpan _delay = TimerDisposed;
    private TimeSpan _elapsedTime;

    public MockTimer(TimeSpan delay, Action action)
        : base(delay, action)
    {
        if (Preconditions.NotNull(action, "action"))
        {
            Start(delay);
        }
    }

    public override void Cancel() => _delay = TimerDisposed;

    /// <summary>
    /// Advances the timer's clock, and runs the timer's action if the delay has passed. Exceptions in the action are thrown to the caller.
    /// </summary>
    public void FakeUpdateDelay(TimeSpan elapsedTime)
    {
        var isUsable = Preconditions.False(IsDisposed, "disposed") && Preconditions.False(_delay == TimerDisposed, "timerStopped");
        if (!isUsable)
        {
            return;
        }

        _elapsedTime += elapsedTime;
        if (_elapsedTime > _delay)
        {
            // The action also runs at every later call, until the timer is cancelled.
            TimerAction();
        }
    }

    protected override void StartTimer(TimeSpan newDelay) => Start(newDelay);

    private void Start(TimeSpan delay)
    {
        _delay = delay;
        _elapsedTime = TimeSpan.Zero;
    }
}
