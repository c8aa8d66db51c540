using System.Collections;
using System.Collections.Concurrent;
using Nexo;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>
/// Stores events in memory and in a file with one encrypted event per line. A worker thread updates both. The main thread sends the oldest
/// event, and the next one after the analytics server has accepted it.
/// </summary>
public abstract class LineFileBuffer : AbstractBuffer
{
    private const int TaskIntervalMilliseconds = 16;
    private static LineFileBuffer? _runningBuffer;

    private readonly Logger _logger;
    private readonly string _filename;
    private readonly List<Event> _buffer = [];
    private readonly VAConfig _config;
    private readonly ISceneAdapter _adapter;
    private readonly IHttpAdapter _httpAdapter;
    private readonly ConcurrentQueue<BufferTask> _taskQueue = [];

    /// <summary>Tasks that arrived during an upload. They are queued when the upload has finished.</summary>
    private readonly ConcurrentQueue<BufferTask> _waitTaskQueue = [];

    /// <summary>Tasks that follow a successful upload. They run before all others.</summary>
    private readonly ConcurrentQueue<BufferTask> _priorityTaskQueue = [];
    private readonly object _workerSignal = new();
    private readonly Lock _syncLock = new();
    private readonly Thread _taskQueueThread;
    private readonly Coroutine _sendCoroutine;
    private bool _isWorkerAwake = true;
    private volatile bool _queueRunning = true;

    /// <summary>Whether an event is being uploaded.</summary>
    private volatile bool _isInProgress;

    /// <summary>Whether the main thread must send the oldest event. Until this has happened, the worker thread runs no tasks.</summary>
    private volatile bool _processSendEventTask;

    // Tests restart the game within one process and must not keep the worker from the previous run.
    static LineFileBuffer() => StaticState.OnReset(static () => _runningBuffer?.DestroyBuffer());

    protected LineFileBuffer(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter, string? threadName = null)
    {
        _logger = Logger.Factory.Create(GetType());
        _logger.Info("Buffer created...");
        _filename = $"{PathProvider.persistentDataPath}/{bufferFile}";
        _config = config;
        _adapter = adapter;
        _httpAdapter = httpAdapter;
        _buffer.AddRange(EventFile.Read(_filename));

        // Derived classes can remove stored events before any of them is sent.
        CleanUp(_buffer, writeFile: WriteToFile);
        _runningBuffer = this;
        _taskQueueThread = ThreadUtils.RunOnThread(ProcessTaskQueue, threadName);
        _sendCoroutine = adapter.AttachCoroutine(SendRequestedEvents());
    }

    public override void Send(Event ev)
    {
        // Copies the event because callers may reuse its dictionaries before the worker thread writes it.
        Enqueue(
            new BufferTask(BufferTaskType.Add, ev.Copy()),
            new BufferTask(BufferTaskType.Persist),
            new BufferTask(BufferTaskType.Send));
    }

    public override void Persist() => Enqueue(new BufferTask(BufferTaskType.Persist, null));

    public override void KickQueue()
    {
        if (!IsEmpty())
        {
            Enqueue(new BufferTask(BufferTaskType.Send, null));
        }
    }

    public override bool HasPendingEvents() => !_taskQueue.IsEmpty || !_waitTaskQueue.IsEmpty || !IsEmpty() || _processSendEventTask;

    public override void DestroyBuffer()
    {
        if (!_queueRunning)
        {
            return;
        }

        _isInProgress = false;
        _queueRunning = false;
        _runningBuffer = null;
        WakeWorker();
        _taskQueueThread.Join();
        _adapter.DetachCoroutine(_sendCoroutine);
        FinishUpload();

        // The worker thread has ended, so the remaining tasks run here.
        while (!_priorityTaskQueue.IsEmpty || !_taskQueue.IsEmpty)
        {
            ProcessNextTask(isClosing: true);
        }

        WriteToFile();
        _logger.Info("BufferTaskQueue destroyed after ticks: 0");
    }

    /// <summary>
    /// Called with the events from the previous run before any event is sent. Derived classes can remove events from the list.
    /// </summary>
    /// <param name="events">The events, oldest first. Removed events are not sent.</param>
    /// <param name="writeFile">Writes the remaining events to the file.</param>
    protected virtual void CleanUp(List<Event> events, Action writeFile)
    {
    }

    private bool IsEmpty()
    {
        lock (_buffer)
        {
            return _buffer.Count == 0;
        }
    }

    /// <summary>Queues tasks for the worker thread. During an upload, new tasks wait until the upload has finished.</summary>
    private void Enqueue(params ReadOnlySpan<BufferTask> tasks)
    {
        foreach (var task in tasks)
        {
            var queue = _isInProgress ? _waitTaskQueue : _taskQueue;
            queue.Enqueue(task);
        }

        WakeWorker();
    }

