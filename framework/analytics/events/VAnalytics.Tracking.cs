using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics;

/// <content>Creates events and passes them to the buffer.</content>
public sealed partial class VAnalytics
{
    private const string AttributionEventName = "id_mapping";
    private static string? _attributionIdField;
    private volatile bool _analyticsDataDestroyed;

    /// <summary>Sets the name of the parameter that contains the attribution provider's ID. Only the first call has an effect.</summary>
    public static void SetAttributionIdField(string field)
    {
        if (_attributionIdField != null)
        {
            Logger.Warn("Attribution Id Field cannot be sending twice.");
            return;
        }

        _attributionIdField = field;
        Logger.Debug("Attribution ID Field changed to '{0}'", field);
    }

    public static string GetAttributionIdField() => _attributionIdField ?? "adid";

    /// <summary>Returns whether an event maps the player to an attribution provider's ID. Such events are sent to a separate URL.</summary>
    public static bool IsAttributionEvent(Event? ev)
    {
        var isGameEvent = ev?.e == EventFactory.GetTypeLetter(EventType.Event);
        return isGameEvent && ev!.d?.GetValueOrDefault("ev") == AttributionEventName;
    }

    /// <param name="eventType">The name of the event.</param>
    public void TrackEvent(string eventType, IDictionary<string, string?>? parameters)
    {
        var payload = CopyParameters(parameters);
        RunOnMainThread(nameof(TrackEvent), () =>
        {
            Logger.Info("Tracking Event.");
            Send(GetEvent(EventType.Event, payload, eventType));
        });
    }

    /// <param name="amount">The revenue in cents.</param>
    public void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping)
    {
        var payload = CopyParameters(parameters);
        RunOnMainThread(nameof(TrackRevenue), () =>
        {
            Logger.Info("Tracking Revenue.");
            Send(GetEvent(EventType.Revenue, payload, eventName: null, amount, mapping));
        });
    }

    public void TrackAttribution(string? attributionId, string? idfa, string? userId, string? idfv) => RunOnMainThread(nameof(TrackAttribution), () =>
    {
        Logger.Info("Tracking Attribution.");
        var payload = new OrderedDictionary<string, string?>
        {
            [GetAttributionIdField()] = attributionId,
            ["idfa"] = idfa,
            ["idfv"] = idfv,
            ["platform"] = "android", // The same value on all platforms.
            ["attr_platform"] = "",
        };
        Send(GetEvent(EventType.Event, payload, AttributionEventName), "Sending attribution: ");
    });

    public Event? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping)
    {
        if (_buffer == null || SunsetActivation.IsPhase2 || _analyticsDataDestroyed)
        {
            return null;
        }

        Logger.Info("Creating Server Revenue Event.");
        return GetEvent(EventType.ServerRevenue, CopyParameters(parameters), eventName: null, amount, mapping);
    }

    /// <summary>
    /// Reports a new advertising ID, and uses it in later events that contain one. Does nothing if the ID has not changed, or if the
    /// settings did not contain an advertising ID before.
    /// </summary>
    public void ProcessNewIDFA(string? idfa)
    {
        if (string.IsNullOrEmpty(idfa) || _config.IDFA == null || _config.IDFA == idfa)
        {
            Logger.Warn("New IDFA is not valid so cannot be processed.");
            return;
        }

        Logger.Info("Processing IDFA changes...");
        _config.SetIDFA(idfa);
        RunOnMainThread(nameof(ProcessNewIDFA), TrackPostLogin);
    }

    /// <summary>
    /// Copies the parameters. The caller may change the dictionary later, and must not see the values that the SDK adds to the event.
    /// </summary>
    private static OrderedDictionary<string, string?> CopyParameters(IDictionary<string, string?>? parameters) => parameters == null ? [] : new(parameters);

    private void TrackInstall()
    {
        Logger.Info("Tracking install.");
        Send(GetEvent(EventType.Install, null, null));
        _storage!.SetBool(IsInstallSent, true, persist: true);
    }

    private void TrackLogin()
    {
        Logger.Info("Tracking login.");
        Send(GetEvent(EventType.Login, null, null));
        TrackPostLogin();
    }

    /// <summary>Tracks a "post_login" event with details of the device and the program.</summary>
    private void TrackPostLogin()
    {
        var payload = new OrderedDictionary<string, string?>
        {
            ["idfa"] = _config.IDFA,
            ["idfv"] = _config.IDFV,
            ["platform"] = DeviceInfo.Platform.ToRestString(),
            ["app_version"] = _config.ApplicationVersion,
            ["sdk_version"] = _config.SDKVersion,
            ["ios_app_on_mac"] = ApplicationInfo.iOSAppOnMac ? "True" : "False",
            ["device_model"] = DeviceInfo.Model,
            ["v"] = "1",
        };
        var loginEvent = GetEvent(EventType.Event, payload, "post_login");
        if (_coreComplianceService != null)
        {
            loginEvent.p!["idfa_authorized"] = _coreComplianceService.IsIDFAAccessAuthorized() ? "True" : "False";
        }

        Send(loginEvent);
    }

    /// <summary>
    /// Runs an action on the main thread. Does nothing after the analytics data has been destroyed, or after the game's online services
    /// have been shut down (sunset phase 2). Exceptions are logged and not passed to the caller.
    /// </summary>
    private void RunOnMainThread(string methodName, Action trackEvent)
    {
        if (_buffer == null || SunsetActivation.IsPhase2)
        {
            return;
        }

        if (ThreadDispatcher.GlobalInstance is { } dispatcher && !dispatcher.IsOnOwnerThread())
        {
            Logger.Debug("CrossThread call detected. {0} will be calling on Main thread.", methodName);
            dispatcher.RunOnOwnerThreadAsync(() => RunOnMainThread(methodName, trackEvent));
            return;
        }

        if (_analyticsDataDestroyed)
        {
            return;
        }

        try
        {
            trackEvent();
        }
        catch (Exception e)
        {
            Logger.Error("{0} failed, and its event is lost: {1}", methodName, e.Message, e);
        }
    }

    /// <summary>Creates an event of the current session. During a pause, the event belongs to the last session.</summary>
    private Event GetEvent(EventType type, IDictionary<string, string?>? payload, string? eventName, int amount = 0, SKUGemMapping? mapping = null)
    {
        var newEvent = EventFactory.CreateEvent((_session ?? _lastSession)!, type, payload, eventName, amount, _config, mapping);
        if (_isPaused)
        {
            // An event during a pause extends the last session.
            _lastSession?.PersistEndSessionTime();
        }

        return newEvent;
    }

    private void Send(Event newEvent, string logPrefix = "Sending event: ")
    {
        if (Logger.IsLoggable(Logging.LogLevel.Info))
        {
            Logger.Info(logPrefix + newEvent.ToJson());
        }

        _buffer!.Send(newEvent);
    }
}
