using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows the privacy settings, in which players can view or delete their data and change their consents.</summary>
/// <remarks>All dialogs that are opened from the settings return to them, so the caller is notified once, when the player closes the settings.</remarks>
/// <param name="deleteDataCallback">Deletes the data that the game stores on this device.</param>
public sealed partial class PrivacySettingsAdapter(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback)
    : InteractiveComplianceAdapterAbstract, IPrivacySettingsAdapter
{
    private IPallixAdapter? _pallix;
    private ITOSAdapter? _terms;
    private IGDPRAdapter? _gdpr;
    private ICCPAAdapter? _ccpa;
    private IUKAADCAdapterLegacy? _ageGate;

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
        _pallix = ResolveDependency<IPallixAdapter>(getAdapter);
        _terms = ResolveDependency<ITOSAdapter>(getAdapter);
        _gdpr = ResolveDependency<IGDPRAdapter>(getAdapter, isOptional: true);
        _ccpa = ResolveDependency<ICCPAAdapter>(getAdapter, isOptional: true);
        _ageGate = ResolveDependency<IUKAADCAdapterLegacy>(getAdapter, isOptional: true);
    }

    public override void Initialize(Action<bool>? onComplete)
    {
        DoCompleteInitialization(true, onComplete);
        DoResolve();
    }

    public override bool ShouldInteractOnBoot() => false;

    /// <summary>Opens the privacy settings once the current remote configuration has been fetched.</summary>
    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        if (!_pallix!.WhenConfigsFetched(Open, ignoreCache: true))
        {
            dialogManager.EnqueueLoading();
            _pallix.ForceFetchConfigs();
        }

        void Open()
        {
            if (dialogManager.Current is LoadingDialog)
            {
                dialogManager.Dismiss();
            }

            if (_pallix.CCPAConfig != null && _ccpa is { IsApplicable: false })
            {
                _ccpa.Initialize(null);
            }

            ShowMenu(dialogManager, onDismiss, isReturn: false);
        }
    }

    private void ShowMenu(IDialogManager dialogManager, Action? onDismiss, bool isReturn) => dialogManager.EnqueuePrivacySettingsDialog(
        _gdpr?.IsApplicable == true,
        _ccpa?.IsApplicable == true,
        _ccpa?.Consent ?? ConsentStatus.NoResponse,
        result =>
        {
            if (result.ResultType == ResultType.Success)
            {
                Follow(result.DialogRouteName, dialogManager, onDismiss, () => ShowMenu(dialogManager, onDismiss, isReturn: true));
            }
            else
            {
                logger.Debug("Privacy Settings Dialog has been dismissed.");
                onDismiss?.Invoke();
            }
        },
        priorityQueue: isReturn);

    private void Follow(DialogRouteNames route, IDialogManager dialogManager, Action? onDismiss, Action goBack)
    {
        logger.Debug("Dialog route name received from Privacy Settings Dialog: {0}", route);
        switch (route)
        {
            case DialogRouteNames.TOS:
                PlatformLayer.OpenURL(Keys.Urls.H4TermsOfService);
                goBack();
                break;
            case DialogRouteNames.PrivacySettings:
                PlatformLayer.OpenURL(Keys.Urls.H4PrivacyPolicy);
                goBack();
                break;
            case DialogRouteNames.CCPAConsent:
                _ccpa!.EnqueueDialog(dialogManager, goBack);
                break;
            case DialogRouteNames.GDPRConsent:
                ChangeConsent(dialogManager, goBack);
                break;
            case DialogRouteNames.DeletePersonalData:
                Delete();
                break;
            case DialogRouteNames.ShowPersonalData:
                AskAddress(dialogManager, goBack);
                break;
            default:
                logger.Error("Cannot handle the dialog Route: {0}", route);
                onDismiss?.Invoke();
                break;
        }

        void Delete() => EnqueueDeletePersonalDataDialog(dialogManager, goBack, Delete);
    }

    private void ChangeConsent(IDialogManager dialogManager, Action goBack) => _gdpr!.EnqueueSettingsDialog(
        dialogManager,
        () =>
        {
            if (_gdpr.ShouldSynchronize())
            {
                _gdpr.Synchronize(null);
            }

            goBack();
        },
        () => dialogManager.EnqueueErrorDialog(ErrorType.Default, goBack));
}
