namespace Quenza.Core.Tasks;

/// <summary>Runs tasks one after another.</summary>
public class TaskLock
{
    private readonly SequentialTaskQueue _queuedTasks = new(new Lock());

    /// <summary>Creates and runs a task when all earlier tasks have ended. The returned task has the same outcome.</summary>
    public Task Lock(Func<Task> taskCreator) => Enqueue<bool>(taskCreator);

    /// <inheritdoc cref="Lock(Func{Task})"/>
    public Task<T> Lock<T>(Func<Task<T>> taskCreator) => Enqueue<T>(taskCreator);

    private Task<T> Enqueue<T>(Func<Task> taskCreator)
    {
        var completionSource = new TaskCompletionSource<T>();
        var mustStartQueue = _queuedTasks.Enqueue(taskCreator, completionSource);
        if (mustStartQueue)
        {
            _ = _queuedTasks.RunAll();
        }

        return completionSource.Task;
    }
}
