/*
 * Takes the player from the privacy settings to a web page, another adapter's dialog or a data
 * dialog, and back again. EnqueueDialog waits for a fetch of the remote configuration,
 * EnqueueSettingsDialog shows the settings, and OpenSelectedEntry acts on the entry that the
 * player picked. Control returns through a goBack callback, which enqueues the settings again with
 * the same onDismiss. ResolveInternalDependencies has to run first, because the later steps use
 * the adapters that it stores.
 */
using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows the privacy settings, in which players can view or delete their data and change their consents.</summary>
/// <remarks>
/// Dialogs that are opened from the settings lead back to them. The caller is notified only once, when the player closes the settings.
/// </remarks>
/// <param name="deleteDataCallback">Deletes the data that the game stores on this device.</param>
public sealed partial class PrivacySettingsAdapter(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback)
    : InteractiveComplianceAdapterAbstract, IPrivacySettingsAdapter
{
    private IPallixAdapter? _pallixAdapter;
    private ITOSAdapter? _tosAdapter;
    /// <summary>
    /// Resolved as optional, so this field and the next two may be null. Without a GDPR or CCPA
    /// adapter, the settings dialog is told that the law does not apply.
    /// </summary>
    private IGDPRAdapter? _gdprAdapter;
    private ICCPAAdapter? _ccpaAdapter;
    private IUKAADCAdapterLegacy? _ageGateAdapter;

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
        _pallixAdapter = ResolveDependency<IPallixAdapter>(getAdapter);
        _tosAdapter = ResolveDependency<ITOSAdapter>(getAdapter);
        _gdprAdapter = ResolveDependency<IGDPRAdapter>(getAdapter, isOptional: true);
        _ccpaAdapter = ResolveDependency<ICCPAAdapter>(getAdapter, isOptional: true);
        _ageGateAdapter = ResolveDependency<IUKAADCAdapterLegacy>(getAdapter, isOptional: true);
    }

    public override void Initialize(Action<bool>? onComplete)
    {
        // Nothing has to be loaded or asked at startup, so the adapter completes and resolves
        // without waiting for a dialog.
        DoCompleteInitialization(isSuccess: true, onComplete);
        DoResolve();
    }

    public override bool ShouldInteractOnBoot() => false;

    /// <summary>Opens the privacy settings once the current remote configuration has been fetched.</summary>
    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        // ShowSettings is registered before the fetch is started, so that it cannot miss the end
        // of it. If a fetch is already running, the settings simply follow that one, without a
        // second fetch or a loading dialog.
        var isFetchRunning = _pallixAdapter!.WhenConfigsFetched(ShowSettings, ignoreCache: true);
        if (!isFetchRunning)
        {
            dialogManager.EnqueueLoading();
            _pallixAdapter.ForceFetchConfigs();
        }

        // Called at the end of the fetch, even if it has failed.
        void ShowSettings()
        {
            // No loading dialog was enqueued if the fetch was already running. Dismissing without
            // this check could then close an unrelated dialog.
            if (dialogManager.Current is LoadingDialog)
            {
                dialogManager.Dismiss();
            }

            // According to the new configuration, the CCPA may apply to the player now.
            if (_pallixAdapter.CCPAConfig != null && _ccpaAdapter is { IsApplicable: false })
            {
                // Has to come before EnqueueSettingsDialog, which reads IsApplicable and Consent
                // when it creates the dialog. An adapter that already applies is not initialized
                // again.
                _ccpaAdapter.Initialize(onComplete: null);
            }

            EnqueueSettingsDialog(dialogManager, onDismiss, isReopened: false);
        }
    }

    private void EnqueueSettingsDialog(IDialogManager dialogManager, Action? onDismiss, bool isReopened)
    {
        // The arguments are read anew each time the settings open, so a consent that was changed
        // in a subdialog is up to date when the player comes back.
        dialogManager.EnqueuePrivacySettingsDialog(
            _gdprAdapter?.IsApplicable == true,
            _ccpaAdapter?.IsApplicable == true,
            _ccpaAdapter?.Consent ?? ConsentStatus.NoResponse,
            result =>
            {
                if (result.ResultType == ResultType.Success)
                {
                    // The settings dialog is finished at this point, so onDismiss is handed on
                    // instead of being invoked. It survives any number of round trips through
                    // goBack.
                    OpenSelectedEntry(
                        result.DialogRouteName,
                        dialogManager,
                        onDismiss,
                        () => EnqueueSettingsDialog(dialogManager, onDismiss, isReopened: true));
                }
                else
                {
                    logger.Debug("Privacy Settings Dialog has been dismissed.");
                    onDismiss?.Invoke();
                }
            },
            priorityQueue: isReopened);
    }

    private void OpenSelectedEntry(DialogRouteNames selectedEntry, IDialogManager dialogManager, Action? onDismiss, Action goBack)
    {
        logger.Debug("Dialog route name received from Privacy Settings Dialog: {0}", selectedEntry);
        switch (selectedEntry)
        {
            case DialogRouteNames.TOS:
                PlatformLayer.OpenURL(Keys.Urls.H4TermsOfService);
                goBack();
                break;
            // Inside the settings, this route means the web page with the privacy policy, not the
            // settings themselves.
            case DialogRouteNames.PrivacySettings:
                PlatformLayer.OpenURL(Keys.Urls.H4PrivacyPolicy);
                goBack();
                break;
            case DialogRouteNames.CCPAConsent:
                // Relies on the dialog returning this route only if it was told that the CCPA
                // applies, which implies that the adapter exists.
                _ccpaAdapter!.EnqueueDialog(dialogManager, goBack);
                break;
            case DialogRouteNames.GDPRConsent:
                EnqueueGDPRSettingsDialog(dialogManager, goBack);
                break;
            case DialogRouteNames.DeletePersonalData:
                EnqueueDeletion();
                break;
            case DialogRouteNames.ShowPersonalData:
                EnqueueEmailDialog(dialogManager, goBack);
                break;
            default:
                logger.Error("Cannot handle the dialog Route: {0}", selectedEntry);
                // The settings are not reopened for an unknown route, so the caller has to be
                // notified here or it would wait forever.
                onDismiss?.Invoke();
                break;
        }

        // After an error, the dialog opens again.
        void EnqueueDeletion() => EnqueueDeletePersonalDataDialog(dialogManager, goBack, EnqueueDeletion);
    }

    private void EnqueueGDPRSettingsDialog(IDialogManager dialogManager, Action goBack)
    {
        _gdprAdapter!.EnqueueSettingsDialog(
            dialogManager,
            onDismiss: () =>
            {
                // The synchronization is only started here. The settings reopen without waiting
                // for its result.
                if (_gdprAdapter.ShouldSynchronize())
                {
                    _gdprAdapter.Synchronize(onComplete: null);
                }

                goBack();
            },
            onFailedToShow: () => dialogManager.EnqueueErrorDialog(ErrorType.Default, goBack));
    }
}
