namespace Quenza.Core.Util.Storage.Profiling;

/// <summary>Reports disk traffic to a profiler. Profiling is disabled, so the methods do nothing.</summary>
public static class StorageProfiler
{
    public static bool IsEnabled => false;

    public static bool TryActivate() => false;

    /// <param name="dataSize">The number of bytes read.</param>
    public static void RegisterStorageInputTransfer(string file, ulong dataSize)
    {
    }

    /// <param name="dataSize">The number of bytes written.</param>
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
