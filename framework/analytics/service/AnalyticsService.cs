/*
 * Passes tracking calls, session event handlers and cleanup calls to a list of adapters. Awake
 * reads the settings, settles the attribution provider, builds the adapter list if the constructor
 * got none, and wakes the adapters; Start then starts them and opens the service for tracking.
 * Until then, tracking calls are logged and dropped. The attribution half of the class shares the
 * list, the settings fields and the two completion flags, because it can add its adapter long
 * after Start. Adapters report back through PublishEvent, which keeps attribution payloads for
 * later queries.
 */
using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Environment = Vrelworks.Framework.Core.Infra.Environment;
using Keys = Vrelworks.Framework.Services.Analytics.AnalyticsServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Analytics;

/// <inheritdoc cref="IAnalyticsService"/>
public partial class AnalyticsService : AbstractService, IAnalyticsService
{
    /// <summary>
    /// Nothing in this class assigns the field, and Awake uses it without a null check, so it must
    /// be set before Awake runs.
    /// </summary>
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _db = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IKRVNCoreComplianceService))]
    private readonly IKRVNCoreComplianceService? _coreComplianceService = null;

    /// <summary>
    /// Keyed by the ID of the adapter that published the payload. A later event from the same
    /// adapter replaces the earlier payload.
    /// </summary>
    private readonly Dictionary<string, IReadOnlyDictionary<string, object?>> _trackingProviderConversionPayload = [];
    private readonly Dictionary<string, IReadOnlyDictionary<string, object?>> _trackingProviderAppOpenAttributionPayload = [];
    /// <summary>
    /// Stays null until Awake if the constructor received null. ForEachAdapter and
    /// GetImplementationById accept that state.
    /// </summary>
    private List<IAnalyticsAdapter>? _implementations;
    private bool _isReady;
    /// <summary>
    /// Together with the flag below, tells the attribution code how far a late adapter must catch
    /// up: before Awake ends it is only put in the list, between Awake and Start it is also woken,
    /// and after Start it is started too.
    /// </summary>
    private bool _serviceAwakeCompleted;
    private bool _serviceStartCompleted;

    /// <summary>Creates the analytics service with its adapters.</summary>
    /// <param name="implementations">The adapters, or null for the studio's event SDK and the attribution provider.</param>
    public AnalyticsService(List<IAnalyticsAdapter>? implementations)
    {
        // Keeps the caller's list itself, so an attribution adapter added later also appears in
        // that list.
        _implementations = implementations;
        logger.Info("Initializing AnalyticsService...");
    }

    public event Action<AnalyticsImplementationEvent>? ImplementationEventDelegate;

    /// <summary>
    /// The handlers are held by the adapters, not by the service. With two adapters in the list,
    /// one handler is attached twice and runs once for each adapter that raises the event.
    /// </summary>
    public event Action? OnSessionEnding
    {
        add => ForEachAdapter(adapter => adapter.OnSessionEnding += value);
        remove => ForEachAdapter(adapter => adapter.OnSessionEnding -= value);
    }

    public event Action? OnSessionEnded
    {
        add => ForEachAdapter(adapter => adapter.OnSessionEnded += value);
        remove => ForEachAdapter(adapter => adapter.OnSessionEnded -= value);
    }

    public event Action? OnSessionCreated
    {
        add => ForEachAdapter(adapter => adapter.OnSessionCreated += value);
        remove => ForEachAdapter(adapter => adapter.OnSessionCreated -= value);
    }

    public Environment Environment { get; private set; }

    public bool IsReady() => _isReady;

    public void Awake()
    {
        // Must come first: the provider selection below reads the requested ID and the force flag
        // that this call loads.
        SetConfigFromContext();
        SetupTrackingAttributionProvider();
        if (_coreComplianceService != null)
        {
            _coreComplianceService.OnAppleAppTrackingTransparencyConsentChanged += AppleAppTransparencyTrackingStatusChangeListener;
        }

        if (_implementations == null)
        {
            _implementations = [new VrelAnalyticsAdapter(_db!, _userService, _coreComplianceService!)];
            AddAttributionAdapterWhenAllowed();
        }

        _db!.OnAdapterFailed += OnAdapterFailureEvent;
        // Returning here leaves _serviceAwakeCompleted false, so Start does nothing and the
        // service never becomes ready through it.
        if (!Settings.GetInstance().HasContext(Keys.Name))
        {
            ReportMissingContext();
            return;
        }

        foreach (var adapter in _implementations.ToArray())
        {
            adapter.SetService(this);
            adapter.Awake();
        }

        _serviceAwakeCompleted = true;
    }

    public void Start()
    {
        if (!_serviceAwakeCompleted)
        {
            return;
        }

        // Stops at the first adapter that is not ready. With three adapters and the second one
        // failing, the first has started, the third has not, and _isReady stays false for all of
        // them.
        foreach (var adapter in _implementations!.ToArray())
        {
            adapter.Start();
            if (!adapter.IsReady())
            {
                logger.Fatal($"'{adapter.GetImplementationId()}' AnalyticsAdapter is not ready. Please check the Config.");
                return;
            }
        }

        // Set before the callbacks, so that an adapter can already track events from its
        // OnServiceReady.
        _isReady = true;
        ForEachAdapter(static adapter => adapter.OnServiceReady());
        _serviceStartCompleted = true;
    }

    public void Destroy() => ForEachAdapter(static adapter => adapter.Destroy());

    /// <summary>
    /// Calls made before the service is ready are not queued for later.
    /// </summary>
    public void TrackEvent(string name, IDictionary<string, string?>? payload = null)
    {
        if (CheckIfReady())
        {
            ForEachAdapter(adapter => adapter.TrackEvent(name, payload));
        }
    }

    public void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null)
    {
        if (CheckIfReady())
        {
            ForEachAdapter(adapter => adapter.TrackRevenue(amount, parameters, mapping));
        }
    }

    /// <summary>
    /// Needs no ready service, because it only builds an object. Returns null if the ID is null,
    /// empty or matches no adapter.
    /// </summary>
    public object? CreateServerRevenueEvent(
        string? implementationId, int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) =>
        string.IsNullOrEmpty(implementationId) ? null : GetImplementationById(implementationId)?.CreateServerRevenueEvent(amount, parameters, mapping);

    public void PublishEvent(AnalyticsImplementationEvent ev)
    {
        switch (ev)
        {
            case TrackingProviderConversionEvent conversion:
                _trackingProviderConversionPayload[ev.ImplementationId] = conversion.Payload;
                break;
            case TrackingProviderAppOpenAttributionEvent attribution:
                _trackingProviderAppOpenAttributionPayload[ev.ImplementationId] = attribution.Payload;
                break;
        }

        // Until the service is ready, only the payloads above are stored. The event itself is not passed on.
        if (CheckIfReady())
        {
            SafeInvoker.Raise(ImplementationEventDelegate, ev);
        }
    }

    public void DestroyAnalyticsData() => ForEachAdapter(static adapter => adapter.DestroyAnalyticsData());

    public IReadOnlyDictionary<string, object?>? GetTrackingProviderConversionPayload(string implementationId) =>
        _trackingProviderConversionPayload.GetValueOrDefault(implementationId);

    public IReadOnlyDictionary<string, object?>? GetTrackingProviderAppOpenAttributionPayload(string implementationId) =>
        _trackingProviderAppOpenAttributionPayload.GetValueOrDefault(implementationId);

    public IAnalyticsAdapter? GetImplementationById(string id) => _implementations?.Find(adapter => adapter.GetImplementationId() == id);

    /// <summary>Adds a parameter to all future events. The function is called for each event and returns the parameter's value.</summary>
    public void AddConfigFromContext(string key, Func<string?> data) => ForEachAdapter(adapter => adapter.AddConfigFromContext(key, data));

    public void RemoveConfigFromContext(string key) => ForEachAdapter(adapter => adapter.RemoveConfigFromContext(key));

    /// <summary>
    /// Loops over a copy, so an adapter may be added to the list during a call without breaking the
    /// loop. The newcomer is not visited in that round.
    /// </summary>
    private void ForEachAdapter(Action<IAnalyticsAdapter> action)
    {
        foreach (var adapter in _implementations?.ToArray() ?? [])
        {
            action(adapter);
        }
    }

    private void SetConfigFromContext()
    {
        var settings = Settings.GetInstance();
        if (!settings.HasContext(Keys.Name))
        {
            ReportMissingContext();
            return;
        }

        // A value that is missing or has another type becomes null in the cast, and the
        // application's own environment is used.
        Environment = settings.GetData(Keys.Name, Keys.KeyEnvironment) as Environment? ?? ApplicationInfo.Environment;
        // Without this check, an absent key could overwrite the default ID. A value that is set
        // must be a string or null, since the direct cast throws for other types.
        if (settings.ContainsData(Keys.Name, Keys.KeyAttributionImplementationId))
        {
            _activeAttributionImplementationId = (string?)settings.GetData(Keys.Name, Keys.KeyAttributionImplementationId);
        }

        // A boxed int 1 is not an ATTAttributionAdapterRunMode, so it yields the default rather
        // than Off. An undefined enum value such as (ATTAttributionAdapterRunMode)7 passes the
        // cast and is rejected later by AddActiveAttributionAdapter.
        _attAttributionAdapterRunMode = settings.GetData(Keys.Name, Keys.KeyATTAttributionRunMode) as ATTAttributionAdapterRunMode?
            ?? AnalyticsServiceConsts.ATTAttributionRunModeDefaultValue;
        _forceToUseOlderVersionOfAttributionProvider =
            settings.GetData(Keys.Name, Keys.KeyAttributionImplementationForceToUseOlderVersion) as bool? ?? false;
    }

    private void ReportMissingContext() =>
        logger.Fatal("The context 'AnalyticsService' is not defined. Analytics Service will not be initialized.");

    private bool CheckIfReady()
    {
        if (!_isReady)
        {
            logger.Fatal("You cannot use this service, because it is not ready. Please make sure that is properly booted.");
        }

        return _isReady;
    }

    /// <summary>
    /// Goes through TrackEvent, so failures before the service is ready are only logged. The
    /// invariant culture keeps numbers the same on all devices: 1.5 is sent as "1.5", not "1,5".
    /// </summary>
    private void OnAdapterFailureEvent(object? sender, AdapterFailedEventArgs args) => TrackEvent(
        "data_adapter_inconsistency",
        args.Payload.ToDictionary(static entry => entry.Key, static entry => Convert.ToString(entry.Value, CultureInfo.InvariantCulture)));
}
