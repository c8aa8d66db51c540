namespace Quenza.Core.Tasks;

/// <summary>Continuations that only run after success; a fault or cancellation goes on to the returned task.</summary>
public static partial class QTaskExtensions
{
    /// <summary>Calls back when the task has run to completion.</summary>
    public static Task CallbackOrForwardErrors(this Task task, Action<Task> ranToCompletionAction) =>
        ContinueSuccess(task, Answering(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors<T>(this Task<T> task, Action<Task<T>> ranToCompletionAction) =>
        ContinueSuccess(task, Answering(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, Func<Task, TReturnTask> ranToCompletionFunction) => ContinueSuccess(task, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task, Func<Task<TTask>, TReturnTask> ranToCompletionFunction) => ContinueSuccess(task, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors(this Task task, Func<Task, Task> ranToCompletionFunction) =>
        ContinueSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task CallbackOrForwardErrors<TTask>(this Task<TTask> task, Func<Task<TTask>, Task> ranToCompletionFunction) =>
        ContinueSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task, Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueSuccess(task, ranToCompletionFunction).SynchronousUnwrap();

    /// <summary>
    /// Calls back when the task has run to completion, and ends the given completion source with the outcome unless somebody
    /// has ended it before.
    /// </summary>
    /// <returns>The task of the completion source.</returns>
    public static Task CallbackOrForwardErrors(
        this Task task, TaskCompletionSource<bool> targetCompletionSource, Action<Task> ranToCompletionAction) =>
        task.CallbackOrForwardErrors(ranToCompletionAction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors<T>(
        this Task<T> task, TaskCompletionSource<bool> targetCompletionSource, Action<Task<T>> ranToCompletionAction) =>
        task.CallbackOrForwardErrors(ranToCompletionAction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, TaskCompletionSource<TReturnTask> targetCompletionSource, Func<Task, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors(
        this Task task, TaskCompletionSource<bool> targetCompletionSource, Func<Task, Task> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TReturnTask>(
        this Task task, TaskCompletionSource<TReturnTask> targetCompletionSource, Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrForwardErrors<TTask>(
        this Task<TTask> task, TaskCompletionSource<bool> targetCompletionSource, Func<Task<TTask>, Task> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrForwardErrors(Task, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrForwardErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrForwardErrors(ranToCompletionFunction).EndInto(targetCompletionSource);

    private static Task<TResult> ContinueSuccess<TTask, TResult>(TTask task, Func<TTask, TResult> function)
        where TTask : Task => Chain<TTask, TResult>(task, (ended, source) =>
        {
            if (ended.IsCompletedSuccessfully)
            {
                source.SetResult(function(ended));
            }
            else
            {
                source.TryMarshalResults(ended);
            }
        });

    private static Task<T> EndInto<T>(this Task task, TaskCompletionSource<T> target)
    {
        task.OnEnd(() => target.TryMarshalResults(task));
        return target.Task;
    }
}
