namespace Nexo;

/// <summary>
/// Reads a memory statistic of the program by its name. The value is 0 if the name is unknown or the system does not support the statistic.
/// </summary>
public sealed class MemoryCounter(string name)
{
    /// <summary>The current value, in bytes.</summary>
    public long Value => name switch
    {
        "System Used Memory" or "Total Used Memory" => Environment.WorkingSet,
        "Total Reserved Memory" => GetReservedMemory(),
        "GC Used Memory" => GC.GetTotalMemory(forceFullCollection: false),
        "GC Reserved Memory" => GC.GetGCMemoryInfo().TotalCommittedBytes,
        _ => 0,
    };

    private static long GetReservedMemory()
    {
        using var process = System.Diagnostics.Process.GetCurrentProcess();
        return process.PrivateMemorySize64;
    }
}
