namespace Quenza.Core.Util;

/// <content>Sends queued jobs in batches and handles the results. Only one thread at a time sends batches.</content>
public partial class Batcher<TJob>
{
    private void ProcessQueue(bool ignoresPause)
    {
        if (!TryBeginPass(out var work))
        {
            return;
        }

        try
        {
            do
            {
                Send(new Batch(this, Take(work, _settings.MaxBatchSize)));
            }
            while (work.Count > 0 && HasFreeSlot() && !_isWaitingToRetry && (ignoresPause || !_isPaused));
        }
        finally
        {
            EndPass(work);
        }
    }

    /// <summary>Takes the queue aside, so that jobs that arrive meanwhile do not mix into the pass.</summary>
    private bool TryBeginPass(out Queue<QueuedJob> work)
    {
        var now = TimeUtil.CurrentDateTime();
        lock (_gate)
        {
            work = _queuedJobs;
            if (_isUpdating || _listsBeingAdded > 0 || work.Count == 0 || !HasFreeSlot() || !IsTimeToSend(now))
            {
                return false;
            }

            // Not at the end of the pass: that would forget who asked meanwhile to send at once.
            _startTimeForNextBatch = _timeOfLastBatch = now;
            _isWaitingToRetry = false;
            _isUpdating = true;
            _queuedJobs = new Queue<QueuedJob>();
            return true;
        }
    }

    private bool IsTimeToSend(DateTime now)
    {
        // A clock that was set back must not hold the jobs until it has caught up.
        var waited = now - _startTimeForNextBatch;
        var isFull = _queuedJobs.Count >= _settings.MaxBatchSize && !_isWaitingToRetry;
        return isFull || waited >= _settings.IntervalTimeSpan || waited < TimeSpan.Zero;
    }

    private bool HasFreeSlot() => Volatile.Read(ref _numRunning) < _settings.MaxConcurrentBatches;

    /// <summary>Puts the unsent jobs back in front of newly added jobs, and drops the oldest jobs if the queue is too long.</summary>
    private void EndPass(Queue<QueuedJob> left)
    {
        List<JobDroppedEventArgs<TJob>>? dropped = null;
        lock (_gate)
        {
            foreach (var job in _queuedJobs)
            {
                left.Enqueue(job);
            }

            _queuedJobs = left;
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
        if (OnBeforeBatch is not { } subscribers)
        {
            return;
        }

        var jobs = batch.Jobs.ConvertAll(static queued => new CancelableJob<TJob>(queued.Job));
        subscribers(this, new JobBatchEventArgs<TJob>(jobs));
        var canceled = jobs.FindAll(static job => job.IsCanceled);
        if (canceled.Count > 0)
        {
            batch.Jobs = [.. batch.Jobs.Where((_, i) => !jobs[i].IsCanceled)];
            Report(canceled.ConvertAll(static job => new JobDroppedEventArgs<TJob>(job.Job, JobDroppedCause.Canceled, job.CancelReason)));
        }
    }

    private void Conclude(Batch batch, BatchRetryType answer)
    {
        try
        {
            if (answer != BatchRetryType.None)
            {
                Requeue(batch.Jobs, answer == BatchRetryType.CountedRetry);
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

        public void Answer(BatchRetryType answer)
        {
            if (Interlocked.Exchange(ref _isAnswered, 1) == 0)
            {
                owner.Conclude(this, answer);
            }
        }
    }
}
