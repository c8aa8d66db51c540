using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Contains a batch that is about to be sent. Subscribers can cancel its jobs.</summary>
public class CancelableTrackBatchEventArgs : EventArgs
{
    public CancelableTrackBatchEventArgs(
        IEnumerable<CancelableJob<TrackCallBase>>? trackCalls,
        IEnumerable<CancelableJob<TrackEventBase>>? trackEvents,
        bool isHighPriority)
    {
        if (Preconditions.True(trackCalls != null || trackEvents != null, "trackCalls != null || trackEvents != null"))
        {
            TrackCalls = trackCalls ?? [];
            TrackEvents = trackEvents ?? [];
            IsHighPriority = isHighPriority;
        }
    }

    public IEnumerable<CancelableJob<TrackCallBase>>? TrackCalls { get; }

    public IEnumerable<CancelableJob<TrackEventBase>>? TrackEvents { get; }

    public bool IsHighPriority { get; }
}

/// <summary>Contains a batch that the server has accepted or permanently rejected.</summary>
public class TrackBatchEventArgs : EventArgs
{
    public TrackBatchEventArgs(IEnumerable<TrackEventBase>? trackEvents, bool isHighPriority)
    {
        if (!Preconditions.NotNull(trackEvents, nameof(trackEvents)))
        {
            return;
        }

        var calls = new List<TrackCallBase>();
        var events = new List<TrackEventBase>();
        foreach (var trackEvent in trackEvents!)
        {
            if (trackEvent.TrackCall != null)
            {
                calls.Add(trackEvent.TrackCall);
            }
            else
            {
                events.Add(trackEvent);
            }
        }

        TrackCalls = calls;
        TrackEvents = events;
        IsHighPriority = isHighPriority;
    }

    public IEnumerable<TrackCallBase>? TrackCalls { get; }

    /// <summary>The events in the batch that do not contain a track call. Track calls are listed in <see cref="TrackCalls"/>.</summary>
    public IEnumerable<TrackEventBase>? TrackEvents { get; }

    public bool IsHighPriority { get; }
}

/// <summary>Contains a track call that was dropped.</summary>
public class TrackCallDroppedEventArgs : EventArgs
{
    public TrackCallDroppedEventArgs(TrackCallBase? droppedCall, bool isHighPriority, TrackCallDroppedCause cause, string? cancelReason)
    {
        if (Preconditions.NotNull(droppedCall, nameof(droppedCall)))
        {
            DroppedCall = droppedCall;
            IsHighPriority = isHighPriority;
            Cause = cause;
            CancelReason = cancelReason;
        }
    }

    public TrackCallBase? DroppedCall { get; }

    public TrackCallDroppedCause Cause { get; }

    public string? CancelReason { get; }

    public bool IsHighPriority { get; }
}

/// <summary>Contains an event that was dropped.</summary>
public class TrackEventDroppedEventArgs : EventArgs
{
    public TrackEventDroppedEventArgs(
        TrackEventBase? droppedEvent, bool isHighPriority, TrackEventDroppedCause cause, string? cancelReason)
    {
        if (Preconditions.NotNull(droppedEvent, nameof(droppedEvent)))
        {
            DroppedEvent = droppedEvent;
            IsHighPriority = isHighPriority;
            Cause = cause;
            CancelReason = cancelReason;
        }
    }

    public TrackEventBase? DroppedEvent { get; }

    public TrackEventDroppedCause Cause { get; }

    public string? CancelReason { get; }

    public bool IsHighPriority { get; }
}

/// <summary>Contains a track call that was loaded from disk.</summary>
public class TrackCallEventArgs : EventArgs
{
    public TrackCallEventArgs(TrackCallBase? trackCall) =>
        TrackCall = Preconditions.NotNull(trackCall, nameof(trackCall)) ? trackCall : null;

    public TrackCallBase? TrackCall { get; }
}

/// <summary>Contains an event that was loaded from disk.</summary>
public class TrackEventEventArgs : EventArgs
{
    public TrackEventEventArgs(TrackEventBase? trackEvent) =>
        TrackEvent = Preconditions.NotNull(trackEvent, nameof(trackEvent)) ? trackEvent : null;

    public TrackEventBase? TrackEvent { get; }
}

/// <summary>Contains the result of an attempt to send a batch.</summary>
public class OnBatchFlushEventArgs(bool success, bool isHighPriority) : EventArgs
{
    public bool Success { get; } = success;

    public bool IsHighPriority { get; set; } = isHighPriority;
}
