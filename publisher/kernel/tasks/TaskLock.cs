namespace Quenza.Core.Tasks;

/// <summary>Lets task-producing work of one owner run one after another.</summary>
public class TaskLock
{
    private readonly ExclusiveRuns _queuedTasks = new(new Lock());

    /// <summary>Calls the creator when all earlier work has ended; the returned task ends as the created one.</summary>
    public Task Lock(Func<Task> taskCreator) => Run<bool>(taskCreator);

    /// <inheritdoc cref="Lock(Func{Task})"/>
    public Task<T> Lock<T>(Func<Task<T>> taskCreator) => Run<T>(taskCreator);

    private Task<T> Run<T>(Func<Task> taskCreator)
    {
        var source = new TaskCompletionSource<T>();
        if (_queuedTasks.Enqueue(taskCreator, source))
        {
            _ = _queuedTasks.Pump();
        }

        return source.Task;
    }
}
