/*
 * Creates the framework's services and connects their signals to the startup sequence. Init loads
 * tier 1. Tiers 2 and 3 follow when the core compliance service has signalled or timed out, and
 * tier 4 when the player's consents are resolved or that wait has timed out. A retry after a
 * failure in tier 2 or 3 runs the whole startup again, so the methods of the first three tiers can
 * run repeatedly and keep their instances and the listener id in static fields. From tier 2 on,
 * analytics events from the event bus are forwarded as well.
 */
using Vrelworks.Framework.Core.App.Dodarido.Dedididaza;
using Vrelworks.Framework.Core.EventSystem;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.ABTest;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.KVStore;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Core.App;

/// <content>Loads the framework's services in four groups, called tiers.</content>
public static partial class VXApp
{
    private const string AnalyticsEventType = "analytics_event_track";
    private static IKRVNCoreComplianceService? _krvnCoreComplianceService;
    private static IKRVNAttributionService? _krvnCoreAttributionService;
    private static IComplianceService? _complianceService;
    private static string? _analyticsListenerId;

    private static void LoadCoreTier1Services()
    {
        Logger.Info("Loading Tier 1 core services...");
        // The instance is kept when startup is restarted, so its handlers are attached only once.
        // They are attached before the service is loaded below, so that a signal raised during
        // loading is not lost.
        if (_krvnCoreComplianceService == null)
        {
            VPPAAdapter.RegisterPallixAttributeCallback();
            _krvnCoreComplianceService = new KRVNCoreComplianceService();
            _krvnCoreComplianceService.OnServiceInitialized += OnCoreComplianceInitialized;
            _krvnCoreComplianceService.OnAppleAppTrackingTransparencyConsentChanged += OnAppleAppTrackingTransparencyConsentChangedCallback;
        }

        if (!_krvnCoreComplianceService.Initialized && ServiceLocator.Instance.HasService<IKRVNCoreComplianceService>())
        {
            // An earlier attempt started the service without its settings, which may be available now.
            _krvnCoreComplianceService.Start();
        }

        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IKRVNCoreComplianceService), static () => _krvnCoreComplianceService!),
            (typeof(ITaskSchedulerService), static () => new TaskSchedulerService()),
            (typeof(IKVStoreService), static () => new KVStoreService()),
            (typeof(IQdkService), static () => new QdkService()),
            (typeof(IPallixPrefetchService), static () => new PallixPrefetchService()));
        Logger.Info("Completed loading Tier 1 core services...");
        _flagTier1ServiceLoadCompleted = true;
        StartCoreComplianceTimeout();
        // Continues at once if the signal arrived during loading or before a restart. Otherwise
        // this does nothing, and OnCoreComplianceInitialized repeats the check when the signal or
        // the timeout comes.
        CheckAndContinueLoadingTier2Services();
    }

    private static void LoadCoreTier2Services()
    {
        Logger.Info("Loading Tier 2 core services...");
        ServiceUtils.LoadMissingServices(
            (typeof(IAnalyticsService), static () => new AnalyticsService(null)),
            (typeof(NexoComplianceListenerService), static () => new NexoComplianceListenerService()));
        Logger.Info("Completed starting Tier 2 core services...");
        // A restart keeps the first registration, since a second listener would send events twice.
        // The analytics service is loaded first because the listener looks it up when it forwards
        // an event.
        _analyticsListenerId ??= EventDispatcher.AddEventListener(AnalyticsEventType, TrackAnalyticsEventListener);
        LoadCoreTier3Services();
    }

    private static void LoadCoreTier3Services()
    {
        Logger.Info("Loading Tier 3 core services...");
        // If the consents are resolved while the service is still loading in the first attempt,
        // tier 4 does not start yet. LoadTiers2And3 sets the last flag and checks again after this
        // method has returned.
        if (_complianceService == null)
        {
            _complianceService = new ComplianceService(_appConfig!.OnDeleteDataFromDeviceCallback);
            _complianceService.OnAllResolved += OnComplianceServiceAllResolved;
            _complianceService.OnMandatoryDialogFailed += OnMandatoryDialogFailed;
            _complianceService.WhenAgeGateVerified(LoadCrashReporter);
        }

        _krvnCoreAttributionService ??= new KRVNAttributionService();
        // The factories return the instances in the fields, so the registered compliance service
        // is the one whose signals are handled above.
        ServiceUtils.LoadMissingServices(
            (typeof(IKRVNAttributionService), static () => _krvnCoreAttributionService!),
            (typeof(IComplianceService), static () => _complianceService!));

        // Throws if the service is missing, because the game must not run without the required dialogs. A retry loads it again.
        ServiceUtils.CheckPreloadedDependency<IComplianceService>();
        Logger.Debug("Waiting loading Tier 3 core services for Compliance boot event...");
    }

    /// <summary>
    /// A retry repeats only the last startup step, which includes this method, even if the tier had
    /// loaded and a listener of OnInitCompleted threw.
    /// </summary>
    private static void LoadCoreTier4Services()
    {
        Logger.Info("Loading Tier 4 core services...");
#pragma warning disable CS0618 // Obsolete, but the game still relies on its callbacks.
        ServiceUtils.LoadMissingServices((typeof(IABTestService), CreateABTestService));
        Logger.Info("Completed starting Tier 4 core services...");

        static ABTestService CreateABTestService()
        {
            var service = new ABTestService();
            // A callback that the game did not pass is null, and adding null attaches no handler.
            service.OnRegisterTestSuccess += _appConfig!.OnABTestRegisterSuccessCallback;
            service.OnRegisterTestFail += _appConfig.OnABTestRegisterFailCallback;
            service.OnExitTest += _appConfig.OnABTestExitTestCallback;
            service.OnBootFlowCompleted += _appConfig.OnABTestBootFlowCompletedCallback;
            return service;
        }
#pragma warning restore CS0618
    }

    /// <summary>Loads the crash reporter. If this fails, startup continues without it.</summary>
    private static void LoadCrashReporter()
    {
        try
        {
            ServiceUtils.LoadDependency<ICrashReporterService, CrashReporterService>();
        }
        catch (Exception e)
        {
            Logger.Error("The crash reporter could not be loaded.", e);
        }
    }

    /// <summary>Forwards events from the event bus to the analytics service. Values that are not strings are sent as null.</summary>
    private static void TrackAnalyticsEventListener(string eventType, IDictionary<string, object?>? payload)
    {
        if (payload == null)
        {
            return;
        }

        // With "event_name" = "level_up" and "level" = 5, the event "level_up" is sent with both
        // keys, and "level" is null.
        var parameters = payload.ToDictionary(static entry => entry.Key, static entry => entry.Value as string);
        var eventName = parameters.GetValueOrDefault("event_name");
        // An event whose name is missing, empty or not a string is dropped.
        if (!string.IsNullOrEmpty(eventName))
        {
            ServiceLocator.Instance.GetService<IAnalyticsService>().TrackEvent(eventName, parameters);
        }
    }
}
