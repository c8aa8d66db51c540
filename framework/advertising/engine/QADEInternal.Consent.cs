using Outside;
using Quenza.Ads;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Tells the ad networks what the player has decided about his data, now and whenever he changes his mind.</content>
internal sealed partial class QADEInternal
{
    private ICMPService? _consentPlatform;

    private void SetConsent()
    {
        if (_complianceService?.GetAdapter<IGDPRAdapter>() is { } gdpr)
        {
            gdpr.WhenResolved(() => HandOver(gdpr));
            ServiceLocator.Instance.GetServiceAsync<ICMPService>(FollowConsentPlatform);
        }
    }

    /// <summary>The consent platform tells of each company, the adapter only whether all, some or none are allowed.</summary>
    private void FollowConsentPlatform(ICMPService platform)
    {
        if (!_disposed && _consentPlatform == null)
        {
            _consentPlatform = platform;
            platform.OnUpdateFeaturesAvailability += HandleFeatures;
        }
    }

    private void LeaveConsentPlatform() => _consentPlatform?.OnUpdateFeaturesAvailability -= HandleFeatures;

    /// <summary>What the player answers at the start is handed over when the adapter is resolved.</summary>
    private void HandleFeatures(object? sender, UpdateFeaturesEventArgs args)
    {
        if (_complianceService?.GetAdapter<IGDPRAdapter>() is { IsResolved: true } gdpr)
        {
            HandOver(gdpr);
        }
    }

    private void HandOver(IGDPRAdapter gdpr)
    {
        if (_disposed)
        {
            return;
        }

        if (!gdpr.IsApplicabilityKnown)
        {
            RefuseAll("It is unknown whether GDPR applies.");
            return;
        }

        switch (gdpr.IsApplicable, gdpr.UseLegacyConsent)
        {
            case (true, true):
                _logger.Debug("Setting consent value via s2s due to legacy consent.");
                BreadcrumbRecorder.Log("Settings consent value via s2s due to legacy consent.");
                break;
            case (true, false) when !PlatformServices.ConsentPlatform.IsInitialized:
                RefuseAll("The consent platform has not started.");
                break;
            case (true, false):
                _logger.Debug("Setting consent value via CMP.");
                BreadcrumbRecorder.Log("Settings consent value via CMP.");
                Try(ConsentManager.Instance.ReadyToApplyConsent, "Passing consents to QADE has failed. It is probably QADE doesn't configured to enable CMP.");
                break;
            case (false, true):
                var problem = $"Cannot set consent value via CMP. GDPRAdapter IsResolved={gdpr.IsResolved}, Applicable={gdpr.IsApplicable}";
                _logger.Error(problem);
                BreadcrumbRecorder.Log(problem);
                break;
            case (false, false):
                Note("Signaling Non-GDPR CMP state to QADE.", "Signaling Non-GDPR CMP state to QADE.");
                Try(ConsentManager.Instance.SignalNotSubjectToGdpr, "Signaling Non-GDPR CMP state to QADE has failed with an exception.");
                break;
        }
    }

    /// <summary>Holds until the player's own answers can be had.</summary>
    private void RefuseAll(string reason)
    {
        Note($"{reason} No consent is assumed.", "No consent is assumed.");
        var companies = ConsentManager.Instance.ConsentManagementConfiguration?.DpsMappings ?? [];
        Try(() => ConsentManager.ApplyAllConsent(companies, isOptedIn: false, isSubjectToGdpr: true), "Refusing all consents has failed.");
    }

    private void Try(Action action, string whatFailed)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            _logger.Debug(whatFailed, e);
            BreadcrumbRecorder.Log(whatFailed);
        }
    }
}
