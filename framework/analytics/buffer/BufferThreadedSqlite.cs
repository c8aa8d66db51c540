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
/// Stores events in an encrypted database. Callers only queue events. A worker thread writes them to the database, selects the oldest ones for
/// sending at a limited rate, and deletes those that the collector has accepted.
/// </summary>
public sealed partial class BufferThreadedSqlite : AbstractBuffer
{
    private static readonly TimeSpan LongestEnd = TimeSpan.FromMilliseconds(200);
    private static readonly Logger Logger = Logger.Factory.Create<BufferThreadedSqlite>();
    private static BufferThreadedSqlite? _running;

    private readonly ConcurrentQueue<Event> _pendingQueue = [];
    private readonly ConcurrentStack<EventRow> _readyStack = [];
    private readonly ConcurrentStack<long> _sentStack = [];
    private readonly object _end = new();
    private readonly string _bufferFilePath;
    private readonly string _legacyBufferFilePath;
    private readonly VAConfig _config;
    private readonly IHttpAdapter _httpAdapter;
    private readonly string _key = EventEncryption.Key;
    private readonly byte[] _iv = EventEncryption.IV;
    private Thread? _workerThread;
    private bool _isEnding;
    private bool _isResting;
    private volatile bool _isUnwanted;
    private volatile bool _bufferInitializationHasFailed;
    private volatile bool _inProgress;
    private volatile bool _isGamePaused;

    // Tests restart the game within one process and must not keep the worker of the previous run.
    static BufferThreadedSqlite() => ProcessState.OnReset(static () => _running?.DestroyBuffer());

    public BufferThreadedSqlite(string bufferFileName, VAConfig config, IHttpAdapter httpAdapter)
    {
        _legacyBufferFilePath = Path.Combine(PathProvider.persistentDataPath!, bufferFileName);
        _bufferFilePath = _legacyBufferFilePath + ".db";
        (_config, _httpAdapter) = (config, httpAdapter);
        if (httpAdapter is IRefusalReporter reporter)
        {
            reporter.OnRefused += _ => _refusedEventsCount++;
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
        Wake();
    }

    /// <summary>Does nothing, because the worker thread writes events as they arrive.</summary>
    public override void Persist()
    {
    }

    public override void KickQueue()
    {
        if (_workerThread != null)
        {
            return;
        }

        _running = this;
        AppLifeCycleManager.OnPauseStateChanged += FollowGame;
        _workerThread = ThreadUtils.RunOnThread(WorkerLooper, "Analytics Buffer SQLite Worker Thread.");
        Logger.Debug("Buffer Sqlite Worker Thread has started.");
    }

    public override bool HasPendingEvents() => !_pendingQueue.IsEmpty;

    /// <summary>
    /// Closes the buffer. The worker thread gets a short time for a last pass, so that the next start neither loses events nor sends them twice.
    /// </summary>
    public override void DestroyBuffer()
    {
        AppLifeCycleManager.OnPauseStateChanged -= FollowGame;
        lock (_end)
        {
            _isEnding = true;
            Monitor.PulseAll(_end);
        }

        var hasEnded = true;
        if (_workerThread is { IsAlive: true })
        {
            Logger.Debug("Thread is being aborted due to DestroyBuffer.");
            hasEnded = _workerThread.Join(LongestEnd);
        }

        (_workerThread, _running) = (null, null);
        _eventsCountInProgress = 0;
        _readyStack.Clear();
        _inProgress = false;
        if (hasEnded)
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

    /// <summary>Makes the worker thread delete the database when it ends, because it may still use the file when the caller stops waiting.</summary>
    internal void DeleteAtEnd() => _isUnwanted = true;

    private void FollowGame(object? sender, PauseStateChangeEventArgs args)
    {
        _isGamePaused = args.IsPaused;
        Wake();
    }

    private void Wake()
    {
        lock (_end)
        {
            if (_isResting)
            {
                Monitor.PulseAll(_end);
            }
        }
    }

    /// <summary>
    /// Waits until the next pass. If the game is paused and nothing is queued, waits until the game resumes or an event arrives, so that the
    /// processor can sleep.
    /// </summary>
    /// <returns>Whether the buffer is closing.</returns>
    private bool WaitForPass(int milliseconds)
    {
        lock (_end)
        {
            _isResting = _isGamePaused && _pendingQueue.IsEmpty && _sentStack.IsEmpty;
            var hasEnded = WaitForEnd(_isResting ? Timeout.Infinite : milliseconds);
            _isResting = false;
            return hasEnded;
        }
    }

    /// <summary>Waits for a time in milliseconds, or until the buffer closes.</summary>
    /// <returns>Whether the buffer is closing.</returns>
    private bool WaitForEnd(int milliseconds)
    {
        lock (_end)
        {
            return _isEnding || (Monitor.Wait(_end, milliseconds) && _isEnding);
        }
    }
}
