namespace Backend.Tests;

/// <summary>A clock that immediately advances to the end of every delay, so tests never have to wait.</summary>
internal sealed class NoDelayClock : TimeProvider
{
    public DateTimeOffset Now { get; set; } = new(2026, 3, 2, 9, 0, 0, TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => Now;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        if (dueTime <= TimeSpan.Zero)
        {
            return new Timer(callback, state, dueTime, period);
        }

        Now += dueTime;
        return new Timer(callback, state, TimeSpan.Zero, period);
    }
}
