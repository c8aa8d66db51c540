namespace Quenza.Core.Tasks;

/// <content>
/// Waits for any or all of several tasks. The returned task ends on the thread that ended the last required task.
/// </content>
public static partial class TaskUtil
{
    /// <summary>
    /// Returns the first task that ends, regardless of its outcome. If several tasks have already ended, returns the first of these in the
    /// array.
    /// </summary>
    public static Task<Task> WhenAny(params Task[] tasks) => WhenAny((IEnumerable<Task>)tasks);

    /// <inheritdoc cref="WhenAny(Task[])"/>
    public static Task<Task> WhenAny(IEnumerable<Task> tasks) => Task.WhenAny(ToNonEmptyArray(tasks));

    /// <inheritdoc cref="WhenAny(Task[])"/>
    public static Task<Task<T>> WhenAny<T>(params Task<T>[] tasks) => WhenAny((IEnumerable<Task<T>>)tasks);

    /// <inheritdoc cref="WhenAny(Task[])"/>
    public static Task<Task<T>> WhenAny<T>(IEnumerable<Task<T>> tasks) => Task.WhenAny(ToNonEmptyArray(tasks));

    /// <summary>Waits for all tasks to end.</summary>
    /// <remarks>
    /// The returned task contains one exception for each failed task. It is cancelled if no task failed and at least one was cancelled.
    /// </remarks>
    public static Task WhenAll(params Task[] tasks) => WhenAll((IEnumerable<Task>)tasks);

    /// <inheritdoc cref="WhenAll(Task[])"/>
    public static Task WhenAll(IEnumerable<Task> tasks) => CombineResults(tasks, static _ => true);

    /// <summary>Returns the results of all tasks in the given order. Fails in the same cases as <see cref="WhenAll(Task[])"/>.</summary>
    public static Task<T[]> WhenAll<T>(params Task<T>[] tasks) => WhenAll((IEnumerable<Task<T>>)tasks);

    /// <inheritdoc cref="WhenAll{T}(Task{T}[])"/>
    public static Task<T[]> WhenAll<T>(IEnumerable<Task<T>> tasks) =>
        CombineResults(tasks, static endedTasks => Array.ConvertAll(endedTasks, static task => task.Result));

    private static TTask[] ToNonEmptyArray<TTask>(IEnumerable<TTask> tasks)
    {
        var taskArray = ToArrayWithoutNulls(tasks);
        if (taskArray.Length == 0)
        {
            throw new ArgumentException("The tasks argument contains no tasks.", nameof(tasks));
        }

        return taskArray;
    }

    private static TTask[] ToArrayWithoutNulls<TTask>(IEnumerable<TTask> tasks)
    {
        ArgumentNullException.ThrowIfNull(tasks);
        TTask[] taskArray = [.. tasks];
        if (Array.Exists(taskArray, static task => task == null))
        {
            throw new ArgumentException("The tasks argument included a null value.", nameof(tasks));
        }

        return taskArray;
    }

    private static Task<TResult> CombineResults<TTask, TResult>(IEnumerable<TTask> tasks, Func<TTask[], TResult> getResult)
        where TTask : Task
    {
        var allTasks = ToArrayWithoutNulls(tasks);
        if (allTasks.Length == 0)
        {
            return Task.FromResult(getResult(allTasks));
        }

        var completionSource = new TaskCompletionSource<TResult>();
        var exceptions = new List<Exception>();
        var runningCount = allTasks.Length;
        foreach (var task in allTasks)
        {
            task.ContinueWhenEnded(() =>
            {
                var isLast = RecordEnd(task);
                if (isLast)
                {
                    CompleteSource();
                }
            });
        }

        return completionSource.Task;

        bool RecordEnd(TTask task)
        {
            lock (exceptions)
            {
                if (task.IsFaulted)
                {
                    exceptions.Add(task.GetFirstException());
                }

                runningCount--;
                return runningCount == 0;
            }
        }

        void CompleteSource()
        {
            if (exceptions.Count > 0)
            {
                completionSource.TrySetException(exceptions);
            }
            else if (Array.Exists(allTasks, static task => task.IsCanceled))
            {
                completionSource.TrySetCanceled();
            }
            else
            {
                completionSource.TrySetResult(getResult(allTasks));
            }
        }
    }
}
