namespace Nexo.Tests;

/// <summary>Counts the memory that code takes. The runtime sometimes counts a little of its own, so the least of several runs holds.</summary>
internal static class MemoryUse
{
    public static long Of(Action action)
    {
        var least = long.MaxValue;
        for (var run = 0; run < 20 && least > 0; run++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            action();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        return least;
    }
}
