namespace Outside.Firebase;

/// <summary>The Firebase SDK, which provides app analytics.</summary>
public interface IFirebase
{
    /// <summary>The program's connection to Firebase. Only available after <see cref="CheckAndFixDependencies"/> has succeeded.</summary>
    FirebaseApp DefaultInstance { get; }

    /// <summary>Checks whether the device has everything that the SDK needs, and installs missing parts if possible.</summary>
    Task<FirebaseDependencyStatus> CheckAndFixDependencies();

    /// <summary>Sets the player's consent, for the running SDK and for later starts.</summary>
    void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent);
}

public sealed record FirebaseApp(string Name);

public enum FirebaseDependencyStatus
{
    Available,
    UnavailableDisabled,
    UnavailableMissing,
    UnavailableUpdaterequired,
    UnavailableOther,
}

public enum FirebaseConsentType
{
    AdPersonalization,
    AdStorage,
    AnalyticsStorage,
    AdUserData,
}

public enum FirebaseConsentStatus
{
    Granted,
    Denied,
}
