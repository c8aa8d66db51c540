using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Framework.Tests.Analytics;

/// <summary>Simulates the event collector. Tests choose the response to each event.</summary>
internal sealed class FakeCollector : IHttpAdapter, IRejectionReporter
{
    public event Action<long>? OnRejected;

    public enum Response
    {
        Accept,
        Reject,
        Unreachable,
        Throw,
        NoResponse,
    }

    /// <summary>The names of all received events, including rejected ones.</summary>
    public List<string> ReceivedEvents { get; } = [];

    public List<string> AcceptedEvents { get; } = [];

    /// <summary>Returns the response to the event with the given name.</summary>
    public Func<string, Response> GetResponse { get; set; } = static _ => Response.Accept;

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
    {
        var name = anEvent.d!["ev"]!;
        ReceivedEvents.Add(name);
        switch (GetResponse(name))
        {
            case Response.Accept:
                AcceptedEvents.Add(name);
                onSuccess(uid);
                break;
            case Response.Reject:
                OnRejected?.Invoke(uid);
                onFailure(uid);
                break;
            case Response.Unreachable:
                onFailure(uid);
                break;
            case Response.Throw:
                throw new InvalidOperationException("The barn door is stuck.");
        }
    }

    public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        SendEvent(config, attributionEvent, onSuccess, onFailure, uid);
}
