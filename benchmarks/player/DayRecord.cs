namespace Benchmarks;

/// <summary>The gold that a simulated player earned on one day, and everything that was new to them.</summary>
internal sealed class DayRecord
{
    /// <summary>
    /// Everything new to the player on this day: items that they unlocked or bought for the first time, and land that they bought.
    /// </summary>
    public List<string> News { get; } = [];

    public long EarnedGold { get; set; }

    /// <summary>The player's gold at the end of the day.</summary>
    public int Gold { get; set; }
}
