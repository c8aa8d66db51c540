namespace Vrelworks.Framework.Services.Compliance;

/// <summary>What an outside SDK under a consent adapter waits for.</summary>
[Flags]
public enum ConsentIntegrationFlags : uint
{
    None = 0,
    ConsentAdapterHasResolved = 1,
    ConsentDataIsReady = 2,
    ThirdPartyHasInitialized = 4,
}

/// <summary>What an outside SDK under the consent platform waits for.</summary>
[Flags]
public enum CMPIntegrationFlags : uint
{
    None = 0,
    GDPRHasResolved = 1,
    CMPServiceHasInitialized = 2,
    FeatureAvailabilityOrConsentDataIsReady = 4,
    ThirdPartyHasInitialized = 8,
}

/// <summary>What an outside SDK under an experiment waits for.</summary>
[Flags]
public enum PallixIntegrationFlags : uint
{
    None = 0,
    PallixResolved = 1,
    ThirdPartyHasInitialized = 2,
}
