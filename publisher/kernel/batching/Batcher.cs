using System.Runtime.ExceptionServices;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Collects jobs and sends them in batches, triggered by a heartbeat.</summary>
/// <remarks>
/// Every added job is either still queued, completed as part of a batch, reported by <see cref="OnJobDropped"/>, or returned by
/// <see cref="DrainBatches"/>. Jobs can be added and batches can be completed from any thread. Events and the run function are called on
/// the thread that triggers them, never while the lock is held.
/// </remarks>
public partial class Batcher<TJob> : IDisposable
{
    private readonly Lock _lock = new();
    private readonly BatcherSettings _settings;
    private readonly IHeartBeat _heartBeat;
    private readonly RunJobRetryTypeDelegate<TJob> _runJobs;
    private Queue<QueuedJob> _queuedJobs = new();
    private int _runningBatchCount;
    private int _runningAddCount;
    private bool _isSending;
    private volatile bool _isWaitingToRetry;
    private DateTime _intervalStart;
    private DateTime _timeOfLastBatch;
    private volatile bool _isPaused;
    private volatile bool _isDisposed;

    /// <summary>Creates a batcher whose run function reports whether and how to retry a batch.</summary>
    /// <param name="settings">The limits, or null for the default limits.</param>
    public Batcher(IHeartBeat heartBeat, RunJobRetryTypeDelegate<TJob> runJob, BatcherSettings? settings = null)
    {
        _heartBeat = heartBeat;
        _runJobs = runJob;
        _settings = settings ?? new BatcherSettings(
            maxQueuedJobs: 64000,
            maxConcurrentBatches: 16,
            maxBatchSize: 2000,
            interval: 5,
            maxRetries: 3,
            resetTimerOnNewBatch: false,
            maxStorageUsage: -1);
        if (Preconditions.NotNull(heartBeat, "heartBeat") && Preconditions.NotNull(runJob, "runJob"))
        {
            heartBeat.HeartBeat += OnHeartBeat;
        }
        else
        {
            // Without a heartbeat or a run function, the batcher behaves as if it had been disposed.
            _isDisposed = true;
        }
    }

    /// <summary>
    /// Creates a batcher whose run function reports whether to retry a batch. Each retry counts towards <see cref="MaxRetries"/>.
    /// </summary>
    public Batcher(IHeartBeat heartBeat, RunJobRetryDelegate<TJob> runJob, BatcherSettings? settings = null)
        : this(heartBeat, ToRetryTypeDelegate(runJob), settings)
    {
    }

    /// <summary>Creates a batcher that never retries a batch.</summary>
    public Batcher(IHeartBeat heartBeat, RunJobDelegate<TJob> runJob, BatcherSettings? settings = null)
        : this(heartBeat, ToRetryTypeDelegate(runJob), settings)
    {
    }

    /// <summary>Raised when a job has been removed from the queue and will not be sent again.</summary>
    public event EventHandler<JobDroppedEventArgs<TJob>>? OnJobDropped;

    /// <summary>Raised before a batch is sent. Subscribers can cancel individual jobs.</summary>
    public event EventHandler<JobBatchEventArgs<TJob>>? OnBeforeBatch;

    public bool IsPaused => _isPaused;

    public int MaxQueuedJobs
    {
        get => IsUsable() ? _settings.MaxQueuedJobs : 0;
        set => SetIfValid(value > 0, "value > 0", () => _settings.MaxQueuedJobs = value);
    }

    public int MaxConcurrentBatches
    {
        get => IsUsable() ? _settings.MaxConcurrentBatches : 0;
        set => SetIfValid(value > 0, "value > 0", () => _settings.MaxConcurrentBatches = value);
    }

    public int MaxBatchSize
    {
        get => IsUsable() ? _settings.MaxBatchSize : 0;
        set => SetIfValid(value > 0, "value > 0", () => _settings.MaxBatchSize = value);
    }

