namespace Quenza.Core.Net.Profiling;

/// <summary>Receives the size of each transfer. Profiling is disabled in this program, so nothing is stored.</summary>
public static class NetworkProfiler
{
    public static bool IsEnabled => false;

    public static bool TryActivate() => false;

    public static void RegisterNetworkIncomingTransfer(string url, ulong dataSize)
    {
    }

    public static void RegisterNetworkOutgoingTransfer(string url, ulong dataSize)
    {
    }

    /// <summary>Returns null, because profiling is disabled.</summary>
    public static object? GetNetworkProfilingResult() => null;

    /// <summary>Returns null, because profiling is disabled.</summary>
    public static object? SaveState() => null;

    public static void SetState(object? state)
    {
    }

    public static void Reset()
    {
    }

    public static void Dispose()
    {
    }
}
