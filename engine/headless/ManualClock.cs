namespace Nexo;

/// <summary>A clock that only advances when <see cref="Now"/> is set. The time zone is that of the machine.</summary>
/// <remarks>
/// Timers that are due run on the thread that sets the clock. After a long jump, each timer runs only once, as on a device that wakes up.
/// Timers can be created and changed on any thread.
/// </remarks>
internal sealed class ManualClock : TimeProvider
{
    private readonly Lock _gate = new();
    private readonly List<ManualTimer> _timers = [];
    private DateTimeOffset _now = new(2026, 3, 2, 9, 0, 0, TimeSpan.Zero);
    private TimeSpan _elapsed;

    public DateTimeOffset Now
    {
        get => _now;
        set
        {
            var dueTimers = AdvanceTo(value);
            if (dueTimers == null)
            {
                return;
            }

            foreach (var timer in dueTimers.OrderBy(static timer => timer.DueTime))
            {
                timer.Fire();
            }
        }
    }

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override DateTimeOffset GetUtcNow() => _now;

    public override long GetTimestamp() => _elapsed.Ticks;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new ManualTimer(this, () => callback(state));
        timer.Change(dueTime, period);
        return timer;
    }

    /// <summary>Sets the time and returns the timers that are due, or null if there are none.</summary>
    private List<ManualTimer>? AdvanceTo(DateTimeOffset newTime)
    {
        List<ManualTimer>? dueTimers = null;
        lock (_gate)
        {
            // Setting the clock back does not affect timers.
            if (newTime > _now)
            {
                _elapsed += newTime - _now;
            }

            _now = newTime;
            foreach (var timer in _timers)
            {
                if (timer.DueTime <= _elapsed)
                {
                    dueTimers ??= [];
                    dueTimers.Add(timer);
                }
            }
        }

        return dueTimers;
    }

    private sealed class ManualTimer(ManualClock clock, Action callback) : ITimer
    {
        private TimeSpan _period;
        private bool _isDisposed;

        public TimeSpan DueTime { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (clock._gate)
            {
                if (_isDisposed)
                {
                    return false;
                }

                clock._timers.Remove(this);
                _period = period;

                // A negative due time stops the timer.
                if (dueTime >= TimeSpan.Zero)
                {
                    DueTime = clock._elapsed + dueTime;
                    clock._timers.Add(this);
                }
            }

            return true;
        }

        public void Fire()
        {
            lock (clock._gate)
            {
                // An earlier timer may have stopped or changed this timer.
                if (DueTime > clock._elapsed || !clock._timers.Remove(this))
                {
                    return;
                }

                if (_period > TimeSpan.Zero)
                {
                    DueTime = clock._elapsed + _period;
                    clock._timers.Add(this);
                }
            }

            callback();
        }

        public void Dispose()
        {
            Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            _isDisposed = true;
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
