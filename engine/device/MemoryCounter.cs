namespace Nexo;

/// <summary>Reads one of the program's memory figures by its name. A name that is not known here, or not on this system, reads 0.</summary>
public sealed class MemoryCounter(string name)
{
    /// <summary>In bytes, at this moment.</summary>
    public long Value => name switch
    {
        "System Used Memory" or "Total Used Memory" => Environment.WorkingSet,
        "Total Reserved Memory" => Reserved(),
        "GC Used Memory" => GC.GetTotalMemory(false),
        "GC Reserved Memory" => GC.GetGCMemoryInfo().TotalCommittedBytes,
        _ => 0,
    };

    private static long Reserved()
    {
        using var process = System.Diagnostics.Process.GetCurrentProcess();
        return process.PrivateMemorySize64;
    }
}
