using System.Globalization;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Detects automatically collected events that the remote configuration disables.</summary>
internal static class AutoCollectedEventsFilter
{
    public static bool IsUnwanted(this AutoCollectedEventsConfig config, TrackEventBase trackEvent) =>
        trackEvent.IsAutoCollected
        && (trackEvent.TrackCall != null
            ? config.IsUnwantedCall(trackEvent)
            : config.DisabledAutoCollectionDm2Set.Contains(NameOf(trackEvent).ToLowerInvariant()));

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
        "count" => config.DisabledCountCounterDm1Set.Count > 0
            && CounterOf(trackEvent) is { } counter
            && config.DisabledCountCounterDm1Set.Contains(counter),
        _ => false,
    };

    private static string? CounterOf(TrackEventBase trackEvent)
    {
        var members = Json.Deserialize($"{{{trackEvent.SerializeData()}}}") as Dictionary<string, object?>;
        return members?.GetValueOrDefault(TrackServiceConstants.Counter) is { } counter
            ? Convert.ToString(counter, CultureInfo.InvariantCulture)?.ToLowerInvariant()
            : null;
    }
}
