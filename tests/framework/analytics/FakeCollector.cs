/*
 * Takes the place of the server that receives analytics events and answers within the call,
 * without a network. A test sets GetResponse, and SendEvent translates the chosen
 * CollectorResponse into callbacks, an exception or silence. Attributions are handled as events,
 * so they appear in the same lists.
 */
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Framework.Tests.Analytics;

public enum CollectorResponse
{
    Accept,
    Reject,
    Unreachable,
    Throw,
    /// <summary>
    /// SendEvent has no case for this value, so the event is recorded as received and neither
    /// callback is called.
    /// </summary>
    NoResponse,
}

/// <summary>Simulates the event collector. Tests choose the response to each event.</summary>
internal sealed class FakeCollector : IHttpAdapter, IRejectionReporter
{
    public event Action<long>? OnRejected;

    /// <summary>The names of all received events, including rejected ones.</summary>
    public List<string> ReceivedEvents { get; } = [];

    public List<string> AcceptedEvents { get; } = [];

    /// <summary>Receives the name of an event and returns the response to it.</summary>
    public Func<string, CollectorResponse> GetResponse { get; set; } = static _ => CollectorResponse.Accept;

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
    {
        // The name is the "ev" entry of the event's data. An event whose data is null throws here,
        // before it is recorded.
        var name = anEvent.d!["ev"]!;
        ReceivedEvents.Add(name);
        switch (GetResponse(name))
        {
            case CollectorResponse.Accept:
                AcceptedEvents.Add(name);
                onSuccess(uid);
                break;
            case CollectorResponse.Reject:
                // A rejection is reported before the failure and with the same uid. Unreachable
                // calls only onFailure, which is how the two differ for the caller.
                OnRejected?.Invoke(uid);
                onFailure(uid);
                break;
            case CollectorResponse.Unreachable:
                onFailure(uid);
                break;
            case CollectorResponse.Throw:
                throw new InvalidOperationException("The barn door is stuck.");
        }
    }

    public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        SendEvent(config, attributionEvent, onSuccess, onFailure, uid);
}
