namespace Nexo;

/// <summary>
/// Collects garbage in small portions at the end of a frame. The runtime on its own would collect less often, but with noticeable pauses.
/// </summary>
/// <remarks>The memory of large objects is returned to the system while the player is inactive.</remarks>
internal static class GarbageCollectionTrigger
{
    /// <summary>The number of bytes that can be allocated before short-lived objects are collected.</summary>
    private const long AllocationLimit = 2 << 20;

    /// <summary>The amount of garbage from large objects, in bytes, that triggers a collection while the player is active.</summary>
    /// <remarks>Taking a photo of the whole farm leaves this much, and is so slow that the collection goes unnoticed.</remarks>
    private const long LargeGarbageLimit = 32 << 20;
    private const long LargeGarbageLimitWhenIdle = 8 << 20;

    /// <summary>The number of frames without input after which the player counts as inactive.</summary>
    private const int IdleFrameCount = 60;

    private static long _allocatedBytesAtCollection;
    private static long _largeGarbageBytes;
    private static int _lastInputFrame;

    static GarbageCollectionTrigger() => StaticState.OnReset(Reset);

    /// <summary>Reports that a large object has become garbage. <see cref="CollectIfNeeded"/> releases its memory later.</summary>
    public static void ReportLargeGarbage(long bytes) => _largeGarbageBytes += bytes;

    public static void CollectIfNeeded()
    {
        CollectShortLivedObjectsIfNeeded();
        CollectLargeObjectsIfNeeded();
    }

    private static void CollectShortLivedObjectsIfNeeded()
    {
        var allocatedBytes = GC.GetAllocatedBytesForCurrentThread();
        if (allocatedBytes - _allocatedBytesAtCollection > AllocationLimit)
        {
            _allocatedBytesAtCollection = allocatedBytes;

            // The runtime would wait for more garbage, which takes noticeably longer to collect.
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        }
    }

    private static void CollectLargeObjectsIfNeeded()
    {
        if (HostInput.Events.Count > 0 || Touch.IsTouched)
        {
            _lastInputFrame = Time.Frame;
        }

        var isPlayerIdle = Time.Frame - _lastInputFrame > IdleFrameCount;
        var limit = isPlayerIdle ? LargeGarbageLimitWhenIdle : LargeGarbageLimit;
        if (_largeGarbageBytes > limit)
        {
            _largeGarbageBytes = 0;

            // An aggressive collection also returns the memory to the system.
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        }
    }

    private static void Reset()
    {
        _allocatedBytesAtCollection = GC.GetAllocatedBytesForCurrentThread();
        _largeGarbageBytes = 0;
        _lastInputFrame = 0;
    }
}
