namespace Benchmarks;

/// <summary>What a simulated player has earned and experienced on one day.</summary>
internal sealed class DayRecord
{
    /// <summary>Items that were unlocked or bought for the first time, and purchases of land.</summary>
    public List<string> News { get; } = [];

    public long Earned { get; set; }

    /// <summary>The player's gold at the end of the day.</summary>
    public int Gold { get; set; }
}
