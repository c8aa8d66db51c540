using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <content>The worker thread, which is the only thread that accesses the database.</content>
public sealed partial class BufferThreadedSqlite
{
    private const int MinRetryDelayMilliseconds = 50;
    private const int MaxRetryDelayDoublings = 10;
    private VBufferStorageSqlite? _bufferStorageSystem;

    /// <summary>The number of database failures since events were last written.</summary>
    private int _failureCount;

    /// <summary>The entry point of the worker thread.</summary>
    private void WorkerLooper()
    {
        ProcessEventsUntilClosed();
        if (_mustDeleteDatabase)
        {
            VBufferStorageSqlite.Delete(_bufferFilePath);
        }
    }

    /// <summary>Opens the database, migrates the events of older versions, and processes events until the buffer closes.</summary>
    private void ProcessEventsUntilClosed()
    {
        var passIntervalMilliseconds = 1000 / _config.WorkerThreadFpsFrequency;
        Logger.Debug("FPS emulation wait time (ms) for WorkerThread: {0}", passIntervalMilliseconds);
        using var storage = new VBufferStorageSqlite(_bufferFilePath, _encryptionKey, _initializationVector);
        storage.SetLegacyBufferFilePath(_legacyBufferFilePath);
        _bufferStorageSystem = storage;
        if (!OpenStorage(storage))
        {
            Logger.Error("Buffer Storage system connection has failed for some reason.");
            _bufferInitializationHasFailed = true;
            ThreadDispatcher.GlobalInstance!.RunOnOwnerThreadAsync(OnBufferInitializationError);
            return;
        }

        Logger.Debug("Buffer Storage System connection successful.");

        // If another program has locked the old file, the next start migrates it.
        SafeInvoker.Run(storage.RunMigrationIfNecessary);
        RunPasses(passIntervalMilliseconds);
    }

    /// <summary>
    /// Opens the database, and retries after any failure because another program may have locked the file. Returns false if the buffer
    /// closes before this succeeds. In the meantime, new events wait in memory.
    /// </summary>
    private bool OpenStorage(VBufferStorageSqlite storage)
    {
        var isClosing = false;
        while (!storage.Initialize())
        {
            // When the buffer closes, there is one last attempt.
            if (isClosing)
            {
                return false;
            }

            isClosing = WaitAfterFailure();
        }

        return true;
    }

    /// <summary>
    /// Waits after a database failure, and returns whether the buffer is closing. The delay doubles with each failure, up to 51 seconds,
    /// because each failure adds lines to the log.
    /// </summary>
    private bool WaitAfterFailure()
    {
        var doublings = Math.Min(_failureCount, MaxRetryDelayDoublings);
        _failureCount++;
        return WaitUntilClosing(MinRetryDelayMilliseconds << doublings);
    }

    /// <summary>Writes new events and selects batches for sending until the buffer closes. Then writes the remaining events.</summary>
    private void RunPasses(int passIntervalMilliseconds)
    {
        // These numbers identify the current step in the error message, so they must not change.
        const int WritingEventsStep = 4;
        const int ClosingStep = 6;
        const int SelectingBatchStep = 7;
        const int WaitingStep = 9;

        var tasks = new FrameControlledTaskManager(GetBatchIntervals());
        tasks.Push("Event Sent Task", CollectEventsIntervalTask, FrameControlledTaskOptions.DelayFirstExecution, nameof(WorkerLooper));
        var lifetime = Stopwatch.StartNew();
        var currentStep = WritingEventsStep;
        var hasReceivedEvents = false;
        try
        {
            do
            {
                currentStep = WritingEventsStep;
                CleanUp();
                hasReceivedEvents |= ProcessPendingQueue(skipFailOver: false);

                // Events from earlier runs are not sent until this run has added an event.
                currentStep = SelectingBatchStep;
                if (hasReceivedEvents && !_inProgress && _sentStack.IsEmpty)
                {
                    tasks.Update(deltaTime: 0);
                }

                currentStep = WaitingStep;
            }
            while (!WaitForNextPass(passIntervalMilliseconds));

            currentStep = ClosingStep;
            CleanUp();
            ProcessPendingQueue(skipFailOver: true);
        }
        catch (Exception e)
        {
            Logger.Error(
                "WorkerLoop exception: {0} at State: {1}, Buffer lifetime: {2}s", e.Message, currentStep, lifetime.Elapsed.TotalSeconds, e);
        }
    }

    /// <summary>
    /// Returns the intervals between batches, measured in passes of the worker thread. The first intervals are short, and the last one is
    /// the configured cooldown.
    /// </summary>
    private long[] GetBatchIntervals()
    {
        const int PassesBeforeFirstBatch = 5;
        var passesPerSecond = _config.WorkerThreadFpsFrequency;
        var cooldownSeconds = _config.MaxBatchEventCooldownInSeconds;
        return [PassesBeforeFirstBatch, ToPasses(1), ToPasses(1.5f), ToPasses(2.5f), ToPasses(cooldownSeconds)];

        long ToPasses(float seconds) => (long)(Math.Min(cooldownSeconds, seconds) * passesPerSecond);
    }

