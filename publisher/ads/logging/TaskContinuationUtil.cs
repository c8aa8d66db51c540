using Nexo;

namespace Quenza.Ads;

/// <summary>Brings work around tasks to the main thread, and tells in the log of tasks that fail.</summary>
public static class TaskContinuationUtil
{
    private static TaskScheduler? _mainThread;

    static TaskContinuationUtil() => ProcessState.OnReset(static () => _mainThread = null);

    private static TaskScheduler MainThread =>
        _mainThread ?? throw new InvalidOperationException("TaskContinuationUtil.Initialize has to run on the main thread first.");

    /// <summary>Called on the main thread before anything else here.</summary>
    public static void Initialize() => _mainThread = TaskScheduler.FromCurrentSynchronizationContext();

    /// <summary>Goes on when the task has ended, well or not.</summary>
    public static Task ContinueWithOnMainThread(this Task task, Action<Task> continuation) =>
        task.ContinueWith(continuation, CancellationToken.None, TaskContinuationOptions.None, MainThread).AppendExceptionLogging();

    /// <inheritdoc cref="ContinueWithOnMainThread(Task, Action{Task})"/>
    public static Task ContinueWithOnMainThread<T>(this Task<T> task, Action<Task<T>> continuation) =>
        task.ContinueWith(continuation, CancellationToken.None, TaskContinuationOptions.None, MainThread).AppendExceptionLogging();

    public static Task MainThreadTask(Action function) =>
        Task.Factory.StartNew(function, CancellationToken.None, TaskCreationOptions.None, MainThread).AppendExceptionLogging();

    /// <summary>Writes a failure down on the thread on which it happens.</summary>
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

/// <summary>Runs something after a while, on the thread that has asked for it.</summary>
public sealed class TaskDelayer : IDisposable
{
    private CancellationTokenSource? _cancellation = new();

    public TaskDelayer(float delayInSeconds, Action method) => Run(delayInSeconds, method, _cancellation.Token).AppendExceptionLogging();

    /// <summary>Nothing happens any more; too late, it changes nothing.</summary>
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

    private async Task Run(float seconds, Action method, CancellationToken end)
    {
        await Task.Delay(TimeSpan.FromSeconds(seconds), Clock.Source, end);

        // The time may have come some moments before the thread had time for it.
        end.ThrowIfCancellationRequested();
        try
        {
            method();
        }
        finally
        {
            Dispose();
        }
    }
}
