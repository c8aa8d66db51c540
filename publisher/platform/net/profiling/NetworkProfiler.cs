namespace Quenza.Core.Net.Profiling;

/// <summary>Is told of every transfer. It is switched off in this program and keeps nothing.</summary>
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

    /// <summary>Always none.</summary>
    public static object? GetNetworkProfilingResult() => null;

    /// <summary>Always none.</summary>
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
