namespace Quenza.Core.Tasks;

/// <summary>Runs tasks one at a time, in the order they were added.</summary>
/// <remarks>
/// A task is created only after the previous task has ended and its result has been passed on. Tasks are created without holding the lock.
/// </remarks>
/// <param name="queueLock">The lock that protects the queue. Several queues can share one lock.</param>
/// <param name="onEmpty">Called when the queue becomes empty, while the lock is held.</param>
internal sealed class SequentialTaskQueue(Lock queueLock, Action? onEmpty = null)
{
    private readonly Queue<Func<Task>> _queuedTasks = new(2);

    /// <summary>Adds a task whose result is passed to <paramref name="source"/>.</summary>
    /// <returns>True if no task was running. The caller must then call <see cref="RunAll"/>.</returns>
    public bool Enqueue<T>(Func<Task> taskCreator, TaskCompletionSource<T> source)
    {
        lock (queueLock)
        {
            _queuedTasks.Enqueue(() => RunTask(taskCreator, source));
            return _queuedTasks.Count == 1;
        }
    }

    /// <summary>Runs tasks until the queue is empty. Each task starts on the thread on which the previous task ended.</summary>
    public async Task RunAll()
    {
        var next = PeekFirst();
        while (next != null)
        {
            await next().SuppressThrowing();
            next = RemoveFirstAndPeek();
        }
    }

    private static async Task RunTask<T>(Func<Task> taskCreator, TaskCompletionSource<T> source)
    {
        var task = CreateTask(taskCreator);
        await task.SuppressThrowing();
        source.TryCompleteFrom(task);
    }

    private static Task CreateTask(Func<Task> taskCreator)
    {
        try
        {
            return taskCreator() ?? throw new InvalidOperationException("The task creator returned no task");
        }
        catch (Exception e)
        {
            return Task.FromException(e);
        }
    }

    private Func<Task> PeekFirst()
    {
        lock (queueLock)
        {
            return _queuedTasks.Peek();
        }
    }

    private Func<Task>? RemoveFirstAndPeek()
    {
        lock (queueLock)
        {
            _queuedTasks.Dequeue();
            if (_queuedTasks.TryPeek(out var next))
            {
                return next;
            }

            // Call this inside the lock, so that no task can be added before the owner has removed the empty queue.
            onEmpty?.Invoke();
            return null;
        }
    }
}
