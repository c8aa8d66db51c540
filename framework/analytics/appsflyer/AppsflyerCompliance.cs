using Outside;
using Outside.Attribution;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Decides with which consents the attribution provider starts.</summary>
public sealed class AppsflyerCompliance : ComplianceChainIntegration
{
    protected override void SetupIntegrations()
    {
        AddIntegration(new AppsflyerCompliancePallix());
        AddIntegration(new AppsflyerComplianceCCPA());
    }
}

/// <summary>Whoever may be a European is asked by nobody here, so he has agreed to nothing.</summary>
public sealed class AppsflyerCompliancePallix : ComplianceQuenzaPallixIntegrationAbstract
{
    protected override void OnPostApply(QuenzaConsentState value) => PlatformServices.Attribution.SetConsent(
        value == QuenzaConsentState.NoGDPRUser ? new AttributionConsent(false, null, null, null) : new AttributionConsent(true, false, false, null));
}

/// <summary>Keeps data from the provider's partners for those who have forbidden their sale.</summary>
public sealed class AppsflyerComplianceCCPA : ComplianceCCPAIntegrationAbstract
{
    protected override void OnPostApply(bool value)
    {
        if (value)
        {
            Logger.Debug("CCPA has resolved. Rolling back sharing filter for all partners.");
            PlatformServices.Attribution.SetSharingFilterForPartners("");
            return;
        }

        Logger.Debug("CCPA has resolved and applying sharing filter for all partners. CCPA Is Applicable={0}, Consent={1}", IsApplicable, Data);
        PlatformServices.Attribution.SetSharingFilterForPartners("all");
    }

    /// <summary>Who forbids the sale while he plays is promised that it ends then, and not at the next start.</summary>
    protected override void HandleOnConsentChanged(object? sender, ConsentChangedEventArgs args)
    {
        base.HandleOnConsentChanged(sender, args);
        if (IsResolved)
        {
            OnPostApply(IsDataAccepted(args.Consent));
        }
    }

    protected override void OnRestore()
    {
        Logger.Debug("CCPA has restored. Rolling back sharing filter for all partners.");
        PlatformServices.Attribution.SetSharingFilterForPartners("");
    }
}
