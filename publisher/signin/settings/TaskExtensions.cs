namespace Quenza.Authentication;

/// <summary>How tasks have ended.</summary>
public static class TaskExtensions
{
    /// <summary>Whether a task has ended, in whatever way.</summary>
    public static bool IsFinished(this Task task) => task.IsCompleted;

    public static bool IsFaultedOrCanceled(this Task task) => task.IsFaulted || task.IsCanceled;
}
