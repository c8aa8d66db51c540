using Outside;
using Quenza.Ads;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Applies the player's consent decisions to the ad networks, at startup and after every change.</content>
internal sealed partial class QADEInternal
{
    private ICMPService? _consentPlatform;

    /// <summary>Applies the player's consents as soon as they are known, and again whenever they change.</summary>
    private void SetConsent()
    {
        var gdpr = _complianceService?.GetAdapter<IGDPRAdapter>();
        if (gdpr != null)
        {
            gdpr.WhenResolved(() => ApplyConsentDecisions(gdpr));
            ServiceLocator.Instance.GetServiceAsync<ICMPService>(SubscribeToConsentPlatform);
        }
    }

    /// <summary>
    /// Subscribes to the consent platform, which reports for each company whether the player has consented. The GDPR adapter reports only
    /// one general consent.
    /// </summary>
    private void SubscribeToConsentPlatform(ICMPService platform)
    {
        if (!_disposed && _consentPlatform == null)
        {
            _consentPlatform = platform;
            platform.OnUpdateFeaturesAvailability += HandleFeaturesUpdated;
        }
    }

    private void UnsubscribeFromConsentPlatform() => _consentPlatform?.OnUpdateFeaturesAvailability -= HandleFeaturesUpdated;

    private void HandleFeaturesUpdated(object? sender, UpdateFeaturesEventArgs args) => UpdateConsent();

    /// <summary>
    /// Passes the consents again after a change of the player ID, because the ad engine resets them if it cannot load its configuration.
    /// </summary>
    private void OnSetPlayerIdCompleted(UserContext user, bool isCmpEnabled) => UpdateConsent();

    /// <summary>
    /// Passes the current consents to the ad engine. Does nothing until the GDPR adapter is resolved, because they are passed then.
    /// </summary>
    private void UpdateConsent()
    {
        if (_complianceService?.GetAdapter<IGDPRAdapter>() is { IsResolved: true } gdpr)
        {
            ApplyConsentDecisions(gdpr);
        }
    }

    private void ApplyConsentDecisions(IGDPRAdapter gdpr)
    {
        if (_disposed)
        {
            return;
        }

        if (!gdpr.IsApplicabilityKnown)
        {
            DenyAllConsent("It is unknown whether GDPR applies.");
            return;
        }

        if (gdpr.IsApplicable && gdpr.UseLegacyConsent)
        {
            // Legacy consent is passed from server to server, so the ad engine need not be called.
            _logger.Debug("Setting consent value via s2s due to legacy consent.");
            BreadcrumbRecorder.Log("Settings consent value via s2s due to legacy consent.");
        }
        else if (gdpr.IsApplicable && !PlatformServices.ConsentPlatform.IsInitialized)
        {
            DenyAllConsent("The consent platform has not started.");
        }
        else if (gdpr.IsApplicable)
        {
            LogWithBreadcrumb("Setting consent value via CMP.", "Settings consent value via CMP.");
            RunAndLogFailure(
                ConsentManager.Instance.ReadyToApplyConsent,
                "Passing consents to QADE has failed. It is probably QADE doesn't configured to enable CMP.");
        }
        else if (gdpr.UseLegacyConsent)
        {
            // Legacy consent is used only for players to whom the GDPR applies.
            var problem = $"Cannot set consent value via CMP. GDPRAdapter IsResolved={gdpr.IsResolved}, Applicable={gdpr.IsApplicable}";
            _logger.Error(problem);
            BreadcrumbRecorder.Log(problem);
        }
        else
        {
            LogWithBreadcrumb("Signaling Non-GDPR CMP state to QADE.");
            RunAndLogFailure(
                ConsentManager.Instance.SignalNotSubjectToGdpr, "Signaling Non-GDPR CMP state to QADE has failed with an exception.");
        }
    }

    /// <summary>Denies consent for all ad networks until the player's own decisions are available.</summary>
    private void DenyAllConsent(string reason)
    {
        LogWithBreadcrumb($"{reason} No consent is assumed.", "No consent is assumed.");
        var companies = ConsentManager.Instance.ConsentManagementConfiguration?.DpsMappings ?? [];
        RunAndLogFailure(
            () => ConsentManager.ApplyAllConsent(companies, isOptedIn: false, isSubjectToGdpr: true), "Refusing all consents has failed.");
    }

    private void RunAndLogFailure(Action action, string failureMessage)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            _logger.Debug(failureMessage, e);
            BreadcrumbRecorder.Log(failureMessage);
        }
    }
}
