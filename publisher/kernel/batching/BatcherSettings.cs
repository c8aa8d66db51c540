namespace Quenza.Core.Util;

/// <summary>The limits of a <see cref="Batcher{TJob}"/>. Changes take effect immediately.</summary>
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

    /// <summary>The maximum number of batches that can be sent at the same time.</summary>
    public int MaxConcurrentBatches { get; set; } = maxConcurrentBatches;

    public int MaxBatchSize { get; set; } = maxBatchSize;

    /// <summary>The minimum time between two batches. Full batches are sent without waiting.</summary>
    public TimeSpan IntervalTimeSpan { get; set; } = TimeSpan.FromSeconds(interval);

    /// <summary>The maximum number of retries for a job. After that, the job is dropped.</summary>
    public int MaxRetries { get; set; } = maxRetries;

    /// <summary>Whether adding a job to an empty queue restarts the interval between batches.</summary>
    public bool ResetTimerOnNewBatch { get; set; } = resetTimerOnNewBatch;

    /// <summary>
    /// The maximum size of the job storage, in bytes. The batcher itself does not use this limit, because it stores nothing on disk.
    /// </summary>
    public long MaxStorageUsage { get; set; } = maxStorageUsage;
}
