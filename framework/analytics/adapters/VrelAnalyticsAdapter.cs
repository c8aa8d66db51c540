/*
 * Connects the analytics service to VA and controls when the player's advertising ID may be used.
 * Start fills _config, validates it, launches VA and only then listens for session events and the
 * age gate. The ID needs both a passed age gate and authorised access, which can arrive in either
 * order, so the age gate callback and the consent handler both call TryReportAdvertisingId. One
 * _config object is changed throughout the adapter's life, which makes the order of its changes
 * important.
 */
using Nexo;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Keys = Vrelworks.Framework.Services.Analytics.AnalyticsServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Sends events through the studio's event SDK.</summary>
public partial class VrelAnalyticsAdapter : AbstractAnalyticsAdapter
{
    /// <summary>
    /// Carries the result of the age gate from one run to the next, whereas _isAgeVerified covers
    /// only the current run.
    /// </summary>
    private const string AgeVerifiedDBKey = "AgeVerified";

    private readonly VAConfig _config = new();
    private readonly IPersistencyService _db;
    private readonly IUserService? _userService;
    private readonly IKRVNCoreComplianceService _coreComplianceService;
    private bool _isAgeVerified;

    /// <summary>The player's advertising ID that was sent when the SDK started, or null if the default ID was sent.</summary>
    private string? _reportedAdvertisingId;

    public VrelAnalyticsAdapter(IPersistencyService db, IUserService? userService, IKRVNCoreComplianceService coreComplianceService)
    {
        _db = db;
        _userService = userService;
        _coreComplianceService = coreComplianceService;
        // Consent may change before Start has run. TryReportAdvertisingId then returns false
        // because _isAgeVerified is still false, and the handler stays registered.
        coreComplianceService.OnAppleAppTrackingTransparencyConsentChanged += OnAppleAppTrackingTransparencyConsentChanged;
    }

    public override event Action? OnSessionEnding;

    public override event Action? OnSessionEnded;

    public override event Action? OnSessionCreated;

    public override void SetService(IAnalyticsService? service)
    {
        // Detaches from the old service while _service still refers to it. Setting the same
        // service twice therefore leaves one subscription, and passing null only detaches.
        if (_service != null)
        {
            _service.ImplementationEventDelegate -= OnImplementationEventReceived;
        }

        if (service != null)
        {
            service.ImplementationEventDelegate += OnImplementationEventReceived;
        }

        base.SetService(service);
    }

    public override void Start()
    {
        // Must run before ReadSettings, which uses the version set here when the settings contain
        // none.
        SetIdentifiers();
        // VA checks the configuration only if the settings could be read. If either step fails, VA
        // is not initialised and the age gate callback is not registered, so _isAgeVerified stays
        // false and no advertising ID is reported.
        _isReady = ReadSettings() && VA.IsValidConfig(_config);
        if (!_isReady)
        {
            return;
        }

        ReportLaunch();
        VA.OnSessionEnding += RaiseSessionEnding;
        VA.OnSessionEnded += RaiseSessionEnded;
        VA.OnSessionCreated += RaiseSessionCreated;
        // Registered after ReportLaunch, because that method clears the stored flag and would
        // otherwise erase a result set by a callback that runs at once. TryReportAdvertisingId
        // also needs the _reportedAdvertisingId that ReportLaunch sets.
        ServiceUtils.WhenReady<IComplianceService>(compliance => compliance.WhenAgeGateVerified(() =>
        {
            _db.SetBool(AgeVerifiedDBKey, true, flush: false);
            _isAgeVerified = true;
            _ = TryReportAdvertisingId();
        }));
    }

    public override void Destroy()
    {
        VA.OnSessionEnding -= RaiseSessionEnding;
        VA.OnSessionEnded -= RaiseSessionEnded;
        VA.OnSessionCreated -= RaiseSessionCreated;
        // Also unsubscribes from the service's event delegate, so requests from other adapters no
        // longer reach this one.
        SetService(null);
    }

