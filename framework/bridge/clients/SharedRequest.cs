using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// One request for all who ask while it is under way. Whoever asked first is told first, and none of them keeps the others waiting; null or
/// false says that it has failed. Main thread only.
/// </summary>
internal sealed class SharedRequest<T>(Logger logger)
{
    private List<Action<T?>>? _waiting;

    public bool IsUnderWay => _waiting != null;

    /// <param name="send">Sends the request, which calls back once.</param>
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
