namespace Quenza.Qdk.Services.Common;

/// <summary>
/// Keeps the jobs of a batcher over restarts. A job stays until its owner says that it is done, whatever becomes of the batch that it left
/// with. Any thread may call.
/// </summary>
public interface IBatchedJobStorage<T> : IDisposable
{
    /// <summary>A job of an earlier run is there again. Its owner stores it again when he takes it over.</summary>
    event EventHandler<JobEventArgs<T>>? OnJobLoaded;

    /// <summary>The disk is full: jobs live in memory only until the next batch begins.</summary>
    event EventHandler<InsufficientJobStorageEventArgs<T>>? OnInsufficientJobStorage;

    bool IsDisposed { get; }

    /// <summary>Starts the storage, and reads what earlier runs have left. Subscribe to the events first.</summary>
    void Init();

    /// <summary>Keeps a job, in place of an earlier form of the same job.</summary>
    void Store(T job);

    /// <summary>Says that a batch is about to leave, and gives its number.</summary>
    int BeginBatch();

    /// <summary>Says that a batch has ended, and that with it all is done that was stored until it left.</summary>
    void EndBatch(int batchId);

    /// <summary>Says that a batch has been answered, well or badly, and which of its jobs are done and which are left.</summary>
    /// <remarks>A storage that knows only whole batches takes what is left anew.</remarks>
    void EndBatch(int batchId, IReadOnlyCollection<T> done, IReadOnlyCollection<T> left)
    {
        EndBatch(batchId);
        foreach (var job in left)
        {
            Store(job);
        }
    }

    /// <summary>Says that nothing more is to happen with jobs, whatever becomes of their batch.</summary>
    void Remove(IReadOnlyCollection<T> jobs)
    {
    }
}

/// <summary>Announces a job.</summary>
public class JobEventArgs<T>(T job) : EventArgs
{
    public T Job { get; } = job;
}

/// <summary>Announces that the disk is full.</summary>
public class InsufficientJobStorageEventArgs<T>(T? jobCall) : EventArgs
{
    /// <summary>The first job that found no room.</summary>
    public T? JobCall { get; } = jobCall;
}
