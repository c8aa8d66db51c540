namespace Quenza.Core.Util.Storage.Profiling;

/// <summary>The places where a profiler of disk traffic would listen. It is switched off, so reports go nowhere.</summary>
public static class StorageProfiler
{
    public static bool IsEnabled => false;

    public static bool TryActivate() => false;

    /// <param name="dataSize">In bytes.</param>
    public static void RegisterStorageInputTransfer(string file, ulong dataSize)
    {
    }

    /// <param name="dataSize">In bytes.</param>
    public static void RegisterStorageOutputTransfer(string file, ulong dataSize)
    {
    }

    public static void RegisterStorageInputTransfer(Stream inputStream)
    {
    }

    public static void RegisterStorageOutputTransfer(Stream outputStream)
    {
    }
}
