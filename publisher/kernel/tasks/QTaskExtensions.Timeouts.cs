using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <content>
/// Timeouts for tasks. If a task ends in time, its callback runs on the thread that ended the task. After a timeout, the dispatcher runs
/// the callback.
/// </content>
public static partial class QTaskExtensions
{
    /// <summary>
    /// Calls a function once, when the task has ended or the timeout has elapsed. The function's second argument is true after a timeout.
    /// </summary>
    /// <remarks>
    /// The returned task has the outcome of the task, or is cancelled after a timeout. A timeout of zero or less never elapses.
    /// </remarks>
    /// <param name="forceTimeout">Cancelling this token triggers the timeout immediately, on the same thread.</param>
    public static Task CallbackWithTimeout(
        this Task task,
        Action<Task, bool> action,
        TimeSpan timeout,
        ThreadDispatcherBase? threadDispatcher,
        CancellationToken forceTimeout = default)
    {
        const bool IsTimedOut = false;
        if (timeout <= TimeSpan.Zero)
        {
            return task.Callback(endedTask => action(endedTask, IsTimedOut));
        }

        var forcedTimeout = new TaskCompletionSource<bool>();
        forceTimeout.Register(() => forcedTimeout.TrySetResult(true));
        return CallAfterTaskOrTimeout(task, action, timeout, threadDispatcher, forcedTimeout.Task);
    }

    /// <inheritdoc cref="CallbackWithTimeout(Task, Action{Task, bool}, TimeSpan, ThreadDispatcherBase, CancellationToken)"/>
    public static Task CallbackWithTimeout<T>(
        this Task<T> task, Action<Task<T>, bool> action, TimeSpan timeout, ThreadDispatcherBase? threadDispatcher)
    {
        const bool IsTimedOut = false;
        if (timeout <= TimeSpan.Zero)
        {
            return task.Callback((Task<T> endedTask) => action(endedTask, IsTimedOut));
        }

        return CallAfterTaskOrTimeout(task, action, timeout, threadDispatcher, forcedTimeout: null);
    }

    /// <summary>
    /// Waits until a task has ended, regardless of its outcome, and returns this task. If the timeout elapses first, the wait is cancelled.
    /// </summary>
    public static Task<Task> Timeout(this Task task, TimeSpan duration, ThreadDispatcherBase? threadDispatcher) =>
        ReturnWhenEnded(task, duration, threadDispatcher);

    /// <inheritdoc cref="Timeout(Task, TimeSpan, ThreadDispatcherBase)"/>
    public static Task<Task<TTask>> Timeout<TTask>(this Task<TTask> task, TimeSpan duration, ThreadDispatcherBase? threadDispatcher) =>
        ReturnWhenEnded(task, duration, threadDispatcher);

    /// <summary>Returns the task's value, or an empty result if the task fails or the timeout elapses first.</summary>
    /// <param name="taskCancellationTokenSource">Cancelled if the result is empty.</param>
    public static async Task<Option<T>> WithTimeout<T>(
        this Task<T> task, TimeSpan timeout, CancellationTokenSource? taskCancellationTokenSource, ThreadDispatcherBase? threadDispatcher)
        where T : class
    {
        var isSuccessful = await TryWaitForSuccess(task, timeout, taskCancellationTokenSource, threadDispatcher).ConfigureAwait(true);
        return isSuccessful ? Option<T>.Create(task.Result) : Option<T>.None();
    }

    /// <inheritdoc cref="WithTimeout{T}(Task{T}, TimeSpan, CancellationTokenSource, ThreadDispatcherBase)"/>
    public static async Task<T?> WithTimeoutStruct<T>(
        this Task<T> task, TimeSpan timeout, CancellationTokenSource? taskCancellationTokenSource, ThreadDispatcherBase? threadDispatcher)
        where T : struct
    {
        var isSuccessful = await TryWaitForSuccess(task, timeout, taskCancellationTokenSource, threadDispatcher).ConfigureAwait(true);
        return isSuccessful ? task.Result : null;
    }

    /// <summary>Blocks until the task has ended or the timeout has elapsed. Ignores exceptions thrown by the task.</summary>
    public static void SafeWait(this Task task, TimeSpan timeout)
    {
        try
        {
            task.Wait(timeout);
        }
        catch (Exception)
        {
            // The caller only waits for the task to end. Its outcome does not matter.
        }
    }

    private static Task<bool> CallAfterTaskOrTimeout<TTask>(
        TTask task, Action<TTask, bool> action, TimeSpan timeout, ThreadDispatcherBase? threadDispatcher, Task? forcedTimeout)
        where TTask : Task
    {
        var delayCancellation = new CancellationTokenSource();
        var delayTask = TaskUtil.Delay(timeout, delayCancellation.Token, threadDispatcher);
        Task timeoutTask = forcedTimeout == null ? delayTask : TaskUtil.WhenAny(forcedTimeout, delayTask);

        return CompleteWhenEnded<Task<Task>, bool>(TaskUtil.WhenAny(task, timeoutTask), (firstTask, source) =>
        {
            using (delayCancellation)
            {
                var isTimedOut = firstTask.Result == timeoutTask;
                delayCancellation.Cancel();
                action(task, isTimedOut);

                if (isTimedOut)
                {
                    source.TrySetCanceled();
                }
                else
                {
                    source.TryCompleteFrom(task);
                }
            }
        });
    }

    private static Task<TTask> ReturnWhenEnded<TTask>(TTask task, TimeSpan timeout, ThreadDispatcherBase? threadDispatcher)
        where TTask : Task
    {
        var delayCancellation = new CancellationTokenSource();
        var delayTask = TaskUtil.Delay(timeout, delayCancellation.Token, threadDispatcher);

        return CompleteWhenEnded<Task<Task>, TTask>(TaskUtil.WhenAny(task, delayTask), (firstTask, source) =>
        {
            using (delayCancellation)
            {
                delayCancellation.Cancel();

                var isTimedOut = firstTask.Result == delayTask;
                if (isTimedOut)
                {
                    source.TrySetCanceled();
                }
                else
                {
                    source.TrySetResult(task);
                }
            }
        });
    }

    /// <summary>
    /// Returns whether the task succeeds before the timeout elapses. Otherwise, cancels <paramref name="taskCancellationTokenSource"/>.
    /// </summary>
    /// <param name="timeout">If zero, the method does not wait, so a task that is still running counts as failed.</param>
    private static async Task<bool> TryWaitForSuccess(
        Task task, TimeSpan timeout, CancellationTokenSource? taskCancellationTokenSource, ThreadDispatcherBase? threadDispatcher)
    {
        if (timeout < TimeSpan.Zero)
        {
            throw new ArgumentOutOfRangeException(nameof(timeout), $"wrong timeout: {timeout}");
        }

        var isInTime = true;
        if (timeout > TimeSpan.Zero)
        {
            using var delayCancellation = new CancellationTokenSource();
            var delayTask = TaskUtil.Delay(timeout, delayCancellation.Token, threadDispatcher);
            var firstTask = await TaskUtil.WhenAny(task, delayTask).ConfigureAwait(true);
            isInTime = firstTask == task;
            delayCancellation.Cancel();
        }

        if (isInTime && task.IsCompletedSuccessfully)
        {
            return true;
        }

        taskCancellationTokenSource?.Cancel();
        return false;
    }
}
