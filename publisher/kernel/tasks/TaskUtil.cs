using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Delays that end on a dispatcher, tasks joined together, and work that runs one at a time. Any thread.</summary>
public static partial class TaskUtil
{
    private static volatile Func<ThreadDispatcherBase?>? _threadDispatcherFactory;
    private static NexoThreadDispatcher? _standbyDispatcher;

    static TaskUtil() => ProcessState.OnReset(() =>
    {
        _threadDispatcherFactory = null;
        _standbyDispatcher = null;
        ClearExclusiveTasks();
    });

    /// <summary>Sets the dispatcher of all delays for which the caller names none.</summary>
    public static void SetThreadDispatcherFactory(Func<ThreadDispatcherBase?>? factory) => _threadDispatcherFactory = factory;

    /// <inheritdoc cref="Delay(TimeSpan, CancellationToken, ThreadDispatcherBase)"/>
    public static Task Delay(TimeSpan delay, ThreadDispatcherBase? threadDispatcher = null) =>
        Delay(delay, CancellationToken.None, threadDispatcher);

    /// <summary>
    /// A task that ends after a time, or cancelled, where the dispatcher runs its actions; on the spot when the dispatcher cannot
    /// run it any more.
    /// </summary>
    public static Task Delay(TimeSpan delay, CancellationToken cancellationToken, ThreadDispatcherBase? threadDispatcher = null)
    {
        var source = new TaskCompletionSource<bool>();
        var dispatcher = threadDispatcher ?? _threadDispatcherFactory?.Invoke() ?? StandbyDispatcher();
        var time = TimerOf(delay, cancellationToken);
        time.OnEnd(() =>
        {
            void End() => source.TryMarshalResults(time);
            if (!dispatcher.TryInvoke(End, End))
            {
                End();
            }
        });
        return source.Task;
    }

    /// <summary>Forgets the dispatcher that was set and all exclusive work, and ends the tasks of engine routines cancelled.</summary>
    public static void Cleanup()
    {
        NexoTaskUtil.Cleanup();
        ClearExclusiveTasks();
        _threadDispatcherFactory = null;
    }

    /// <summary>Unlike <see cref="Task.Delay(TimeSpan)"/> it ends inside the cancellation, not somewhat later on a worker thread.</summary>
    private static Task TimerOf(TimeSpan delay, CancellationToken cancellationToken)
    {
        if (delay <= TimeSpan.Zero && delay != Timeout.InfiniteTimeSpan)
        {
            return cancellationToken.IsCancellationRequested ? Task.FromCanceled(cancellationToken) : Task.CompletedTask;
        }

        var source = new TaskCompletionSource();
        var timer = Clock.Source.CreateTimer(
            _ => source.TrySetResult(), null, ThreadedTimer.Possible(delay), Timeout.InfiniteTimeSpan);
        var registration = cancellationToken.Register(() => source.TrySetCanceled(cancellationToken));
        source.Task.OnEnd(() =>
        {
            timer.Dispose();
            registration.Unregister();
        });
        return source.Task;
    }

    /// <summary>The main thread's own dispatcher, one for as long as it lives; other threads finish their delays themselves.</summary>
    private static ThreadDispatcherBase StandbyDispatcher()
    {
        if (!MainThread.IsCurrent)
        {
            return new ImmediateThreadDispatcher();
        }

        if (_standbyDispatcher is not { IsDisposed: false, Script.IsDestroyed: false })
        {
            _standbyDispatcher = new NexoThreadDispatcher();
        }

        return _standbyDispatcher;
    }
}
