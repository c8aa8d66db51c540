/*
 * Holds the texts that MemoryUtilizationRecorder.GetMetricName assigns to the
 * MemoryUtilizationCounters values and that its Init method uses to create the counters.
 */
namespace Quenza.Core.Platform;

/// <summary>The names of the engine's memory counters.</summary>
public static class MemoryMetric
{
    /// <summary>
    /// The text selects the engine's counter, not the constant's name. The two can differ, as in
    /// GxfUsedMemory, whose text is "Gfx Used Memory", so edit the texts with care.
    /// </summary>
    public const string VideoUsedMemory = "Video Used Memory";
    public const string VideoReservedMemory = "Video Reserved Memory";
    public const string TotalReservedMemory = "Total Reserved Memory";
    public const string TotalUsedMemory = "Total Used Memory";
    public const string ProfilerUsedMemory = "Profiler Used Memory";
    public const string ProfilerReservedMemory = "Profiler Reserved Memory";
    public const string GxfUsedMemory = "Gfx Used Memory";
    public const string GxfReservedMemory = "Gfx Reserved Memory";
    public const string GcUsedMemory = "GC Used Memory";
    public const string GcfReservedMemory = "GC Reserved Memory";
    public const string AudioUsedMemory = "Audio Used Memory";
    public const string AudioReservedMemory = "Audio Reserved Memory";
    public const string SystemUsedMemory = "System Used Memory";
}
