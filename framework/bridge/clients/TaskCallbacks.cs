namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Makes tasks of requests that tell their end to one of two callbacks.</summary>
internal static class TaskCallbacks
{
    /// <summary>Ends with the answer, or with null or false after a failure. Whoever waits goes on within the answer.</summary>
    public static Task<T?> AsTask<T>(Action<Action<T?>, Action> request)
    {
        var end = new TaskCompletionSource<T?>();
        try
        {
            request(end.SetResult, () => end.SetResult(default));
        }
        catch (Exception e)
        {
            end.TrySetException(e);
        }

        return end.Task;
    }
}
