using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Tasks;

/// <content>Runs tasks with the same ID one after another.</content>
public static partial class TaskUtil
{
    public const int MaxExclusiveTasks = 256;

    private static readonly Lock ExclusiveLock = new();
    private static readonly Dictionary<string, SequentialTaskQueue> ExclusiveTasks = new(StringComparer.Ordinal);

    /// <summary>
    /// Creates and runs a task when all earlier tasks with the same ID have ended. The returned task has the same outcome.
    /// </summary>
    /// <param name="id">The ID, or null to use the name of the method that creates the task.</param>
    public static Task RunExclusively(Func<Task> taskCreator, string? id = null) =>
        RunExclusively<bool>(taskCreator, id ?? GetMethodId(taskCreator));

    /// <inheritdoc cref="RunExclusively(Func{Task}, string)"/>
    public static Task<T> RunExclusively<T>(Func<Task<T>> taskCreator, string? id = null) =>
        RunExclusively<T>((Func<Task>)taskCreator, id ?? GetMethodId(taskCreator));

    private static string GetMethodId(Delegate taskCreator) => $"{taskCreator.Method.ReflectedType?.Name}.{taskCreator.Method.Name}";

    /// <typeparam name="T">The result type of the created task, or bool if the task has no result.</typeparam>
    private static Task<T> RunExclusively<T>(Func<Task> taskCreator, string queueId)
    {
        var completionSource = new TaskCompletionSource<T>();
        SequentialTaskQueue? queue;
        var mustStartQueue = false;
        lock (ExclusiveLock)
        {
            queue = FindOrAddQueue(queueId);
            if (queue != null)
            {
                mustStartQueue = queue.Enqueue(taskCreator, completionSource);
            }
        }

        if (queue == null)
        {
            // This check always fails, and logs the error.
            Preconditions.True(false, "Too many exclusive tasks are created {0}", MaxExclusiveTasks);
            completionSource.SetException(new InvalidOperationException($"Too many exclusive tasks are created {MaxExclusiveTasks}"));
        }
        else if (mustStartQueue)
        {
            _ = queue.RunAll();
        }

        return completionSource.Task;
    }

    private static SequentialTaskQueue? FindOrAddQueue(string id)
    {
        if (!ExclusiveTasks.TryGetValue(id, out var queue) && ExclusiveTasks.Count < MaxExclusiveTasks)
        {
            queue = new SequentialTaskQueue(ExclusiveLock, () => RemoveQueue(id, queue!));
            ExclusiveTasks.Add(id, queue);
        }

        return queue;
    }

    private static void RemoveQueue(string id, SequentialTaskQueue emptyQueue)
    {
        // After ClearExclusiveTasks, the ID may already have a new queue.
        if (ExclusiveTasks.TryGetValue(id, out var currentQueue) && currentQueue == emptyQueue)
        {
            ExclusiveTasks.Remove(id);
        }
    }

    private static void ClearExclusiveTasks()
    {
        lock (ExclusiveLock)
        {
            ExclusiveTasks.Clear();
        }
    }
}
