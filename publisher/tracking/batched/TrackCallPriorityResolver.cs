namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Gives high priority to rare track calls that describe the player, their progress or their payments.</summary>
public class TrackCallPriorityResolver : ITrackCallPriorityResolver
{
    public bool IsHighPriorityTrackCall(TrackCallBase trackCall) => trackCall.TrackType is
        "install" or "installSendKey" or "uninstall" or "session" or "language" or "demographic" or "milestone" or "level" or "economy"
        or "payment" or "socialNetworkTransition";
}
