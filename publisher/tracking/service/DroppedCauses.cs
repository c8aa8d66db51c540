namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The reason why a track call was dropped. <see cref="TrackEventDroppedCause"/> has the same values.</summary>
public enum TrackCallDroppedCause
{
    QueueSizeExceeded = 0,
    MaxRetriesReached = 1,
    Canceled = 2,
    CallsSentMaxFloodControl = 3,
    CallsQueuedMaxFloodControl = 4,
    BatchesSentMaxFloodControl = 5,
    ServiceDisposed = 6,
    PreconditionFailed = 7,
}

/// <summary>The reason why an event was dropped.</summary>
public enum TrackEventDroppedCause
{
    /// <summary>The queue was full, so a new event replaced the oldest one.</summary>
    QueueSizeExceeded = 0,
    MaxRetriesReached = 1,

    /// <summary>A subscriber cancelled the event.</summary>
    Canceled = 2,
    CallsSentMaxFloodControl = 3,
    CallsQueuedMaxFloodControl = 4,
    BatchesSentMaxFloodControl = 5,
    ServiceDisposed = 6,
    PreconditionFailed = 7,
}
