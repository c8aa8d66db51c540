using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The studio's own event SDK: once started, every event reaches the studio, however often the program ends in between.</summary>
public static class VA
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(VA));
    private static VAnalytics? _analytics;
    private static VAConfig _unused = new();

    static VA() => ProcessState.OnReset(static () => (_analytics, _unused) = (null, new VAConfig()));

    public static event Action? OnSessionEnding
    {
        add => Change(analytics => analytics.OnSessionEnding += value);
        remove => Change(analytics => analytics.OnSessionEnding -= value);
    }

    public static event Action? OnSessionEnded
    {
        add => Change(analytics => analytics.OnSessionEnded += value);
        remove => Change(analytics => analytics.OnSessionEnded -= value);
    }

    public static event Action? OnSessionCreated
    {
        add => Change(analytics => analytics.OnSessionCreated += value);
        remove => Change(analytics => analytics.OnSessionCreated -= value);
    }

    /// <summary>The settings in use; before the start some that nothing uses.</summary>
    public static VAConfig Config => _analytics?.Config ?? _unused;

    public static void Init(VAConfig config)
    {
        if (!IsValidConfig(config))
        {
            Logger.Info("Invalid configuration provided.");
        }
        else if (_analytics != null)
        {
            Logger.Info("Already initialized, no action taken.");
        }
        else
        {
            _analytics = new VAnalytics(config);
        }
    }

    public static bool IsValidConfig(VAConfig config)
    {
        var fault = config switch
        {
            { ApplicationId: null or "" } => "Config does not provide an application identifier.",
            { UserUniqueId: null or "" } => "Config does not provide a unique user identifier.",
            { ApplicationVersion: null or "" } => "Config does not provide an Application Version, events will not be logged without a version.",
            _ => null,
        };
        if (fault != null)
        {
            Logger.Info(fault);
        }

        return fault == null;
    }

    /// <summary>Reports something that happened in the game. Any thread.</summary>
    public static void TrackEvent(string eventType, IDictionary<string, string?>? parameters) => Instance?.TrackEvent(eventType, parameters);

    /// <param name="amount">Cents.</param>
    /// <param name="parameters">More about the purchase.</param>
    /// <param name="mapping">What was bought.</param>
    public static void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) =>
        Instance?.TrackRevenue(amount, parameters, mapping);

    /// <summary>Makes the event that a server reports for us. Nothing is sent.</summary>
    public static Event? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) =>
        Instance?.CreateServerRevenueEvent(amount, parameters, mapping);

    public static void TrackAttribution(string? attributionId, string? idfa = null, string? userId = null, string? idfv = null)
    {
        if (Instance is not { } analytics)
        {
            return;
        }

        if (string.IsNullOrEmpty(idfa))
        {
            (idfa, idfv) = (Config.IDFA, Config.IDFV);
            if (string.IsNullOrEmpty(idfa))
            {
                Logger.Info("You need to provide IDFA either via parameter or in Config for Attribution.");
            }
        }

        analytics.TrackAttribution(attributionId, idfa, string.IsNullOrEmpty(userId) ? Config.UserUniqueId : userId, idfv);
    }

    /// <summary>Takes over the advertising id once the player has allowed its use.</summary>
    public static void ProcessNewIDFA(string? idfa)
    {
        if (string.IsNullOrEmpty(idfa))
        {
            Logger.Info("You need to provide a valid value via parameter for setting new IDFA value.");
        }
        else
        {
            Instance?.ProcessNewIDFA(idfa);
        }
    }

    /// <summary>Whether there are events that have not reached the disk.</summary>
    public static bool HasPendingEvents() => _analytics?.HasPendingEvents() == true;

    /// <summary>Deletes all that the SDK keeps on the device; it records nothing more until the program starts again.</summary>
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

    private static void Change(Action<VAnalytics> change)
    {
        if (_analytics != null)
        {
            change(_analytics);
        }
    }
}
