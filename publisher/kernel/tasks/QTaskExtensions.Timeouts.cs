using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <content>Timeouts for tasks. A dispatcher measures the time and runs the callbacks.</content>
public static partial class QTaskExtensions
{
    /// <summary>Calls a function once, when the task has ended or the timeout has passed. Its second argument is true after a timeout.</summary>
    /// <remarks>The returned task has the outcome of the task, or is cancelled after a timeout. A timeout of zero or less never passes.</remarks>
    /// <param name="forceTimeout">Cancelling this token triggers the timeout immediately.</param>
    public static Task CallbackWithTimeout(
        this Task task,
        Action<Task, bool> action,
        TimeSpan timeout,
        ThreadDispatcherBase? threadDispatcher,
        CancellationToken forceTimeout = default)
    {
        if (timeout <= TimeSpan.Zero)
        {
            return task.Callback(ended => action(ended, false));
        }

        var forced = new TaskCompletionSource<bool>();
        forceTimeout.Register(() => forced.TrySetResult(true));
        return Race(task, action, timeout, threadDispatcher, limit => TaskUtil.WhenAny(forced.Task, limit));
    }

    /// <inheritdoc cref="CallbackWithTimeout(Task, Action{Task, bool}, TimeSpan, ThreadDispatcherBase, CancellationToken)"/>
    public static Task CallbackWithTimeout<T>(
        this Task<T> task, Action<Task<T>, bool> action, TimeSpan timeout, ThreadDispatcherBase? threadDispatcher) =>
        timeout <= TimeSpan.Zero
            ? task.Callback((Task<T> ended) => action(ended, false))
            : Race(task, action, timeout, threadDispatcher, static limit => limit);

    /// <summary>Returns the task itself when it has ended, whatever its outcome. The returned task is cancelled if the timeout passes first.</summary>
    public static Task<Task> Timeout(this Task task, TimeSpan duration, ThreadDispatcherBase? threadDispatcher) =>
        InTime(task, duration, threadDispatcher);

    /// <inheritdoc cref="Timeout(Task, TimeSpan, ThreadDispatcherBase)"/>
    public static Task<Task<TTask>> Timeout<TTask>(this Task<TTask> task, TimeSpan duration, ThreadDispatcherBase? threadDispatcher) =>
        InTime(task, duration, threadDispatcher);

    /// <summary>Returns the task's value, or an empty result if the task fails or the timeout passes first.</summary>
    /// <param name="taskCancellationTokenSource">Is cancelled if the result is empty.</param>
    public static async Task<Option<T>> WithTimeout<T>(
        this Task<T> task, TimeSpan timeout, CancellationTokenSource? taskCancellationTokenSource, ThreadDispatcherBase? threadDispatcher)
        where T : class =>
        await SucceedsInTime(task, timeout, taskCancellationTokenSource, threadDispatcher).ConfigureAwait(true)
            ? Option<T>.Create(task.Result)
            : Option<T>.None();

    /// <inheritdoc cref="WithTimeout{T}(Task{T}, TimeSpan, CancellationTokenSource, ThreadDispatcherBase)"/>
    public static async Task<T?> WithTimeoutStruct<T>(
        this Task<T> task, TimeSpan timeout, CancellationTokenSource? taskCancellationTokenSource, ThreadDispatcherBase? threadDispatcher)
        where T : struct =>
        await SucceedsInTime(task, timeout, taskCancellationTokenSource, threadDispatcher).ConfigureAwait(true) ? task.Result : null;

    /// <summary>Blocks until the task has ended or the timeout has passed. Ignores exceptions of the task.</summary>
    public static void SafeWait(this Task task, TimeSpan timeout)
    {
        try
        {
            task.Wait(timeout);
        }
        catch (Exception)
        {
            // The caller only waits for the end of the task. Its outcome does not matter.
        }
    }

    private static Task<bool> Race<TTask>(
        TTask task, Action<TTask, bool> action, TimeSpan timeout, ThreadDispatcherBase? threadDispatcher, Func<Task, Task> end)
        where TTask : Task
    {
        var delayCancellation = new CancellationTokenSource();
        var timeLimit = end(TaskUtil.Delay(timeout, delayCancellation.Token, threadDispatcher));
        return Chain<Task<Task>, bool>(TaskUtil.WhenAny(task, timeLimit), (race, source) =>
        {
            using (delayCancellation)
            {
                var isTimedOut = race.Result == timeLimit;
                delayCancellation.Cancel();
                action(task, isTimedOut);
                _ = isTimedOut ? source.TrySetCanceled() : source.TryMarshalResults(task);
            }
        });
    }

    private static Task<TTask> InTime<TTask>(TTask task, TimeSpan duration, ThreadDispatcherBase? threadDispatcher)
        where TTask : Task
    {
        var delayCancellation = new CancellationTokenSource();
        var delay = TaskUtil.Delay(duration, delayCancellation.Token, threadDispatcher);
        return Chain<Task<Task>, TTask>(TaskUtil.WhenAny(task, delay), (race, source) =>
        {
            using (delayCancellation)
            {
                delayCancellation.Cancel();
                _ = race.Result == delay ? source.TrySetCanceled() : source.TrySetResult(task);
            }
        });
    }

    private static async Task<bool> SucceedsInTime(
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
            var delay = TaskUtil.Delay(timeout, delayCancellation.Token, threadDispatcher);
            isInTime = await TaskUtil.WhenAny(task, delay).ConfigureAwait(true) == task;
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
