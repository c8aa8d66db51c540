using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Core.App;

/// <summary>The question whether the player may be tracked, for platforms that want it asked.</summary>
public static partial class VXApp
{
    /// <summary>Whether the start should ask the player. What the answer rests on is logged and posted as events.</summary>
    public static bool ShouldShowAppleAppTrackingTransparencyPopup() => ShouldShowAppleAppTrackingTransparencyPopup(
        _krvnCoreComplianceService!, _krvnCoreComplianceService!.IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore(), _appConfig!);

    internal static bool ShouldShowAppleAppTrackingTransparencyPopup(
        IKRVNCoreComplianceServiceAppleAppTracking tracking, bool wasOnboardingDisplayed, VXAppConfig config)
    {
        var isSupported = tracking.IsAppleAppTrackingSupportedOnCurrentDevice();
        var isAuthorized = tracking.IsAppleAppTrackingTransparencyConsentAuthorized();
        var isRefused = tracking.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();
        var shouldShow = isSupported && !isAuthorized && !isRefused
            && (config.AppleTrackingOnboardingViewController == null
                || !wasOnboardingDisplayed
                || config.DisplayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded);

        var status = tracking.AppleAppTrackingTransparencyUserConsentStatus();
        KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelStepPopupQueryEvent(isAuthorized, isSupported, isSupported, status);
        Logger.Info(
            $"=== Checking parameters for ShouldShowAppleAppTrackingTransparencyPopup call (shouldShow: {shouldShow})\n" +
            $"|--- IsAppleAppTrackingSupportedOnCurrentDevice({isSupported})\n" +
            $"|--- IsAppleAppTrackingTransparencyConsentAuthorized({isAuthorized})\n" +
            $"|--- IsAppleAppTrackingTransparencyConsentDeniedOrRestricted({isRefused})\n");
        if (!shouldShow)
        {
            var reason = !isSupported ? "not_supported" : isAuthorized || isRefused ? "responded_before" : "unknown";
            KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelPopupShowStepNotShownEvent(reason, status, "app_start");
        }

        return shouldShow;
    }
}
