/*
 * Decides from the device's support, the player's earlier response and the onboarding settings
 * whether to ask for tracking permission. The public overload reads the startup fields, so Init
 * must have set the configuration and created the core compliance service before it is called. The
 * internal overload takes its inputs as arguments, sends a query event on each call, and sends a
 * second event with a reason if the answer is no.
 */
using Vrelworks.Framework.Services.Compliance;
using TrackingEvents = Vrelworks.Framework.Services.Compliance.KRVNCoreComplianceAnalyticsHelper;

namespace Vrelworks.Framework.Core.App;

/// <content>Decides whether the player is asked for permission to track them, on platforms that require it.</content>
public static partial class VXApp
{
    /// <summary>
    /// Returns whether the player should be asked for permission to track them. The reasons for the decision are logged and sent as
    /// analytics events.
    /// </summary>
    public static bool ShouldShowAppleAppTrackingTransparencyPopup() => ShouldShowAppleAppTrackingTransparencyPopup(
        _krvnCoreComplianceService!, _krvnCoreComplianceService!.IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore(), _appConfig!);

    internal static bool ShouldShowAppleAppTrackingTransparencyPopup(
        IKRVNCoreComplianceServiceAppleAppTracking tracking, bool wasOnboardingDisplayed, VXAppConfig config)
    {
        var isSupported = tracking.IsAppleAppTrackingSupportedOnCurrentDevice();
        var isAuthorized = tracking.IsAppleAppTrackingTransparencyConsentAuthorized();
        var isRefused = tracking.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();
        // A refusal counts as a response just as a permission does, so neither leads to another
        // question.
        var hasResponded = isAuthorized || isRefused;
        // An earlier display matters only if there is an onboarding view controller. If it was
        // displayed before and the setting to repeat it is false, all three conditions are false
        // and the player is not asked, even without a response.
        var canShowOnboarding = config.AppleTrackingOnboardingViewController == null
            || !wasOnboardingDisplayed
            || config.DisplayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded;
        var shouldShow = isSupported && !hasResponded && canShowOnboarding;

        var status = tracking.AppleAppTrackingTransparencyUserConsentStatus();
        TrackingEvents.TrackATTFunnelStepPopupQueryEvent(isAuthorized, isSupported, isEnabled: isSupported, status);
        Logger.Info(
            $"=== Checking parameters for ShouldShowAppleAppTrackingTransparencyPopup call (shouldShow: {shouldShow})\n" +
            $"|--- IsAppleAppTrackingSupportedOnCurrentDevice({isSupported})\n" +
            $"|--- IsAppleAppTrackingTransparencyConsentAuthorized({isAuthorized})\n" +
            $"|--- IsAppleAppTrackingTransparencyConsentDeniedOrRestricted({isRefused})\n");
        if (!shouldShow)
        {
            var reason = GetReasonForNotShowing(isSupported, hasResponded);
            TrackingEvents.TrackATTFunnelPopupShowStepNotShownEvent(reason, status, TrackingEvents.ATTFunnelStepPopupShowSourceAppStart);
        }

        return shouldShow;
    }

    /// <summary>
    /// Support is checked first, so it takes precedence over an earlier response. The unknown
    /// reason is left for a supported device without a response, where the onboarding settings
    /// prevented the question.
    /// </summary>
    private static string GetReasonForNotShowing(bool isSupported, bool hasResponded)
    {
        if (!isSupported)
        {
            return TrackingEvents.ATTFunnelStepPopupShowNotShownReasonNotSupported;
        }

        return hasResponded
            ? TrackingEvents.ATTFunnelStepPopupShowNotShownReasonRespondedBefore
            : TrackingEvents.ATTFunnelStepPopupShowNotShownReasonUnknown;
    }
}
