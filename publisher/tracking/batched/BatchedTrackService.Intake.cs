using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Stores events on disk and queues them. Can be called from any thread.</content>
public partial class BatchedTrackService
{
    private readonly FloodLimiter _queuedCallsLimiter = new();

    private static bool ValidateTrackEvent(TrackEvent trackEvent)
    {
        if (string.IsNullOrEmpty(trackEvent.EventName))
        {
            Logger.Error("Track name is null or empty");
            return false;
        }

        if (!trackEvent.IsValid())
        {
            Logger.Error("Track event is invalid: {0}", trackEvent.EventName);
            return false;
        }

        return trackEvent.TrackCall == null || ValidateTrackCall(trackEvent.TrackCall);
    }

    private static bool ValidateTrackCall(TrackCallBase call)
    {
        if (string.IsNullOrEmpty(call.TrackType))
        {
            Logger.Error("Track type is null or empty");
            return false;
        }

        if (call.TrackType.Contains('\0'))
        {
            Logger.Error("Track type contains char(s) with code 0x00 : {0}", call.TrackType);
            return false;
        }

        return true;
    }

    private static bool IsJson(TrackCallBase call) => Preconditions.True(call is JsonTrackCall, "call is JsonTrackCall");

    /// <summary>Queues a copy of a valid call, because the caller may log the original again while the call is being written.</summary>
    private void AddTrackCall(TrackCallBase call)
    {
        if (IsJson(call))
        {
            StoreAndQueue(TrackEvent.Wrap(new JsonTrackCall((JsonTrackCall)call)));
        }
    }

    /// <summary>Queues a call created by this service. No copy is needed, because no other code can change the call.</summary>
    private void AddTrackCallWithoutCopy(TrackCallBase call)
    {
        if (IsJson(call))
        {
            StoreAndQueue(TrackEvent.Wrap((JsonTrackCall)call));
        }
    }

    private void AddTrackEvent(TrackEventBase? trackEventBase)
    {
        if (!Preconditions.True(trackEventBase is TrackEvent, "trackEventBase is TrackEvent"))
        {
            return;
        }

        // An event that has been logged before may still be queued with its own ID and data, and several events may share a track call.
        var trackEvent = (TrackEvent)trackEventBase!;
        var mustCopy = !string.IsNullOrEmpty(trackEvent.BatchUuid) || trackEvent.TrackCall != null;
        StoreAndQueue(mustCopy ? trackEvent.Copy() : trackEvent);
    }

    private void StoreAndQueue(TrackEvent trackEvent)
    {
        if (!ValidateTrackEvent(trackEvent))
        {
            return;
        }

        // CurrentAppLoadId creates the ID if there is none yet.
        if (_appLoadIdProvider.CurrentAppLoadId(this) is { } appLoadId)
        {
            trackEvent.PutIfAbsent(TrackServiceConstants.AppLoadId, StringUtil.ToStringInvariant(appLoadId));
        }

        AddPlayerIdAndReleaseBuffer(trackEvent);

        var queue = GetQueue(trackEvent);
        queue.AssignBatchUuidAndIndex(trackEvent);
        if (trackEvent.TrackCall != null)
        {
            _trackHooks.RaiseTrackCallsGenerated(trackEvent.TrackCall.TrackType!, count: 1);
        }

        if (DropIfFloodLimitExceeded(trackEvent))
        {
            return;
        }

        // Store the event first, because a queued event may be sent and removed at any moment.
        queue.Storage?.Store(trackEvent);
        queue.Batcher.Add(trackEvent);
    }

    /// <summary>Queues an event that was loaded from disk.</summary>
    private void OnEventLoaded(TrackEventQueue queue, TrackEventEventArgs args)
    {
        var trackEvent = (TrackEvent)args.TrackEvent!;
        if (_isDisposed || queue.Storage!.IsDisposed)
        {
            var kind = trackEvent.TrackCall != null ? "call" : "event";
            RaiseDropped(
                trackEvent,
                IsHighPriorityEvent(trackEvent),
                TrackEventDroppedCause.ServiceDisposed,
                $"Loaded a track {kind} from disk, but when dispatched, service was disposed.");
            return;
        }

        if (ValidateTrackEvent(trackEvent) && !DropIfFloodLimitExceeded(trackEvent))
        {
            AddPlayerIdAndReleaseBuffer(trackEvent);
            queue.Storage.Store(trackEvent);
            queue.AddLoadedEvent(trackEvent);
        }
        else
        {
            queue.Storage.Remove([trackEvent]);
        }

        // The event is raised even if the track event was invalid or exceeded the limit.
        if (trackEvent.TrackCall != null && OnTrackCallLoaded != null)
        {
            OnTrackCallLoaded.SafeInvoke(Logger, this, new TrackCallEventArgs(trackEvent.TrackCall));
        }
        else
        {
            OnTrackEventLoaded.SafeInvoke(Logger, this, args);
        }
    }

    /// <summary>Adds the player's ID, and releases the buffer in which the event's data was written.</summary>
    private void AddPlayerIdAndReleaseBuffer(TrackEvent trackEvent)
    {
        if (!_trackService.IsThisDraft4Strategy && _serviceClient.Session is { HasPlayerId: true } session)
        {
            trackEvent.PutIfAbsent(TrackServiceConstants.PlayerId, session.PlayerId.ToString());
        }

        trackEvent.Data!.ReleaseBuffer();
    }

    /// <summary>Drops the event if too many events have been queued recently.</summary>
    /// <returns>Whether the event was dropped.</returns>
    private bool DropIfFloodLimitExceeded(TrackEvent trackEvent)
    {
        var excessCount = _queuedCallsLimiter.AddAndGetExcess(1, _settings.MaxCallsQueuedBeforeFlood, _settings.FloodTime);
        if (excessCount == 0)
        {
            return false;
        }

        RaiseDropped(
            trackEvent, IsHighPriorityEvent(trackEvent), TrackEventDroppedCause.CallsQueuedMaxFloodControl, reason: null);
        return true;
    }

    private TrackEventQueue GetQueue(TrackEvent trackEvent)
    {
        if (trackEvent.StructureType() != EventStructureType.Structured)
        {
            return _semiStructuredEventQueue;
        }

        return IsHighPriorityEvent(trackEvent) ? _highPriorityQueue : _normalPriorityQueue;
    }

    private bool IsHighPriorityEvent(TrackEvent trackEvent) =>
        trackEvent.HighPriority || (trackEvent.TrackCall is { } call && _isHighPriorityTrackCall(call));

    /// <summary>
    /// Raises <see cref="OnCallDropped"/> for a track call if that event has subscribers, and <see cref="OnTrackEventDropped"/> otherwise.
    /// </summary>
    private void RaiseDropped(TrackEventBase trackEvent, bool isHighPriority, TrackEventDroppedCause cause, string? reason)
    {
        if (trackEvent.TrackCall != null && OnCallDropped != null)
        {
            // Both enums have the same members with the same values.
            var callCause = (TrackCallDroppedCause)cause;
            OnCallDropped.SafeInvoke(
                Logger,
                this,
                new TrackCallDroppedEventArgs(trackEvent.TrackCall, isHighPriority, callCause, reason));
        }
        else
        {
            OnTrackEventDropped.SafeInvoke(Logger, this, new TrackEventDroppedEventArgs(trackEvent, isHighPriority, cause, reason));
        }
    }
}
