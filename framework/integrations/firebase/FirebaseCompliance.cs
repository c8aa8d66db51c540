using Outside;
using Outside.Firebase;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Firebase;

/// <summary>Passes the player's consent to Firebase before the Firebase SDK starts.</summary>
public sealed class FirebaseCompliance : ComplianceChainIntegration
{
    protected override void SetupIntegrations()
    {
        AddIntegration(new FirebaseCompliancePallix());
        AddIntegration(new FirebaseComplianceCCPA());
    }

    protected override void OnPostApply(bool value) => SetConsent(value);

    protected override void OnRestore() => SetConsent(true);

    private void SetConsent(bool isAccepted)
    {
        var status = isAccepted ? FirebaseConsentStatus.Granted : FirebaseConsentStatus.Denied;
        Logger.Debug("Firebase Consent: {0}", status);
        PlatformServices.Firebase.SetConsent(new OrderedDictionary<FirebaseConsentType, FirebaseConsentStatus>
        {
            [FirebaseConsentType.AdPersonalization] = status,
            [FirebaseConsentType.AdStorage] = status,
            [FirebaseConsentType.AnalyticsStorage] = status,
            [FirebaseConsentType.AdUserData] = status,
        });
    }
}

public sealed class FirebaseCompliancePallix : ComplianceQuenzaPallixIntegrationAbstract
{
    protected override void OnPostApply(QuenzaConsentState value) => Logger.Debug("Consent State Pallix: {0}", value);
}

public sealed class FirebaseComplianceCCPA : ComplianceCCPAIntegrationAbstract;
