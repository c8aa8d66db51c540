namespace Publisher.Tests.Kernel;

internal static class CompletedTaskExtensions
{
    /// <summary>Returns the result of a task that must already have completed successfully. Never waits.</summary>
    public static T GetCompletedResult<T>(this Task<T> task)
    {
        Assert.Equal(TaskStatus.RanToCompletion, task.Status);

        return task.Result;
    }
}
