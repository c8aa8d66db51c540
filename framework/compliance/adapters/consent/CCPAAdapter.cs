using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Lets players in California opt out of the sale of their data. They are never asked at startup, but can opt out in the privacy settings.
/// </summary>
public sealed class CCPAAdapter() : ConsentAdapterAbstract(
    new ConsentKeys(
        Keys.PersistencyCCPAConsentStatus,
        Keys.PersistencyCCPAConsentStatusChanged,
        Keys.PersistencyCCPAConsentStatusSynced,
        Keys.PersistencyCCPAConsentApplicable,
        Keys.PersistencyCCPAConsentWasApplicable),
    "Cannot sent Deny request with following error: "), ICCPAAdapter
{
    /// <summary>Returns whether the codes belong to California, ignoring case.</summary>
    public bool IsApplicableFor(string? countryCode, string? stateCode) =>
        countryCode?.ToUpperInvariant() == Keys.CCPA.CountryCode && stateCode?.ToUpperInvariant() == Keys.CCPA.StateCode;

    /// <summary>Checks whether the CCPA applies to the player. Can be called again after the remote configuration has changed.</summary>
    public override void Initialize(Action<bool>? onComplete)
    {
        CheckIfApplicable(
            onComplete: isApplicable =>
            {
                SaveApplicability(isApplicable);
                SaveDefaultConsent();
                Complete();
            },
            onFailed: () =>
            {
                LoadApplicability();
                Complete();
            });

        void Complete()
        {
            DoCompleteInitialization(isSuccess: true, onComplete);
            DoResolve();
        }
    }

    public override void CheckIfApplicable(Action<bool> onComplete, Action onFailed)
    {
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot check CCPA if applicable due to Sunset.");
            onFailed();
            return;
        }

        Pallix!.WhenConfigsFetched(
            () =>
            {
                if (Pallix.UAConfig is not { } config)
                {
                    logger.Debug("No Pallix data has been found. Skipping CCPA initialization.");
                    onFailed();
                    return;
                }

                logger.Debug("Pallix assignment config result: {0}", config);
                logger.Debug(config.IsCCPAUser ? "CCPA applies via Pallix." : "CCPA does NOT applies via Pallix.");
                onComplete(config.IsCCPAUser);
            },
            ignoreCache: false);
    }

    public override bool ShouldInteractOnBoot() => false;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        dialogManager.EnqueueCCPAConsentDialog(Consent, result =>
        {
            if (result.ResultType == ResultType.Deferred)
            {
                // The dialog is still open, but the player may close the game instead of the dialog.
                SaveConsent(result.SwitchedConsent, ConsentDetail.None);
                return;
            }

            // The dialog reports an opt-out as dismissed. If it could not be shown, the consent stays as it is.
            if (result.ResultType is ResultType.Success or ResultType.Dismissed)
            {
                ChangeConsent(result.ResultType == ResultType.Success ? ConsentStatus.Accept : ConsentStatus.Deny);
            }

            onDismiss?.Invoke();
        });
    }

    protected override void Send(ConsentStatus consent, Action<ComplianceResponseBase> onSuccess, Action<URApiError> onFail)
    {
        if (consent == ConsentStatus.Accept)
        {
            Rest.PostCCPAAcceptConsent(onSuccess, onFail);
        }
        else
        {
            Rest.PostCCPADenyConsent(onSuccess, onFail);
        }
    }

    /// <summary>
    /// Stores that the sale of the player's data is allowed, which is the default until they opt out. The backend need not be notified of
    /// this default.
    /// </summary>
    private void SaveDefaultConsent()
    {
        if (!Services.Persistency.HasKey(Keys.PersistencyCCPAConsentStatus))
        {
            Services.Persistency.SetInt(Keys.PersistencyCCPAConsentStatus, ConsentStatus.Accept.ToInt(), flush: false);
            Services.Persistency.SetBool(Keys.PersistencyCCPAConsentStatusSynced, true, flush: true);
        }
    }

    private void ChangeConsent(ConsentStatus consent)
    {
        logger.Debug("CCPA consent has changed to {0}", consent);
        SaveConsent(consent, ConsentDetail.None);
        AnalyticsBinding?.Track(
            Keys.Analytics.ChangeCCPAConsentStatus, consent == ConsentStatus.Accept ? Keys.Analytics.ConsentOn : Keys.Analytics.ConsentOff);
        Synchronize(onComplete: null);
    }
}
