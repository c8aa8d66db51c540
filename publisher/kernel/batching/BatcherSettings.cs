namespace Quenza.Core.Util;

/// <summary>The limits of a batcher. It reads them as it goes, so that changes take effect at once.</summary>
public class BatcherSettings(
    int maxQueuedJobs,
    int maxConcurrentBatches,
    int maxBatchSize,
    float interval,
    int maxRetries,
    bool resetTimerOnNewBatch,
    long maxStorageUsage)
{
    public int MaxQueuedJobs { get; set; } = maxQueuedJobs;

    /// <summary>Most batches that are handed out and not yet answered.</summary>
    public int MaxConcurrentBatches { get; set; } = maxConcurrentBatches;

    public int MaxBatchSize { get; set; } = maxBatchSize;

    /// <summary>Least time between batches, unless a full one is waiting.</summary>
    public TimeSpan IntervalTimeSpan { get; set; } = TimeSpan.FromSeconds(interval);

    /// <summary>Counted retries of a job before it is dropped.</summary>
    public int MaxRetries { get; set; } = maxRetries;

    /// <summary>Whether a job that arrives in an empty queue waits a whole interval.</summary>
    public bool ResetTimerOnNewBatch { get; set; } = resetTimerOnNewBatch;

    /// <summary>Bytes that the owner's job storage may take; the batcher itself stores nothing.</summary>
    public long MaxStorageUsage { get; set; } = maxStorageUsage;
}
