namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Decides which track calls have high priority.</summary>
public interface ITrackCallPriorityResolver
{
    bool IsHighPriorityTrackCall(TrackCallBase trackCall);
}
