using System.Globalization;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Detects automatically collected events that the remote configuration disables.</summary>
internal static class AutoCollectedEventsFilter
{
    public static bool IsUnwanted(this AutoCollectedEventsConfig config, TrackEventBase trackEvent)
    {
        if (!trackEvent.IsAutoCollected)
        {
            return false;
        }

        if (trackEvent.TrackCall != null)
        {
            return config.IsUnwantedCall(trackEvent);
        }

        return config.DisabledAutoCollectionDm2Set.Contains(NameOf(trackEvent).ToLowerInvariant());
    }

    private static string NameOf(TrackEventBase trackEvent) => trackEvent.StructureType() == EventStructureType.SemiStructured
        ? $"{trackEvent.EventNamespace}.{trackEvent.EventName}"
        : trackEvent.EventName!;

    private static bool IsUnwantedCall(this AutoCollectedEventsConfig config, TrackEventBase trackEvent) => trackEvent.EventName switch
    {
        "install" => config.DisableInstall,
        "demographic" => config.DisableDemographic,
        "session" => config.DisableSession,
        "associate" => config.DisableAssociate,
        "language" => config.DisableLanguage,
        "visit" => config.DisableVisit,
        "count" => config.IsUnwantedCount(trackEvent),
        _ => false,
    };

    private static bool IsUnwantedCount(this AutoCollectedEventsConfig config, TrackEventBase trackEvent)
    {
        if (config.DisabledCountCounterDm1Set.Count == 0)
        {
            return false;
        }

        var counter = CounterOf(trackEvent);
        return counter != null && config.DisabledCountCounterDm1Set.Contains(counter);
    }

    private static string? CounterOf(TrackEventBase trackEvent)
    {
        var members = Json.Deserialize($"{{{trackEvent.SerializeData()}}}") as Dictionary<string, object?>;
        var counter = members?.GetValueOrDefault(TrackServiceConstants.Counter);
        return counter == null ? null : Convert.ToString(counter, CultureInfo.InvariantCulture)?.ToLowerInvariant();
    }
}
