namespace Nexo;

/// <summary>Another clock, set forward or back; its timers run as they did.</summary>
internal sealed class ShiftedClock : TimeProvider
{
    private readonly TimeProvider _source;

    private ShiftedClock(TimeProvider source, TimeSpan shift) => (_source, Shift) = (source, shift);

    public TimeSpan Shift { get; }

    public override TimeZoneInfo LocalTimeZone => _source.LocalTimeZone;

    public override long TimestampFrequency => _source.TimestampFrequency;

    public static TimeProvider Over(TimeProvider clock, TimeSpan shift) =>
        clock is ShiftedClock shifted ? new ShiftedClock(shifted._source, shifted.Shift + shift) : new ShiftedClock(clock, shift);

    public override DateTimeOffset GetUtcNow() => _source.GetUtcNow() + Shift;

    public override long GetTimestamp() => _source.GetTimestamp();

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        _source.CreateTimer(callback, state, dueTime, period);
}
