using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The way of every event into its batcher and onto the disk. Any thread.</summary>
public partial class BatchedTrackService
{
    private readonly FloodWindow _callQueuedFloodWindow = new();

    private static bool ValidateTrackEvent(TrackEvent trackEvent)
    {
        if (string.IsNullOrEmpty(trackEvent.EventName))
        {
            Logger.Error("Track name is null or empty");
            return false;
        }

        if (trackEvent.IsValid())
        {
            return trackEvent.TrackCall is not { } call || ValidateTrackCall(call);
        }

        Logger.Error("Track event is invalid: {0}", trackEvent.EventName);
        return false;
    }

    private static bool ValidateTrackCall(TrackCallBase call)
    {
        if (string.IsNullOrEmpty(call.TrackType))
        {
            Logger.Error("Track type is null or empty");
            return false;
        }

        if (!call.TrackType.Contains('\0'))
        {
            return true;
        }

        Logger.Error("Track type contains char(s) with code 0x00 : {0}", call.TrackType);
        return false;
    }

    private static bool IsJson(TrackCallBase call) => Preconditions.True(call is JsonTrackCall, "call is JsonTrackCall");

    /// <summary>Adds a copy of a valid call, since its owner may log it again while this one is being written.</summary>
    private void AddTrackCall(TrackCallBase call)
    {
        if (IsJson(call))
        {
            AddNew(TrackEvent.Wrap(new JsonTrackCall((JsonTrackCall)call)));
        }
    }

    /// <summary>Adds a call that the service has made itself.</summary>
    private void AddOwnCall(TrackCallBase call)
    {
        if (IsJson(call))
        {
            AddNew(TrackEvent.Wrap((JsonTrackCall)call));
        }
    }

    private void AddTrackEvent(TrackEventBase? trackEvent)
    {
        if (Preconditions.True(trackEvent is TrackEvent, "trackEventBase is TrackEvent"))
        {
            // One that was logged before is still on its way, with a stamp and data of its own; a call may belong to several events.
            var given = (TrackEvent)trackEvent!;
            AddNew(string.IsNullOrEmpty(given.BatchUuid) && given.TrackCall == null ? given : given.Copy());
        }
    }

    private void AddNew(TrackEvent trackEvent)
    {
        if (!ValidateTrackEvent(trackEvent))
        {
            return;
        }

        if (_appLoadIdProvider.CurrentAppLoadId(this) is { } appLoadId)
        {
            trackEvent.PutIfAbsent(TrackServiceConstants.AppLoadId, StringUtil.ToStringInvariant(appLoadId));
        }

        Complete(trackEvent);
        var lane = ChooseLane(trackEvent);
        lane.Stamp(trackEvent);
        if (trackEvent.TrackCall is { } call)
        {
            _trackHooks.RaiseTrackCallsGenerated(call.TrackType!, 1);
        }

        if (IsFlood(trackEvent))
        {
            return;
        }

        // Stored first: once it is queued, it may be sent and done at any moment.
        lane.Storage?.Store(trackEvent);
        lane.Batcher.Add(trackEvent);
    }

    /// <summary>Takes over an event that a lane's storage has kept.</summary>
    private void OnLoaded(TrackLane lane, TrackEventEventArgs args)
    {
        var trackEvent = (TrackEvent)args.TrackEvent!;
        if (_isDisposed || lane.Storage!.IsDisposed)
        {
            var kind = trackEvent.TrackCall != null ? "call" : "event";
            RaiseDropped(
                trackEvent,
                IsHighPriorityEvent(trackEvent),
                TrackEventDroppedCause.ServiceDisposed,
                $"Loaded a track {kind} from disk, but when dispatched, service was disposed.");
            return;
        }

        if (ValidateTrackEvent(trackEvent) && !IsFlood(trackEvent))
        {
            Complete(trackEvent);
            lane.Storage.Store(trackEvent);
            lane.AddLoaded(trackEvent);
        }
        else
        {
            lane.Storage.Remove([trackEvent]);
        }

        if (trackEvent.TrackCall is { } call && OnTrackCallLoaded != null)
        {
            OnTrackCallLoaded.SafeInvoke(Logger, this, new TrackCallEventArgs(call));
        }
        else
        {
            OnTrackEventLoaded.SafeInvoke(Logger, this, args);
        }
    }

    /// <summary>Names the player. From here on nothing is added to the data.</summary>
    private void Complete(TrackEvent trackEvent)
    {
        if (!_trackService.IsThisDraft4Strategy && _serviceClient.Session is { HasPlayerId: true } session)
        {
            trackEvent.PutIfAbsent(TrackServiceConstants.PlayerId, session.PlayerId.ToString());
        }

        trackEvent.Data!.ReleaseBuffer();
    }

    private bool IsFlood(TrackEvent trackEvent)
    {
        if (_callQueuedFloodWindow.Pass(1, _settings.MaxCallsQueuedBeforeFlood, _settings.FloodTime) == 0)
        {
            return false;
        }

        RaiseDropped(trackEvent, IsHighPriorityEvent(trackEvent), TrackEventDroppedCause.CallsQueuedMaxFloodControl, null);
        return true;
    }

    private TrackLane ChooseLane(TrackEvent trackEvent)
    {
        if (trackEvent.StructureType() != EventStructureType.Structured)
        {
            return _semiStructured;
        }

        return IsHighPriorityEvent(trackEvent) ? _high : _normal;
    }

    private bool IsHighPriorityEvent(TrackEvent trackEvent) =>
        trackEvent.HighPriority || (trackEvent.TrackCall is { } call && _checkHighPriority(call));

    /// <summary>Reports a legacy call as such when somebody listens for calls, and as an event otherwise.</summary>
    private void RaiseDropped(TrackEventBase trackEvent, bool isHighPriority, TrackEventDroppedCause cause, string? reason)
    {
        if (trackEvent.TrackCall is { } call && OnCallDropped != null)
        {
            OnCallDropped.SafeInvoke(
                Logger, this, new TrackCallDroppedEventArgs(call, isHighPriority, (TrackCallDroppedCause)cause, reason));
        }
        else
        {
            OnTrackEventDropped.SafeInvoke(Logger, this, new TrackEventDroppedEventArgs(trackEvent, isHighPriority, cause, reason));
        }
    }
}
