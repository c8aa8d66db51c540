using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

public enum AppTrackingAuthorizationStatus
{
    NotDetermined = 0,
    Restricted = 1,
    Denied = 2,
    Authorized = 3,
}

/// <summary>The game's own screen before the platform asks for tracking.</summary>
public interface IKRVNAppleTrackingOnboardingViewController;

/// <summary>What the platform says about tracking.</summary>
public interface IKRVNCoreComplianceServiceAppleAppTracking
{
    bool IsAppleAppTrackingSupportedOnCurrentDevice();

    bool IsAppleAppTrackingTransparencyConsentAuthorized();

    bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();

    AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus();
}

/// <summary>The gate for device identifiers and the tracking authorization.</summary>
public interface IKRVNCoreComplianceService : IService, IKRVNCoreComplianceServiceAppleAppTracking
{
    /// <summary>Raised once both parts of the service are ready, some frames after the start.</summary>
    event Action? OnServiceInitialized;

    event EventHandler<AppTrackingAuthorizationStatus>? OnAppleAppTrackingTransparencyConsentChanged;

    /// <summary>Whether the start found its settings.</summary>
    bool Initialized { get; }

    bool IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore();
}

/// <summary>The tracking authorization of the platform.</summary>
public interface IKRVNAppleAppTrackingComplianceService : IService
{
    event Action? OnInitialized;

    bool IsEnabled();

    bool IsSupported();

    AppTrackingAuthorizationStatus TrackingAuthorizationStatus();
}

/// <summary>Hands out identifiers of the device as far as that is allowed.</summary>
public interface IKRVNPersonalDataAccessService : IService
{
    event Action? OnServiceInitialized;

    /// <summary>The id that the maker's apps share, or none.</summary>
    string? VendorId { get; }
}
