/*
 * Records a chosen set of engine memory counters and reports them as whole megabytes. Init
 * translates each selected flag into an engine name through GetMetricName and keeps one
 * MemoryCounter per flag in a dictionary. GetPerformanceMemoryUtilization then reads the
 * dictionary through ReadMegabytes, where a missing entry counts as 0. Dispose empties the
 * dictionary and allows a new Init with another selection.
 */
using Nexo;

namespace Quenza.Core.Platform;

/// <summary>Reads the engine's memory counters in megabytes. Not thread-safe.</summary>
/// <remarks>
/// Call <see cref="PerformanceMemoryUtilizationInit"/>, <see cref="GetPerformanceMemoryUtilization"/> and
/// <see cref="PerformanceMemoryUtilizationDispose"/> in this order.
/// </remarks>
public class MemoryUtilizationRecorder
{
    /// <summary>
    /// Shifting right by 20 bits divides by 1,048,576 and drops the remainder, so 5,767,168 bytes
    /// (5.5 MB) are reported as 5.
    /// </summary>
    private const int BitShiftNeededForMbConversion = 20;
    private const string ProfileName = "Nexo Memory Profiler";

    /// <summary>
    /// Contains just the counters that were selected and have an engine name.
    /// </summary>
    private readonly Dictionary<MemoryUtilizationCounters, MemoryCounter> _memoryCounters = [];
    private MemoryUtilizationCounters _countersToRecord;
    private bool _isInitialized;

    /// <summary>
    /// Creates a counter without adding it to the dictionary. A caller that uses this directly must
    /// keep the counter itself.
    /// </summary>
    public static MemoryCounter StartMemoryRecorder(string name) => new(name);

    /// <summary>Starts recording the given memory counters. Does nothing if a recording is already running.</summary>
    public void PerformanceMemoryUtilizationInit(MemoryUtilizationCounters counters)
    {
        // A second call with other counters keeps the running selection. To change it, call
        // PerformanceMemoryUtilizationDispose first.
        if (_isInitialized)
        {
            return;
        }

        _isInitialized = true;
        // Must be set before the loop, because ShouldRecordCounter compares against this field.
        _countersToRecord = counters;
        foreach (var counter in Enum.GetValues<MemoryUtilizationCounters>())
        {
            // Enum.GetValues also yields combined values such as All. GetMetricName returns null
            // for these, so no counter is created for them.
            if (GetMetricName(counter) is { } metricName && ShouldRecordCounter(counter))
            {
                _memoryCounters[counter] = StartMemoryRecorder(metricName);
            }
        }
    }

    /// <summary>Returns whether all given counters were selected for the recording.</summary>
    public bool ShouldRecordCounter(MemoryUtilizationCounters counter) => _countersToRecord.HasFlag(counter);

    /// <summary>Returns the current values of the recorded counters. All other values are 0.</summary>
    public MemoryUtilizationInfo GetPerformanceMemoryUtilization() => new(
        ReadMegabytes(MemoryUtilizationCounters.VideoUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.VideoReservedMemory),
        ReadMegabytes(MemoryUtilizationCounters.TotalUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.TotalReservedMemory),
        ReadMegabytes(MemoryUtilizationCounters.SystemUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.ProfilerUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.ProfilerReservedMemory),
        ProfileName,
        ReadMegabytes(MemoryUtilizationCounters.GxfUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.GxfReservedMemory),
        ReadMegabytes(MemoryUtilizationCounters.GcUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.GcfReservedMemory),
        ReadMegabytes(MemoryUtilizationCounters.AudioUsedMemory),
        ReadMegabytes(MemoryUtilizationCounters.AudioReservedMemory));

    /// <summary>
    /// Until the next Init, reading gives 0 for each counter, because the dictionary is empty.
    /// </summary>
    public void PerformanceMemoryUtilizationDispose()
    {
        _memoryCounters.Clear();
        _isInitialized = false;
    }

    /// <summary>
    /// Null means that the value has no engine counter of its own. A new enum value needs a case
    /// here, or Init skips it silently.
    /// </summary>
    private static string? GetMetricName(MemoryUtilizationCounters counter) => counter switch
    {
        MemoryUtilizationCounters.VideoUsedMemory => MemoryMetric.VideoUsedMemory,
        MemoryUtilizationCounters.VideoReservedMemory => MemoryMetric.VideoReservedMemory,
        MemoryUtilizationCounters.TotalReservedMemory => MemoryMetric.TotalReservedMemory,
        MemoryUtilizationCounters.TotalUsedMemory => MemoryMetric.TotalUsedMemory,
        MemoryUtilizationCounters.ProfilerUsedMemory => MemoryMetric.ProfilerUsedMemory,
        MemoryUtilizationCounters.ProfilerReservedMemory => MemoryMetric.ProfilerReservedMemory,
        MemoryUtilizationCounters.GxfUsedMemory => MemoryMetric.GxfUsedMemory,
        MemoryUtilizationCounters.GxfReservedMemory => MemoryMetric.GxfReservedMemory,
        MemoryUtilizationCounters.GcUsedMemory => MemoryMetric.GcUsedMemory,
        MemoryUtilizationCounters.GcfReservedMemory => MemoryMetric.GcfReservedMemory,
        MemoryUtilizationCounters.AudioUsedMemory => MemoryMetric.AudioUsedMemory,
        MemoryUtilizationCounters.AudioReservedMemory => MemoryMetric.AudioReservedMemory,
        MemoryUtilizationCounters.SystemUsedMemory => MemoryMetric.SystemUsedMemory,
        _ => null,
    };

    private long ReadMegabytes(MemoryUtilizationCounters counter) =>
        _memoryCounters.TryGetValue(counter, out var memoryCounter) ? memoryCounter.Value >> BitShiftNeededForMbConversion : 0;
}
