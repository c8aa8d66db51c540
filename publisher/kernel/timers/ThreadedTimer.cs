using Nexo;

namespace Quenza.Core.Util;

/// <summary>A timer whose action runs on a worker thread.</summary>
public class ThreadedTimer : TimerBase
{
    // The platform counts in whole milliseconds, up to 49 days.
    private static readonly TimeSpan LongestDelay = TimeSpan.FromMilliseconds(uint.MaxValue - 1);

    private System.Threading.ITimer? _timer;

    public ThreadedTimer(TimeSpan delay, Action action)
        : base(delay, action) => Start(delay);

    /// <summary>Drops a pending expiry; one that is under way is not waited for.</summary>
    public override void Cancel()
    {
        base.Cancel();
        Interlocked.Exchange(ref _timer, null)?.Dispose();
    }

    /// <summary>The nearest delay that the platform's timers take: at once for one that is over.</summary>
    internal static TimeSpan Possible(TimeSpan delay) =>
        delay < TimeSpan.Zero && delay != Timeout.InfiniteTimeSpan ? TimeSpan.Zero
        : delay < LongestDelay ? delay
        : LongestDelay;

    protected override void StartTimer(TimeSpan newDelay) => Start(newDelay);

    private void Start(TimeSpan delay)
    {
        // It begins only when it is in its place: the action may run at once and put another one there.
        var timer = Clock.Source.CreateTimer(
            static self => ((ThreadedTimer)self!).Expire(), this, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        Interlocked.Exchange(ref _timer, timer)?.Dispose();
        timer.Change(Possible(delay), Timeout.InfiniteTimeSpan);
    }

    private void Expire()
    {
        if (!IsDisposed)
        {
            SafeAction.Run<SingleThreadDispatcher>(TimerAction);
        }
    }
}

/// <summary>Makes timers of the worker pool.</summary>
public class ThreadedTimerFactory : ITimerFactory
{
    public ITimer CreateTimerBase(TimeSpan delay, Action action) => new ThreadedTimer(delay, action);
}
