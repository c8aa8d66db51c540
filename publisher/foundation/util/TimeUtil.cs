using Nexo;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Provides the current time and converts between <see cref="DateTime"/> and Unix time. Can be called from any thread.</summary>
public static class TimeUtil
{
    public static readonly DateTime Epoch = DateTime.UnixEpoch;

    private const double SecondsPerTick = 1e-7;
    private const double MillisecondsPerTick = 1e-4;

    // The largest value that fits into a 64-bit tick count.
    private const double MaxMilliseconds = long.MaxValue / TimeSpan.TicksPerMillisecond;

    private static readonly Lock OverrideDateTimeUtcLockObject = new();
    private static readonly Lock StartTimeLockObject = new();
    private static DateTime? _overrideDateTimeUtc;
    private static DateTime? _startTime;

    static TimeUtil() => StaticState.OnReset(static () =>
    {
        OverrideDateTimeUtc = null;
        _startTime = null;
    });

    /// <summary>The time that the methods of this class use as the current time, or null to use the real time.</summary>
    public static DateTime? OverrideDateTimeUtc
    {
        get
        {
            lock (OverrideDateTimeUtcLockObject)
            {
                return _overrideDateTimeUtc;
            }
        }

        set
        {
            lock (OverrideDateTimeUtcLockObject)
            {
                _overrideDateTimeUtc = value;
            }
        }
    }

    /// <summary>The time in seconds, starting at 0 when this property is first read.</summary>
    public static float CurrentTime
    {
        get
        {
            lock (StartTimeLockObject)
            {
                var now = CurrentDateTime();
                _startTime ??= now;
                return (float)((now - _startTime.Value).Ticks * SecondsPerTick);
            }
        }
    }

    public static DateTime CurrentDateTime() => OverrideDateTimeUtc ?? Clock.UtcNow;

    public static long CurrentTimestamp() => DateTimeToTimestamp(CurrentDateTime());

    public static double CurrentTimestampDouble() => DateTimeToTimestampDouble(CurrentDateTime());

    public static long CurrentTimeStampInMilliseconds() =>
        (ToUtc(CurrentDateTime()).Ticks / TimeSpan.TicksPerMillisecond) - (Epoch.Ticks / TimeSpan.TicksPerMillisecond);

    public static double DateTimeToTimestampDouble(DateTime date) => (ToUtc(date) - Epoch).Ticks * SecondsPerTick;

    public static long DateTimeToTimestamp(DateTime date) => Truncate(DateTimeToTimestampDouble(date));

    public static double DateTimeToMillisecondsTimestamp(DateTime date) =>
        Math.Clamp((ToUtc(date) - Epoch).Ticks * MillisecondsPerTick, -MaxMilliseconds, MaxMilliseconds);

    public static long DateTimeToMillisecondsTimeStampAsLong(DateTime date) => Truncate(DateTimeToMillisecondsTimestamp(date));

    public static DateTime TimestampToDateTime(long timestamp) => TimestampToDateTime((double)timestamp);

    public static DateTime TimestampToDateTime(double timestampInSeconds) => MillisecondsTimestampToDateTime(timestampInSeconds * 1000);

    /// <summary>
    /// Converts Unix time in milliseconds to UTC, rounded to whole milliseconds. Times that <see cref="DateTime"/> cannot represent become
    /// its minimum or maximum.
    /// </summary>
    public static DateTime MillisecondsTimestampToDateTime(double timestamp)
    {
        var earliest = DateTime.SpecifyKind(DateTime.MinValue, DateTimeKind.Utc);
        var latest = DateTime.SpecifyKind(DateTime.MaxValue, DateTimeKind.Utc);

        // Times outside this range would overflow the tick count below.
        if (!Preconditions.False(timestamp <= -MaxMilliseconds, "timestamp min ms"))
        {
            return earliest;
        }

        if (!Preconditions.False(timestamp >= MaxMilliseconds, "timestamp max ms"))
        {
            return latest;
        }

        if (double.IsNaN(timestamp))
        {
            throw new ArgumentException("A timestamp must be a number.", nameof(timestamp));
        }

        var offset = (long)Math.Round(timestamp, MidpointRounding.AwayFromZero) * TimeSpan.TicksPerMillisecond;

        // The range of DateTime is smaller than that of the tick count. It ends with the year 9999.
        if (!Preconditions.False(offset >= latest.Ticks - Epoch.Ticks, "timestamp max ticks"))
        {
            return latest;
        }

        return offset < -Epoch.Ticks ? earliest : new DateTime(Epoch.Ticks + offset, DateTimeKind.Utc);
    }

    /// <summary>Removes the fraction of a timestamp. Timestamps outside the range of long become its minimum or maximum.</summary>
    private static long Truncate(double timestamp)
    {
        var isInRange = timestamp is >= long.MinValue and <= long.MaxValue;
        if (Preconditions.True(isInRange, "double timestamp range"))
        {
            return (long)timestamp;
        }

        return timestamp < long.MinValue ? long.MinValue : long.MaxValue;
    }

    /// <summary>Converts a date to UTC. Dates that are not UTC are treated as local time.</summary>
    private static DateTime ToUtc(DateTime date)
    {
        if (date.Kind == DateTimeKind.Utc)
        {
            return date;
        }

        var offset = Clock.Source.LocalTimeZone.GetUtcOffset(DateTime.SpecifyKind(date, DateTimeKind.Unspecified));
        return new DateTime(Math.Clamp(date.Ticks - offset.Ticks, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
    }
}
