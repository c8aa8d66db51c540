using Outside;
using Outside.Attribution;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Passes the player's choices about data protection to the attribution provider before the provider starts.</summary>
public sealed class AppsflyerCompliance : ComplianceChainIntegration
{
    protected override void SetupIntegrations()
    {
        AddIntegration(new AppsflyerCompliancePallix());
        AddIntegration(new AppsflyerComplianceCCPA());
    }
}

/// <summary>
/// Informs the attribution provider whether European privacy law applies to the player. Players to whom it applies are treated as if they
/// had not consented, because the game does not request consent for this provider.
/// </summary>
public sealed class AppsflyerCompliancePallix : ComplianceQuenzaPallixIntegrationAbstract
{
    protected override void OnPostApply(QuenzaConsentState value)
    {
        var isSubjectToGdpr = value != QuenzaConsentState.NoGDPRUser;
        bool? hasConsent = isSubjectToGdpr ? false : null;
        PlatformServices.Attribution.SetConsent(new AttributionConsent(
            isSubjectToGdpr, HasConsentForDataUsage: hasConsent, HasConsentForAdsPersonalization: hasConsent, HasConsentForAdStorage: null));
    }
}

/// <summary>
/// Stops the attribution provider from sharing data with its partners if the player has opted out of the sale of their data.
/// </summary>
public sealed class AppsflyerComplianceCCPA : ComplianceCCPAIntegrationAbstract
{
    protected override void OnPostApply(bool value)
    {
        const string NoPartners = "";
        const string AllPartners = "all";
        var isSaleAllowed = value;
        if (isSaleAllowed)
        {
            Logger.Debug("CCPA has resolved. Rolling back sharing filter for all partners.");
            PlatformServices.Attribution.SetSharingFilterForPartners(NoPartners);
            return;
        }

        Logger.Debug("CCPA has resolved and applying sharing filter for all partners. CCPA Is Applicable={0}, Consent={1}", IsApplicable, Data);
        PlatformServices.Attribution.SetSharingFilterForPartners(AllPartners);
    }

    /// <summary>Applies the choice immediately, because the dialog promises that the sale of data stops at once.</summary>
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
