using System.Collections.Concurrent;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Stores jobs in text files, with one line per job. Raises its events on the main thread.</summary>
/// <remarks>
/// A worker thread accesses the files, in call order. Only <see cref="Dispose()"/> waits for the worker thread.
/// </remarks>
public partial class FileJobStorage<T> : IBatchedJobStorage<T>
    where T : class
{
    private static readonly Lock InstancesLock = new();
    private static readonly ConcurrentDictionary<string, FileJobStorage<T>> Instances = [];

    private readonly Lock _lock = new();
    private readonly ThreadDispatcherBase _mainThreadDispatcher = null!;
    private readonly SingleThreadDispatcher _fileIODispatcher = null!;
    private readonly BatcherSettings _batcherSettings = null!;
    private readonly IJobSerializer<T> _serializer = null!;
    private readonly JobFiles _files = null!;
    private readonly string _path = "";
    private PendingChanges _pendingChanges = new();
    private int _queuedCount;
    private volatile int _storedCount;
    private int _currentBatchId;
    private bool _isInitialized;
    private volatile bool _isDisposed;

    static FileJobStorage() => StaticState.OnReset(Instances.Clear);

    public FileJobStorage(
        ThreadDispatcherBase? mainThreadDispatcher,
        string jobPath,
        string? path,
        string? fileName,
        BatcherSettings? batcherSettings,
        IJobSerializer<T>? serializer)
        : this(mainThreadDispatcher, jobPath, path, fileName, null, batcherSettings, serializer, null)
    {
    }

    /// <param name="jobPath">The name of the folder within <paramref name="path"/> that contains the files.</param>
    /// <param name="fileName">The prefix of all file names.</param>
    /// <param name="ioDispatcher">The worker thread that accesses the files. If null, the storage creates one.</param>
    public FileJobStorage(
        ThreadDispatcherBase? mainThreadDispatcher,
        string jobPath,
        string? path,
        string? fileName,
        SingleThreadDispatcher? ioDispatcher,
        BatcherSettings? batcherSettings,
        IJobSerializer<T>? serializer,
        IFileSystem? fileSystem)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(mainThreadDispatcher, nameof(mainThreadDispatcher));
        checks.True(!string.IsNullOrEmpty(path), "!string.IsNullOrEmpty(path)");
        checks.True(!string.IsNullOrEmpty(fileName), "!string.IsNullOrEmpty(fileName)");
        checks.NotNull(batcherSettings, nameof(batcherSettings));
        checks.NotNull(serializer, nameof(serializer));
        if (!checks.IsSuccessful)
        {
            _isDisposed = true;
            return;
        }

        _mainThreadDispatcher = mainThreadDispatcher!;
        _batcherSettings = batcherSettings!;
        _serializer = serializer!;

        // The dispatcher's queue is unlimited, because changes to stored jobs must never be rejected, although new jobs may be.
        _fileIODispatcher = ioDispatcher ?? new SingleThreadDispatcher(int.MaxValue);
        _path = Path.Combine(path!, jobPath);
        _files = new JobFiles(fileSystem ?? new FileSystem(), _path, fileName!);
        ReplaceExistingInstance();
    }

    public event EventHandler<JobEventArgs<T>>? OnJobLoaded;

    public event EventHandler<InsufficientJobStorageEventArgs<T>>? OnInsufficientJobStorage;

    public bool IsDisposed => _isDisposed;

    /// <summary>The number of jobs that have not been written to disk yet.</summary>
    public int QueuedCount => Volatile.Read(ref _queuedCount);

    /// <summary>The number of jobs on disk.</summary>
    public int StoredCount => _storedCount;

    public void Init()
    {
        if (Preconditions.True(!_isInitialized && !_isDisposed, "!initialized && !disposed"))
        {
            Log<FileJobStorageLog>.Trace("Initialized called.");
            _isInitialized = true;
            _fileIODispatcher.Invoke(LoadJobs);
        }
    }

    public void Store(T job)
    {
        // The & operator evaluates both conditions, so that each violation is logged.
        if (!(Preconditions.True(job != null, "!job.Equals(default(TJob))") & IsUsable()))
        {
            return;
        }

        // A job's text consists of the members of a JSON object, without its braces.
        Func<string> getMaskedText = () => SecretMask.MaskJson($"{{{job}}}")[1..^1];
        Log<FileJobStorageLog>.Trace("Storing job call: {0}", getMaskedText);
        if (QueuedCount >= _batcherSettings.MaxQueuedJobs)
        {
            // The disk is too slow, so keep this job in memory only.
            return;
        }

        Interlocked.Increment(ref _queuedCount);
        Enqueue(job, jobsToRemove: []);
    }

    public int BeginBatch()
    {
        if (!IsUsable())
        {
            return 0;
        }

        lock (_lock)
        {
            var batchId = _currentBatchId;
            Log<FileJobStorageLog>.Trace("Beginning batch #{0}", batchId);
            var nextBatchId = batchId >= _batcherSettings.MaxConcurrentBatches ? 0 : batchId + 1;
            _currentBatchId = nextBatchId;

            // Jobs stored from now on belong to the next batch.
            _pendingChanges = new PendingChanges();
            _fileIODispatcher.Invoke(() => SwitchBatch(batchId, nextBatchId));
            Log<FileJobStorageLog>.Trace("Current batch switched to #{0}", nextBatchId);
            return batchId;
        }
    }

    public void EndBatch(int batchId)
    {
        if (IsUsable())
        {
            Log<FileJobStorageLog>.Trace("Ending batch #{0}", batchId);
            _fileIODispatcher.Invoke(() => RemoveBatch(batchId));
        }
    }

    public void EndBatch(int batchId, IReadOnlyCollection<T> done, IReadOnlyCollection<T> left)
    {
        if (IsUsable())
        {
            Log<FileJobStorageLog>.Trace("Ending batch #{0}", batchId);
            Enqueue(jobToStore: null, jobsToRemove: done, jobsToStoreIfMissing: left);
        }
    }

    public void Remove(IReadOnlyCollection<T> jobs)
    {
        if (IsUsable())
        {
            Enqueue(jobToStore: null, jobsToRemove: jobs);
        }
    }

    /// <summary>Writes all remaining jobs to disk and closes the storage. Blocks until this is done.</summary>
    public void Dispose()
    {
        Log<FileJobStorageLog>.Trace("Disposing FileJobStorage.");
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (_isDisposed || !disposing)
        {
            return;
        }

        _isDisposed = true;
        _fileIODispatcher.Invoke(Close);
        Log<FileJobStorageLog>.Trace("File I/O thread dispatcher disposed, waiting for jobs to finish...");
        _fileIODispatcher.Dispose();
        Log<FileJobStorageLog>.Trace("File I/O thread jobs finished.");
        Instances.TryRemove(new KeyValuePair<string, FileJobStorage<T>>(_path, this));
    }

    private bool IsUsable() => Preconditions.True(_isInitialized && !_isDisposed, "initialized && !disposed");

    private void ReplaceExistingInstance()
    {
        lock (InstancesLock)
        {
            if (Instances.TryGetValue(_path, out var existing))
            {
                Log<FileJobStorageLog>.Warn(
                    "Creating a file job storage for {0} that already exists in memory.  Make sure you are properly disposing the "
                    + "FileJobStorage (e.g., through TrackPackage.Dispose or BatchedTrackServiceBase.Dispose or BatchedLogService.Dispose) "
                    + "before creating another instance for the same path.",
                    _path);
                existing.Dispose();
            }

            Instances[_path] = this;
        }
    }

    /// <summary>Passes a change to the worker thread. All changes made while the worker thread was busy are applied together.</summary>
    private void Enqueue(T? jobToStore, IReadOnlyCollection<T> jobsToRemove, IReadOnlyCollection<T>? jobsToStoreIfMissing = null)
    {
        lock (_lock)
        {
            var changes = _pendingChanges;
            var wasEmpty = changes.JobsToStore.Count == 0 && changes.JobsToRemove.Count == 0 && changes.JobsToStoreIfMissing.Count == 0;
            changes.JobsToRemove.AddRange(jobsToRemove);
            changes.JobsToStoreIfMissing.AddRange(jobsToStoreIfMissing ?? []);
            if (jobToStore != null)
            {
                changes.JobsToStore.Add(jobToStore);
            }

            // Call this inside the lock, so that the worker thread applies the changes of the batches in the correct order.
            if (wasEmpty)
            {
                _fileIODispatcher.TryInvoke(() => ApplyChanges(changes));
            }
        }
    }

    /// <summary>The changes to the stored jobs that the worker thread has not applied yet.</summary>
    private sealed class PendingChanges
    {
        public List<T> JobsToStore { get; set; } = [];

        public List<T> JobsToRemove { get; set; } = [];

        /// <summary>
        /// Jobs that must stay on disk. Jobs that did not fit on disk earlier are written when these changes are applied.
        /// </summary>
        public List<T> JobsToStoreIfMissing { get; set; } = [];
    }
}
