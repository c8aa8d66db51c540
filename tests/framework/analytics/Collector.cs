/*
 * Plays the receiving end of analytics uploads inside the process, so that a test decides the fate
 * of each event by its name. SendEvent lists the name, asks Answer for a Reply and turns it into
 * callbacks before it returns. Attributions take the same path and so land in the same two lists.
 */
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Framework.Tests.Analytics;

/// <summary>Answers uploads as the test says.</summary>
internal sealed class Collector : IHttpAdapter, IRejectionReporter
{
    public event Action<long>? OnRejected;

    public enum Reply
    {
        Accepts,
        Refuses,
        IsAway,
        Throws,
        /// <summary>
        /// The switch has no case for this value: the name is listed in Asked, but neither callback
        /// runs.
        /// </summary>
        IsSilent,
    }

    /// <summary>The names of all events that came, also of those that were not accepted.</summary>
    public List<string> Asked { get; } = [];

    public List<string> Accepted { get; } = [];

    public Func<string, Reply> Answer { get; set; } = static _ => Reply.Accepts;

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
    {
        var name = anEvent.d!["ev"]!;
        Asked.Add(name);
        switch (Answer(name))
        {
            case Reply.Accepts:
                Accepted.Add(name);
                onSuccess(uid);
                break;
            case Reply.Refuses:
                // OnRejected comes first and carries the same uid, so its listeners know of the
                // refusal before onFailure is handled.
                OnRejected?.Invoke(uid);
                onFailure(uid);
                break;
            case Reply.IsAway:
                onFailure(uid);
                break;
            case Reply.Throws:
                throw new InvalidOperationException("The barn door is stuck.");
        }
    }

    public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        SendEvent(config, attributionEvent, onSuccess, onFailure, uid);
}
