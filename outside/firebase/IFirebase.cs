namespace Outside.Firebase;

/// <summary>The SDK of a company that measures apps.</summary>
public interface IFirebase
{
    /// <summary>The app that this program is to the company. Only there once its dependencies are.</summary>
    FirebaseApp DefaultInstance { get; }

    /// <summary>Looks whether the device has all that the SDK needs, and mends what it can.</summary>
    Task<FirebaseDependencyStatus> CheckAndFixDependencies();

    /// <summary>Holds from the next start of the SDK on, and for one that runs.</summary>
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