    public int MaxRetries
    {
        get => IsUsable() ? _settings.MaxRetries : 0;
        set => SetIfValid(value >= 0, "value >= 0", () => _settings.MaxRetries = value);
    }

    public TimeSpan IntervalTimeSpan
    {
        get => IsUsable() ? _settings.IntervalTimeSpan : TimeSpan.Zero;
        set => SetIfValid(value >= TimeSpan.Zero, "value >= TimeSpan.Zero", () => _settings.IntervalTimeSpan = value);
    }

    public int QueuedJobs
    {
        get
        {
            if (!IsUsable())
            {
                return 0;
            }

            lock (_lock)
            {
                return _queuedJobs.Count;
            }
        }
    }

    /// <summary>The time when jobs were last sent.</summary>
    public DateTime TimeOfLastBatch
    {
        get
        {
            lock (_lock)
            {
                return _timeOfLastBatch;
            }
        }
    }

    /// <summary>Adds a job to the queue. If the queue is full, its oldest job is dropped.</summary>
    public void Add(TJob job)
    {
        if (IsUsable())
        {
            Enqueue(new QueuedJob(job, 0));
        }
    }

    /// <summary>Adds jobs to the queue, in order. No batch is sent until all of them have been added.</summary>
    public void Add(IEnumerable<TJob> jobs)
    {
        if (!IsUsable() || !Preconditions.NotNull(jobs, "jobs"))
        {
            return;
        }

        Interlocked.Increment(ref _runningAddCount);
        try
        {
            foreach (var job in jobs)
            {
                Add(job);
            }
        }
        finally
        {
            Interlocked.Decrement(ref _runningAddCount);
        }
    }

    /// <summary>Sends queued jobs without waiting for the interval, even while the batcher is paused.</summary>
    /// <remarks>Once <see cref="MaxConcurrentBatches"/> batches are being sent, the other jobs remain queued.</remarks>
    public void SendBatchImmediately()
    {
        if (!IsUsable())
        {
            return;
        }

        lock (_lock)
        {
            // The interval is over if it started long ago.
            _intervalStart = DateTime.MinValue;
        }

        ProcessQueue(ignoresPause: true);
    }

    /// <summary>Pauses the automatic sending of jobs until <see cref="Resume"/> is called.</summary>
    public void Pause() => _isPaused = true;

    public void Resume() => _isPaused = false;

    /// <summary>
    /// Removes the queued jobs and returns them in batches. The caller must send the returned jobs, because the batcher no longer does.
    /// </summary>
    /// <remarks>Stops early if the maximum number of concurrent batches is already being sent.</remarks>
    public IEnumerable<IEnumerable<TJob>> DrainBatches()
    {
        if (!IsUsable())
        {
            yield break;
        }

        while (TryDequeueBatch() is { } batch)
        {
            yield return batch;
        }
    }

    /// <summary>Stops the batcher. Jobs that are still queued are neither sent nor reported as dropped.</summary>
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (_isDisposed)
        {
            return;
        }

        if (disposing)
        {
            _heartBeat.HeartBeat -= OnHeartBeat;
        }

