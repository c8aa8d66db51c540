namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Why a legacy call will not be sent. <see cref="TrackEventDroppedCause"/> has the same members.</summary>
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

/// <summary>Why an event will not be sent.</summary>
public enum TrackEventDroppedCause
{
    /// <summary>The oldest event gave way to a new one.</summary>
    QueueSizeExceeded = 0,
    MaxRetriesReached = 1,

    /// <summary>A subscriber did not want it to be sent.</summary>
    Canceled = 2,
    CallsSentMaxFloodControl = 3,
    CallsQueuedMaxFloodControl = 4,
    BatchesSentMaxFloodControl = 5,
    ServiceDisposed = 6,
    PreconditionFailed = 7,
}
