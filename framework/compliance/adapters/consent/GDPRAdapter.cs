using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Keys = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Asks players in the European Economic Area for their consent. Uses the consent platform, or the studio's own dialog if the remote configuration
/// disables the platform.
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

    /// <summary>Whether the GDPR applied at the previous start, or null if unknown. Kept here because <see cref="VPPAAdapter"/> overwrites the stored value.</summary>
    private bool? _previousApplicability;

    public bool CanShowDialog => ConsentPlatform.IsInitialized;

    public bool IsApplicabilityKnown => IsDisabled || StoredApplicability != null;

    public bool UseLegacyConsent { get; private set; }

    private ICMPService ConsentPlatform => ServiceProvider.CMPService;

    private bool? StoredApplicability => ServiceProvider.Persistency.HasKey(Keys.PersistencyGDPRConsentApplicable)
        ? ServiceProvider.Persistency.GetBool(Keys.PersistencyGDPRConsentApplicable, false)
        : null;

    private ConsentDetail Detail
    {
        get
        {
            var storedValue = ServiceProvider.Persistency.GetInt(Keys.PersistencyGDPRConsentStatusDetail, 0);
            if (!storedValue.TryToConsentDetail(out var detail))
            {
                LogInvalidStoredValue(storedValue);
            }

            return detail;
        }
    }

    /// <summary>Returns whether the GDPR consent is required in this country. The code can be in upper or lower case.</summary>
    public bool IsCountryCodeEEA(string? countryCode) => Keys.GDPR.EEACountries.Contains(countryCode?.ToUpperInvariant());

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
        base.ResolveInternalDependencies(getAdapter);
        _ageGateAdapter = ResolveDependency<IUKAADCAdapterLegacy>(getAdapter, isOptional: true);
    }

    /// <summary>Also subscribes to the consent platform, because the player can change their consent there at any time.</summary>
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
        isApplicable =>
        {
            SaveApplicability(isApplicable);
            if (isApplicable && !UseLegacyConsent && ConsentPlatform.Supports)
            {
                InitializeConsentPlatform(onComplete);
                return;
            }

            if (isApplicable && !UseLegacyConsent)
            {
                logger.Error("GDPR applies. But CMPService does NOT supports this platform or It did not included the 3rd Party SDK.");
                DoResolve();
            }

            DoCompleteInitialization(true, onComplete);
            ResolveIfNoInteractionNeeded();
        },
        () =>
        {
            // The player's last consent remains valid, and so does the type of dialog in which they gave it.
            RestoreStoredApplicability();
            RestoreApplicability();
            SetUseLegacyConsent(Consent != ConsentStatus.NoResponse && !ConsentPlatform.IsConsentCollected);
            DoCompleteInitialization(true, onComplete);
            DoResolve();
        });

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

                var wasDetected = ServiceProvider.Persistency.GetBool(Keys.PersistencyGDPRDetectedOnce, false);
                if (!wasDetected && !config.IsSubject)
                {
                    logger.Debug("User is not subject to GDPR.");
                    onComplete(false);
                    return;
                }

                logger.Debug("GDPR is applicable: Persistent EEA, CMPConfig Subject To GDPR={0}", config.IsSubject);
                if (!config.Enabled)
                {
                    SetUseLegacyConsent(true);
                }

                if (!wasDetected)
                {
                    ServiceProvider.Persistency.SetBool(Keys.PersistencyGDPRDetectedOnce, true, true);
                }

                onComplete(true);
            },
            ignoreCache: false);
    }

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

    public override bool ShouldInteractOnBoot() => IsApplicable && (UseLegacyConsent
        ? Consent == ConsentStatus.NoResponse
        : ConsentPlatform.ShouldCollectConsent || Pallix?.CMPConfig?.Reprompt == true);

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
            dialogManager.EnqueueCMPSettingsDialog(ConsentPlatform, Finish, onFailedToShow);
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
            Rest.PostGDPRAcceptConsent(onSuccess, onFail);
        }
        else
        {
            Rest.PostGDPRDenyConsent(onSuccess, onFail);
        }
    }

    /// <summary>Restores the stored value that <see cref="VPPAAdapter"/> has overwritten.</summary>
    private void RestoreStoredApplicability()
    {
        if (_previousApplicability is { } previousApplicability)
        {
            ServiceProvider.Persistency.SetBool(Keys.PersistencyGDPRConsentApplicable, previousApplicability, true);
        }
        else if (StoredApplicability != null)
        {
            ServiceProvider.Persistency.Remove(Keys.PersistencyGDPRConsentApplicable);
            ServiceProvider.Persistency.PersistData();
        }
    }

    /// <summary>
    /// Initializes the consent platform. If this fails or takes too long, the adapter is resolved without asking the player, and the platform shows no
    /// dialog until the next start.
    /// </summary>
    private void InitializeConsentPlatform(Action<bool>? onComplete)
    {
        var isWaiting = true;
        RunAfterServerTimeout(hasStoredResponses: Consent != ConsentStatus.NoResponse, () => End(false));
        ConsentPlatform.Initialize(End);

        void End(bool isStarted)
        {
            if (!isWaiting)
            {
                return;
            }

            isWaiting = false;
            if (!isStarted)
            {
                logger.Error(
                    "GDPR applies. But CMPService could NOT initialized the service. Internet Reachability: {0}", PlatformLayer.IsInternetReachable());
                DoResolve();
            }

            DoCompleteInitialization(true, onComplete);
            ResolveIfNoInteractionNeeded();
        }
    }

    private void HandleLegacyDialogResult(GDPRConsentDialogResult result)
    {
        if (result.ResultType == ResultType.Success && result.Consent != ConsentStatus.NoResponse && result.Consent != Consent)
        {
            ChangeConsent(result.Consent, result.Consent == ConsentStatus.Accept ? ConsentDetail.AcceptedAll : ConsentDetail.DeniedAll);
        }
    }

    private void HandleFeaturesUpdated(object? sender, UpdateFeaturesEventArgs args)
    {
        var services = args.Availability.Value?.Where(static feature => feature.Feature != CMPFeatures.Usercentrics).ToArray() ?? [];
        if (services.Length == 0)
        {
            // Nobody has consented to anything.
            return;
        }

        var detail = services.All(static feature => feature.Status) ? ConsentDetail.AcceptedAll
            : services.Any(static feature => feature.Status) ? ConsentDetail.PartiallyAccepted
            : ConsentDetail.DeniedAll;
        var (before, status) = (Detail, detail.ToConsentStatus());
        if (detail == before)
        {
            if (_isStartupDialog)
            {
                // He was asked anew. Who never hears of his answer goes on having him asked.
                MarkSynchronizationPending(isPending: true);
            }

            TrackConsentChange(before, null);
            return;
        }

        logger.Debug("Consent status has changed from: {0}/{1} to: {2}/{3}", Consent, before, status, detail);
        ChangeConsent(status, detail);
        TrackConsentChange(before, status);
    }

    private void ChangeConsent(ConsentStatus consent, ConsentDetail detail)
    {
        var before = Detail;
        ServiceProvider.Persistency.SetInt(Keys.PersistencyGDPRConsentStatusDetail, detail.ToInt(), false);
        SaveConsent(consent, detail);
        TrackConsentChange(before, detail == before ? null : consent);
    }

    private void TrackConsentChange(ConsentDetail before, ConsentStatus? changed)
    {
        if (before == ConsentDetail.None)
        {
            if (changed != null)
            {
                AnalyticsBinding?.Track(
                    Keys.Analytics.GDPRConsent, changed == ConsentStatus.Accept ? Keys.Analytics.Accept : Keys.Analytics.Deny);
            }

            return;
        }

        if (changed != null)
        {
            AnalyticsBinding?.Track(
                Keys.Analytics.ChangeGDPRConsentStatus, changed == ConsentStatus.Accept ? Keys.Analytics.ConsentOn : Keys.Analytics.ConsentOff);
        }

        AnalyticsBinding?.Track(Keys.Analytics.ChangeGDPRConsentStatus, Keys.Analytics.Ok);
    }

    private void TrackConsent(string step) => AnalyticsBinding?.TrackConsent(
        _isStartupDialog ? Keys.Analytics.GDPRConsent : Keys.Analytics.PrivacySettings,
        step,
        Detail.ToAnalyticsEvent(),
        _isStartupDialog ? Keys.Analytics.AccessTypeLoadingScreen : Keys.Analytics.AccessTypeSettings);
}
