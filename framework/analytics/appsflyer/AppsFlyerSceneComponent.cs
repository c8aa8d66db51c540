/*
 * Bridges the provider's callbacks and the analytics service. Each callback goes through
 * RunOnMainThread, so its work is done on the main thread. Successful results are parsed and
 * published twice through the adapter's service: once as a tracking provider event with the parsed
 * payload, and once as a TrackEventRequest with the values turned into strings. Failures are only
 * logged. SetAdapter must be called before the first callback arrives, and OnInitialize needs its
 * subscriber before OnStart runs.
 */
using System.Globalization;
using Nexo;
using Outside;
using Outside.Attribution;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Receives attribution data from the provider on any thread, and publishes the data on the main thread.</summary>
public sealed class AppsFlyerSceneComponent : Component, IAttributionReceiver
{
    private static AppsFlyerAdapter? _adapter;
    private readonly Logger _logger = Logger.Factory.Create<AppsFlyerSceneComponent>();

    /// <summary>
    /// Clears the static references on a reset, so that an adapter or subscriber from before it is
    /// not used again.
    /// </summary>
    static AppsFlyerSceneComponent() => StaticState.OnReset(static () =>
    {
        _adapter = null;
        OnInitialize = null;
    });

    /// <summary>Raised once, in the component's first frame.</summary>
    public static event Action? OnInitialize;

    public static void SetAdapter(AppsFlyerAdapter adapter) => _adapter = adapter;

    public void onConversionDataSuccess(string conversionData) => RunOnMainThread(nameof(onConversionDataSuccess), () =>
    {
        // The logged exception contains the number of the step that failed, counting from 0. A missing object is reported in the same way.
        var step = 0;
        // For example, a null _adapter is reported as step 2, and an exception in ToStringValues
        // as step 4.
        try
        {
            _logger.Debug("onConversionDataSuccess " + conversionData);
            step++;
            var payload = PlatformServices.Attribution.ParseResult(conversionData)!;
            step++;
            var id = _adapter!.GetImplementationId();
            _adapter.GetService()!.PublishEvent(new TrackingProviderConversionEvent(id, payload));
            step++;
            _logger.Debug("Sending appsflyer_conversion_event");
            step++;
            var eventData = ToStringValues(payload);
            step++;
            _adapter.GetService()!.PublishEvent(new TrackEventRequest(id, "appsflyer_conversion_event", eventData, onlyOnce: true));
        }
        catch (Exception e)
        {
            EngineConsole.LogException(new InvalidOperationException($"Exception occured during execution in step: {step}", e));
        }
    });

    public void onConversionDataFail(string error) =>
        RunOnMainThread(nameof(onConversionDataFail), () => _logger.Debug("onConversionDataFail {0}", error));

    public void onAppOpenAttribution(string attributionData) =>
        RunOnMainThread(nameof(onAppOpenAttribution), () => PublishAppOpenAttribution(attributionData));

    public void onAppOpenAttributionFailure(string error) =>
        RunOnMainThread(nameof(onAppOpenAttributionFailure), () => _logger.Debug("onAppOpenAttributionFailure {0}", error));

    protected override void OnCreated() => _logger.Debug("VXAppsFlyerSceneComponent Initialized!");

    protected override void OnStart()
    {
        _logger.Debug("VXAppsFlyerSceneComponent STARTED!");
        // Copies and clears the event before invoking it, so each subscriber runs once and one
        // that subscribes during the call is kept.
        var initialize = OnInitialize;
        OnInitialize = null;
        initialize?.Invoke();
    }

    /// <summary>
    /// The null check matters because Convert.ToString turns a null object into an empty string.
    /// The invariant culture writes 1.5 as "1.5" whatever the device's language.
    /// </summary>
    private static Dictionary<string, string?> ToStringValues(IReadOnlyDictionary<string, object?> payload) => payload.ToDictionary(
        static entry => entry.Key,
        static entry => entry.Value == null ? null : Convert.ToString(entry.Value, CultureInfo.InvariantCulture));

    private void PublishAppOpenAttribution(string attributionData)
    {
        _logger.Debug("onAppOpenAttribution {0}", attributionData);
        if (PlatformServices.Attribution.ParseResult(attributionData) is not { } payload)
        {
            _logger.Warn("AppOpenAttributionData is null. May be a SDK internal error?");
            return;
        }

        if (_adapter == null)
        {
            _logger.Error("AppsFlyer Adapter cannot be null at this point. Please contact with the infra team.");
            return;
        }

        if (_adapter.GetService() is not { } service)
        {
            _logger.Error("Analytics Service that registered to Adapter cannot be null at this point. Please contact with the infra team.");
            return;
        }

        var adapterId = _adapter.GetImplementationId();
        service.PublishEvent(new TrackingProviderAppOpenAttributionEvent(adapterId, payload));
        // onlyOnce is false here, unlike for conversion data, because the app can be opened
        // through attribution more than once.
        service.PublishEvent(new TrackEventRequest(adapterId, "appsflyer_appopenttribution", ToStringValues(payload), onlyOnce: false));
    }

    /// <summary>
    /// On the main thread the action runs before this method returns, and its exceptions reach the
    /// caller. From another thread it is handed to the dispatcher, together with
    /// EngineConsole.LogException for failures.
    /// </summary>
    private void RunOnMainThread(string operation, Action action)
    {
        if (MainThread.IsCurrent)
        {
            action();
            return;
        }

        _logger.Debug("{0} is called on separate thread. Calling on main thread.", operation);
        ThreadDispatcher.GlobalInstance!.RunOnOwnerThreadAsync(action, EngineConsole.LogException);
    }
}
