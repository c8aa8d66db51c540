using Nexo;

namespace Quenza.Ads;

/// <summary>Runs continuations and other code on the main thread, and logs the exceptions of tasks.</summary>
public static class TaskContinuationUtil
{
    private static TaskScheduler? _mainThreadScheduler;

    static TaskContinuationUtil() => StaticState.OnReset(static () => _mainThreadScheduler = null);

    private static TaskScheduler MainThreadScheduler =>
        _mainThreadScheduler ?? throw new InvalidOperationException("TaskContinuationUtil.Initialize has to run on the main thread first.");

    /// <summary>
    /// Stores the scheduler of the main thread. Must be called on the main thread, before any other method of this class.
    /// </summary>
    public static void Initialize() => _mainThreadScheduler = TaskScheduler.FromCurrentSynchronizationContext();

    /// <summary>Runs the continuation on the main thread when the task has ended, even if the task has failed.</summary>
    public static Task ContinueWithOnMainThread(this Task task, Action<Task> continuation) =>
        task.ContinueWith(continuation, CancellationToken.None, TaskContinuationOptions.None, MainThreadScheduler).AppendExceptionLogging();

    /// <inheritdoc cref="ContinueWithOnMainThread(Task, Action{Task})"/>
    public static Task ContinueWithOnMainThread<T>(this Task<T> task, Action<Task<T>> continuation) =>
        task.ContinueWith(continuation, CancellationToken.None, TaskContinuationOptions.None, MainThreadScheduler).AppendExceptionLogging();

    public static Task MainThreadTask(Action function) =>
        Task.Factory.StartNew(function, CancellationToken.None, TaskCreationOptions.None, MainThreadScheduler).AppendExceptionLogging();

    /// <summary>Logs the exception if the task fails. The exception is logged on the thread on which the task fails.</summary>
    public static Task AppendExceptionLogging(this Task task)
    {
        task.ContinueWith(
            static failed => AdLogger.Error($"{failed.Exception}"),
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default);
        return task;
    }
}

/// <summary>Calls a method after a delay. If this object was created on the main thread, the method runs there as well.</summary>
public sealed class TaskDelayer : IDisposable
{
    private CancellationTokenSource? _cancellation = new();

    public TaskDelayer(float delayInSeconds, Action method) => Run(delayInSeconds, method, _cancellation.Token).AppendExceptionLogging();

    /// <summary>Cancels the delayed call. Has no effect if the call has already been made.</summary>
    public void Cancel()
    {
        _cancellation?.Cancel();
        Dispose();
    }

    public void Dispose()
    {
        _cancellation?.Dispose();
        _cancellation = null;
    }

    private async Task Run(float seconds, Action action, CancellationToken cancellationToken)
    {
        await Task.Delay(TimeSpan.FromSeconds(seconds), Clock.Source, cancellationToken);

        // The task can be cancelled after the delay has ended, but before this thread continues.
        cancellationToken.ThrowIfCancellationRequested();
        try
        {
            action();
        }
        finally
        {
            Dispose();
        }
    }
}
