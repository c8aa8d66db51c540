namespace Nexo;

/// <summary>
/// Collects what frames leave behind little and often, at the end of a frame. Left to itself the runtime waits for much more, and
/// its pause then lasts long enough to be felt.
/// </summary>
internal static class Garbage
{
    private const long Portion = 2 << 20;
    private static long _collectedAt;

    static Garbage() => ProcessState.OnReset(static () => _collectedAt = GC.GetAllocatedBytesForCurrentThread());

    public static void Collect()
    {
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        if (allocated - _collectedAt > Portion)
        {
            _collectedAt = allocated;
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        }
    }
}
