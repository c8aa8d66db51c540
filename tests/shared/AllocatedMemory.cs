namespace Nexo.Tests;

/// <summary>Measures how much memory an action allocates.</summary>
/// <remarks>The runtime sometimes allocates a little on the same thread, so the lowest of several measurements counts.</remarks>
internal static class AllocatedMemory
{
    /// <summary>Returns the lowest number of bytes that the action allocates on the current thread in up to 20 runs.</summary>
    public static long Measure(Action action)
    {
        const int MaxRunCount = 20;
        var lowestByteCount = long.MaxValue;
        for (var run = 0; run < MaxRunCount && lowestByteCount > 0; run++)
        {
            var byteCountBefore = GC.GetAllocatedBytesForCurrentThread();
            action();
            var allocatedByteCount = GC.GetAllocatedBytesForCurrentThread() - byteCountBefore;
            lowestByteCount = Math.Min(lowestByteCount, allocatedByteCount);
        }

        return lowestByteCount;
    }
}
