using System.Collections;
using Nexo;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>Sends events, each alone. One of the two callbacks is called once, with the caller's number.</summary>
public interface IHttpAdapter
{
    void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid);

    void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid);
}

/// <summary>Tells failures that the collector itself has answered from those of the way to it.</summary>
public interface IRefusalReporter
{
    /// <summary>Raised on the main thread, before the failure is told.</summary>
    event Action<long>? OnRefused;
}

/// <summary>Lends the event SDK the life of a scene object.</summary>
public interface ISceneAdapter
{
    void AddListeners(Action<bool>? onPause, Action? onApplicationQuit);

    void RemoveListeners();

    Routine AttachCoroutine(IEnumerator routine);

    void DetachCoroutine(Routine? routine);
}
