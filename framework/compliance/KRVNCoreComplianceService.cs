/*
 * Brings up the tracking authorization and the access to device identifiers as two sub-services,
 * and merges their signals into one. Start reads the switches from the context, creates both,
 * subscribes to them and only then hands them to the service locator. Each reports through its own
 * event, and OnServiceInitialized follows when both have done so. The tracking queries give fixed
 * answers while no sub-service exists, so they can be called before Start.
 */
using Outside;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

public class KRVNCoreComplianceService : AbstractService, IKRVNCoreComplianceService
{
    public const string ContextName = "KRVNCoreComplianceService";
    /// <summary>
    /// The exact spelling is part of the stored key; with any other text, a value saved earlier
    /// would not be found.
    /// </summary>
    private const string OnboardingDisplayedKey = "krvn-compiance-att-onboarding-displayed-app-boot";

    /// <summary>
    /// Nothing in this class assigns it, and Start uses it without a null check, so it must be
    /// filled in before Start runs.
    /// </summary>
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;
    private bool _flagDisableComplianceGDPR;
    private bool _flagDisableComplianceCCPA;
    private bool _flagDisableComplianceAppleATT;
    private IKRVNAppleAppTrackingComplianceService? _appleAppTrackingServiceInstance;
    private IKRVNPersonalDataAccessService? _personalDataAccessServiceInstance;
    private bool _appleATTOnBoardingDisplayedOnAppStartBefore;
    private bool _isAppleTrackingServiceInitialized;
    private bool _isPersonalDataAccessServiceInitialized;

    /// <summary>
    /// A handler added after the event was raised is not called for it, so subscribe early.
    /// </summary>
    public event Action? OnServiceInitialized;

    /// <summary>Never raised where the platform has no tracking authorization.</summary>
    public event EventHandler<AppTrackingAuthorizationStatus>? OnAppleAppTrackingTransparencyConsentChanged
    {
        // The handler is dropped, so no reference to the subscriber is kept.
        add { }
        remove { }
    }

    /// <summary>
    /// Becomes true at the end of Start, which can be before the sub-services have reported. Wait
    /// for OnServiceInitialized if they must be ready.
    /// </summary>
    public bool Initialized { get; private set; }

    public void Awake()
    {
    }

    public void Start()
    {
        // Without the context no sub-service is created, so Initialized stays false and
        // OnServiceInitialized is never raised.
        if (!Settings.GetInstance().HasContext(ContextName))
        {
            logger.Fatal($"The context '{ContextName}' is not defined. KRVNCoreCompliance will not be initialized.");
            return;
        }

        _flagDisableComplianceGDPR = IsSwitchedOn("disable-compliance-gdpr");
        _flagDisableComplianceCCPA = IsSwitchedOn("disable-compliance-ccpa");
        _flagDisableComplianceAppleATT = IsSwitchedOn("disable-compliance-appleatt");
        logger.Debug(
            "Disabled: GDPR={0}, CCPA={1}, AppleATT={2}", _flagDisableComplianceGDPR, _flagDisableComplianceCCPA, _flagDisableComplianceAppleATT);
        // Read once per start; a value stored later does not change the answer during this run.
        _appleATTOnBoardingDisplayedOnAppStartBefore = _persistencyService!.GetBool(OnboardingDisplayedKey, false);
        LoadSubServices(!_flagDisableComplianceAppleATT);
        Initialized = true;
    }

    public void Destroy()
    {
    }

    public bool IsAppleAppTrackingSupportedOnCurrentDevice() =>
        _appleAppTrackingServiceInstance is { } tracking && tracking.IsEnabled() && tracking.IsSupported();

    /// <summary>
    /// Where tracking is unsupported or switched off there is no one to ask, so the answer is true.
    /// With support, only Authorized gives true; NotDetermined gives false.
    /// </summary>
    public bool IsAppleAppTrackingTransparencyConsentAuthorized() =>
        !IsAppleAppTrackingSupportedOnCurrentDevice()
        || AppleAppTrackingTransparencyUserConsentStatus() == AppTrackingAuthorizationStatus.Authorized;

    /// <summary>
    /// Asks the sub-service directly, without the support check. Before the sub-service exists the
    /// status is null, which matches neither value and gives false.
    /// </summary>
    public bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted() =>
        _appleAppTrackingServiceInstance?.TrackingAuthorizationStatus() is AppTrackingAuthorizationStatus.Restricted or AppTrackingAuthorizationStatus.Denied;

    /// <summary>
    /// The support check also proves that the instance is not null.
    /// </summary>
    public AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus() => IsAppleAppTrackingSupportedOnCurrentDevice()
        ? _appleAppTrackingServiceInstance!.TrackingAuthorizationStatus()
        : AppTrackingAuthorizationStatus.NotDetermined;

    public bool IsAppleAppTrackingTransparencyOnBoardingDisplayedOnAppStartBefore() => _appleATTOnBoardingDisplayedOnAppStartBefore;

    /// <summary>
    /// A missing key counts as false, so nothing is disabled unless the context says so.
    /// </summary>
    private static bool IsSwitchedOn(string key) => Settings.GetInstance().TryGet(ContextName, key, out bool isOn) && isOn;

    private void LoadSubServices(bool isTrackingEnabled)
    {
        logger.Info("Loading core-compliance core services...");
        _appleAppTrackingServiceInstance = new KRVNAppleAppTrackingComplianceService(isTrackingEnabled);
        // Both subscriptions come before LoadServices, so that a signal raised during loading is
        // not lost.
        _appleAppTrackingServiceInstance.OnInitialized += () =>
        {
            _isAppleTrackingServiceInitialized = true;
            CheckReady();
        };
        _personalDataAccessServiceInstance = new KRVNPersonalDataAccessService(Surroundings.AppSetId);
        _personalDataAccessServiceInstance.OnServiceInitialized += () =>
        {
            _isPersonalDataAccessServiceInitialized = true;
            CheckReady();
        };
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IKRVNAppleAppTrackingComplianceService)] = _appleAppTrackingServiceInstance,
            [typeof(IKRVNPersonalDataAccessService)] = _personalDataAccessServiceInstance,
        });
        logger.Info("Completed loading core-compliance core services..");
    }

    private void CheckReady()
    {
        // Runs after each signal, in whichever order they come: the first finds the other flag
        // still false and does nothing, the second raises the event.
        if (_isAppleTrackingServiceInitialized && _isPersonalDataAccessServiceInitialized)
        {
            OnServiceInitialized?.Invoke();
        }
    }
}