    private void ProcessTaskQueue()
    {
        while (_queueRunning)
        {
            lock (_workerSignal)
            {
                // ProcessNextTask clears this flag when no tasks are queued and all events have been sent.
                while (!_isWorkerAwake)
                {
                    Monitor.Wait(_workerSignal);
                }
            }

            ProcessNextTask(isClosing: false);
            if (_queueRunning)
            {
                Thread.Sleep(TaskIntervalMilliseconds);
            }
        }
    }

    /// <summary>Runs the next queued task on the worker thread.</summary>
    /// <param name="isClosing">
    /// Whether the buffer is closing. If so, events are no longer sent, and the file is written once at the end.
    /// </param>
    private void ProcessNextTask(bool isClosing)
    {
        if (_processSendEventTask)
        {
            // The main thread has not sent the oldest event yet.
            return;
        }

        if (_priorityTaskQueue.TryDequeue(out var task) || _taskQueue.TryDequeue(out task))
        {
            RunTask(task, isClosing);
        }

        // The worker thread sleeps when no tasks are queued and all events have been sent.
        lock (_workerSignal)
        {
            _isWorkerAwake = isClosing || !_queueRunning || !_priorityTaskQueue.IsEmpty || HasPendingEvents();
        }
    }

    private void WakeWorker()
    {
        lock (_workerSignal)
        {
            _isWorkerAwake = true;
            Monitor.Pulse(_workerSignal);
        }
    }

    private void RunTask(BufferTask task, bool isClosing)
    {
        // While the buffer is closing, no event is sent, and the file is written once at the end.
        switch (task.Type)
        {
            case BufferTaskType.Add:
                lock (_buffer)
                {
                    _buffer.Add(task.TaskEvent!);
                }

                break;
            case BufferTaskType.RemoveHead:
                lock (_buffer)
                {
                    if (_buffer.Count > 0)
                    {
                        _buffer.RemoveAt(0);
                    }
                }

                break;
            case BufferTaskType.Persist when !isClosing:
                WriteToFile();
                break;
            case BufferTaskType.Send when !isClosing:
                // The main thread sends the event and resets this flag.
                _processSendEventTask = true;
                break;
        }
    }

    private void WriteToFile()
    {
        lock (_syncLock)
        {
            Event[] events;

            // Only the copy is made under this lock, so that new events need not wait for the file.
            lock (_buffer)
            {
                events = [.. _buffer];
            }

            EventFile.Write(_filename, events);
        }
    }

    /// <summary>Runs on the main thread, and sends the oldest event whenever the worker thread requests this.</summary>
    private IEnumerator SendRequestedEvents()
    {
        while (_queueRunning)
        {
            if (_processSendEventTask)
            {
                _processSendEventTask = false;
                SendFirstInQueue();
            }

            yield return null;
        }
    }

    private void SendFirstInQueue()
    {
        Event? oldestEvent;
        lock (_buffer)
        {
            oldestEvent = _buffer.FirstOrDefault();
        }

        if (!_isInProgress && oldestEvent != null)
        {
            _isInProgress = true;

            // Only one event is sent at a time, so the callbacks do not need its ID.
            _httpAdapter.SendEvent(_config, oldestEvent, OnSuccess, OnFailure, uid: 0);
        }
    }

    private void OnSuccess(long _)
    {
        _config.SetSDKOnline();
        _priorityTaskQueue.Enqueue(new BufferTask(BufferTaskType.RemoveHead));
        _priorityTaskQueue.Enqueue(new BufferTask(BufferTaskType.Persist));
        FinishUpload();
        KickQueue();
    }

    /// <summary>Keeps the event in the buffer. The next call to <see cref="Send"/> starts another attempt.</summary>
    private void OnFailure(long _)
    {
        _config.SetSDKOffline();
        lock (_buffer)
        {
            // The event that was being uploaded is always the first in the buffer.
            if (_buffer.FirstOrDefault() is { p: not null } failedEvent)
            {
                // Changes a copy, because the worker thread may be writing the original.
                var updatedEvent = failedEvent.Copy();
                EventUtils.AddOnlineStatusToPayload(updatedEvent, VAConfig.AnalyticsEventPayloadValueClientOffline);
                _buffer[0] = updatedEvent;
            }
        }

        FinishUpload();
    }

    /// <summary>Marks the upload as finished and queues the tasks that arrived in the meantime.</summary>
    private void FinishUpload()
    {
        _isInProgress = false;
        _processSendEventTask = false;
        while (_waitTaskQueue.TryDequeue(out var task))
        {
            _taskQueue.Enqueue(task);
        }

        WakeWorker();
    }
}
