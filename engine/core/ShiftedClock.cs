namespace Nexo;

/// <summary>A clock with a fixed offset from another clock. The offset does not affect timers.</summary>
internal sealed class ShiftedClock : TimeProvider
{
    private readonly TimeProvider _source;

    private ShiftedClock(TimeProvider source, TimeSpan offset)
    {
        _source = source;
        Offset = offset;
    }

    public TimeSpan Offset { get; }

    public override TimeZoneInfo LocalTimeZone => _source.LocalTimeZone;

    public override long TimestampFrequency => _source.TimestampFrequency;

    /// <summary>Creates a clock with an offset from another clock. If that clock is already shifted, the offsets are added.</summary>
    public static TimeProvider Create(TimeProvider clock, TimeSpan offset) => clock is ShiftedClock shifted
        ? new ShiftedClock(shifted._source, shifted.Offset + offset)
        : new ShiftedClock(clock, offset);

    public override DateTimeOffset GetUtcNow() => _source.GetUtcNow() + Offset;

    public override long GetTimestamp() => _source.GetTimestamp();

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        _source.CreateTimer(callback, state, dueTime, period);
}
