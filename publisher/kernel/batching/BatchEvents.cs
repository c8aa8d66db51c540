namespace Quenza.Core.Util;

/// <summary>The answer for a batch.</summary>
public enum BatchRetryType
{
    /// <summary>The batch is done.</summary>
    None = 0,

    /// <summary>The jobs of the batch come again, and each counts a retry.</summary>
    CountedRetry = 1,

    /// <summary>The jobs of the batch come again as if they had never left.</summary>
    UncountedRetry = 2,
}

public enum JobDroppedCause
{
    QueueSizeExceeded = 0,
    MaxRetriesReached = 1,
    Canceled = 2,
}

/// <summary>Sends a batch, and calls back exactly once with the answer.</summary>
public delegate void RunJobRetryTypeDelegate<T>(IEnumerable<T> jobs, Action<BatchRetryType> callback);

/// <summary>Sends a batch, and calls back exactly once: true asks for a counted retry.</summary>
public delegate void RunJobRetryDelegate<T>(IEnumerable<T> jobs, Action<bool> callback);

/// <summary>Sends a batch, and calls back exactly once when it is done.</summary>
public delegate void RunJobDelegate<T>(IEnumerable<T> jobs, Action callback);

/// <summary>A job that is about to leave; subscribers may cancel it.</summary>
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
