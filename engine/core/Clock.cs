namespace Nexo;

/// <summary>The wall clock. Hosts and tests replace its source.</summary>
public static class Clock
{
    static Clock() => ProcessState.OnReset(() => Source = TimeProvider.System);

    /// <summary>Where the time comes from; may be read from any thread.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    /// <summary>How far a developer has set the clock ahead.</summary>
    public static TimeSpan Ahead => (Source as ShiftedClock)?.Shift ?? default;

    public static DateTime UtcNow => Source.GetUtcNow().UtcDateTime;

    /// <summary>Marked as local, so that it is stored with its offset.</summary>
    public static DateTime Now => DateTime.SpecifyKind(Source.GetLocalNow().DateTime, DateTimeKind.Local);

    /// <summary>Runs an action as of an earlier moment.</summary>
    internal static void RunAt(DateTimeOffset moment, Action action)
    {
        var source = Source;
        Source = new Stopped(moment);
        try
        {
            action();
        }
        finally
        {
            Source = source;
        }
    }

    private sealed class Stopped(DateTimeOffset moment) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => moment;
    }
}
