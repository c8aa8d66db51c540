namespace Quenza.Core.Util;

/// <content>Sends queued jobs in batches and handles the results. Only one thread at a time sends batches.</content>
public partial class Batcher<TJob>
{
    private void ProcessQueue(bool ignoresPause)
    {
        if (!TryBeginPass(out var jobsToSend))
        {
            return;
        }

        try
        {
            bool canContinue;
            do
            {
                Send(new Batch(this, Take(jobsToSend, _settings.MaxBatchSize)));

                var isStopped = _isWaitingToRetry || (_isPaused && !ignoresPause);
                canContinue = jobsToSend.Count > 0 && HasFreeSlot() && !isStopped;
            }
            while (canContinue);
        }
        finally
        {
            EndPass(jobsToSend);
        }
    }

    /// <summary>Replaces the queue with an empty one, so that jobs added from now on do not mix with the jobs to send.</summary>
    /// <returns>False if no batch can be sent now.</returns>
    private bool TryBeginPass(out Queue<QueuedJob> jobsToSend)
    {
        var now = TimeUtil.CurrentDateTime();
        lock (_gate)
        {
            jobsToSend = _queuedJobs;
            var isBusy = _isUpdating || _listsBeingAdded > 0 || !HasFreeSlot();
            if (isBusy || jobsToSend.Count == 0 || !IsTimeToSend(now))
            {
                return false;
            }

            // Set the start time before sending: setting it afterwards would discard a call of SendBatchImmediately in the meantime.
            _startTimeForNextBatch = now;
            _timeOfLastBatch = now;
            _isWaitingToRetry = false;
            _isUpdating = true;
            _queuedJobs = new Queue<QueuedJob>();
            return true;
        }
    }

    private bool IsTimeToSend(DateTime now)
    {
        var hasFullBatch = _queuedJobs.Count >= _settings.MaxBatchSize && !_isWaitingToRetry;

        // The elapsed time is negative if the system clock was set back. Waiting until the clock has caught up could take hours.
        var elapsed = now - _startTimeForNextBatch;
        return hasFullBatch || elapsed >= _settings.IntervalTimeSpan || elapsed < TimeSpan.Zero;
    }

    private bool HasFreeSlot() => Volatile.Read(ref _numRunning) < _settings.MaxConcurrentBatches;

    /// <summary>Puts the unsent jobs back in front of newly added jobs, and drops the oldest jobs if the queue is too long.</summary>
    private void EndPass(Queue<QueuedJob> unsentJobs)
    {
        List<JobDroppedEventArgs<TJob>>? dropped = null;
        lock (_gate)
        {
            foreach (var newJob in _queuedJobs)
            {
                unsentJobs.Enqueue(newJob);
            }

            _queuedJobs = unsentJobs;
            MakeRoom(_settings.MaxQueuedJobs, ref dropped);
            _isUpdating = false;
        }

        Report(dropped);
    }

    private void Send(Batch batch)
    {
        Interlocked.Increment(ref _numRunning);
        try
        {
            DropCanceled(batch);
            if (batch.Jobs.Count > 0)
            {
                _runJob(batch.Jobs.ConvertAll(static queued => queued.Job), batch.Answer);
            }
            else
            {
                batch.Answer(BatchRetryType.None);
            }
        }
        catch (Exception)
        {
            batch.Answer(BatchRetryType.CountedRetry);
            throw;
        }
    }

    private void DropCanceled(Batch batch)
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
        Report(canceledJobs.ConvertAll(static job => new JobDroppedEventArgs<TJob>(job.Job, JobDroppedCause.Canceled, job.CancelReason)));
    }

    private void Conclude(Batch batch, BatchRetryType retryType)
    {
        try
        {
            if (retryType != BatchRetryType.None)
            {
                Requeue(batch.Jobs, isCounted: retryType == BatchRetryType.CountedRetry);
            }
        }
        finally
        {
            Interlocked.Decrement(ref _numRunning);
        }
    }

    /// <summary>A batch that is being sent. Only the first result is used.</summary>
    private sealed class Batch(Batcher<TJob> owner, List<QueuedJob> jobs)
    {
        private int _isAnswered;

        public List<QueuedJob> Jobs { get; set; } = jobs;

        public void Answer(BatchRetryType retryType)
        {
            var isFirstResult = Interlocked.Exchange(ref _isAnswered, 1) == 0;
            if (isFirstResult)
            {
                owner.Conclude(this, retryType);
            }
        }
    }
}
