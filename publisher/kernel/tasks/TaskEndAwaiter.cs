using System.Runtime.CompilerServices;

namespace Quenza.Core.Tasks;

/// <summary>Awaits the end of a task and ignores its outcome. Continues immediately, on the thread that ended the task.</summary>
/// <remarks>Allows code to loop over tasks without recursion.</remarks>
internal readonly struct TaskEndAwaiter(Task task) : INotifyCompletion
{
    public bool IsCompleted => task.IsCompleted;

    public TaskEndAwaiter GetAwaiter() => this;

    public void GetResult()
    {
    }

    public void OnCompleted(Action continuation) => task.ContinueWhenEnded(continuation);
}

internal static class TaskEndExtensions
{
    public static TaskEndAwaiter SuppressThrowing(this Task task) => new(task);

    /// <summary>Runs an action as soon as the task ends, on the same thread, or immediately if the task has already ended.</summary>
    public static void ContinueWhenEnded(this Task task, Action action) => task.ContinueWith(
        static (_, state) => ((Action)state!)(),
        action,
        CancellationToken.None,
        TaskContinuationOptions.ExecuteSynchronously,
        TaskScheduler.Default);

    /// <summary>Returns the first exception of a failed task, without the enclosing <see cref="AggregateException"/>.</summary>
    public static Exception GetFirstException(this Task task) => task.Exception!.InnerExceptions[0];
}
