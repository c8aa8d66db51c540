namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The conditions that must be met before one of the player's consents can be applied to an SDK.</summary>
[Flags]
public enum ConsentIntegrationFlags : uint
{
    None = 0,
    ConsentAdapterHasResolved = 1,
    ConsentDataIsReady = 2,
    ThirdPartyHasInitialized = 4,
}

/// <summary>The conditions that must be met before the consent platform's data can be applied to an SDK.</summary>
[Flags]
public enum CMPIntegrationFlags : uint
{
    None = 0,
    GDPRHasResolved = 1,
    CMPServiceHasInitialized = 2,
    FeatureAvailabilityOrConsentDataIsReady = 4,
    ThirdPartyHasInitialized = 8,
}

/// <summary>The conditions that must be met before the remote configuration can be applied to an SDK.</summary>
[Flags]
public enum PallixIntegrationFlags : uint
{
    None = 0,
    PallixResolved = 1,
    ThirdPartyHasInitialized = 2,
}
