namespace Quenza.Core.Tasks;

/// <summary>Extension methods that run callbacks when tasks have ended.</summary>
/// <remarks>
/// A callback runs immediately when the task ends, on the thread that ended the task. If a callback throws an exception, the returned task
/// fails.
/// </remarks>
public static partial class QTaskExtensions
{
    /// <summary>
    /// Calls a function when the task has ended, regardless of its outcome. The outcome is not forwarded to the returned task.
    /// </summary>
    public static Task Callback(this Task task, Action<Task> action) => Continue(task, ToFunction(action));

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task Callback<T>(this Task<T> task, Action<Task<T>> action) => Continue(task, ToFunction(action));

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task<TReturnTask> Callback<TReturnTask>(this Task task, Func<Task, TReturnTask> function) => Continue(task, function);

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task<TReturnTask> Callback<TTask, TReturnTask>(this Task<TTask> task, Func<Task<TTask>, TReturnTask> function) =>
        Continue(task, function);

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task Callback(this Task task, Func<Task, Task> function) => Continue(task, function).SynchronousUnwrap();

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task<TReturnTask> Callback<TReturnTask>(this Task task, Func<Task, Task<TReturnTask>> function) =>
        Continue(task, function).SynchronousUnwrap();

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task Callback<TTask>(this Task<TTask> task, Func<Task<TTask>, Task> function) =>
        Continue(task, function).SynchronousUnwrap();

    /// <inheritdoc cref="Callback(Task, Action{Task})"/>
    public static Task<TReturnTask> Callback<TTask, TReturnTask>(this Task<TTask> task, Func<Task<TTask>, Task<TReturnTask>> function) =>
        Continue(task, function).SynchronousUnwrap();

    /// <summary>Returns a task with the outcome of the inner task.</summary>
    public static Task SynchronousUnwrap(this Task<Task> task) => Unwrap(task, static _ => true);

    /// <inheritdoc cref="SynchronousUnwrap(Task{Task})"/>
    public static Task<TTask> SynchronousUnwrap<TTask>(this Task<Task<TTask>> task) => Unwrap(task, static inner => inner.Result);

    /// <summary>Passes the outcome of a finished task to a completion source. Throws if the source is already completed.</summary>
    /// <remarks>The source receives the default value if the task has no result of type <typeparamref name="T"/>.</remarks>
    public static void MarshalResults<T>(this TaskCompletionSource<T> targetCompletionSource, Task srcTask)
    {
        if (!targetCompletionSource.TryCompleteFrom(srcTask))
        {
            throw new InvalidOperationException("The target task was already completed");
        }
    }

    /// <summary>Calls the standard <c>ContinueWith</c> method with the default task scheduler.</summary>
    public static Task<TReturnTask> ContinueWithGeneric<TTask, TReturnTask>(
        this Task<TTask> task, Func<Task<TTask>, TReturnTask> continuationFunction, TaskContinuationOptions options) =>
        task.ContinueWith(continuationFunction, CancellationToken.None, options, TaskScheduler.Default);

    /// <summary>Passes the outcome of a finished task to a completion source. Returns false if the source is already completed.</summary>
    internal static bool TryCompleteFrom<T>(this TaskCompletionSource<T> target, Task endedTask) => endedTask.Status switch
    {
        TaskStatus.RanToCompletion => target.TrySetResult(endedTask is Task<T> valued ? valued.Result : default!),
        TaskStatus.Canceled => target.TrySetCanceled(),
        TaskStatus.Faulted => target.TrySetException(endedTask.GetFirstException()),
        _ => throw new InvalidOperationException("The source task was not completed"),
    };

    private static Task<TResult> Continue<TTask, TResult>(TTask task, Func<TTask, TResult> function)
        where TTask : Task => CompleteWhenEnded<TTask, TResult>(task, (endedTask, source) => source.SetResult(function(endedTask)));

    private static Task<TResult> Unwrap<TInner, TResult>(Task<TInner> task, Func<TInner, TResult> getResult)
        where TInner : Task => CompleteWhenEnded<Task<TInner>, TResult>(task, (outer, source) =>
        {
            if (!outer.IsCompletedSuccessfully)
            {
                source.TryCompleteFrom(outer);
                return;
            }

            var inner = outer.Result ?? throw new InvalidOperationException("The callback returned no task");
            inner.ContinueWhenEnded(() =>
            {
                if (inner.IsCompletedSuccessfully)
                {
                    source.TrySetResult(getResult(inner));
                }
                else
                {
                    source.TryCompleteFrom(inner);
                }
            });
        });

    /// <summary>
    /// Returns the task of a new completion source. When <paramref name="task"/> has ended, calls <paramref name="completeSource"/>, which
    /// must complete this source.
    /// </summary>
    private static Task<TResult> CompleteWhenEnded<TTask, TResult>(TTask task, Action<TTask, TaskCompletionSource<TResult>> completeSource)
        where TTask : Task
    {
        var completionSource = new TaskCompletionSource<TResult>();
        task.ContinueWhenEnded(() =>
        {
            try
            {
                completeSource(task, completionSource);
            }
            catch (Exception e)
            {
                completionSource.TrySetException(e);
            }
        });
        return completionSource.Task;
    }

    private static Func<TTask, bool> ToFunction<TTask>(Action<TTask> action) => task =>
    {
        action(task);
        return true;
    };
}
