using System.Collections.Concurrent;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>
/// Stores events in an encrypted database. Callers only queue events. A worker thread writes them to the database, selects the oldest ones
/// for sending at a limited rate, and deletes those that the analytics server has accepted.
/// </summary>
public sealed partial class BufferThreadedSqlite : AbstractBuffer
{
    private static readonly TimeSpan CloseTimeout = TimeSpan.FromMilliseconds(200);
    private static readonly Logger Logger = Logger.Factory.Create<BufferThreadedSqlite>();
    private static BufferThreadedSqlite? _runningBuffer;

    private readonly ConcurrentQueue<Event> _pendingQueue = [];
    private readonly ConcurrentStack<EventRow> _readyStack = [];

    /// <summary>The IDs of the events that the analytics server has accepted and that must be deleted from the database.</summary>
    private readonly ConcurrentStack<long> _sentStack = [];
    private readonly object _workerSignal = new();
    private readonly string _bufferFilePath;
    private readonly string _legacyBufferFilePath;
    private readonly VAConfig _config;
    private readonly IHttpAdapter _httpAdapter;
    private readonly string _encryptionKey = EventEncryption.Key;
    private readonly byte[] _initializationVector = EventEncryption.IV;
    private Thread? _workerThread;
    private bool _isClosing;
    private bool _isWorkerSleeping;
    private volatile bool _mustDeleteDatabase;
    private volatile bool _bufferInitializationHasFailed;
    private volatile bool _inProgress;
    private volatile bool _isGamePaused;

    // Tests restart the game within one process and must not keep the worker from the previous run.
    static BufferThreadedSqlite() => StaticState.OnReset(static () => _runningBuffer?.DestroyBuffer());

    public BufferThreadedSqlite(string bufferFileName, VAConfig config, IHttpAdapter httpAdapter)
    {
        _legacyBufferFilePath = Path.Combine(PathProvider.persistentDataPath!, bufferFileName);
        _bufferFilePath = _legacyBufferFilePath + ".db";
        _config = config;
        _httpAdapter = httpAdapter;
        if (httpAdapter is IRejectionReporter reporter)
        {
            reporter.OnRejected += _ => _rejectedEventCount++;
        }
    }

    public override void Send(Event ev)
    {
        if (_bufferInitializationHasFailed)
        {
            Logger.Debug("Cannot enqueue event to sent.");
            return;
        }

        _pendingQueue.Enqueue(ev.Copy());
        WakeWorker();
    }

    /// <summary>Does nothing, because the worker thread writes events as they arrive.</summary>
    public override void Persist()
    {
    }

    /// <summary>Starts the worker thread. Later calls have no effect, because the thread finds new events without them.</summary>
    public override void KickQueue()
    {
        if (_workerThread != null)
        {
            return;
        }

        _runningBuffer = this;
        AppLifeCycleManager.OnPauseStateChanged += OnGamePauseChanged;
        _workerThread = ThreadUtils.RunOnThread(WorkerLooper, "Analytics Buffer SQLite Worker Thread.");
        Logger.Debug("Buffer Sqlite Worker Thread has started.");
    }

    public override bool HasPendingEvents() => !_pendingQueue.IsEmpty;

    /// <summary>
    /// Closes the buffer. Gives the worker thread a short time to write new events, and to delete those that the analytics server has
    /// accepted. Events whose response has not arrived yet are sent again after the next start.
    /// </summary>
    public override void DestroyBuffer()
    {
        AppLifeCycleManager.OnPauseStateChanged -= OnGamePauseChanged;
        lock (_workerSignal)
        {
            _isClosing = true;
            Monitor.PulseAll(_workerSignal);
        }

        var hasWorkerEnded = true;
        if (_workerThread is { IsAlive: true })
        {
            Logger.Debug("Thread is being aborted due to DestroyBuffer.");
            hasWorkerEnded = _workerThread.Join(CloseTimeout);
        }

        _workerThread = null;
        _runningBuffer = null;
        _eventsCountInProgress = 0;
        _readyStack.Clear();
        _inProgress = false;
        if (hasWorkerEnded)
        {
            _pendingQueue.Clear();
            _sentStack.Clear();
        }
        else
        {
            // The worker thread keeps the process alive until all events are written.
            Logger.Error("An exception occurred while aborting and joining the Worker Thread: it is still busy.");
        }
    }

    /// <summary>
    /// Makes the worker thread delete the database when the thread ends. The caller cannot do this, because the thread may still be using
    /// the file.
    /// </summary>
    internal void DeleteDatabaseOnClose() => _mustDeleteDatabase = true;

    private void OnGamePauseChanged(object? sender, PauseStateChangeEventArgs args)
    {
        _isGamePaused = args.IsPaused;
        WakeWorker();
    }

    private void WakeWorker()
    {
        lock (_workerSignal)
        {
            if (_isWorkerSleeping)
            {
                Monitor.PulseAll(_workerSignal);
            }
        }
    }

    /// <summary>Waits until the worker thread's next pass, and returns whether the buffer is closing.</summary>
    /// <remarks>
    /// If the game is paused and nothing is queued, waits until the game resumes or an event arrives, so that the processor can sleep.
    /// </remarks>
    private bool WaitForNextPass(int passIntervalMilliseconds)
    {
        lock (_workerSignal)
        {
            _isWorkerSleeping = _isGamePaused && _pendingQueue.IsEmpty && _sentStack.IsEmpty;
            var isClosing = WaitUntilClosing(_isWorkerSleeping ? Timeout.Infinite : passIntervalMilliseconds);
            _isWorkerSleeping = false;
            return isClosing;
        }
    }

    /// <summary>Waits for the given time, or until another thread wakes the worker thread. Returns whether the buffer is closing.</summary>
    private bool WaitUntilClosing(int timeoutMilliseconds)
    {
        lock (_workerSignal)
        {
            if (!_isClosing)
            {
                Monitor.Wait(_workerSignal, timeoutMilliseconds);
            }

            return _isClosing;
        }
    }
}
