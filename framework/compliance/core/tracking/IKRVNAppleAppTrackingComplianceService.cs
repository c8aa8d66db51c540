using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Whether the player has allowed the program to track them.</summary>
public enum AppTrackingAuthorizationStatus
{
    NotDetermined = 0,
    Restricted = 1,
    Denied = 2,
    Authorized = 3,
}

/// <summary>A privacy check that can deny the game access to the player's data, such as the platform's tracking permission.</summary>
public interface IComplianceImplementationService
{
    string Name { get; }

    bool IsInitialized { get; }

    bool IsEnabled();

    bool IsSupported();
}

/// <summary>Requests the platform's permission to track the player. Must be used on the main thread.</summary>
public interface IKRVNAppleAppTrackingComplianceService : IService, IComplianceImplementationService
{
    event Action? OnInitialized;

    AppTrackingAuthorizationStatus TrackingAuthorizationStatus();

    /// <summary>Makes the platform ask the player for permission to track them.</summary>
    void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback);

    /// <summary>Opens the page in the device settings on which the player can allow or forbid tracking.</summary>
    void OpenTrackingPreferences();
}
