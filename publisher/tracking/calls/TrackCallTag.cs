namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Flags that describe the origin or the processing of a track call.</summary>
[Flags]
public enum TrackCallTag
{
    None = 0,

    /// <summary>Statistics about the tracking service itself, including the time when they are sent.</summary>
    HeartbeatStat = 1,
    ProcessedThroughBatchedTrackService = 2,
}
