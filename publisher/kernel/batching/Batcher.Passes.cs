namespace Quenza.Core.Util;

/// <content>Sends queued jobs in batches and handles the results. Only one thread at a time sends batches.</content>
public partial class Batcher<TJob>
{
    private void ProcessQueue(bool ignoresPause)
    {
        if (!TryTakeQueue(out var jobsToSend))
        {
            return;
        }

        try
        {
            bool canContinue;
            do
            {
                Send(new Batch(this, DequeueJobs(jobsToSend, _settings.MaxBatchSize)));

                // A failed batch sets _isWaitingToRetry before it frees its slot, so the slot must be checked first.
                canContinue = jobsToSend.Count > 0 && CanSendAnotherBatch() && !_isWaitingToRetry && (ignoresPause || !_isPaused);
            }
            while (canContinue);
        }
        finally
        {
            RequeueUnsentJobs(jobsToSend);
        }
    }

    /// <summary>
    /// Takes all queued jobs so that they can be sent, and starts a new queue. Returns false if no batch can be sent now.
    /// </summary>
    private bool TryTakeQueue(out Queue<QueuedJob> jobsToSend)
    {
        var now = TimeUtil.CurrentDateTime();
        lock (_lock)
        {
            jobsToSend = _queuedJobs;
            var isBusy = _isSending || _runningAddCount > 0 || !CanSendAnotherBatch();
            if (isBusy || jobsToSend.Count == 0 || !IsBatchDue(now))
            {
                return false;
            }

            // Set the start time before sending. Setting it afterwards would discard a call to SendBatchImmediately in the meantime.
            _intervalStart = now;
            _timeOfLastBatch = now;
            _isWaitingToRetry = false;
            _isSending = true;
            _queuedJobs = new Queue<QueuedJob>();
            return true;
        }
    }

    private bool IsBatchDue(DateTime now)
    {
        var hasFullBatch = _queuedJobs.Count >= _settings.MaxBatchSize && !_isWaitingToRetry;

        // The elapsed time is negative if the system clock was set back. Waiting until the clock has caught up could take hours.
        var elapsed = now - _intervalStart;
        return hasFullBatch || elapsed >= _settings.IntervalTimeSpan || elapsed < TimeSpan.Zero;
    }

    private bool CanSendAnotherBatch() => Volatile.Read(ref _runningBatchCount) < _settings.MaxConcurrentBatches;

    /// <summary>Puts the unsent jobs back in front of newly added jobs, and drops the oldest jobs if the queue is too long.</summary>
    private void RequeueUnsentJobs(Queue<QueuedJob> unsentJobs)
    {
        List<JobDroppedEventArgs<TJob>>? droppedJobs = null;
        lock (_lock)
        {
            foreach (var newJob in _queuedJobs)
            {
                unsentJobs.Enqueue(newJob);
            }

            _queuedJobs = unsentJobs;
            DropOldestJobs(_settings.MaxQueuedJobs, ref droppedJobs);
            _isSending = false;
        }

        RaiseJobDropped(droppedJobs);
    }

    private void Send(Batch batch)
    {
        Interlocked.Increment(ref _runningBatchCount);
        try
        {
            RemoveCanceledJobs(batch);
            if (batch.Jobs.Count > 0)
            {
                _runJobs(batch.Jobs.ConvertAll(static queued => queued.Job), batch.Complete);
            }
            else
            {
                batch.Complete(BatchRetryType.None);
            }
        }
        catch (Exception)
        {
            batch.Complete(BatchRetryType.CountedRetry);
            throw;
        }
    }

    private void RemoveCanceledJobs(Batch batch)
    {
        var subscribers = OnBeforeBatch;
        if (subscribers == null)
        {
            return;
        }

        var jobs = batch.Jobs.ConvertAll(static queued => new CancelableJob<TJob>(queued.Job));
        subscribers(this, new JobBatchEventArgs<TJob>(jobs));

        var canceledJobs = jobs.FindAll(static job => job.IsCanceled);
        if (canceledJobs.Count == 0)
        {
            return;
        }

        batch.Jobs = [.. batch.Jobs.Where((_, i) => !jobs[i].IsCanceled)];
        var droppedJobs = canceledJobs.ConvertAll(
            static job => new JobDroppedEventArgs<TJob>(job.Job, JobDroppedCause.Canceled, job.CancelReason));
        RaiseJobDropped(droppedJobs);
    }

    private void OnBatchCompleted(Batch batch, BatchRetryType retryType)
    {
        try
        {
            if (retryType != BatchRetryType.None)
            {
                Requeue(batch.Jobs, countsAsRetry: retryType == BatchRetryType.CountedRetry);
            }
        }
        finally
        {
            Interlocked.Decrement(ref _runningBatchCount);
        }
    }

    /// <summary>A batch that is being sent. If its result is reported more than once, only the first result is used.</summary>
    private sealed class Batch(Batcher<TJob> owner, List<QueuedJob> jobs)
    {
        private int _isCompleted;

        public List<QueuedJob> Jobs { get; set; } = jobs;

        public void Complete(BatchRetryType retryType)
        {
            var isFirstResult = Interlocked.Exchange(ref _isCompleted, 1) == 0;
            if (isFirstResult)
            {
                owner.OnBatchCompleted(this, retryType);
            }
        }
    }
}
