namespace Publisher.Tests.Kernel;

internal static class CompletedTaskExtensions
{
    /// <summary>The result of a task that must have run to completion by now; never waits.</summary>
    public static T GetCompletedResult<T>(this Task<T> task)
    {
        Assert.Equal(TaskStatus.RanToCompletion, task.Status);
        return task.Result;
    }
}
