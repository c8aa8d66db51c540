using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Threading;

/// <summary>
/// Notifies callers on the main thread when a task has ended. Must be used on the main thread. Callbacks are never called before the method
/// that registers them has returned.
/// </summary>
public static class TaskExtension
{
    public static void ContinueOnMainThread(this Task task, Logger? logger, Action<bool>? completer = null) =>
        task.ContinueWith(
            endedTask =>
            {
                if (endedTask.Exception != null)
                {
                    logger?.Error("Task execution result in exception", endedTask.Exception);
                }

                if (endedTask.IsFaulted)
                {
                    logger?.Error("The Task has been faulted.");
                }
                else if (endedTask.IsCanceled)
                {
                    logger?.Error("The Task has been cancelled.");
                }
                else
                {
                    logger?.Debug("The Task has been completed. But that doesn't mean the process result in success. Please check the logs.");
                }

                // Exceptions of the callback are logged here, because nothing observes the continuation's task.
                SafeInvoker.Run(success => completer?.Invoke(success), endedTask.IsCompletedSuccessfully);
            },
            CancellationToken.None,
            TaskContinuationOptions.None,
            TaskScheduler.FromCurrentSynchronizationContext());

    public static void ContinueOnMainThread<T>(this Task<T> task, Logger? logger, Action<Task<T>, bool>? completer) =>
        ContinueOnMainThread(task, logger, success => completer?.Invoke(task, success));

    public static void ContinueOnMainThread(this Task task, Logger? logger, Action<Task, bool>? completer) =>
        ContinueOnMainThread(task, logger, success => completer?.Invoke(task, success));

    public static void ContinueOnMainThread(this Task task, Action<Task, bool>? completer) => ContinueOnMainThread(task, null, completer);

    public static void ContinueOnMainThread(this Task task, Action<bool>? completer = null) => ContinueOnMainThread(task, null, completer);

    public static void ContinueOnMainThread<T>(this Task<T> task, Action<Task<T>, bool>? completer) =>
        ContinueOnMainThread(task, null, completer);
}

public static class ThreadUtils
{
    /// <summary>
    /// Runs an action on a new thread, which keeps the process alive until it ends. An exception is logged and ends only that thread.
    /// </summary>
    public static Thread RunOnThread(Action action, string? name = null)
    {
        var thread = new Thread(() => SafeInvoker.Run(action)) { Priority = ThreadPriority.Normal };
        if (!string.IsNullOrEmpty(name))
        {
            thread.Name = name;
        }

        thread.Start();
        return thread;
    }
}
