/*
 * Opens dialogs on request and answers the links inside them by opening web pages. All dialogs
 * share one dialog manager, which is created on first use together with the link handlers and
 * removed together with them when startup completes. A dialog requested after that gets a new
 * manager through the same path, so code must call GetOrCreateDialogManager instead of reading the
 * field.
 */
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;
using Urls = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Urls;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Dialogs that the player can open at any time, and the links in dialogs.</content>
internal sealed partial class ComplianceServiceInternal
{
    public void ShowPrivacySettingsDialog(Action? onDismiss = null)
    {
        _logger.Debug("Showing Privacy Settings Dialog");
        PrivacySettings.EnqueueDialog(GetOrCreateDialogManager(), onDismiss);
    }

    /// <summary>
    /// The indexer throws if no INoticeAdapter is registered, unlike GetAdapter, which returns
    /// null.
    /// </summary>
    public bool CanShowNoticePopup(INoticeViewController viewController) =>
        ((INoticeAdapter)_adapters[typeof(INoticeAdapter)]).CanShowDialog(viewController);

    /// <summary>
    /// If the adapter refuses the dialog, nothing is shown and the caller is not told. Callers that
    /// need to know can ask CanShowNoticePopup first.
    /// </summary>
    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController)
    {
        _logger.Debug("Showing Policy Change Notice Dialog");
        if (CanShowNoticePopup(viewController))
        {
            ((INoticeAdapter)_adapters[typeof(INoticeAdapter)]).EnqueuePolicyChangeNoticeDialog(GetOrCreateDialogManager(), viewController);
        }
    }

    private IDialogManager GetOrCreateDialogManager()
    {
        if (_dialogManager != null)
        {
            return _dialogManager;
        }

        // The field is assigned only after Initialize has returned. If creation or initialization
        // throws, the field stays null, no link handler is attached, and the next call starts
        // over.
        var dialogManager = ComplianceFactory.CreateDialogManager(_localization, _platformLayer, _analyticsBinding);
        dialogManager.Initialize();
        _dialogManager = dialogManager;
        DialogLinkHandler.OnLegalAdsLinkRequested += OpenLegalAds;
        DialogLinkHandler.OnPrivacyPolicyLinkRequested += OpenPrivacyPolicy;
        DialogLinkHandler.OnTOSLinkRequested += OpenTermsOfService;
        DialogLinkHandler.OnQuenzaCustomerSupportLinkRequested += OpenSupport;
        return dialogManager;
    }

    /// <summary>
    /// Can be called when no manager exists, since removing a handler that was never added does
    /// nothing. The handlers must go with the manager: otherwise the next manager would add them a
    /// second time, and one click would open the page twice.
    /// </summary>
    private void DestroyDialogManager()
    {
        _dialogManager?.Destroy();
        _dialogManager = null;
        DialogLinkHandler.OnLegalAdsLinkRequested -= OpenLegalAds;
        DialogLinkHandler.OnPrivacyPolicyLinkRequested -= OpenPrivacyPolicy;
        DialogLinkHandler.OnTOSLinkRequested -= OpenTermsOfService;
        DialogLinkHandler.OnQuenzaCustomerSupportLinkRequested -= OpenSupport;
    }

    private void OpenLegalAds(object? sender, DialogLinkInfo link)
    {
        _logger.Debug("Legal Ads link requested.");
        _platformLayer.OpenURL(Urls.LegalAds);
    }

    private void OpenPrivacyPolicy(object? sender, DialogLinkInfo link)
    {
        _logger.Debug("Privacy Policy Link requested.");
        _platformLayer.OpenURL(Urls.PrivacyPolicy);
    }

    private void OpenTermsOfService(object? sender, DialogLinkInfo link)
    {
        _logger.Debug("TOS link requested.");
        _analyticsBinding.Track(Names.TosNotice, Names.TermsOfService);
        _platformLayer.OpenURL(Urls.TermsOfService);
    }

    private void OpenSupport(object? sender, DialogLinkInfo link)
    {
        _logger.Debug("Showing Customer Support with the link: " + link.LinkId);
        // Only a click in the hard age gate is tracked, under a screen name that depends on
        // whether its cooldown has expired. The support page opens in every case, even without a
        // current dialog.
        if (_dialogManager?.Current is HardAgeGateDialog dialog)
        {
            _logger.Debug("Hard Age Gate Customer Support request executed.");
            var screenName = dialog.IsCooldownExpired() ? Names.AgeGateExpired : Names.HardAgeGate;
            _analyticsBinding.TrackAgeGate(screenName, Names.ClickContactQuenzaCustomerSupport);
        }

        _platformLayer.OpenURL(Urls.SupportUrl);
    }
}
