namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Converts requests with a success callback and a failure callback into tasks.</summary>
internal static class TaskCallbacks
{
    /// <summary>
    /// Returns a task with the response to a request. If the request fails, the result is the default value of <typeparamref name="T"/>.
    /// </summary>
    /// <remarks>Code that awaits the task continues inside the request's callback.</remarks>
    public static Task<T?> AsTask<T>(Action<Action<T?>, Action> startRequest)
    {
        var completion = new TaskCompletionSource<T?>();
        try
        {
            startRequest(completion.SetResult, () => completion.SetResult(default));
        }
        catch (Exception e)
        {
            completion.TrySetException(e);
        }

        return completion.Task;
    }
}
