/*
 * Ties access to the device identifiers to the player's tracking permission. Start reads the
 * settings, then creates the tracking service and the identifier service and loads both through
 * the ServiceLocator. Each reports back through an event that sets a flag, and
 * OnServiceInitialized is raised when both flags are set. Startup and in-game prompts go to
 * TrackingOnboarding, while status queries go to the tracking service. Neither object exists until
 * Start has found its context, so until then tracking counts as unsupported.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.KRVNCoreComplianceServiceConts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IKRVNCoreComplianceService"/>
public class KRVNCoreComplianceService : AbstractService, IKRVNCoreComplianceService
{
    /// <summary>
    /// Not assigned in this class. Start dereferences it without a null check, so it must be filled
    /// before Start runs.
    /// </summary>
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    /// <summary>
    /// Set together with _trackingOnboarding in LoadSubServices. A non-null value here is what lets
    /// the prompt methods use that field without a check of its own.
    /// </summary>
    private IKRVNAppleAppTrackingComplianceService? _appleAppTrackingServiceInstance;
    private TrackingOnboarding? _trackingOnboarding;
    private bool _appleATTOnBoardingDisplayedOnAppStartBefore;
    /// <summary>
    /// This flag and the next only change from false to true, and the two services may finish in
    /// either order.
    /// </summary>
    private bool _isAppleTrackingServiceInitialized;
    private bool _isPersonalDataAccessServiceInitialized;

    public event Action? OnServiceInitialized;

    public event EventHandler<AppTrackingAuthorizationStatus>? OnAppleAppTrackingTransparencyConsentChanged;

    public IKRVNPersonalDataAccessService? PersonalDataAccessService { get; private set; }

    public bool Initialized { get; private set; }

    public bool IsAnalyticsMMPSDKLoadAuthorized() => IsAppleAppTrackingTransparencyConsentAuthorized();

    /// <summary>
    /// A missing service or provider makes the chain null, and the comparison with true turns that
    /// into a refusal.
    /// </summary>
    public bool IsIDFAAccessAuthorized() =>
        PersonalDataAccessService?.GetDataAccessProvider(DataAccessLinks.PlatformAdvertisingIdKey)?.IsAccessAuthorized().Authorized == true;

    public bool IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore() => _appleATTOnBoardingDisplayedOnAppStartBefore;

    public void Awake()
    {
    }

    public void Start()
    {
        // Without the context no sub-service is created, so Initialized stays false and
        // OnServiceInitialized is not raised.
        if (!Settings.GetInstance().HasContext(Consts.Context.Name))
        {
            logger.Fatal($"The context '{Consts.Context.Name}' is not defined. KRVNCoreCompliance will not be initialized.");
            return;
        }

        if (PendingDeletion.Exists(_persistencyService!))
        {
            // Must happen before other services contact the servers, which would otherwise store new data about the player.
            PendingDeletion.BlockOtherRequests();
        }

        logger.Debug(
            "Disabled: GDPR={0}, CCPA={1}",
            IsSettingEnabled(Consts.Context.DisableComplianceGDPR),
            IsSettingEnabled(Consts.Context.DisableComplianceCCPA));
        // Read once, so the getter keeps returning the value found at startup even if the stored
        // flag changes during the session.
        _appleATTOnBoardingDisplayedOnAppStartBefore =
            _persistencyService!.GetBool(Consts.PersistencyAppleATTOnBoardingDisplayedOnAppStartBeforeFlag, false);
        // The setting disables tracking, hence the negation: a missing or invalid setting reads as
        // false and leaves tracking enabled.
        LoadSubServices(isTrackingEnabled: !IsSettingEnabled(Consts.Context.DisableComplianceAppleATT));
        // Says only that the settings were found and loading was started. Use OnServiceInitialized
        // to learn when both sub-services are ready, which can be earlier or later than this line.
        Initialized = true;
    }

    public void Destroy()
    {
    }

    public bool IsAppleAppTrackingSupportedOnCurrentDevice() =>
        _appleAppTrackingServiceInstance is { } tracking && tracking.IsEnabled() && tracking.IsSupported();

    public void ShowAppleAppTrackingTransparencyPopup(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController)
    {
        if (IsAppleAppTrackingSupportedOnCurrentDevice())
        {
            _trackingOnboarding!.ShowAtStartup(trackingOnboardingViewController);
        }
    }

    public void RequestUserConsentForAppleAppTrackingTransparency(
        IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController)
    {
        if (IsAppleAppTrackingSupportedOnCurrentDevice())
        {
            // Checked only where tracking is supported. On other devices the call does nothing,
            // even with a null controller.
            ArgumentNullException.ThrowIfNull(trackingOnboardingViewController);
            _trackingOnboarding!.Request(trackingOnboardingViewController);
        }
    }

    public void OpenAppleAppTrackingTransparencyPreferencesInSettings()
    {
        if (IsAppleAppTrackingSupportedOnCurrentDevice())
        {
            _appleAppTrackingServiceInstance!.OpenTrackingPreferences();
            KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelOpenSettingStepEvent();
        }
    }

    /// <summary>
    /// Unsupported devices count as authorized, because there is no permission to ask for. On a
    /// supported device only Authorized gives true, so NotDetermined gives false.
    /// </summary>
    public bool IsAppleAppTrackingTransparencyConsentAuthorized() =>
        !IsAppleAppTrackingSupportedOnCurrentDevice()
        || AppleAppTrackingTransparencyUserConsentStatus() == AppTrackingAuthorizationStatus.Authorized;

    /// <summary>
    /// NotDetermined and a missing tracking service both give false. A false result therefore does
    /// not mean that the player has agreed.
    /// </summary>
    public bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted() =>
        _appleAppTrackingServiceInstance?.TrackingAuthorizationStatus()
            is AppTrackingAuthorizationStatus.Restricted or AppTrackingAuthorizationStatus.Denied;

    /// <summary>
    /// NotDetermined also stands for an unsupported device, where the consent check above returns
    /// true. Don't derive the permission from this value alone.
    /// </summary>
    public AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus() => IsAppleAppTrackingSupportedOnCurrentDevice()
        ? _appleAppTrackingServiceInstance!.TrackingAuthorizationStatus()
        : AppTrackingAuthorizationStatus.NotDetermined;

    private bool IsSettingEnabled(string key) => Consts.Context.ReadBoolSetting(logger, key, false);

    private void LoadSubServices(bool isTrackingEnabled)
    {
        logger.Info("Loading core-compliance core services...");
        var trackingService = new KRVNAppleAppTrackingComplianceService(isTrackingEnabled);
        _appleAppTrackingServiceInstance = trackingService;
        _trackingOnboarding = new TrackingOnboarding(this, trackingService, _persistencyService!);
        _trackingOnboarding.OnConsentChanged += status => OnAppleAppTrackingTransparencyConsentChanged?.Invoke(this, status);
        // Both ready handlers must be attached before LoadServices, because a service can raise
        // its event while it starts. The identifier service does so if no provider needs
        // initialization.
        trackingService.OnInitialized += HandleTrackingReady;
        PersonalDataAccessService = new KRVNPersonalDataAccessService();
        PersonalDataAccessService.OnServiceInitialized += HandlePersonalDataReady;
        // The keys are the interface types, by which other code finds the services.
        // DataAccessLinks, for example, asks for IKRVNPersonalDataAccessService.
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IKRVNAppleAppTrackingComplianceService)] = trackingService,
            [typeof(IKRVNPersonalDataAccessService)] = PersonalDataAccessService,
        });
        logger.Info("Completed loading core-compliance core services..");
    }

    private void HandleTrackingReady()
    {
        logger.Debug("Apple Tracking Service is ready.");
        // Runs before the flag is set, so the startup status is handled before any subscriber
        // hears that the service is ready.
        _trackingOnboarding!.SaveStartupStatus();
        _isAppleTrackingServiceInitialized = true;
        RaiseInitializedIfReady();
    }

    private void HandlePersonalDataReady()
    {
        logger.Debug("Personal Data Access Service is ready.");
        _isPersonalDataAccessServiceInitialized = true;
        RaiseInitializedIfReady();
    }

    /// <summary>
    /// Called after each sub-service reports. If the identifiers are ready first, that call only
    /// logs, and the later tracking call raises the event. Nothing here blocks a second raise, so
    /// each sub-service must report only once.
    /// </summary>
    private void RaiseInitializedIfReady()
    {
        if (!_isAppleTrackingServiceInitialized)
        {
            logger.Debug("Apple Tracking Service is not initialized yet. Core Compliance Service is not ready.");
        }
        else if (!_isPersonalDataAccessServiceInitialized)
        {
            logger.Debug("Personal Data Access Service is not initialized yet. Core Compliance Service is not ready.");
        }
        else
        {
            logger.Debug("Core Compliance Service is now ready.");
            OnServiceInitialized?.Invoke();
        }
    }
}
