using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The studio's event SDK. Stores every event until it has been sent, even if the game closes in the meantime.</summary>
public static class VA
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(VA));
    private static VAnalytics? _analytics;
    private static VAConfig _defaultConfig = new();

    static VA() => StaticState.OnReset(static () =>
    {
        _analytics = null;
        _defaultConfig = new VAConfig();
    });

    public static event Action? OnSessionEnding
    {
        add => UpdateSubscription(analytics => analytics.OnSessionEnding += value);
        remove => UpdateSubscription(analytics => analytics.OnSessionEnding -= value);
    }

    public static event Action? OnSessionEnded
    {
        add => UpdateSubscription(analytics => analytics.OnSessionEnded += value);
        remove => UpdateSubscription(analytics => analytics.OnSessionEnded -= value);
    }

    public static event Action? OnSessionCreated
    {
        add => UpdateSubscription(analytics => analytics.OnSessionCreated += value);
        remove => UpdateSubscription(analytics => analytics.OnSessionCreated -= value);
    }

    /// <summary>The current settings. Before <see cref="Init"/>, these are default settings that have no effect.</summary>
    public static VAConfig Config => _analytics?.Config ?? _defaultConfig;

    public static void Init(VAConfig config)
    {
        if (!IsValidConfig(config))
        {
            Logger.Info("Invalid configuration provided.");
            return;
        }

        if (_analytics != null)
        {
            Logger.Info("Already initialized, no action taken.");
            return;
        }

        _analytics = new VAnalytics(config);
    }

    public static bool IsValidConfig(VAConfig config)
    {
        var error = config switch
        {
            { ApplicationId: null or "" } => "Config does not provide an application identifier.",
            { UserUniqueId: null or "" } => "Config does not provide a unique user identifier.",
            { ApplicationVersion: null or "" } => "Config does not provide an Application Version, events will not be logged without a version.",
            _ => null,
        };
        if (error == null)
        {
            return true;
        }

        Logger.Info(error);
        return false;
    }

    /// <summary>Tracks a game event. Can be called from any thread.</summary>
    public static void TrackEvent(string eventType, IDictionary<string, string?>? parameters) => Instance?.TrackEvent(eventType, parameters);

    /// <summary>Tracks a purchase and its price. Can be called from any thread.</summary>
    /// <param name="amount">The price in cents.</param>
    /// <param name="parameters">Additional details of the purchase.</param>
    /// <param name="mapping">The contents of the purchased product.</param>
    public static void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) =>
        Instance?.TrackRevenue(amount, parameters, mapping);

    /// <summary>Creates a revenue event for a server to send on behalf of the game. The game itself does not send it.</summary>
    public static Event? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) =>
        Instance?.CreateServerRevenueEvent(amount, parameters, mapping);

    /// <summary>
    /// Sends the ID that an attribution provider has assigned to this installation, together with the player's other IDs. If no advertising
    /// ID or user ID is passed, the one from the settings is used.
    /// </summary>
    public static void TrackAttribution(string? attributionId, string? idfa = null, string? userId = null, string? idfv = null)
    {
        if (Instance is not { } analytics)
        {
            return;
        }

        if (string.IsNullOrEmpty(idfa))
        {
            // The IDs are used as a pair, so the caller's IDFV is ignored too.
            idfa = Config.IDFA;
            idfv = Config.IDFV;
        }

        if (string.IsNullOrEmpty(idfa))
        {
            Logger.Info("You need to provide IDFA either via parameter or in Config for Attribution.");
        }

        if (string.IsNullOrEmpty(userId))
        {
            userId = Config.UserUniqueId;
        }

        analytics.TrackAttribution(attributionId, idfa, userId, idfv);
    }

    /// <summary>
    /// Reports the player's advertising ID after they have allowed its use. Later events that contain an advertising ID use this one.
    /// </summary>
    public static void ProcessNewIDFA(string? idfa)
    {
        if (string.IsNullOrEmpty(idfa))
        {
            Logger.Info("You need to provide a valid value via parameter for setting new IDFA value.");
            return;
        }

        Instance?.ProcessNewIDFA(idfa);
    }

    /// <summary>Returns whether events are waiting to be written to the database or, depending on the buffer type, to be sent.</summary>
    public static bool HasPendingEvents() => _analytics?.HasPendingEvents() == true;

    /// <summary>Deletes all data of the SDK on the device. No events are recorded until the game restarts.</summary>
    public static void DestroyAnalyticsData() => _analytics?.DestroyAnalyticsData();

    public static long GetSessionIndex() => _analytics?.GetSessionIndex() ?? 0;

    public static long GetSessionTime() => _analytics?.GetSessionTime() ?? 0;

    private static VAnalytics? Instance
    {
        get
        {
            if (_analytics == null)
            {
                Logger.Info("SDK has not been initialized. Initialize it first with VrelAnalytics.Init().");
            }

            return _analytics;
        }
    }

    private static void UpdateSubscription(Action<VAnalytics> change)
    {
        if (_analytics != null)
        {
            change(_analytics);
        }
    }
}
