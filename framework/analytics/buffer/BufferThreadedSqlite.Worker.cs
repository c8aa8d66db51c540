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

    private void WorkerLooper()
    {
        StoreEvents();
        if (_mustDeleteDatabase)
        {
            VBufferStorageSqlite.Delete(_bufferFilePath);
        }
    }

    private void StoreEvents()
    {
        var passWait = 1000 / _config.WorkerThreadFpsFrequency;
        Logger.Debug("FPS emulation wait time (ms) for WorkerThread: {0}", passWait);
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

        // An old file that another program holds can be taken over at the next start.
        Guard.Run(storage.RunMigrationIfNecessary);
        RunPasses(passWait);
    }

    /// <summary>
    /// Opens the database and retries until the buffer closes, because a file that another program has locked fails in many ways. Events wait in
    /// memory meanwhile.
    /// </summary>
    private bool OpenStorage(VBufferStorageSqlite storage)
    {
        var hasEnded = false;
        while (!storage.Initialize())
        {
            if (hasEnded)
            {
                return false;
            }

            hasEnded = WaitAfterFailure();
        }

        return true;
    }

    /// <summary>Waits after a database failure. Each failure adds lines to the log, so the delay doubles each time, up to 51 seconds.</summary>
    /// <returns>Whether the buffer is closing.</returns>
    private bool WaitAfterFailure() => WaitUntilClosing(MinRetryDelayMilliseconds << Math.Min(_failureCount++, MaxRetryDelayDoublings));

    private void RunPasses(int passWait)
    {
        var tasks = new FrameControlledTaskManager(GetBatchIntervals());
        tasks.Push("Event Sent Task", CollectEventsIntervalTask, FrameControlledTaskOptions.DelayFirstExecution, nameof(WorkerLooper));
        var lifetime = Stopwatch.StartNew();
        var (state, hasInserted) = (4, false);
        try
        {
            do
            {
                state = 4;
                CleanUp();
                hasInserted |= ProcessPendingQueue(false);
                state = 7;
                if (hasInserted && !_inProgress && _sentStack.IsEmpty)
                {
                    tasks.Update(0);
                }

                state = 9;
            }
            while (!WaitForNextPass(passWait));

            state = 6;
            CleanUp();
            ProcessPendingQueue(true);
        }
        catch (Exception e)
        {
            Logger.Error("WorkerLoop exception: {0} at State: {1}, Buffer lifetime: {2}s", e.Message, state, lifetime.Elapsed.TotalSeconds, e);
        }
    }

    /// <summary>Returns the intervals between batches, in worker passes. They are short at first and end with the configured cooldown.</summary>
    private long[] GetBatchIntervals()
    {
        var (frequency, cooldown) = (_config.WorkerThreadFpsFrequency, _config.MaxBatchEventCooldownInSeconds);
        return [5, Passes(1), Passes(1.5f), Passes(2.5f), (long)(cooldown * frequency)];

        long Passes(float seconds) => (long)(Math.Min(cooldown, seconds) * frequency);
    }

    /// <summary>
    /// Deletes the events that the collector has accepted. No batch is sent until this succeeds, because the events would be sent again.
    /// </summary>
    private void CleanUp()
    {
        if (_sentStack.IsEmpty)
        {
            return;
        }

        using var delete = _bufferStorageSystem!.PrepareEventBatchDelete();
        var ids = new long[_sentStack.Count];
        _sentStack.TryPopRange(ids);
        Array.ForEach(ids, delete.AddId);
        if (delete.Execute() < 0)
        {
            _sentStack.PushRange(ids);
            WaitAfterFailure();
        }
    }

    /// <summary>Writes all queued events to the database in one transaction. Events that cannot be written return to the queue.</summary>
    /// <param name="skipFailOver">Whether to discard events that cannot be written.</param>
    /// <returns>Whether the queue contained events.</returns>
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
            // Each insert would wait anew for whoever has locked the database.
            WaitAfterFailure();
            return true;
        }

        var isRefused = false;
        var taken = new List<Event>();
        using var insert = storage.PrepareEventBatchInsert();
        while (_pendingQueue.TryDequeue(out var ev))
        {
            taken.Add(ev);
            insert.SetEvent(ev, AnalyticsUtils.GetTime());
            if (insert.Execute() < 1 && !skipFailOver)
            {
                Logger.Error("Inserting event has failed. We'll try again in a moment.");
                taken.RemoveAt(taken.Count - 1);
                _pendingQueue.Enqueue(ev);
                isRefused = true;
                break;
            }
        }

        if (!storage.CommitTransaction() && !skipFailOver)
        {
            taken.ForEach(_pendingQueue.Enqueue);
            isRefused = true;
        }

        if (isRefused)
        {
            WaitAfterFailure();
        }
        else
        {
            _failureCount = 0;
        }

        return true;
    }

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
        if (rows.Length == 0 && Interlocked.Exchange(ref _lastRejectedEventId, 0) > 0)
        {
            // All others have had their turn.
            rows = storage.PrepareNextEventsForSending(_config.MaxBatchEventCountToSent);
        }

        if (rows.Length > 0)
        {
            Logger.Debug("Total '{0}' event(s) has been processed to sent.", rows.Length);
            Array.Reverse(rows);
            _readyStack.PushRange(rows);
            _inProgress = true;
            ThreadDispatcher.GlobalInstance!.RunOnOwnerThreadAsync(OnEventsReady);
        }

        return FrameControlledTaskExecutionState.Retry;
    }
}
