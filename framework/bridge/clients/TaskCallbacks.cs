using Nexo;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Tells the end of a request to one of two callbacks. The request itself never throws.</summary>
internal static class TaskCallbacks
{
    public static async void Tell(this Task<bool> request, Action? onSuccess, Action? onFail) => Guard.Raise(await request ? onSuccess : onFail);

    /// <param name="onSuccess">Called with the answer; without one it is a failure.</param>
    public static async void Tell<T>(this Task<T?> request, Action<T> onSuccess, Action? onFail)
        where T : class
    {
        if (await request is { } answer)
        {
            Guard.Run(onSuccess, answer);
        }
        else
        {
            Guard.Raise(onFail);
        }
    }
}
