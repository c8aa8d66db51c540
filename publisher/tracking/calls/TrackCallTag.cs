namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Flags that describe the origin or the processing of a track call.</summary>
[Flags]
public enum TrackCallTag
{
    None = 0,

    /// <summary>The track call contains statistics about the tracking service itself. When it is sent, the current time is added.</summary>
    HeartbeatStat = 1,
    ProcessedThroughBatchedTrackService = 2,
}
