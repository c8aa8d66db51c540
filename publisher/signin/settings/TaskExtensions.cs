namespace Quenza.Authentication;

/// <summary>Extension methods that query the state of tasks.</summary>
public static class TaskExtensions
{
    /// <summary>Returns whether the task has completed, failed or been cancelled.</summary>
    public static bool IsFinished(this Task task) => task.IsCompleted;

    public static bool IsFaultedOrCanceled(this Task task) => task.IsFaulted || task.IsCanceled;
}
