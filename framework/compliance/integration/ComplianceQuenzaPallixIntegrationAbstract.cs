namespace Vrelworks.Framework.Services.Compliance;

/// <summary>States whether the GDPR applies to the player, according to the remote configuration.</summary>
public enum QuenzaConsentState
{
    ConfigFailed = 0,
    GDPRUser = 1,
    NoGDPRUser = 2,
}

/// <summary>
/// Base class of SDK integrations for which the game does not request consent. Consent counts as denied if the remote configuration is
/// missing, or if it enables consent management and the GDPR applies to the player.
/// </summary>
public abstract class ComplianceQuenzaPallixIntegrationAbstract : CompliancePallixIntegrationAbstract<QuenzaConsentState>
{
    protected override void Apply()
    {
        if (!ShouldApply)
        {
            return;
        }

        if (PallixAdapter == null)
        {
            Logger.Debug("PallixAdapter is not available. Resolving now...");
            InvokeResolved();
            return;
        }

        switch (PallixAdapter.UAConfig)
        {
            case null:
                Logger.Debug("Pallix has failed to fetch config. Initializing Appsflyer with Consent Denied as Default.");
                ApplyDecision(isAccepted: false, QuenzaConsentState.ConfigFailed);
                break;
            case { EnableCMPConsent: false }:
                Logger.Debug("CMP is not enabled. No GDPR consent data will be applied.");
                InvokeResolved();
                break;
            // The game does not request consent for these SDKs, so players to whom the GDPR applies have not given it.
            case { IsGDPRUser: true }:
                Logger.Debug("CMP is enabled and User is subject to GDPR.");
                ApplyDecision(isAccepted: false, QuenzaConsentState.GDPRUser);
                break;
            default:
                Logger.Debug("CMP is enabled and User is NOT subject to GDPR.");
                ApplyDecision(isAccepted: true, QuenzaConsentState.NoGDPRUser);
                break;
        }
    }

    private void ApplyDecision(bool isAccepted, QuenzaConsentState state)
    {
        IsAccepted = isAccepted;
        InvokeApplied(state);
    }
}