    public override object? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping) =>
        VA.CreateServerRevenueEvent(amount, parameters, mapping);

    public override void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping) =>
        VA.TrackRevenue(amount, parameters, mapping);

    public override void TrackEvent(string eventName, IDictionary<string, string?>? eventData) => VA.TrackEvent(eventName, eventData);

    public override void AddConfigFromContext(string key, Func<string?> data) => _config.ReplaceInPayload(key, data);

    public override void RemoveConfigFromContext(string key) => _config.RemoveFromPayload(key);

    public override string GetImplementationId() => "VrelAnalytics";

    public override void DestroyAnalyticsData() => VA.DestroyAnalyticsData();

    public override void Enable(bool isEnabled) => _logger.Info("Enable is called with parameter: " + isEnabled);

    /// <summary>
    /// The three Raise methods pass VA's session events on to this adapter's own subscribers. They
    /// are named methods so that Destroy can remove the same handlers that Start added.
    /// </summary>
    private void RaiseSessionEnding() => SafeInvoker.Raise(OnSessionEnding);

    private void RaiseSessionEnded() => SafeInvoker.Raise(OnSessionEnded);

    private void RaiseSessionCreated() => SafeInvoker.Raise(OnSessionCreated);

    private void SetIdentifiers()
    {
        _config.SetApplicationVersion(ApplicationInfo.Version);
        if (_coreComplianceService.PersonalDataAccessService?.DataLinks is { } links)
        {
            _config.SetIDFA(links.DefaultPlatformAdvertisingId).SetIDFV(links.PlatformVendorId);
        }

        if (_userService != null)
        {
            _config.SetUserId(_userService.GetUserId());
        }
    }

    /// <summary>
    /// Reports the start of the game. Includes the player's advertising ID only if they passed the age gate in the previous run.
    /// </summary>
    /// <remarks>The age gate of the current run finishes later. Until the player passes it, events contain the default ID.</remarks>
    private void ReportLaunch()
    {
        // Remembered because the configuration is about to be overwritten and has to be restored
        // after VA.Init.
        var defaultAdvertisingId = _config.IDFA;
        if (_db.GetBool(AgeVerifiedDBKey, false))
        {
            // The player has to pass the age gate again in this run.
            _db.SetBool(AgeVerifiedDBKey, false, flush: true);
            // Stays null if access is not authorised or the ID is empty; the launch then uses the
            // default ID even though the age gate was passed.
            _reportedAdvertisingId = FindAdvertisingId();
            _config.SetIDFA(_reportedAdvertisingId ?? defaultAdvertisingId);
        }

        VA.Init(_config);
        // Must follow VA.Init, which needs the launch ID. Leaving the player's ID in place would
        // keep it in the configuration before this run's age gate is passed.
        _config.SetIDFA(defaultAdvertisingId);
    }

    /// <summary>Returns the player's advertising ID, or null if there is none or the game is not allowed to read it.</summary>
    private string? FindAdvertisingId()
    {
        try
        {
            if (!_coreComplianceService.IsIDFAAccessAuthorized())
            {
                return null;
            }

            var id = _coreComplianceService.PersonalDataAccessService?.DataLinks.PlatformAdvertisingId;
            // Treats an empty ID as missing, so callers have to check only for null.
            return string.IsNullOrEmpty(id) ? null : id;
        }
        catch (PersonalDataAccessNotAuthorizedException)
        {
            // A refusal that surfaces as an exception gives the same result as a failed
            // authorisation check, so launch and callbacks continue without the ID.
            return null;
        }
    }

    /// <summary>
    /// Reports the player's advertising ID if they have passed the age gate, because advertisers must not identify children. Returns
    /// whether the ID is now in use.
    /// </summary>
    private bool TryReportAdvertisingId()
    {
        var advertisingId = _isAgeVerified ? FindAdvertisingId() : null;
        if (advertisingId == null)
        {
            return false;
        }

        if (advertisingId == _reportedAdvertisingId)
        {
            // The ID was already reported at launch, so only new events need it.
            _config.SetIDFA(advertisingId);
        }
        else
        {
            // The ID differs from the one used at launch, or none was used, so VA has to be told
            // of it and not just find it in the configuration.
            VA.ProcessNewIDFA(advertisingId);
        }

        return true;
    }

    private bool ReadSettings()
    {
        if (!Settings.GetInstance().HasContext(Keys.Name))
        {
            _logger.Fatal("The context 'AnalyticsService' is not defined. Analytics Service will not be initialized.");
            return false;
        }

        var applicationId = _config.ApplicationId;
        var applicationVersion = _config.ApplicationVersion;
        IDictionary<string, Func<string>>? payloadExtras = null;
        // Evaluation stops at the first failure, so only that setting is logged. The version and
        // payload extras may be missing, but a value of the wrong type still makes the whole
        // result false.
        var areSettingsValid = SetConfigFromContext(ref applicationId, Keys.KeyApplicationId, ConfigOptions.Required)
            && SetConfigFromContext(ref applicationVersion, Keys.KeyApplicationVersion, ConfigOptions.None)
            && SetConfigFromContext(ref payloadExtras, Keys.KeyPayloadExtras, ConfigOptions.None);
        if (!areSettingsValid)
        {
            return false;
        }

        // Values are written back only after all three reads succeed. A missing version writes
        // back the one that was read from _config above.
        _config.SetApplicationId(applicationId).SetApplicationVersion(applicationVersion);
        if (payloadExtras != null)
        {
            _config.SetPayloadAdditions(payloadExtras);
        }

        ReadBufferSettings();
        return true;
    }

    /// <summary>Reads the optional settings of the event buffer. Values of the wrong type are ignored without a log message.</summary>
    private void ReadBufferSettings()
    {
        _config.SetBufferType(FindSetting<BufferType>(Keys.KeyBufferType) ?? BufferType.Sync);
        // If the setting is missing or of another type, the dictionary stays empty and one-time
        // events that were sent remain blocked.
        if (Settings.GetInstance().GetData(Keys.Name, Keys.KeyRevokeEventPersistency) is IDictionary<string, DateTime> revocationDates)
        {
            _revokeEventPersistencyDict = revocationDates;
        }

        // The pattern tests only for null, so a configured 0 also overrides the SDK's value. The
        // same holds for the numeric settings below.
        if (FindSetting<int>(Keys.KeyWorkerThreadFpsFrequency) is { } passesPerSecond)
        {
            _config.SetWorkerThreadFpsFrequency(passesPerSecond);
            _logger.Debug("Overriding Worker Thread Fps Frequency to {0}", passesPerSecond);
        }

        if (FindSetting<int>(Keys.KeyMaxBatchEventCountToSent) is { } maxEventCount)
        {
            _config.SetMaxBatchEventCountToSent(maxEventCount);
            _logger.Debug("Overriding Max Batch Event Count to Sent to {0}", maxEventCount);
        }

        if (FindSetting<int>(Keys.KeyMaxIterationForPendingEventsOnDestroy) is { } maxIterations)
        {
            _config.SetMaxIterationForPendingEventsOnDestroy(maxIterations);
            _logger.Debug("Overriding Max Batch Iteration for Pending Events OnDestroy to {0}", maxIterations);
        }

        if (FindSetting<float>(Keys.KeyMaxBatchEventCooldownInSeconds) is { } cooldownSeconds)
        {
            _config.SetMaxBatchEventCooldownInSeconds(cooldownSeconds);
            _logger.Debug("Overriding Max Batch Event Cooldown In Seconds to {0}", cooldownSeconds);
        }

        if (FindSetting<int>(Keys.KeyHttp2PingTimeout) is { } pingTimeoutSeconds)
        {
            _config.SetHttp2PingTimeout(pingTimeoutSeconds);
            _logger.Debug("Overriding Http2 Ping Timeout to {0}", pingTimeoutSeconds);
        }

        // The value must have exactly the requested type, because unboxing does not convert. An
        // int 5 given for the float cooldown yields null and is ignored, while 5f is used.
        static T? FindSetting<T>(string key)
            where T : struct => Settings.GetInstance().GetData(Keys.Name, key) as T?;
    }

    private void OnAppleAppTrackingTransparencyConsentChanged(object? sender, AppTrackingAuthorizationStatus status)
    {
        // If the player refuses, a later change may still allow the ID, so the handler stays registered.
        if (status == AppTrackingAuthorizationStatus.Authorized && TryReportAdvertisingId())
        {
            _coreComplianceService.OnAppleAppTrackingTransparencyConsentChanged -= OnAppleAppTrackingTransparencyConsentChanged;
        }
    }
}
