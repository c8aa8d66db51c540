using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>A timer that its owner moves on by hand. Once past its delay it fires at every further step until it is stopped.</summary>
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

    /// <summary>Lets time pass; an exception of the action reaches the caller.</summary>
    public void FakeUpdateDelay(TimeSpan elapsedTime)
    {
        if (!Preconditions.False(IsDisposed, "disposed") || !Preconditions.False(_delay == TimerDisposed, "timerStopped"))
        {
            return;
        }

        _elapsedTime += elapsedTime;
        if (_elapsedTime > _delay)
        {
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
