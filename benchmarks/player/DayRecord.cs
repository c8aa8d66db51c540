namespace Benchmarks;

/// <summary>The events and earnings of a simulated player's day.</summary>
internal sealed class DayRecord
{
    /// <summary>Items that were unlocked or bought for the first time, and purchases of land.</summary>
    public List<string> News { get; } = [];

    public long Earned { get; set; }

    /// <summary>The player's gold at the end of the day.</summary>
    public int Gold { get; set; }
}
