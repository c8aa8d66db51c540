/*
 * Two device-load snapshots that share one general payload of numbered text and number slots. The
 * constructor puts the record's name in String1, so the properties start at String2 and must not
 * reuse that slot. A slot's meaning depends on the record: Number1 is a load percentile in the
 * processor record but reserved audio memory in the memory record.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the processor utilisation.</summary>
public class QTrackPerformanceCpuUtilization() : QTrackRecord<QTrackCountdetail>(
    new("countdetail.performance_cpu_utilization", "1.0.0") { String1 = "performance_cpu_utilization" })
{
    // The core count, like the speed and total utilisation below, is sent as text, so the caller
    // does the formatting.
    public string? TotalNumberOfCores { set => Data.String2 = value; }

    public string? TotalSpeedMegaHertz { set => Data.String3 = value; }

    public string? TotalUtilizationPercent { set => Data.String4 = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    // The seven percentiles fill Number1 to Number7 in rising order, from 1p to 99p; swapping two
    // slots would silently mislabel the values.
    public long? PercentLoad1p { set => Data.Number1 = value; }

    public long? PercentLoad5p { set => Data.Number2 = value; }

    public long? PercentLoad25p { set => Data.Number3 = value; }

    public long? PercentLoad50p { set => Data.Number4 = value; }

    public long? PercentLoad75p { set => Data.Number5 = value; }

    public long? PercentLoad95p { set => Data.Number6 = value; }

    public long? PercentLoad99p { set => Data.Number7 = value; }
}

/// <summary>Records how much memory the game uses for audio, graphics, video and other purposes.</summary>
public class QTrackPerformanceMemoryUtilization() : QTrackRecord<QTrackCountdetail>(
    new("countdetail.performance_memory_utilization", "1.0.0") { String1 = "performance_memory_utilization" })
{
    public long? AudioReservedMemory { set => Data.Number1 = value; }

    public long? AudioUsedMemory { set => Data.Number2 = value; }

    public long? GCReservedMemory { set => Data.Number3 = value; }

    public long? GCUsedMemory { set => Data.Number4 = value; }

    public long? GfxReservedMemory { set => Data.Number5 = value; }

    public long? GfxUsedMemory { set => Data.Number6 = value; }

    public long? ProfilerReservedMemory { set => Data.Number7 = value; }

    public long? ProfilerUsedMemory { set => Data.Number8 = value; }

    // Totals, system and video figures travel as text in String2 to String6, while the audio, GC,
    // graphics and profiler figures above are numbers.
    public string? TotalReservedMemory { set => Data.String2 = value; }

    public string? TotalUsedMemory { set => Data.String3 = value; }

    public string? SystemUsedMemory { set => Data.String4 = value; }

    public string? VideoReservedMemory { set => Data.String5 = value; }

    public string? VideoUsedMemory { set => Data.String6 = value; }

    public string? PerformanceProfile { set => Data.String7 = value; }
}
