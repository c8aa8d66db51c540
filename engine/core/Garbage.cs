namespace Nexo;

/// <summary>
/// Collects garbage in small portions at the end of a frame. The runtime on its own would collect less often, but with noticeable pauses.
/// </summary>
/// <remarks>The memory of large objects is returned to the system while the player is inactive.</remarks>
internal static class Garbage
{
    private const long GenerationZeroLimit = 2 << 20;
    private const long UnusedLimitWhenIdle = 8 << 20;

    /// <summary>The amount of garbage from large objects, in bytes, that triggers a full collection while the player is active.</summary>
    /// <remarks>Taking a photo of the whole farm leaves this much, and is so slow that the collection goes unnoticed.</remarks>
    private const long UnusedLimit = 32 << 20;

    /// <summary>The number of frames without input after which the player counts as inactive.</summary>
    private const int IdleFrames = 60;

    private static long _allocatedAtCollection;
    private static long _unusedBytes;
    private static int _lastInputFrame;

    static Garbage() => ProcessState.OnReset(Reset);

    /// <summary>Reports that a large object has become garbage. <see cref="Collect"/> releases its memory later.</summary>
    public static void ReportUnused(long bytes) => _unusedBytes += bytes;

    public static void Collect()
    {
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var allocatedSinceCollection = allocated - _allocatedAtCollection;
        if (allocatedSinceCollection > GenerationZeroLimit)
        {
            _allocatedAtCollection = allocated;
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        }

        if (HostInput.Events.Count > 0 || Touch.IsTouched)
        {
            _lastInputFrame = Time.Frame;
        }

        var isIdle = Time.Frame - _lastInputFrame > IdleFrames;
        var unusedLimit = isIdle ? UnusedLimitWhenIdle : UnusedLimit;
        if (_unusedBytes > unusedLimit)
        {
            _unusedBytes = 0;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        }
    }

    private static void Reset()
    {
        _allocatedAtCollection = GC.GetAllocatedBytesForCurrentThread();
        _unusedBytes = 0;
        _lastInputFrame = 0;
    }
}
