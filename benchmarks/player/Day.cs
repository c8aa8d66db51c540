namespace Benchmarks;

/// <summary>What a day has brought to a simulated player.</summary>
internal sealed class Day
{
    /// <summary>What could be had, or was bought, for the first time, and land.</summary>
    public List<string> News { get; } = [];

    public long Earned { get; set; }

    /// <summary>The gold that was left in the evening.</summary>
    public int Purse { get; set; }
}
