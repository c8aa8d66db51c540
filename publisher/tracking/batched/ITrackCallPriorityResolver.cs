namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Decides which legacy calls are to arrive first.</summary>
public interface ITrackCallPriorityResolver
{
    bool IsHighPriorityTrackCall(TrackCallBase trackCall);
}
