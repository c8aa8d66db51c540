using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Asks players in the European Economic Area for their consent. Uses the consent platform, or the studio's own dialog if the remote
/// configuration disables the platform.
/// </summary>
public sealed class GDPRAdapter() : ConsentAdapterAbstract(new ConsentKeys(
    Keys.PersistencyGDPRConsentStatus,
    Keys.PersistencyGDPRConsentStatusChanged,
    Keys.PersistencyGDPRConsentStatusSynced,
    Keys.PersistencyGDPRConsentApplicable,
    Keys.PersistencyGDPRConsentWasApplicable)), IGDPRAdapter
{
    private IUKAADCAdapterLegacy? _ageGateAdapter;
    private bool _isStartupDialog;

    /// <summary>
    /// Whether the GDPR applied at the previous start, or null if unknown. Cached because <see cref="VPPAAdapter"/> overwrites the stored
    /// value.
    /// </summary>
    private bool? _previousApplicability;

    public bool CanShowDialog => ConsentPlatform.IsInitialized;

    public bool IsApplicabilityKnown => IsDisabled || StoredApplicability != null;

    public bool UseLegacyConsent { get; private set; }

    private ICMPService ConsentPlatform => Services.CMPService;

    private bool? StoredApplicability => Services.Persistency.HasKey(Keys.PersistencyGDPRConsentApplicable)
        ? Services.Persistency.GetBool(Keys.PersistencyGDPRConsentApplicable, false)
        : null;

    private ConsentDetail Detail
    {
        get
        {
            var storedValue = Services.Persistency.GetInt(Keys.PersistencyGDPRConsentStatusDetail, 0);
            if (!storedValue.TryToConsentDetail(out var detail))
            {
                LogInvalidStoredValue(storedValue);
            }

            return detail;
        }
    }

    /// <summary>Returns whether GDPR consent is required in this country, ignoring the case of the code.</summary>
    public bool IsCountryCodeEEA(string? countryCode) => Keys.GDPR.EEACountries.Contains(countryCode?.ToUpperInvariant());

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
        base.ResolveInternalDependencies(getAdapter);
        _ageGateAdapter = ResolveDependency<IUKAADCAdapterLegacy>(getAdapter, isOptional: true);
    }

    /// <summary>
    /// Sets the services, and subscribes to the consent platform because the player can change their consent on its screens at any time.
    /// </summary>
    public override void SetServiceProvider(ComplianceServiceInternalProvider serviceProvider)
    {
        base.SetServiceProvider(serviceProvider);
        _previousApplicability = StoredApplicability;
        ArgumentNullException.ThrowIfNull(ConsentPlatform, nameof(serviceProvider.CMPService));
        ConsentPlatform.OnUpdateFeaturesAvailability -= HandleFeaturesUpdated;
        ConsentPlatform.OnUpdateFeaturesAvailability += HandleFeaturesUpdated;
    }

    /// <summary>Returns the age gate, because players who are too young must not be asked for consent.</summary>
    public override IReadOnlyList<IInteractiveComplianceAdapter> GetDependencies() => _ageGateAdapter == null ? [] : [_ageGateAdapter];

    public override void Initialize(Action<bool>? onComplete) => CheckIfApplicable(
        onComplete: isApplicable => HandleApplicabilityChecked(isApplicable, onComplete),
        onFailed: () => HandleApplicabilityUnknown(onComplete));

    public override void CheckIfApplicable(Action<bool> onComplete, Action onFailed)
    {
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot check GDPR if applicable due to Sunset.");
            onFailed();
            return;
        }

        Pallix!.WhenConfigsFetched(
            () =>
            {
                if (Pallix.CMPConfig is not { } config)
                {
                    onFailed();
                    return;
                }

                // Once the GDPR has applied to a player, it continues to apply.
                var hasAppliedBefore = Services.Persistency.GetBool(Keys.PersistencyGDPRDetectedOnce, false);
                if (!hasAppliedBefore && !config.IsSubject)
                {
                    logger.Debug("User is not subject to GDPR.");
                    onComplete(false);
                    return;
                }

                logger.Debug("GDPR is applicable: Persistent EEA, CMPConfig Subject To GDPR={0}", config.IsSubject);

                // If the remote configuration disables the consent platform, the studio's own dialog asks for consent.
                if (!config.Enabled)
                {
                    SetUseLegacyConsent(true);
                }

                if (!hasAppliedBefore)
                {
                    Services.Persistency.SetBool(Keys.PersistencyGDPRDetectedOnce, true, flush: true);
                }

                onComplete(true);
            },
            ignoreCache: false);
    }

    /// <summary>Sets whether the studio's own dialog, instead of the consent platform, asks for the player's consent.</summary>
    public void SetUseLegacyConsent(bool value)
    {
        if (IsInitialized)
        {
            logger.Warn("Cannot change the Legacy Consent state after the initialization.");
            return;
        }

        UseLegacyConsent = value;
        logger.Debug("Use Legacy Consent state value has changed to: {0}", value);
    }

    public override bool ShouldInteractOnBoot()
    {
        if (!IsApplicable)
        {
            return false;
        }

        if (UseLegacyConsent)
        {
            return Consent == ConsentStatus.NoResponse;
        }

        return ConsentPlatform.ShouldCollectConsent || Pallix?.CMPConfig?.Reprompt == true;
    }

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        _isStartupDialog = true;
        TrackConsent(Keys.Analytics.Visible);
        if (UseLegacyConsent)
        {
            dialogManager.EnqueueGDPRDialog(
                Consent,
                result =>
                {
                    HandleLegacyDialogResult(result);
                    Finish();
                },
                allowDeny: true);
        }
        else
        {
            dialogManager.EnqueueCMPDialog(ConsentPlatform, Finish);
        }

        void Finish()
        {
            DoResolve();
            onDismiss?.Invoke();
            TrackConsent(Keys.Analytics.Close);
        }
    }

    public void EnqueueSettingsDialog(IDialogManager dialogManager, Action? onDismiss, Action? onFailedToShow)
    {
        _isStartupDialog = false;
        TrackConsent(Keys.Analytics.Visible);
        if (!UseLegacyConsent)
        {
            if (!ConsentPlatform.IsInitialized)
            {
                dialogManager.EnqueueLoading();
            }

            // The platform may have failed to start with the game. If it is already running, the dialog opens immediately.
            ConsentPlatform.Initialize(_ => dialogManager.EnqueueCMPSettingsDialog(ConsentPlatform, Finish, onFailedToShow));
            return;
        }

        dialogManager.EnqueueGDPRDialog(
            Consent,
            result =>
            {
                if (result.ResultType == ResultType.Error)
                {
                    onFailedToShow?.Invoke();
                    return;
                }

                HandleLegacyDialogResult(result);

                // Reports the updated consent.
                TrackConsent(Keys.Analytics.Visible);
                Finish();
            },
            allowDeny: false);

        void Finish()
        {
            onDismiss?.Invoke();
            TrackConsent(Keys.Analytics.Close);
        }
    }

    protected override void Send(ConsentStatus consent, Action<ComplianceResponseBase> onSuccess, Action<URApiError> onFail)
    {
        if (consent == ConsentStatus.Accept)
        {
            Rest.PostGDPRAcceptConsent(HandleSent, onFail);
        }
        else
        {
            Rest.PostGDPRDenyConsent(HandleSent, onFail);
        }

        void HandleSent(ComplianceResponseBase response)
        {
            onSuccess(response);
            if (Pallix?.CMPConfig?.Reprompt == true)
            {
                // The new configuration does not ask the player again. A start that cannot fetch it would use the old one from the cache.
                Pallix.ForceFetchConfigs();
            }
        }
    }

    /// <summary>Initializes the consent platform if the GDPR applies and the platform is in use.</summary>
    private void HandleApplicabilityChecked(bool isApplicable, Action<bool>? onComplete)
    {
        SaveApplicability(isApplicable);
        var shouldUsePlatform = isApplicable && !UseLegacyConsent;
        if (shouldUsePlatform && ConsentPlatform.Supports)
        {
            InitializeConsentPlatform(onComplete);
            return;
        }

        if (shouldUsePlatform)
        {
            logger.Error("GDPR applies. But CMPService does NOT supports this platform or It did not included the 3rd Party SDK.");

            // The adapter is resolved without asking the player, because the platform cannot show its dialog.
            DoResolve();
        }

        DoCompleteInitialization(isSuccess: true, onComplete);
        ResolveIfNoInteractionNeeded();
    }

    private void HandleApplicabilityUnknown(Action<bool>? onComplete)
    {
        RestorePreviousApplicability();
        LoadApplicability();

        // The player's last consent remains valid, and so does the type of dialog in which they gave it.
        SetUseLegacyConsent(Consent != ConsentStatus.NoResponse && !ConsentPlatform.IsConsentCollected);
        DoCompleteInitialization(isSuccess: true, onComplete);
        DoResolve();
    }

    /// <summary>
    /// Restores the stored information on whether the GDPR applied at the previous start, because <see cref="VPPAAdapter"/> has overwritten
    /// it.
    /// </summary>
    private void RestorePreviousApplicability()
    {
        if (_previousApplicability is { } previousApplicability)
        {
            Services.Persistency.SetBool(Keys.PersistencyGDPRConsentApplicable, previousApplicability, flush: true);
        }
        else if (StoredApplicability != null)
        {
            Services.Persistency.Remove(Keys.PersistencyGDPRConsentApplicable);
            Services.Persistency.PersistData();
        }
    }

    /// <summary>
    /// Initializes the consent platform. If this fails or takes too long, the adapter is resolved, and the player is not asked during this
    /// start.
    /// </summary>
    private void InitializeConsentPlatform(Action<bool>? onComplete)
    {
        var isWaiting = true;
        RunAfterServerTimeout(hasStoredResponses: Consent != ConsentStatus.NoResponse, () => HandleInitialized(isSuccess: false));
        ConsentPlatform.Initialize(HandleInitialized);

        void HandleInitialized(bool isSuccess)
        {
            if (!isWaiting)
            {
                return;
            }

            isWaiting = false;
            if (!isSuccess)
            {
                logger.Error(
                    "GDPR applies. But CMPService could NOT initialized the service. Internet Reachability: {0}",
                    PlatformLayer.IsInternetReachable());
                DoResolve();
            }

            // Without the platform, the adapter still provides the stored consent, so its initialization counts as successful.
            DoCompleteInitialization(isSuccess: true, onComplete);
            ResolveIfNoInteractionNeeded();
        }
    }

    private void HandleLegacyDialogResult(GDPRConsentDialogResult result)
    {
        if (result.ResultType != ResultType.Success || result.Consent == ConsentStatus.NoResponse || result.Consent == Consent)
        {
            return;
        }

        // The consent platform may have stored an earlier decision, which would replace the new one as soon as the platform is used again.
        ConsentPlatform.DeleteAll();
        var detail = result.Consent == ConsentStatus.Accept ? ConsentDetail.AcceptedAll : ConsentDetail.DeniedAll;
        ChangeConsent(result.Consent, detail);
    }

    /// <summary>Stores the consent that the player has given on the consent platform's screens.</summary>
    private void HandleFeaturesUpdated(object? sender, UpdateFeaturesEventArgs args)
    {
        // The consent platform also lists itself. Players cannot refuse it, so it says nothing about their consent.
        var features = args.Availability.Value?.Where(static feature => feature.Feature != CMPFeatures.Usercentrics).ToArray() ?? [];
        if (features.Length == 0)
        {
            // An empty list would otherwise count as consent to all services.
            return;
        }

        var oldDetail = Detail;
        var newDetail = GetConsentDetail(features);
        if (newDetail == oldDetail)
        {
            if (_isStartupDialog)
            {
                // The player was asked again. If the backend does not receive the answer, it requests the dialog at every start.
                MarkSynchronizationPending(isPending: true);
            }

            TrackConsentChange(oldDetail, newConsent: null);
            return;
        }

        var newConsent = newDetail.ToConsentStatus();
        logger.Debug("Consent status has changed from: {0}/{1} to: {2}/{3}", Consent, oldDetail, newConsent, newDetail);
        ChangeConsent(newConsent, newDetail);

        // Intentionally repeats the events that ChangeConsent has already sent.
        TrackConsentChange(oldDetail, newConsent);
    }

    private static ConsentDetail GetConsentDetail(FeatureData[] services)
    {
        if (services.All(static service => service.Status))
        {
            return ConsentDetail.AcceptedAll;
        }

        return services.Any(static service => service.Status) ? ConsentDetail.PartiallyAccepted : ConsentDetail.DeniedAll;
    }

    private void ChangeConsent(ConsentStatus newConsent, ConsentDetail newDetail)
    {
        var oldDetail = Detail;
        Services.Persistency.SetInt(Keys.PersistencyGDPRConsentStatusDetail, newDetail.ToInt(), flush: false);
        SaveConsent(newConsent, newDetail);
        TrackConsentChange(oldDetail, newDetail == oldDetail ? null : newConsent);
    }

    /// <summary>
    /// Sends analytics events about the player's GDPR consent. The first decision and later changes have different events.
    /// </summary>
    /// <param name="newConsent">The new consent, or null if the player has not changed it.</param>
    private void TrackConsentChange(ConsentDetail oldDetail, ConsentStatus? newConsent)
    {
        if (oldDetail == ConsentDetail.None)
        {
            if (newConsent != null)
            {
                var step = newConsent == ConsentStatus.Accept ? Keys.Analytics.Accept : Keys.Analytics.Deny;
                AnalyticsBinding?.Track(Keys.Analytics.GDPRConsent, step);
            }

            return;
        }

        if (newConsent != null)
        {
            var step = newConsent == ConsentStatus.Accept ? Keys.Analytics.ConsentOn : Keys.Analytics.ConsentOff;
            AnalyticsBinding?.Track(Keys.Analytics.ChangeGDPRConsentStatus, step);
        }

        AnalyticsBinding?.Track(Keys.Analytics.ChangeGDPRConsentStatus, Keys.Analytics.Ok);
    }

    private void TrackConsent(string step) => AnalyticsBinding?.TrackConsent(
        _isStartupDialog ? Keys.Analytics.GDPRConsent : Keys.Analytics.PrivacySettings,
        step,
        Detail.ToAnalyticsEvent(),
        _isStartupDialog ? Keys.Analytics.AccessTypeLoadingScreen : Keys.Analytics.AccessTypeSettings);
}
