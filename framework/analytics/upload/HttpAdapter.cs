using System.Collections;
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>Sends events with the engine's web requests and checks once per frame whether they have finished.</summary>
public sealed class HttpAdapter(ISceneAdapter sceneAdapter) : IHttpAdapter
{
    private static readonly Logger Logger = Logger.Factory.Create<HttpAdapter>();

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        sceneAdapter.AttachCoroutine(SendAndReport(uid, config.GetEventEndPoint(anEvent), anEvent, onSuccess, onFailure));

    public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        SendEvent(config, attributionEvent, onSuccess, onFailure, uid);

    /// <summary>
    /// Sends an event and waits for the response. After the game's online services have been shut down (sunset phase 2), the event fails
    /// without being sent.
    /// </summary>
    private static IEnumerator SendAndReport(long uid, string url, Event anEvent, Action<long> onSuccess, Action<long> onFailure)
    {
        if (SunsetActivation.IsPhase2)
        {
            yield return null;
            onFailure(uid);
            yield break;
        }

        using var request = new WebRequest("POST", url, Encoding.UTF8.GetBytes(anEvent.ToJson()));
        request.Send();
        while (!request.IsDone)
        {
            yield return null;
        }

        if (string.IsNullOrEmpty(request.Error) && request.Text == "ok")
        {
            onSuccess(uid);
            yield break;
        }

        Logger.Warn(
            "There was an error sending event, event will be buffered in local storage. Details: {0} Code: {1}", request.Error, request.StatusCode);
        onFailure(uid);
    }
}
