namespace Quenza.Qdk.Services.Common;

/// <summary>Stores the jobs of a batcher, so that they are not lost when the game is closed. Can be called from any thread.</summary>
/// <remarks>A job remains stored until its owner reports that it is done, regardless of which batch it was sent in.</remarks>
public interface IBatchedJobStorage<T> : IDisposable
{
    /// <summary>Raised when a job from a previous run has been loaded. Subscribers that accept the job must store it again.</summary>
    event EventHandler<JobEventArgs<T>>? OnJobLoaded;

    /// <summary>Raised when the disk is full. Jobs are then kept in memory only, until the next batch begins.</summary>
    event EventHandler<InsufficientJobStorageEventArgs<T>>? OnInsufficientJobStorage;

    bool IsDisposed { get; }

    /// <summary>Starts the storage and loads the jobs from previous runs. Subscribe to the events first.</summary>
    void Init();

    /// <summary>Stores a job. Replaces an earlier version of the same job.</summary>
    void Store(T job);

    /// <summary>Begins a batch that is about to be sent, and returns its ID.</summary>
    int BeginBatch();

    /// <summary>Ends a batch, and removes its jobs: those stored after the previous batch began and before this one began.</summary>
    void EndBatch(int batchId);

    /// <summary>
    /// Ends a batch after a response or a failure. Removes the jobs that are done, and stores the others so that they are sent again.
    /// </summary>
    /// <param name="done">The jobs that can be removed.</param>
    /// <param name="left">The jobs that must be sent again.</param>
    /// <remarks>By default, the whole batch is removed, and the remaining jobs are stored again.</remarks>
    void EndBatch(int batchId, IReadOnlyCollection<T> done, IReadOnlyCollection<T> left)
    {
        EndBatch(batchId);
        foreach (var job in left)
        {
            Store(job);
        }
    }

    /// <summary>Deletes jobs that no longer need to be sent, regardless of which batch they belong to.</summary>
    void Remove(IReadOnlyCollection<T> jobs)
    {
    }
}

public class JobEventArgs<T>(T job) : EventArgs
{
    public T Job { get; } = job;
}

/// <summary>Contains the job that could not be stored because the disk is full.</summary>
public class InsufficientJobStorageEventArgs<T>(T? jobCall) : EventArgs
{
    /// <summary>The first job that could not be stored, or null if no job was affected.</summary>
    public T? JobCall { get; } = jobCall;
}