    /// <summary>
    /// Deletes the events that the analytics server has accepted. Until this succeeds, no batch is sent, because it would contain the same
    /// events again.
    /// </summary>
    private void CleanUp()
    {
        if (_sentStack.IsEmpty)
        {
            return;
        }

        var acceptedEventIds = new long[_sentStack.Count];
        _sentStack.TryPopRange(acceptedEventIds);
        using var deleteCommand = _bufferStorageSystem!.PrepareEventBatchDelete();
        Array.ForEach(acceptedEventIds, deleteCommand.AddId);
        if (deleteCommand.Execute() < 0)
        {
            _sentStack.PushRange(acceptedEventIds);
            WaitAfterFailure();
        }
    }

    /// <summary>
    /// Writes all queued events to the database in one transaction. Events that cannot be written return to the queue, or are discarded if
    /// <paramref name="skipFailOver"/> is set. Returns false if the queue was empty.
    /// </summary>
    /// <param name="skipFailOver">Whether to discard events that cannot be written.</param>
    private bool ProcessPendingQueue(bool skipFailOver)
    {
        if (_pendingQueue.IsEmpty)
        {
            return false;
        }

        var storage = _bufferStorageSystem!;
        if (!storage.IsReady())
        {
            Logger.Error("Buffer Storage System is not ready. Trying to reinitialize now...");
            storage.Initialize();
        }

        storage.BeginTransaction();
        if (storage.Transaction == null)
        {
            // Another program has locked the database. Without a transaction, each insert would wait for the lock again.
            WaitAfterFailure();
            return true;
        }

        if (TryWritePendingEvents(storage, skipFailOver))
        {
            _failureCount = 0;
        }
        else
        {
            WaitAfterFailure();
        }

        return true;
    }

    /// <summary>
    /// Writes the queued events and commits the transaction. Returns false if events could not be written and were returned to the queue.
    /// If <paramref name="skipFailOver"/> is set, such events are discarded instead.
    /// </summary>
    private bool TryWritePendingEvents(VBufferStorageSqlite storage, bool skipFailOver)
    {
        var hasFailed = false;
        var insertedEvents = new List<Event>();
        using var insertCommand = storage.PrepareEventBatchInsert();
        while (!hasFailed && _pendingQueue.TryDequeue(out var pendingEvent))
        {
            insertCommand.SetEvent(pendingEvent, AnalyticsUtils.GetTime());
            var isInserted = insertCommand.Execute() > 0;
            if (isInserted)
            {
                insertedEvents.Add(pendingEvent);
            }
            else if (!skipFailOver)
            {
                Logger.Error("Inserting event has failed. We'll try again in a moment.");
                _pendingQueue.Enqueue(pendingEvent);
                hasFailed = true;
            }
        }

        var isCommitted = storage.CommitTransaction();
        if (!isCommitted && !skipFailOver)
        {
            insertedEvents.ForEach(_pendingQueue.Enqueue);
            hasFailed = true;
        }

        return !hasFailed;
    }

    /// <summary>
    /// Selects the next batch of events and passes it to the main thread, which sends it. Runs again at the next interval.
    /// </summary>
    private FrameControlledTaskExecutionState CollectEventsIntervalTask()
    {
        var storage = _bufferStorageSystem!;
        if (!storage.IsReady())
        {
            storage.Initialize();
            return FrameControlledTaskExecutionState.Retry;
        }

        if (_inProgress)
        {
            return FrameControlledTaskExecutionState.Retry;
        }

        var rows = storage.PrepareNextEventsForSending(_config.MaxBatchEventCountToSent, Interlocked.Read(ref _lastRejectedEventId));
        var hasSkippedEvents = rows.Length == 0 && Interlocked.Exchange(ref _lastRejectedEventId, 0) > 0;
        if (hasSkippedEvents)
        {
            // All later events have been tried, so the rejected ones are sent again.
            rows = storage.PrepareNextEventsForSending(_config.MaxBatchEventCountToSent);
        }

        if (rows.Length > 0)
        {
            Logger.Debug("Total '{0}' event(s) has been processed to sent.", rows.Length);

            // The last row that is pushed is sent first.
            Array.Reverse(rows);
            _readyStack.PushRange(rows);
            _inProgress = true;
            ThreadDispatcher.GlobalInstance!.RunOnOwnerThreadAsync(OnEventsReady);
        }

        return FrameControlledTaskExecutionState.Retry;
    }
}
