using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Controls access to the device's identifiers, and asks the player to allow tracking. Must be used on the main thread.</summary>
public interface IKRVNCoreComplianceService
    : IService, IKRVNCoreComplianceServiceAppleAppTracking, IKRVNCoreComplianceServiceGDPR, IKRVNCoreComplianceServiceCCPA
{
    /// <summary>Raised once, when the tracking permission and the device identifiers can be read.</summary>
    event Action? OnServiceInitialized;

    event EventHandler<AppTrackingAuthorizationStatus>? OnAppleAppTrackingTransparencyConsentChanged;

    /// <summary>Provides the device identifiers. Null before the service has started.</summary>
    IKRVNPersonalDataAccessService? PersonalDataAccessService { get; }

    /// <summary>Whether the service found its settings when it started.</summary>
    bool Initialized { get; }

    /// <summary>
    /// Returns whether attribution SDKs (MMPs) may be loaded. They determine which advertisement led to the installation.
    /// </summary>
    bool IsAnalyticsMMPSDKLoadAuthorized();

    /// <summary>Returns whether the advertising ID may be read.</summary>
    bool IsIDFAAccessAuthorized();

    bool IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore();
}

/// <summary>Checks whether the player allows tracking, and asks them for permission.</summary>
public interface IKRVNCoreComplianceServiceAppleAppTracking
{
    bool IsAppleAppTrackingSupportedOnCurrentDevice();

    /// <summary>
    /// At startup, asks the player to allow tracking. If a view controller is given, shows its screen first. Players who have already
    /// answered are not asked again.
    /// </summary>
    void ShowAppleAppTrackingTransparencyPopup(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController);

    /// <summary>
    /// During the game, asks the player to allow tracking. Players who have already denied it are sent to the device settings instead.
    /// </summary>
    void RequestUserConsentForAppleAppTrackingTransparency(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController);

    void OpenAppleAppTrackingTransparencyPreferencesInSettings();

    /// <summary>Returns whether the player may be tracked. Also true on platforms that do not require permission.</summary>
    bool IsAppleAppTrackingTransparencyConsentAuthorized();

    bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();

    AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus();
}

public interface IKRVNCoreComplianceServiceGDPR;

public interface IKRVNCoreComplianceServiceCCPA;
