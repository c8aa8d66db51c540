using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.EventSystem;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Sends analytics events about the tracking permission. Uses the event bus, because this code must not depend on the analytics service.
/// </summary>
[SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The events carry names in lower case.")]
public static class KRVNCoreComplianceAnalyticsHelper
{
    public const string EventNameATTFunnel = "att_funnel";
    public const string EventNamePreATTPopup = "pre_att_popup";
    public const string ATTFunnelStep = "step";
    public const string ATTFunnelStepPopupQuery = "att_popup_query";
    public const string ATTFunnelStepPopupQueryIsAuthorized = "is_authorized";
    public const string ATTFunnelStepPopupQueryIsEnabled = "is_enabled";
    public const string ATTFunnelStepPopupQueryIsSupported = "is_supported";
    public const string ATTFunnelStepPopupShow = "att_popup_show";
    public const string ATTFunnelStepPopupShowStatus = "status";
    public const string ATTFunnelStepPopupShowStatusShown = "shown";
    public const string ATTFunnelStepPopupShowStatusNotShown = "not_shown";
    public const string ATTFunnelStepPopupShowSource = "source";
    public const string ATTFunnelStepPopupShowSourceAppStart = "app_start";
    public const string ATTFunnelStepPopupShowNotShownReason = "reason";
    public const string ATTFunnelStepPopupShowNotShownReasonNotSupported = "not_supported";
    public const string ATTFunnelStepPopupShowNotShownReasonRespondedBefore = "responded_before";
    public const string ATTFunnelStepPopupShowNotShownReasonUnknown = "unknown";
    public const string ATTFunnelStepPopupShowResult = "att_popup_result";
    public const string ATTFunnelStepOpenSettings = "att_settings_open";
    public const string ATTFunnelATTStatus = "att_status";
    public const string ATTFunnelATTStatusNew = "att_status_new";
    public const string ATTFunnelATTStatusAppStart = "att_status_appstart";
    public const string PreATTPopupShow = "show";
    public const string PreATTPopupClose = "close";
    public const string PreATTPopupAllow = "allow";
    public const string PreATTPopupType = "type";
    public const string PreATTPopupAction = "action";

    private const string Channel = "analytics_event_track";
    private const string EventName = "event_name";

    public static void TrackATTFunnelPopupShowStepShownEvent(AppTrackingAuthorizationStatus attStatus, string source) =>
        DispatchFunnelStep(ATTFunnelStepPopupShow, new()
        {
            [ATTFunnelStepPopupShowStatus] = ATTFunnelStepPopupShowStatusShown,
            [ATTFunnelATTStatus] = Text(attStatus),
            [ATTFunnelStepPopupShowSource] = source,
        });

    public static void TrackATTFunnelPopupShowStepNotShownEvent(string reason, AppTrackingAuthorizationStatus attStatus, string source) =>
        DispatchFunnelStep(ATTFunnelStepPopupShow, new()
        {
            [ATTFunnelStepPopupShowStatus] = ATTFunnelStepPopupShowStatusNotShown,
            [ATTFunnelStepPopupShowNotShownReason] = reason,
            [ATTFunnelATTStatus] = Text(attStatus),
            [ATTFunnelStepPopupShowSource] = source,
        });

    public static void TrackATTFunnelStepPopupShowResultEvent(
        AppTrackingAuthorizationStatus newAttStatus, AppTrackingAuthorizationStatus appStartStatus) =>
        DispatchFunnelStep(ATTFunnelStepPopupShowResult, new()
        {
            [ATTFunnelATTStatusNew] = Text(newAttStatus),
            [ATTFunnelATTStatusAppStart] = Text(appStartStatus),
        });

    public static void TrackATTFunnelOpenSettingStepEvent() => DispatchFunnelStep(ATTFunnelStepOpenSettings, []);

    public static void TrackATTFunnelStepPopupQueryEvent(
        bool isAuthorized, bool isSupported, bool isEnabled, AppTrackingAuthorizationStatus status) =>
        DispatchFunnelStep(ATTFunnelStepPopupQuery, new()
        {
            [ATTFunnelStepPopupQueryIsAuthorized] = Text(isAuthorized),
            [ATTFunnelStepPopupQueryIsSupported] = Text(isSupported),
            [ATTFunnelStepPopupQueryIsEnabled] = Text(isEnabled),
        });

    /// <param name="customEventDataMap">
    /// Additional values. Also receives the event's own values, which replace values with the same names.
    /// </param>
    public static void TrackATTOnboardingPopupEvent(
        IKRVNAppleTrackingOnboardingLaunchReason launchReason, string action, Dictionary<string, object?>? customEventDataMap)
    {
        var parameters = customEventDataMap ?? [];
        parameters[EventName] = EventNamePreATTPopup;
        parameters[PreATTPopupType] = launchReason.ToAnalyticsEventType();
        parameters[PreATTPopupAction] = action;
        EventDispatcher.DispatchEvent(Channel, parameters);
    }

    public static void TrackATTOnboardingPopupShowEvent(
        IKRVNAppleTrackingOnboardingLaunchReason launchReason, Dictionary<string, object?>? customEventDataMap) =>
        TrackATTOnboardingPopupEvent(launchReason, PreATTPopupShow, customEventDataMap);

    public static void TrackATTOnboardingPopupAllowEvent(
        IKRVNAppleTrackingOnboardingLaunchReason launchReason, Dictionary<string, object?>? customEventDataMap) =>
        TrackATTOnboardingPopupEvent(launchReason, PreATTPopupAllow, customEventDataMap);

    public static void TrackATTOnboardingPopupCloseEvent(
        IKRVNAppleTrackingOnboardingLaunchReason launchReason, Dictionary<string, object?>? customEventDataMap) =>
        TrackATTOnboardingPopupEvent(launchReason, PreATTPopupClose, customEventDataMap);

    private static void DispatchFunnelStep(string step, Dictionary<string, object?> stepParameters)
    {
        var parameters = new Dictionary<string, object?> { [EventName] = EventNameATTFunnel, [ATTFunnelStep] = step };
        foreach (var (name, value) in stepParameters)
        {
            parameters[name] = value;
        }

        EventDispatcher.DispatchEvent(Channel, parameters);
    }

    private static string Text(bool value) => value ? "true" : "false";

    private static string Text(AppTrackingAuthorizationStatus status) => status.ToString().ToLowerInvariant();
}
