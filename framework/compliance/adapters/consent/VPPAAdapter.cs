using System.Globalization;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Persistence;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows the video privacy notice whenever the remote configuration requests it.</summary>
/// <remarks>
/// Uses the same key as <see cref="GDPRAdapter"/> to store whether the notice applies to the player. <see cref="GDPRAdapter"/> runs later
/// in each start and overwrites the value.
/// </remarks>
public sealed class VPPAAdapter() : ApplicableAdapterAbstract(
    Keys.PersistencyGDPRConsentApplicable, Keys.PersistencyGDPRConsentWasApplicable), IVPPAAdapter
{
    private bool _shouldShowDialog;

    public bool IsAccepted => Services.Persistency.HasKey(Keys.PersistencyVPPAAcceptedTimestapUtc);

    /// <summary>
    /// Adds the time at which the player accepted the video privacy notice to each request to the experiment service, so that the service
    /// stops requesting the notice. Must be called before the remote configuration is fetched.
    /// </summary>
    public static void RegisterPallixAttributeCallback() => ServiceLocator.Instance.ConfigureAsync<IPallixPrefetchService>(static prefetch =>
        prefetch.RegisterAttributeCallback(static attributes =>
            SetPallixAttributes(attributes, ServiceLocator.Instance.GetService<IPersistencyService>())));

    /// <summary>
    /// Adds the time at which the player accepted the video privacy notice to the attributes that are sent to the experiment service.
    /// </summary>
    public static void SetPallixAttributes(IDictionary<string, string> attributes, IPersistencyService persistencyService)
    {
        var acceptedTimestamp = persistencyService.GetLong(Keys.PersistencyVPPAAcceptedTimestapUtc, 0);
        if (acceptedTimestamp > 0)
        {
            attributes["request.custom.vppa_accept_ts"] = acceptedTimestamp.ToString(CultureInfo.InvariantCulture);
        }
    }

    public override void Initialize(Action<bool>? onComplete)
    {
        if (!PlatformLayer.IsInternetReachable())
        {
            Complete();
            return;
        }

        CheckIfApplicable(
            onComplete: isApplicable =>
            {
                SaveApplicability(isApplicable);
                logger.Debug("VPPA apply status: {0}", isApplicable);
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
            ResolveIfNoInteractionNeeded();
        }
    }

    public override void CheckIfApplicable(Action<bool> onComplete, Action onFailed)
    {
        Pallix!.WhenConfigsFetched(
            () =>
            {
                if (Pallix.VPPAConfig is not { } config)
                {
                    logger.Debug("No Pallix data has been found. Skipping VPPA initialization.");
                    onFailed();
                    return;
                }

                logger.Debug("Pallix assignment config result: {0}", config);
                _shouldShowDialog = config.ShowDialog;
                onComplete(_shouldShowDialog);
            },
            ignoreCache: false);
    }

    public override bool ShouldInteractOnBoot() => _shouldShowDialog;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        dialogManager.EnqueueVPPADialog(result =>
        {
            if (result.ResultType == ResultType.Success)
            {
                var persistency = Services.Persistency;
                persistency.SetLong(Keys.PersistencyVPPAAcceptedTimestapUtc, DateTimeUtils.GetCurrentEpochSeconds(), flush: false);
                persistency.SetBool(Keys.PersistencyVPPAConsentStatusSynced, false, flush: false);
                persistency.PersistData();
                AnalyticsBinding?.Track(Keys.Analytics.VPPANotice, Keys.Analytics.Accept);
            }

            // The notice is not mandatory, so the game continues even if the player has not accepted it.
            DoResolve();
            onDismiss?.Invoke();
        });
    }

    public override bool ShouldSynchronize() =>
        IsResolved && IsAccepted && !Services.Persistency.GetBool(Keys.PersistencyVPPAConsentStatusSynced, false);

    /// <summary>
    /// Sends the time at which the player accepted the notice, by fetching the remote configuration again. The new configuration no longer
    /// requests the notice.
    /// </summary>
    /// <remarks>
    /// Otherwise, a start that cannot fetch the configuration would use the old one from the cache, and show the notice again.
    /// </remarks>
    public override void Synchronize(Action<bool>? onComplete)
    {
        Services.Persistency.SetBool(Keys.PersistencyVPPAConsentStatusSynced, true, flush: true);
        Pallix!.ForceFetchConfigs();
        onComplete?.Invoke(true);
    }
}
