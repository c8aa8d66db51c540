namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>What is particular about a legacy call.</summary>
[Flags]
public enum TrackCallTag
{
    None = 0,

    /// <summary>Statistics of the tracking service itself; they are sent with the time at which they leave.</summary>
    HeartbeatStat = 1,
    ProcessedThroughBatchedTrackService = 2,
}
