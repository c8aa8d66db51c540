/*
 * Decides whether an event is held back by the remote configuration. IsDisabled is the entry point
 * and lets events through that were not collected automatically. Events that wrap a track call are
 * judged by the call's type, and "count" calls by the counter in their data. Other events are
 * looked up by name.
 */
using System.Globalization;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Determines which automatically collected events the remote configuration disables.</summary>
internal static class AutoCollectedEventsFilter
{
    /// <summary>
    /// Returns whether an automatically collected event is disabled. Events that the game logs itself are never disabled.
    /// </summary>
    public static bool IsDisabled(this AutoCollectedEventsConfig config, TrackEventBase trackEvent)
    {
        if (!trackEvent.IsAutoCollected)
        {
            return false;
        }

        if (trackEvent.TrackCall != null)
        {
            return config.IsCallDisabled(trackEvent);
        }

        // The configured names are in lower case, so the name is converted before the lookup. A
        // semi-structured event "Start" in the namespace "Game" is looked up as "game.start", any
        // other as "start".
        return config.DisabledAutoCollectionDm2Set.Contains(GetFullName(trackEvent).ToLowerInvariant());
    }

    private static string GetFullName(TrackEventBase trackEvent) => trackEvent.StructureType() == EventStructureType.SemiStructured
        ? $"{trackEvent.EventNamespace}.{trackEvent.EventName}"
        : trackEvent.EventName!;

    /// <summary>
    /// The types are compared case-sensitively, and a type that is not listed here stays enabled.
    /// </summary>
    private static bool IsCallDisabled(this AutoCollectedEventsConfig config, TrackEventBase trackEvent) => trackEvent.EventName switch
    {
        "install" => config.DisableInstall,
        "demographic" => config.DisableDemographic,
        "session" => config.DisableSession,
        "associate" => config.DisableAssociate,
        "language" => config.DisableLanguage,
        "visit" => config.DisableVisit,
        "count" => config.IsCountDisabled(trackEvent),
        _ => false,
    };

    private static bool IsCountDisabled(this AutoCollectedEventsConfig config, TrackEventBase trackEvent)
    {
        // Avoids parsing the event's data when no counter is disabled.
        if (config.DisabledCountCounterDm1Set.Count == 0)
        {
            return false;
        }

        var counter = GetCounter(trackEvent);
        return counter != null && config.DisabledCountCounterDm1Set.Contains(counter);
    }

    /// <summary>
    /// Returns null, which keeps the event enabled, if the data cannot be read as an object or has
    /// no counter.
    /// </summary>
    private static string? GetCounter(TrackEventBase trackEvent)
    {
        // SerializeData omits the outer braces, so they are added back to get a complete JSON
        // object.
        var members = Json.Deserialize($"{{{trackEvent.SerializeData()}}}") as Dictionary<string, object?>;
        var counter = members?.GetValueOrDefault(TrackServiceConstants.Counter);
        return counter == null ? null : Convert.ToString(counter, CultureInfo.InvariantCulture)?.ToLowerInvariant();
    }
}
