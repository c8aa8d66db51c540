namespace Quenza.Core.Platform;

/// <summary>The memory that the program uses and has reserved, in megabytes.</summary>
public sealed class MemoryUtilizationInfo(
    long videoUsedMemory,
    long videoReservedMemory,
    long totalUsedMemory,
    long totalReservedMemory,
    long systemUsedMemory,
    long profilerUsedMemory,
    long profilerReservedMemory,
    string performanceProfile,
    long gfxUsedMemory,
    long gfxReservedMemory,
    long gcUsedMemory,
    long gcReservedMemory,
    long audioUsedMemory,
    long audioReservedMemory)
{
    public MemoryUtilizationInfo()
        : this(0, 0, 0, 0, 0, 0, 0, DeviceInfoConstants.UnknownValue, 0, 0, 0, 0, 0, 0)
    {
    }

    public long VideoUsedMemory { get; } = videoUsedMemory;

    public long VideoReservedMemory { get; } = videoReservedMemory;

    public long TotalUsedMemory { get; } = totalUsedMemory;

    public long TotalReservedMemory { get; } = totalReservedMemory;

    public long SystemUsedMemory { get; } = systemUsedMemory;

    public long ProfilerUsedMemory { get; } = profilerUsedMemory;

    public long ProfilerReservedMemory { get; } = profilerReservedMemory;

    /// <summary>The name of the profiler that measured these values.</summary>
    public string PerformanceProfile { get; } = performanceProfile;

    public long GfxUsedMemory { get; } = gfxUsedMemory;

    public long GfxReservedMemory { get; } = gfxReservedMemory;

    public long GCUsedMemory { get; } = gcUsedMemory;

    public long GCReservedMemory { get; } = gcReservedMemory;

    public long AudioUsedMemory { get; } = audioUsedMemory;

    public long AudioReservedMemory { get; } = audioReservedMemory;
}
