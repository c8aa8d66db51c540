namespace Nexo;

/// <summary>The wall clock. Hosts and tests can replace its source.</summary>
public static class Clock
{
    static Clock() => StaticState.OnReset(() => Source = TimeProvider.System);

    /// <summary>The time that <see cref="RunAt"/> simulates on the current thread, or null to use <see cref="Source"/>.</summary>
    [ThreadStatic]
    private static DateTimeOffset? _timeOverride;

    /// <summary>The source of the time and of all timers. Can be read from any thread.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    /// <summary>How far a developer has moved the clock forward.</summary>
    public static TimeSpan SkippedTime => (Source as ShiftedClock)?.Offset ?? default;

    public static DateTime UtcNow => Current.UtcDateTime;

    /// <summary>The local time. Its kind is <see cref="DateTimeKind.Local"/>, so that it is stored with its offset.</summary>
    public static DateTime Now
    {
        get
        {
            var localTime = TimeZoneInfo.ConvertTime(Current, Source.LocalTimeZone).DateTime;
            return DateTime.SpecifyKind(localTime, DateTimeKind.Local);
        }
    }

    private static DateTimeOffset Current => _timeOverride ?? Source.GetUtcNow();

    /// <summary>
    /// Runs an action as if it were an earlier time. Other threads, and work that the action schedules, still use the current time.
    /// </summary>
    internal static void RunAt(DateTimeOffset time, Action action)
    {
        var previousOverride = _timeOverride;
        _timeOverride = time;
        try
        {
            action();
        }
        finally
        {
            _timeOverride = previousOverride;
        }
    }
}
