/*
 * Builds a dictionary for one step of the att_funnel event and dispatches it on a fixed channel;
 * the event name travels inside the dictionary, under event_name.
 */
using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.EventSystem;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Posts the steps of the tracking question on the event bus, since this side must not know the analytics service.</summary>
[SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The events carry names in lower case.")]
public static class KRVNCoreComplianceAnalyticsHelper
{
    /// <summary>
    /// A listener has to register under exactly this text to receive the steps.
    /// </summary>
    private const string Channel = "analytics_event_track";

    public static void TrackATTFunnelStepPopupQueryEvent(bool isAuthorized, bool isSupported, bool isEnabled, AppTrackingAuthorizationStatus status) =>
        EventDispatcher.DispatchEvent(Channel, new Dictionary<string, object?>
        {
            ["event_name"] = "att_funnel",
            ["step"] = "att_popup_query",
            ["is_authorized"] = Text(isAuthorized),
            ["is_supported"] = Text(isSupported),
            ["is_enabled"] = Text(isEnabled),
        });

    /// <summary>
    /// The value of att_status is the enum member's name in lower case, so NotDetermined is sent as
    /// notdetermined, and renaming a member changes the reported value.
    /// </summary>
    public static void TrackATTFunnelPopupShowStepNotShownEvent(string reason, AppTrackingAuthorizationStatus status, string source) =>
        EventDispatcher.DispatchEvent(Channel, new Dictionary<string, object?>
        {
            ["event_name"] = "att_funnel",
            ["step"] = "att_popup_show",
            ["status"] = "not_shown",
            ["reason"] = reason,
            ["att_status"] = status.ToString().ToLowerInvariant(),
            ["source"] = source,
        });

    /// <summary>
    /// Spelled out because bool.ToString would give True and False with capitals.
    /// </summary>
    private static string Text(bool value) => value ? "true" : "false";
}
