using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>What the platform knows of the player's wish about tracking.</summary>
public enum AppTrackingAuthorizationStatus
{
    NotDetermined = 0,
    Restricted = 1,
    Denied = 2,
    Authorized = 3,
}

/// <summary>One of the rules that can stand between the program and the player's data.</summary>
public interface IComplianceImplementationService
{
    string Name { get; }

    bool IsInitialized { get; }

    bool IsEnabled();

    bool IsSupported();
}

/// <summary>The tracking authorization of the platform. Main thread only.</summary>
public interface IKRVNAppleAppTrackingComplianceService : IService, IComplianceImplementationService
{
    event Action? OnInitialized;

    AppTrackingAuthorizationStatus TrackingAuthorizationStatus();

    /// <summary>Has the platform ask the player.</summary>
    void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback);

    /// <summary>Opens the page of the device's settings on which the player can change his answer.</summary>
    void OpenTrackingPreferences();
}