        _isDisposed = true;
    }

    private static RunJobRetryTypeDelegate<TJob> ToRetryTypeDelegate(RunJobRetryDelegate<TJob>? runJob)
    {
        if (runJob == null)
        {
            // The other constructor reports the missing function.
            return null!;
        }

        return (jobs, callback) => runJob(jobs, retry => callback(retry ? BatchRetryType.CountedRetry : BatchRetryType.None));
    }

    private static RunJobRetryTypeDelegate<TJob> ToRetryTypeDelegate(RunJobDelegate<TJob>? runJob)
    {
        if (runJob == null)
        {
            // The other constructor reports the missing function.
            return null!;
        }

        return (jobs, callback) => runJob(jobs, () => callback(BatchRetryType.None));
    }

    /// <summary>Removes jobs from the front of the queue: at least one, even if <paramref name="count"/> is not positive.</summary>
    private static List<QueuedJob> DequeueJobs(Queue<QueuedJob> queue, int count)
    {
        var jobs = new List<QueuedJob>(Math.Clamp(count, 1, queue.Count));
        do
        {
            jobs.Add(queue.Dequeue());
        }
        while (jobs.Count < count && queue.Count > 0);
        return jobs;
    }

    private bool IsUsable() => Preconditions.False(_isDisposed, "disposed");

    private void SetIfValid(bool isValid, string rule, Action set)
    {
        if (IsUsable() && Preconditions.True(isValid, rule))
        {
            set();
        }
    }

    private void OnHeartBeat()
    {
        if (IsUsable() && !_isPaused)
        {
            ProcessQueue(ignoresPause: false);
        }
    }

    private void Requeue(List<QueuedJob> jobs, bool countsAsRetry)
    {
        List<JobDroppedEventArgs<TJob>>? droppedJobs = null;
        lock (_lock)
        {
            _isWaitingToRetry = true;

            // Start a new interval, unless SendBatchImmediately was called in the meantime.
            if (_intervalStart != DateTime.MinValue)
            {
                _intervalStart = TimeUtil.CurrentDateTime();
            }

            foreach (var job in jobs)
            {
                if (!countsAsRetry)
                {
                    EnqueueWithinLimit(job, ref droppedJobs);
                }
                else if (job.Retries < _settings.MaxRetries)
                {
                    EnqueueWithinLimit(job with { Retries = job.Retries + 1 }, ref droppedJobs);
                }
                else
                {
                    droppedJobs ??= [];
                    droppedJobs.Add(new JobDroppedEventArgs<TJob>(job.Job, JobDroppedCause.MaxRetriesReached));
                }
            }
        }

        RaiseJobDropped(droppedJobs);
    }

    private void Enqueue(QueuedJob job)
    {
        List<JobDroppedEventArgs<TJob>>? droppedJobs = null;
        lock (_lock)
        {
            if (_queuedJobs.Count == 0 && _settings.ResetTimerOnNewBatch)
            {
                _intervalStart = TimeUtil.CurrentDateTime();
            }

            EnqueueWithinLimit(job, ref droppedJobs);
        }

        RaiseJobDropped(droppedJobs);
    }

    private void EnqueueWithinLimit(QueuedJob job, ref List<JobDroppedEventArgs<TJob>>? droppedJobs)
    {
        DropOldestJobs(_settings.MaxQueuedJobs - 1, ref droppedJobs);
        _queuedJobs.Enqueue(job);
    }

    private void DropOldestJobs(int maxCount, ref List<JobDroppedEventArgs<TJob>>? droppedJobs)
    {
        while (_queuedJobs.Count > maxCount && _queuedJobs.TryDequeue(out var oldest))
        {
            droppedJobs ??= [];
            droppedJobs.Add(new JobDroppedEventArgs<TJob>(oldest.Job, JobDroppedCause.QueueSizeExceeded));
        }
    }

    /// <summary>Raises <see cref="OnJobDropped"/> for every job, then rethrows the first exception thrown by a subscriber.</summary>
    private void RaiseJobDropped(List<JobDroppedEventArgs<TJob>>? droppedJobs)
    {
        ExceptionDispatchInfo? failure = null;
        foreach (var job in droppedJobs ?? [])
        {
            try
            {
                OnJobDropped?.Invoke(this, job);
            }
            catch (Exception e)
            {
                failure ??= ExceptionDispatchInfo.Capture(e);
            }
        }

        failure?.Throw();
    }

    private List<TJob>? TryDequeueBatch()
    {
        lock (_lock)
        {
            if (_queuedJobs.Count == 0 || !CanSendAnotherBatch())
            {
                return null;
            }

            return DequeueJobs(_queuedJobs, _settings.MaxBatchSize).ConvertAll(static queued => queued.Job);
        }
    }

    /// <summary>A queued job, and the number of its retries that count towards <see cref="MaxRetries"/>.</summary>
    private readonly record struct QueuedJob(TJob Job, int Retries);
}
