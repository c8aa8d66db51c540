namespace Nexo;

/// <summary>The wall clock. Hosts and tests replace its source.</summary>
public static class Clock
{
    static Clock() => ProcessState.OnReset(() => Source = TimeProvider.System);

    /// <summary>Where the time comes from; may be read from any thread.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    public static DateTime UtcNow => Source.GetUtcNow().UtcDateTime;

    /// <summary>Marked as local, so that it is stored with its offset.</summary>
    public static DateTime Now => DateTime.SpecifyKind(Source.GetLocalNow().DateTime, DateTimeKind.Local);
}
