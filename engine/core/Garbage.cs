namespace Nexo;

/// <summary>
/// Collects what frames leave behind little and often, at the end of a frame. Left to itself the runtime waits for much more, and
/// its pause then lasts long enough to be felt. What is left of large things is given back to the system when the player rests.
/// </summary>
internal static class Garbage
{
    private const long Portion = 2 << 20;
    private const long LargePortion = 8 << 20;

    /// <summary>As much as a photo of the whole farm leaves; taking it lasts so long that a little more is not felt.</summary>
    private const long HugePortion = 32 << 20;

    /// <summary>Frames without a touch.</summary>
    private const int Rest = 60;

    private static long _collectedAt;
    private static long _dropped;
    private static int _touchedIn;

    static Garbage() => ProcessState.OnReset(static () => (_collectedAt, _dropped, _touchedIn) = (GC.GetAllocatedBytesForCurrentThread(), 0, 0));

    /// <summary>Notes that something large is no longer needed.</summary>
    public static void Drop(long bytes) => _dropped += bytes;

    public static void Collect()
    {
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        if (allocated - _collectedAt > Portion)
        {
            _collectedAt = allocated;
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        }

        if (HostInput.Events.Count > 0 || Touch.IsTouched)
        {
            _touchedIn = Time.Frame;
        }

        if (_dropped > HugePortion || (_dropped > LargePortion && Time.Frame - _touchedIn > Rest))
        {
            _dropped = 0;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        }
    }
}
