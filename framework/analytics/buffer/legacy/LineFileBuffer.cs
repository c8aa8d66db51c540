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
/// event, and the next one after the collector has accepted it.
/// </summary>
public abstract class LineFileBuffer : AbstractBuffer
{
    private const int Pause = 16;
    private static LineFileBuffer? _running;

    private readonly Logger _logger;
    private readonly string _filename;
    private readonly List<Event> _buffer = [];
    private readonly VAConfig _config;
    private readonly ISceneAdapter _adapter;
    private readonly IHttpAdapter _httpAdapter;
    private readonly ConcurrentQueue<BufferTask> _taskQueue = [];
    private readonly ConcurrentQueue<BufferTask> _waitTaskQueue = [];
    private readonly ConcurrentQueue<BufferTask> _priorityTaskQueue = [];
    private readonly object _wake = new();
    private readonly Lock _syncLock = new();
    private readonly Thread _taskQueueThread;
    private readonly Routine _routine;
    private bool _isAwake = true;
    private volatile bool _queueRunning = true;
    private volatile bool _isInProgress;
    private volatile bool _processSendEventTask;

    // Tests restart the game within one process and must not keep the worker of the previous run.
    static LineFileBuffer() => ProcessState.OnReset(static () => _running?.DestroyBuffer());

    protected LineFileBuffer(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter, string? threadName = null)
    {
        _logger = Logger.Factory.Create(GetType());
        _logger.Info("Buffer created...");
        _filename = $"{PathProvider.persistentDataPath}/{bufferFile}";
        (_config, _adapter, _httpAdapter) = (config, adapter, httpAdapter);
        _buffer.AddRange(EventLines.Read(_filename));
        CleanUp(_buffer, WriteToFile);
        _running = this;
        _taskQueueThread = ThreadUtils.RunOnThread(ProcessTaskQueue, threadName);
        _routine = adapter.AttachCoroutine(SendWhenAsked());
    }

    public override void Send(Event ev)
    {
        // Copies the event because callers may reuse its dictionaries before the worker thread writes it.
        Enqueue(new BufferTask(BufferTaskType.Add, ev.Copy()), new BufferTask(BufferTaskType.Persist, null), new BufferTask(BufferTaskType.Send, null));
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

        (_isInProgress, _queueRunning, _running) = (false, false, null);
        Wake();
        _taskQueueThread.Join();
        _adapter.DetachCoroutine(_routine);
        EndWaiting();
        while (!_priorityTaskQueue.IsEmpty || !_taskQueue.IsEmpty)
        {
            ProcessNextTask(true);
        }

        WriteToFile();
        _logger.Info("BufferTaskQueue destroyed after ticks: {0}", 0);
    }

    /// <summary>Called with the events of the previous run before any event is sent. Derived classes can remove events from the list.</summary>
    /// <param name="loaded">The events, oldest first. Removed events are not sent.</param>
    /// <param name="write">Writes the remaining events to the file.</param>
    protected virtual void CleanUp(List<Event> loaded, Action write)
    {
    }

    private bool IsEmpty()
    {
        lock (_buffer)
        {
            return _buffer.Count == 0;
        }
    }

    private void Enqueue(params ReadOnlySpan<BufferTask> tasks)
    {
        foreach (var task in tasks)
        {
            (_isInProgress ? _waitTaskQueue : _taskQueue).Enqueue(task);
        }

        Wake();
    }

    private void ProcessTaskQueue()
    {
        while (_queueRunning)
        {
            lock (_wake)
            {
                while (!_isAwake)
                {
                    Monitor.Wait(_wake);
                }
            }

            ProcessNextTask(false);
            if (_queueRunning)
            {
                Thread.Sleep(Pause);
            }
        }
    }

    /// <summary>Runs the next task in the queue.</summary>
    /// <param name="draining">Whether the buffer is closing. Then events are no longer sent, and the file is written once at the end.</param>
    private void ProcessNextTask(bool draining)
    {
        if (_processSendEventTask)
        {
            return;
        }

        if (_priorityTaskQueue.TryDequeue(out var task) || _taskQueue.TryDequeue(out task))
        {
            Process(task, draining);
        }

        lock (_wake)
        {
            _isAwake = draining || !_queueRunning || !_priorityTaskQueue.IsEmpty || HasPendingEvents();
        }
    }

    private void Wake()
    {
        lock (_wake)
        {
            _isAwake = true;
            Monitor.Pulse(_wake);
        }
    }

    private void Process(BufferTask task, bool draining)
    {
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
                    _buffer.RemoveRange(0, Math.Min(1, _buffer.Count));
                }

                break;
            case BufferTaskType.Persist when !draining:
                WriteToFile();
                break;
            case BufferTaskType.Send when !draining:
                _processSendEventTask = true;
                break;
        }
    }

    private void WriteToFile()
    {
        lock (_syncLock)
        {
            Event[] events;
            lock (_buffer)
            {
                events = [.. _buffer];
            }

            EventLines.Write(_filename, events);
        }
    }

    private IEnumerator SendWhenAsked()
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
        Event? first;
        lock (_buffer)
        {
            first = _buffer.FirstOrDefault();
        }

        if (!_isInProgress && first != null)
        {
            _isInProgress = true;
            _httpAdapter.SendEvent(_config, first, OnSuccess, OnFailure, 0);
        }
    }

    private void OnSuccess(long uid)
    {
        _config.SetSDKOnline();
        _priorityTaskQueue.Enqueue(new BufferTask(BufferTaskType.RemoveHead, null));
        _priorityTaskQueue.Enqueue(new BufferTask(BufferTaskType.Persist, null));
        EndWaiting();
        KickQueue();
    }

    /// <summary>Keeps the event, which is sent again together with the next event.</summary>
    private void OnFailure(long uid)
    {
        _config.SetSDKOffline();
        lock (_buffer)
        {
            // Changes a copy, because the worker thread may be writing the original.
            if (_buffer.FirstOrDefault() is { p: not null } first)
            {
                _buffer[0] = first.Copy();
                _buffer[0].p![VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline] = VAConfig.AnalyticsEventPayloadValueClientOffline;
            }
        }

        EndWaiting();
    }

    /// <summary>Marks the upload as finished and queues the tasks that arrived in the meantime.</summary>
    private void EndWaiting()
    {
        (_isInProgress, _processSendEventTask) = (false, false);
        while (_waitTaskQueue.TryDequeue(out var task))
        {
            _taskQueue.Enqueue(task);
        }

        Wake();
    }
}
