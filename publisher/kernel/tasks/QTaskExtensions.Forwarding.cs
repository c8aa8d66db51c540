namespace Quenza.Core.Tasks;

/// <content>Continuations that run only after success. Exceptions and cancellation are forwarded to the returned task.</content>
public static partial class QTaskExtensions
{
    /// <summary>
    /// Calls a function after the task has succeeded. If the task fails or is cancelled, the returned task fails or is cancelled as well.
    /// </summary>
    public static Task CallbackOrForwardErrors(this Task task, Action<Task> ranToCompletionAction) =>
        ContinueOnSuccess(task, ToFunction(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors<T>(this Task<T> task, Action<Task<T>> ranToCompletionAction) =>
        ContinueOnSuccess(task, ToFunction(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, Func<Task, TReturnTask> ranToCompletionFunction) => ContinueOnSuccess(task, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task, Func<Task<TTask>, TReturnTask> ranToCompletionFunction) => ContinueOnSuccess(task, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors(this Task task, Func<Task, Task> ranToCompletionFunction) =>
        ContinueOnSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueOnSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors<TTask>(this Task<TTask> task, Func<Task<TTask>, Task> ranToCompletionFunction) =>
        ContinueOnSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task, Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueOnSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <summary>
    /// Calls a function after the task has succeeded, and completes <paramref name="targetCompletionSource"/> with the function's outcome.
    /// If the task fails or is cancelled, the completion source fails or is cancelled as well.
    /// </summary>
    /// <remarks>Has no effect on a completion source that is already completed.</remarks>
    /// <returns>The task of the completion source.</returns>
    public static Task CallbackOrForwardErrors(
        this Task task, TaskCompletionSource<bool> targetCompletionSource, Action<Task> ranToCompletionAction) =>
        task.CallbackOrForwardErrors(ranToCompletionAction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors<T>(
        this Task<T> task, TaskCompletionSource<bool> targetCompletionSource, Action<Task<T>> ranToCompletionAction) =>
        task.CallbackOrForwardErrors(ranToCompletionAction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, TaskCompletionSource<TReturnTask> targetCompletionSource, Func<Task, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors(
        this Task task, TaskCompletionSource<bool> targetCompletionSource, Func<Task, Task> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, TaskCompletionSource<TReturnTask> targetCompletionSource, Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors<TTask>(
        this Task<TTask> task, TaskCompletionSource<bool> targetCompletionSource, Func<Task<TTask>, Task> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).ForwardTo(targetCompletionSource);

    private static Task<TResult> ContinueOnSuccess<TTask, TResult>(TTask task, Func<TTask, TResult> function)
        where TTask : Task => CompleteWhenEnded<TTask, TResult>(task, (endedTask, source) =>
        {
            if (endedTask.IsCompletedSuccessfully)
            {
                source.SetResult(function(endedTask));
            }
            else
            {
                source.TryCompleteFrom(endedTask);
            }
        });

    private static Task<T> ForwardTo<T>(this Task task, TaskCompletionSource<T> target)
    {
        task.ContinueWhenEnded(() => target.TryCompleteFrom(task));
        return target.Task;
    }
}
