using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The gate for device identifiers and the tracking authorization. Main thread only.</summary>
public interface IKRVNCoreComplianceService
    : IService, IKRVNCoreComplianceServiceAppleAppTracking, IKRVNCoreComplianceServiceGDPR, IKRVNCoreComplianceServiceCCPA
{
    /// <summary>Raised once both parts of the service are ready, some frames after the start.</summary>
    event Action? OnServiceInitialized;

    event EventHandler<AppTrackingAuthorizationStatus>? OnAppleAppTrackingTransparencyConsentChanged;

    /// <summary>None before the start.</summary>
    IKRVNPersonalDataAccessService? PersonalDataAccessService { get; }

    /// <summary>Whether the start found its settings.</summary>
    bool Initialized { get; }

    /// <summary>Whether an SDK that measures where players come from may start.</summary>
    bool IsAnalyticsMMPSDKLoadAuthorized();

    /// <summary>Whether the advertising id may be read.</summary>
    bool IsIDFAAccessAuthorized();

    bool IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore();
}

/// <summary>What the platform says about tracking, and the ways to ask the player.</summary>
public interface IKRVNCoreComplianceServiceAppleAppTracking
{
    bool IsAppleAppTrackingSupportedOnCurrentDevice();

    /// <summary>Asks the player at the start, after the game's own screen if there is one. Whoever has answered is not asked again.</summary>
    void ShowAppleAppTrackingTransparencyPopup(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController);

    /// <summary>Asks the player when the game needs it; whoever has refused is led to the settings of the device.</summary>
    void RequestUserConsentForAppleAppTrackingTransparency(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController);

    void OpenAppleAppTrackingTransparencyPreferencesInSettings();

    /// <summary>Whether the player may be tracked; also true where nobody has to be asked.</summary>
    bool IsAppleAppTrackingTransparencyConsentAuthorized();

    bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();

    AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus();
}

public interface IKRVNCoreComplianceServiceGDPR;

public interface IKRVNCoreComplianceServiceCCPA;
