namespace Nexo;

/// <summary>Another clock, set forward or back; its timers run as they did.</summary>
internal sealed class ShiftedClock : TimeProvider
{
    private readonly TimeProvider _source;
    private readonly TimeSpan _shift;

    private ShiftedClock(TimeProvider source, TimeSpan shift) => (_source, _shift) = (source, shift);

    public override TimeZoneInfo LocalTimeZone => _source.LocalTimeZone;

    public override long TimestampFrequency => _source.TimestampFrequency;

    public static TimeProvider Over(TimeProvider clock, TimeSpan shift) =>
        clock is ShiftedClock shifted ? new ShiftedClock(shifted._source, shifted._shift + shift) : new ShiftedClock(clock, shift);

    public override DateTimeOffset GetUtcNow() => _source.GetUtcNow() + _shift;

    public override long GetTimestamp() => _source.GetTimestamp();

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        _source.CreateTimer(callback, state, dueTime, period);
}
