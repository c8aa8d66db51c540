using System.Runtime.CompilerServices;

namespace Quenza.Core.Tasks;

/// <summary>
/// Awaiting it waits for the end of a task, whatever its outcome, and goes on at once on the thread that ended the task.
/// Loops over tasks need no recursion this way.
/// </summary>
internal readonly struct TaskEnd(Task task) : INotifyCompletion
{
    public bool IsCompleted => task.IsCompleted;

    public TaskEnd GetAwaiter() => this;

    public void GetResult()
    {
    }

    public void OnCompleted(Action continuation) => task.OnEnd(continuation);
}

internal static class TaskEndExtensions
{
    public static TaskEnd End(this Task task) => new(task);

    /// <summary>Runs an action inside the completion of the task, or now when the task has ended.</summary>
    public static void OnEnd(this Task task, Action action) => task.ContinueWith(
        static (_, next) => ((Action)next!)(),
        action,
        CancellationToken.None,
        TaskContinuationOptions.ExecuteSynchronously,
        TaskScheduler.Default);

    /// <summary>The error that is passed on of a faulted task, without the aggregate around it.</summary>
    public static Exception FirstError(this Task task) => task.Exception!.InnerExceptions[0];
}
