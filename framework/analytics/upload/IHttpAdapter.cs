using System.Collections;
using Nexo;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>
/// Sends each event in a separate request. When the request ends, calls either <c>onSuccess</c> or <c>onFailure</c> once, with the event's
/// <c>uid</c>.
/// </summary>
public interface IHttpAdapter
{
    void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid);

    void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid);
}

/// <summary>Reports events that the analytics server has rejected, as opposed to events that did not reach the server.</summary>
public interface IRejectionReporter
{
    /// <summary>
    /// Raised when the analytics server has rejected the event with this ID. Raised on the main thread, before the failure callback is
    /// called.
    /// </summary>
    event Action<long>? OnRejected;
}

/// <summary>Runs coroutines for the event SDK, and notifies the SDK when the game pauses or quits.</summary>
public interface ISceneAdapter
{
    void AddListeners(Action<bool>? onPause, Action? onApplicationQuit);

    void RemoveListeners();

    Coroutine AttachCoroutine(IEnumerator coroutine);

    void DetachCoroutine(Coroutine? coroutine);
}
