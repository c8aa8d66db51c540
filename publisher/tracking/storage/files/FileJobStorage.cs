using System.Collections.Concurrent;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>
/// Keeps jobs in text files, one to a line. A worker does all that touches the disk, in the order of the calls; only disposal waits for it.
/// Events are raised on the main thread.
/// </summary>
public partial class FileJobStorage<T> : IBatchedJobStorage<T>
    where T : class
{
    private static readonly Lock LockInstancesObj = new();
    private static readonly ConcurrentDictionary<string, FileJobStorage<T>> Instances = [];

    private readonly Lock _gate = new();
    private readonly ThreadDispatcherBase _mainThreadDispatcher = null!;
    private readonly SingleThreadDispatcher _fileIODispatcher = null!;
    private readonly BatcherSettings _batcherSettings = null!;
    private readonly IJobSerializer<T> _serializer = null!;
    private readonly JobFiles _files = null!;
    private readonly string _path = "";
    private Changes _changes = new();
    private int _queued;
    private volatile int _stored;
    private int _currentBatchId;
    private bool _isInitialized;
    private volatile bool _isDisposed;

    static FileJobStorage() => ProcessState.OnReset(Instances.Clear);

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

    /// <param name="jobPath">The name of the directory below <paramref name="path"/> that holds the files.</param>
    /// <param name="fileName">How the names of the files begin.</param>
    /// <param name="ioDispatcher">Does the work on the disk; a worker of its own when absent.</param>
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
        if (!(Preconditions.NotNull(mainThreadDispatcher, "mainThreadDispatcher")
            & Preconditions.True(!string.IsNullOrEmpty(path), "!string.IsNullOrEmpty(path)")
            & Preconditions.True(!string.IsNullOrEmpty(fileName), "!string.IsNullOrEmpty(fileName)")
            & Preconditions.NotNull(batcherSettings, "batcherSettings")
            & Preconditions.NotNull(serializer, "serializer")))
        {
            _isDisposed = true;
            return;
        }

        _mainThreadDispatcher = mainThreadDispatcher!;
        _batcherSettings = batcherSettings!;
        _serializer = serializer!;

        // Without a limit: only new jobs may be refused, never what happens to stored ones.
        _fileIODispatcher = ioDispatcher ?? new SingleThreadDispatcher(int.MaxValue);
        _path = Path.Combine(path!, jobPath);
        _files = new JobFiles(fileSystem ?? new FileSystem(), _path, fileName!);
        TakeOver();
    }

    public event EventHandler<JobEventArgs<T>>? OnJobLoaded;

    public event EventHandler<InsufficientJobStorageEventArgs<T>>? OnInsufficientJobStorage;

    public bool IsDisposed => _isDisposed;

    /// <summary>Jobs that are not on the disk yet.</summary>
    public int QueuedCount => Volatile.Read(ref _queued);

    /// <summary>Jobs that are on the disk.</summary>
    public int StoredCount => _stored;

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
        if (!(Preconditions.True(job != null, "!job.Equals(default(TJob))") & IsUsable()))
        {
            return;
        }

        // A job reads as the members of an object.
        Func<string> masked = () => SecretMask.MaskJson($"{{{job}}}")[1..^1];
        Log<FileJobStorageLog>.Trace("Storing job call: {0}", masked);
        if (QueuedCount >= _batcherSettings.MaxQueuedJobs)
        {
            // The disk does not keep up; the job lives in memory only.
            return;
        }

        Interlocked.Increment(ref _queued);
        Enqueue(job, []);
    }

    public int BeginBatch()
    {
        if (!IsUsable())
        {
            return 0;
        }

        lock (_gate)
        {
            var id = _currentBatchId;
            Log<FileJobStorageLog>.Trace("Beginning batch #{0}", id);
            var next = _currentBatchId = id >= _batcherSettings.MaxConcurrentBatches ? 0 : id + 1;

            // What is stored from now on belongs to the next batch.
            _changes = new Changes();
            _fileIODispatcher.Invoke(() => SwitchBatch(id, next));
            Log<FileJobStorageLog>.Trace("Current batch switched to #{0}", next);
            return id;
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
            Enqueue(null, done, left);
        }
    }

    public void Remove(IReadOnlyCollection<T> jobs)
    {
        if (IsUsable())
        {
            Enqueue(null, jobs);
        }
    }

    /// <summary>Ends the storage when all that was stored is on the disk.</summary>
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

    private void TakeOver()
    {
        lock (LockInstancesObj)
        {
            if (Instances.TryGetValue(_path, out var other))
            {
                Log<FileJobStorageLog>.Warn(
                    "Creating a file job storage for {0} that already exists in memory.  Make sure you are properly disposing the "
                    + "FileJobStorage (e.g., through TrackPackage.Dispose or BatchedTrackServiceBase.Dispose or BatchedLogService.Dispose) "
                    + "before creating another instance for the same path.",
                    _path);
                other.Dispose();
            }

            Instances[_path] = this;
        }
    }

    /// <summary>Leaves a change to the worker, which takes all at once that have gathered while it was busy.</summary>
    private void Enqueue(T? toStore, IReadOnlyCollection<T> toRemove, IReadOnlyCollection<T>? toKeep = null)
    {
        lock (_gate)
        {
            var changes = _changes;
            var isFirst = changes.ToStore.Count + changes.ToRemove.Count + changes.ToKeep.Count == 0;
            changes.ToRemove.AddRange(toRemove);
            changes.ToKeep.AddRange(toKeep ?? []);
            if (toStore != null)
            {
                changes.ToStore.Add(toStore);
            }

            // Under the lock, so that the worker comes to the changes of each batch in turn.
            if (isFirst)
            {
                _fileIODispatcher.TryInvoke(() => Apply(changes));
            }
        }
    }

    /// <summary>What the worker has not come to yet.</summary>
    private sealed class Changes
    {
        public List<T> ToStore { get; set; } = [];

        public List<T> ToRemove { get; set; } = [];

        /// <summary>Jobs that should be on the disk, but may have found no room.</summary>
        public List<T> ToKeep { get; set; } = [];
    }
}
