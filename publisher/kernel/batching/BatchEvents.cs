namespace Quenza.Core.Util;

/// <summary>Specifies whether a batch is sent again, and whether this counts towards the maximum number of retries.</summary>
public enum BatchRetryType
{
    /// <summary>The batch is complete and is not sent again.</summary>
    None = 0,

    /// <summary>The jobs are queued again, and the retry count of each job is incremented.</summary>
    CountedRetry = 1,

    /// <summary>The jobs are queued again, and their retry counts remain unchanged.</summary>
    UncountedRetry = 2,
}

public enum JobDroppedCause
{
    QueueSizeExceeded = 0,
    MaxRetriesReached = 1,
    Canceled = 2,
}

/// <summary>Sends a batch. Must call <paramref name="callback"/> exactly once, with the result.</summary>
public delegate void RunJobRetryTypeDelegate<T>(IEnumerable<T> jobs, Action<BatchRetryType> callback);

/// <summary>
/// Sends a batch. Must call <paramref name="callback"/> exactly once, with true to retry the batch. Each retry counts towards
/// <see cref="BatcherSettings.MaxRetries"/>.
/// </summary>
public delegate void RunJobRetryDelegate<T>(IEnumerable<T> jobs, Action<bool> callback);

/// <summary>Sends a batch. Must call <paramref name="callback"/> exactly once, when the batch is complete.</summary>
public delegate void RunJobDelegate<T>(IEnumerable<T> jobs, Action callback);

/// <summary>A job that is about to be sent. Event subscribers can cancel the job.</summary>
public class CancelableJob<TJob>(TJob job)
{
    public TJob Job { get; } = job;

    public bool IsCanceled { get; set; }

    public string? CancelReason { get; set; }
}

public class JobBatchEventArgs<TJob>(IEnumerable<CancelableJob<TJob>> jobs) : EventArgs
{
    public IEnumerable<CancelableJob<TJob>> Jobs { get; } = jobs;
}

public class JobDroppedEventArgs<TJob>(TJob job, JobDroppedCause cause, string? cancelReason = null) : EventArgs
{
    public TJob Job { get; } = job;

    public JobDroppedCause Cause { get; } = cause;

    public string? CancelReason { get; } = cancelReason;
}
