namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>What happens to an event when it is taken in.</summary>
internal static class TrackEventStamps
{
    /// <summary>Names an event, and the legacy call that it carries, for the server.</summary>
    public static void Stamp(this TrackEvent trackEvent, string batchUuid, int batchIndex)
    {
        trackEvent.BatchUuidAndIndex(batchUuid, batchIndex);
        if (trackEvent.TrackCall is { } call)
        {
            (call.BatchUuid, call.BatchIndex) = (batchUuid, batchIndex);
        }
    }

    /// <summary>The same event once more, with data of its own, which may name another player and load.</summary>
    public static TrackEvent Copy(this TrackEvent trackEvent) => trackEvent.TrackCall is JsonTrackCall call
        ? TrackEvent.Wrap(new JsonTrackCall(call))
        : new TrackEvent(
            trackEvent.EventNamespace, trackEvent.EventName, trackEvent.EventVersion, $"{{{trackEvent.GivenData}}}", trackEvent.HighPriority)
        {
            IsAutoCollected = trackEvent.IsAutoCollected,
        };
}
