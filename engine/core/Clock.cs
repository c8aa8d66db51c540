namespace Nexo;

/// <summary>The wall clock. Hosts and tests replace its source.</summary>
public static class Clock
{
    static Clock() => ProcessState.OnReset(() => Source = TimeProvider.System);

    /// <summary>As of when the present thread does something, if not as of now.</summary>
    [ThreadStatic]
    private static DateTimeOffset? _earlier;

    /// <summary>Where the time comes from, also that of timers; may be read from any thread.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    /// <summary>How far a developer has set the clock ahead.</summary>
    public static TimeSpan Ahead => (Source as ShiftedClock)?.Shift ?? default;

    public static DateTime UtcNow => Moment.UtcDateTime;

    /// <summary>Marked as local, so that it is stored with its offset.</summary>
    public static DateTime Now => DateTime.SpecifyKind(TimeZoneInfo.ConvertTime(Moment, Source.LocalTimeZone).DateTime, DateTimeKind.Local);

    private static DateTimeOffset Moment => _earlier ?? Source.GetUtcNow();

    /// <summary>Runs an action as of an earlier moment. Other threads go by the present time, and so does what the action leaves for later.</summary>
    internal static void RunAt(DateTimeOffset moment, Action action)
    {
        var outer = _earlier;
        _earlier = moment;
        try
        {
            action();
        }
        finally
        {
            _earlier = outer;
        }
    }
}
