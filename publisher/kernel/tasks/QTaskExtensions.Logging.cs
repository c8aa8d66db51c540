using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <content>Continuations that also log exceptions and cancellation, along with a name for the task.</content>
public static partial class QTaskExtensions
{
    /// <summary>
    /// Calls a function after the task has succeeded. Exceptions and cancellation are logged and forwarded to the returned task.
    /// </summary>
    /// <param name="loggedIfErrors">The name of the task in the log.</param>
    public static Task CallbackOrLogErrors(
        this Task task, LoggerBase logger, string loggedIfErrors, Action<Task> ranToCompletionAction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ToFunction(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task CallbackOrLogErrors<T>(
        this Task<T> task, LoggerBase logger, string loggedIfErrors, Action<Task<T>> ranToCompletionAction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ToFunction(ranToCompletionAction));

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TReturnTask>(
        this Task task, LoggerBase logger, string loggedIfErrors, Func<Task, TReturnTask> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TTask, TReturnTask>(
        this Task<TTask> task, LoggerBase logger, string loggedIfErrors, Func<Task<TTask>, TReturnTask> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task CallbackOrLogErrors(
        this Task task, LoggerBase logger, string loggedIfErrors, Func<Task, Task> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TReturnTask>(
        this Task task, LoggerBase logger, string loggedIfErrors, Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task CallbackOrLogErrors<TTask>(
        this Task<TTask> task, LoggerBase logger, string loggedIfErrors, Func<Task<TTask>, Task> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction).SynchronousUnwrap();

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TTask, TReturnTask>(
        this Task<TTask> task, LoggerBase logger, string loggedIfErrors, Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        ContinueOrLog(task, logger, loggedIfErrors, ranToCompletionFunction).SynchronousUnwrap();

    /// <summary>
    /// Calls a function after the task has succeeded, then completes <paramref name="targetCompletionSource"/>. Exceptions and cancellation
    /// are logged and also passed to the source.
    /// </summary>
    public static Task CallbackOrLogErrors(
        this Task task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Action<Task> ranToCompletionAction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionAction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrLogErrors<T>(
        this Task<T> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Action<Task<T>> ranToCompletionAction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionAction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TReturnTask>(
        this Task task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, TReturnTask> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrLogErrors(
        this Task task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Func<Task, Task> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TReturnTask>(
        this Task task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task CallbackOrLogErrors<TTask>(
        this Task<TTask> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Func<Task<TTask>, Task> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogErrors(Task, LoggerBase, string, TaskCompletionSource{bool}, Action{Task})"/>
    public static Task<TReturnTask> CallbackOrLogErrors<TTask, TReturnTask>(
        this Task<TTask> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<TReturnTask> targetCompletionSource,
        Func<Task<TTask>, Task<TReturnTask>> ranToCompletionFunction) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, ranToCompletionFunction).ForwardTo(targetCompletionSource);

    /// <summary>Logs an exception or cancellation of the task. The returned task has the same outcome.</summary>
    public static Task LogIfAnyErrors(this Task task, LoggerBase logger, string loggedIfErrors) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, static (Task _) => { });

    /// <inheritdoc cref="LogIfAnyErrors(Task, LoggerBase, string)"/>
    public static Task<TTask> LogIfAnyErrors<TTask>(this Task<TTask> task, LoggerBase logger, string loggedIfErrors) =>
        task.CallbackOrLogErrors(logger, loggedIfErrors, static (Task<TTask> endedTask) =>
        {
            (endedTask.Result as Result)?.PreventUncheckedError();
            return endedTask;
        });

    /// <summary>Calls a function if the task has a successful result. Logs an unsuccessful result, an exception or cancellation.</summary>
    /// <remarks>An unsuccessful result does not make the returned task fail.</remarks>
    public static Task CallbackOrLogIfUnsuccessful<TTask>(
        this Task<TTask> task, LoggerBase logger, string loggedIfErrors, Action<Task<TTask>> successfulAction)
        where TTask : Result => MarkExceptionAsObserved(ContinueIfSuccessful(task, logger, loggedIfErrors, endedTask =>
        {
            successfulAction(endedTask);
            return Task.CompletedTask;
        }));

    /// <inheritdoc cref="CallbackOrLogIfUnsuccessful{TTask}(Task{TTask}, LoggerBase, string, Action{Task{TTask}})"/>
    public static Task CallbackOrLogIfUnsuccessful<TTask>(
        this Task<TTask> task, LoggerBase logger, string loggedIfErrors, Func<Task<TTask>, Task> successfulFunction)
        where TTask : Result => ContinueIfSuccessful(task, logger, loggedIfErrors, successfulFunction);

    /// <summary>
    /// Calls a function if the task has a successful result, and logs any other outcome. Then completes
    /// <paramref name="targetCompletionSource"/>.
    /// </summary>
    /// <remarks>The completion source receives true after the callback, and false if the result is unsuccessful.</remarks>
    public static Task CallbackOrLogIfUnsuccessful<TTask>(
        this Task<TTask> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Action<Task<TTask>> successfulAction)
        where TTask : Result =>
        task.CallbackOrLogIfUnsuccessful(logger, loggedIfErrors, successfulAction).ForwardTo(targetCompletionSource);

    /// <inheritdoc cref="CallbackOrLogIfUnsuccessful{TTask}(Task{TTask}, LoggerBase, string, TaskCompletionSource{bool}, Action{Task{TTask}})"/>
    public static Task CallbackOrLogIfUnsuccessful<TTask>(
        this Task<TTask> task,
        LoggerBase logger,
        string loggedIfErrors,
        TaskCompletionSource<bool> targetCompletionSource,
        Func<Task<TTask>, Task> successfulFunction)
        where TTask : Result =>
        task.CallbackOrLogIfUnsuccessful(logger, loggedIfErrors, successfulFunction).ForwardTo(targetCompletionSource);

    private static Task<TResult> ContinueOrLog<TTask, TResult>(
        TTask task, LoggerBase logger, string taskName, Func<TTask, TResult> function)
        where TTask : Task => CompleteWithObservedException<TTask, TResult>(task, (endedTask, source) =>
        {
            if (!endedTask.IsCompletedSuccessfully)
            {
                LogFailure(logger, taskName, endedTask);
                source.TryCompleteFrom(endedTask);
                return;
            }

            try
            {
                source.SetResult(function(endedTask));
            }
            catch (Exception e)
            {
                logger.Error(e, "Callback for task '{0}' has faulted.", taskName);
                source.SetException(e);
            }
        });

    private static Task<bool> ContinueIfSuccessful<TTask>(
        Task<TTask> task, LoggerBase logger, string taskName, Func<Task<TTask>, Task> function)
        where TTask : Result => CompleteWithObservedException<Task<TTask>, Task<bool>>(task, (endedTask, source) =>
        {
            if (!endedTask.IsCompletedSuccessfully)
            {
                LogFailure(logger, taskName, endedTask);
                source.TryCompleteFrom(endedTask);
            }
            else if (endedTask.Result.IsSuccessful)
            {
                source.SetResult(ContinueOnSuccess(function(endedTask), static _ => true));
            }
            else
            {
                logger.Error("Task '{0}' has completed, but with unsuccessful result. {1}", taskName, endedTask.Result.ErrorInfo);
                source.SetResult(Task.FromResult(false));
            }
        }).SynchronousUnwrap();

    private static void LogFailure(LoggerBase logger, string taskName, Task failedTask)
    {
        if (failedTask.IsCanceled)
        {
            logger.Warn("Task '{0}' has been canceled.", taskName);
        }
        else
        {
            logger.Error(failedTask.GetFirstException(), "Task '{0}' has faulted.", taskName);
        }
    }

    /// <summary>
    /// Does the same as <see cref="CompleteWhenEnded"/>, but marks exceptions of the returned task as observed, because they have already
    /// been logged.
    /// </summary>
    private static Task<TResult> CompleteWithObservedException<TTask, TResult>(
        TTask task, Action<TTask, TaskCompletionSource<TResult>> completeSource)
        where TTask : Task => MarkExceptionAsObserved(CompleteWhenEnded(task, completeSource));

    private static Task<T> MarkExceptionAsObserved<T>(Task<T> task)
    {
        task.ContinueWhenEnded(() => _ = task.Exception);
        return task;
    }
}

/// <summary>The log category of <see cref="QTaskExtensions"/>.</summary>
public class QTaskExtensionsLog;
