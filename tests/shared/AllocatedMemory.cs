namespace Nexo.Tests;

/// <summary>Measures how much memory an action allocates.</summary>
/// <remarks>The runtime sometimes allocates a little on the same thread, so the lowest of several measurements counts.</remarks>
internal static class AllocatedMemory
{
    /// <summary>Returns the number of bytes that the action allocates on the current thread.</summary>
    public static long Measure(Action action)
    {
        const int maxRuns = 20;
        var lowest = long.MaxValue;
        for (var run = 0; run < maxRuns && lowest > 0; run++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            action();
            var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            lowest = Math.Min(lowest, allocated);
        }

        return lowest;
    }
}
