using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Sends one request for all callers that need its result at the same time.</summary>
/// <remarks>
/// Callbacks run in the order in which they were added, and an exception in one does not affect the others. The result is null or false if
/// the request failed. Must be used on the main thread.
/// </remarks>
internal sealed class SharedRequest<T>(Logger logger)
{
    private List<Action<T?>>? _callbacks;

    public bool IsRunning => _callbacks != null;

    /// <summary>Adds a callback to the running request, or sends a new request if none is running.</summary>
    /// <param name="callback">Receives the response, or the default value if the request fails.</param>
    /// <param name="sendRequest">Sends a request. Must call the function that it receives exactly once, with the response.</param>
    public void SendOrJoin(Action<T?> callback, Action<Action<T?>> sendRequest)
    {
        if (_callbacks != null)
        {
            _callbacks.Add(callback);
            return;
        }

        _callbacks = [callback];
        try
        {
            sendRequest(NotifyCallers);
        }
        catch (Exception e)
        {
            logger.Error("A request could not be sent.", e);
            NotifyCallers(default);
        }
    }

    private void NotifyCallers(T? response)
    {
        var callbacks = _callbacks ?? [];

        // Cleared first, so that a callback can send the next request.
        _callbacks = null;
        callbacks.ForEach(callback => SafeInvoker.Run(callback, response));
    }
}
