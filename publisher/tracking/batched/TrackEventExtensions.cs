namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Extension methods that copy events and assign the IDs by which the server recognises them.</summary>
internal static class TrackEventExtensions
{
    /// <summary>
    /// Sets the batch UUID and index by which the server recognises an event. If the event contains a track call, sets them there as well.
    /// </summary>
    public static void SetBatchUuidAndIndex(this TrackEvent trackEvent, string batchUuid, int batchIndex)
    {
        trackEvent.BatchUuidAndIndex(batchUuid, batchIndex);
        if (trackEvent.TrackCall != null)
        {
            trackEvent.TrackCall.BatchUuid = batchUuid;
            trackEvent.TrackCall.BatchIndex = batchIndex;
        }
    }

    /// <summary>
    /// Returns an independent copy of the event. If the SDK has added the player ID and the app load ID to the event, the copy does not
    /// contain them, so that the current ones can be added.
    /// </summary>
    public static TrackEvent Copy(this TrackEvent trackEvent)
    {
        if (trackEvent.TrackCall is JsonTrackCall call)
        {
            return TrackEvent.Wrap(new JsonTrackCall(call));
        }

        var serializedData = $"{{{trackEvent.OriginalData}}}";
        return new TrackEvent(
            trackEvent.EventNamespace, trackEvent.EventName, trackEvent.EventVersion, serializedData, trackEvent.HighPriority)
        {
            IsAutoCollected = trackEvent.IsAutoCollected,
        };
    }
}
