namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Extension methods that prepare events for a queue.</summary>
internal static class TrackEventStamps
{
    /// <summary>Sets the batch UUID and index by which the server recognises an event and its track call.</summary>
    public static void Stamp(this TrackEvent trackEvent, string batchUuid, int batchIndex)
    {
        trackEvent.BatchUuidAndIndex(batchUuid, batchIndex);
        if (trackEvent.TrackCall is { } call)
        {
            (call.BatchUuid, call.BatchIndex) = (batchUuid, batchIndex);
        }
    }

    /// <summary>Returns a copy of the event with its own data, to which another player ID and app load ID can be added.</summary>
    public static TrackEvent Copy(this TrackEvent trackEvent) => trackEvent.TrackCall is JsonTrackCall call
        ? TrackEvent.Wrap(new JsonTrackCall(call))
        : new TrackEvent(
            trackEvent.EventNamespace, trackEvent.EventName, trackEvent.EventVersion, $"{{{trackEvent.GivenData}}}", trackEvent.HighPriority)
        {
            IsAutoCollected = trackEvent.IsAutoCollected,
        };
}
