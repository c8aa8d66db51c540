using Nexo;

namespace Quenza.Core.Util;

/// <summary>A timer that runs its action on a worker thread.</summary>
public class ThreadedTimer : TimerBase
{
    // The longest delay supported by .NET timers, about 49 days.
    private static readonly TimeSpan MaxDelay = TimeSpan.FromMilliseconds(uint.MaxValue - 1);

    private System.Threading.ITimer? _timer;

    public ThreadedTimer(TimeSpan delay, Action action)
        : base(delay, action) => Start(delay);

    /// <summary>Cancels the timer. Does not wait for an action that is already running.</summary>
    public override void Cancel()
    {
        base.Cancel();
        Interlocked.Exchange(ref _timer, null)?.Dispose();
    }

    /// <summary>Limits a delay to the range supported by .NET timers. A negative delay becomes zero, unless it is infinite.</summary>
    internal static TimeSpan LimitDelay(TimeSpan delay)
    {
        if (delay == Timeout.InfiniteTimeSpan)
        {
            return delay;
        }

        return TimeSpan.FromTicks(Math.Clamp(delay.Ticks, 0, MaxDelay.Ticks));
    }

    protected override void StartTimer(TimeSpan newDelay) => Start(newDelay);

    private void Start(TimeSpan delay)
    {
        // Start the timer only after storing it, because the action may run immediately and restart the timer.
        var timer = Clock.Source.CreateTimer(
            static self => ((ThreadedTimer)self!).OnExpired(), this, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        Interlocked.Exchange(ref _timer, timer)?.Dispose();
        timer.Change(LimitDelay(delay), Timeout.InfiniteTimeSpan);
    }

    private void OnExpired()
    {
        if (!IsDisposed)
        {
            SafeAction.Run<SingleThreadDispatcher>(TimerAction);
        }
    }
}

/// <summary>Creates timers that use the thread pool.</summary>
public class ThreadedTimerFactory : ITimerFactory
{
    public ITimer CreateTimerBase(TimeSpan delay, Action action) => new ThreadedTimer(delay, action);
}
