namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Marks special track calls.</summary>
[Flags]
public enum TrackCallTag
{
    None = 0,

    /// <summary>Statistics about the tracking service itself. They contain the time when they are sent.</summary>
    HeartbeatStat = 1,
    ProcessedThroughBatchedTrackService = 2,
}
