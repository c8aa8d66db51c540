namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Prefers calls that are rare and tell who the player is, how far he has come and what he has paid.</summary>
public class TrackCallPriorityResolver : ITrackCallPriorityResolver
{
    public bool IsHighPriorityTrackCall(TrackCallBase trackCall) => trackCall.TrackType is
        "install" or "installSendKey" or "uninstall" or "session" or "language" or "demographic" or "milestone" or "level" or "economy"
        or "payment" or "socialNetworkTransition";
}
