using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Helpers for tasks: delays, combinations, and tasks that run one at a time. Can be used from any thread.</summary>
public static partial class TaskUtil
{
    private static volatile Func<ThreadDispatcherBase?>? _threadDispatcherFactory;
    private static NexoThreadDispatcher? _mainThreadDispatcher;

    static TaskUtil() => StaticState.OnReset(() =>
    {
        _threadDispatcherFactory = null;
        _mainThreadDispatcher = null;
        ClearExclusiveTasks();
    });

    /// <summary>Sets the function that provides the default dispatcher for delays.</summary>
    public static void SetThreadDispatcherFactory(Func<ThreadDispatcherBase?>? factory) => _threadDispatcherFactory = factory;

    /// <inheritdoc cref="Delay(TimeSpan, CancellationToken, ThreadDispatcherBase)"/>
    public static Task Delay(TimeSpan delay, ThreadDispatcherBase? threadDispatcher = null) =>
        Delay(delay, CancellationToken.None, threadDispatcher);

    /// <summary>Returns a task that ends on the dispatcher after a delay, or when the token is cancelled.</summary>
    /// <remarks>If the dispatcher no longer runs actions, the task ends without the dispatcher.</remarks>
    public static Task Delay(TimeSpan delay, CancellationToken cancellationToken, ThreadDispatcherBase? threadDispatcher = null)
    {
        var completionSource = new TaskCompletionSource<bool>();
        var dispatcher = threadDispatcher ?? _threadDispatcherFactory?.Invoke() ?? GetDefaultDispatcher();
        var delayTask = CreateDelayTask(delay, cancellationToken);
        delayTask.ContinueWhenEnded(() =>
        {
            var isAccepted = dispatcher.TryInvoke(CompleteSource, onDropped: CompleteSource);
            if (!isAccepted)
            {
                CompleteSource();
            }
        });
        return completionSource.Task;

        void CompleteSource() => completionSource.TryCompleteFrom(delayTask);
    }

    /// <summary>
    /// Removes the default dispatcher factory, and cancels the tasks of running coroutines. Exclusive tasks that are started later do not
    /// wait for exclusive tasks that are still running.
    /// </summary>
    public static void Cleanup()
    {
        NexoTaskUtil.Cleanup();
        ClearExclusiveTasks();
        _threadDispatcherFactory = null;
    }

    /// <summary>Returns a task that ends after a delay.</summary>
    /// <remarks>
    /// If the delay is cancelled, continuations run immediately, on the cancelling thread. With
    /// <see cref="Task.Delay(TimeSpan, CancellationToken)"/>, they would run later, on a worker thread.
    /// </remarks>
    private static Task CreateDelayTask(TimeSpan delay, CancellationToken cancellationToken)
    {
        if (delay <= TimeSpan.Zero && delay != Timeout.InfiniteTimeSpan)
        {
            return cancellationToken.IsCancellationRequested ? Task.FromCanceled(cancellationToken) : Task.CompletedTask;
        }

        var completionSource = new TaskCompletionSource();
        var timer = Clock.Source.CreateTimer(
            _ => completionSource.TrySetResult(), state: null, dueTime: ThreadedTimer.LimitDelay(delay), period: Timeout.InfiniteTimeSpan);
        var registration = cancellationToken.Register(() => completionSource.TrySetCanceled(cancellationToken));
        completionSource.Task.ContinueWhenEnded(() =>
        {
            timer.Dispose();
            registration.Unregister();
        });
        return completionSource.Task;
    }

    /// <summary>
    /// Returns a shared dispatcher if called on the main thread, or otherwise a new dispatcher that runs actions immediately.
    /// </summary>
    private static ThreadDispatcherBase GetDefaultDispatcher()
    {
        if (!MainThread.IsCurrent)
        {
            return new ImmediateThreadDispatcher();
        }

        if (_mainThreadDispatcher == null || _mainThreadDispatcher.IsDisposed || _mainThreadDispatcher.Script.IsDestroyed)
        {
            _mainThreadDispatcher = new NexoThreadDispatcher();
        }

        return _mainThreadDispatcher;
    }
}
