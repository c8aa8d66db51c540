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
    private List<Action<T?>>? _waiting;

    public bool IsUnderWay => _waiting != null;

    /// <summary>Adds a callback to the running request, or sends a new request if none is running.</summary>
    /// <param name="send">Sends the request. Must call its argument exactly once.</param>
    public void Join(Action<T?> callback, Action<Action<T?>> send)
    {
        if (_waiting != null)
        {
            _waiting.Add(callback);
            return;
        }

        _waiting = [callback];
        try
        {
            send(End);
        }
        catch (Exception e)
        {
            logger.Error("A request could not be sent.", e);
            End(default);
        }
    }

    private void End(T? result)
    {
        var waiting = _waiting ?? [];
        _waiting = null;
        waiting.ForEach(callback => Guard.Run(callback, result));
    }
}
