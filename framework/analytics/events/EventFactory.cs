using System.Globalization;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>Makes events of what callers tell and of what is known anyway.</summary>
public static class EventFactory
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(EventFactory));

    /// <param name="session">Which every event names.</param>
    /// <param name="type">Decides what it always tells.</param>
    /// <param name="payload">What the caller tells. What the settings add is written into it. "o" and "t" are reserved.</param>
    /// <param name="eventName">For events of the game.</param>
    /// <param name="amount">Cents, for revenue.</param>
    /// <param name="config">Names player, device and application.</param>
    /// <param name="mapping">What a bought product contains.</param>
    public static Event CreateEvent(
        Session session, EventType type, IDictionary<string, string?>? payload, string? eventName, int amount, VAConfig config, SKUGemMapping? mapping)
    {
        var now = AnalyticsUtils.GetTime();
        var created = new Event
        {
            t = now,
            u = config.UserUniqueId,
            a = config.ApplicationId,
            e = GetLetter(type),
            s = new OrderedDictionary<string, string?>(2) { ["i"] = Text(session.GetIndex()), ["st"] = Text(now - session.Start) },
            d = GetDetails(type, eventName, amount, config),
        };
        if (payload != null)
        {
            created.p = Complete(payload, config, now);
        }

        if (mapping != null)
        {
            (created.p ??= []).Add("sgu", mapping);
        }

        return created;
    }

    internal static string GetLetter(EventType type) => type switch
    {
        EventType.Install => "i",
        EventType.Login => "l",
        EventType.Event => "c",
        EventType.Revenue => "r",
        EventType.ServerRevenue => "s",
        _ => throw new NotImplementedException("Event type not implemented."),
    };

    private static OrderedDictionary<string, string?> GetDetails(EventType type, string? eventName, int amount, VAConfig config) => type switch
    {
        EventType.Install => new()
        {
            ["idfa_gaid"] = config.IDFA,
            ["idfv"] = config.IDFV,
            ["device"] = VAConfig.Device,
            ["os"] = VAConfig.OS,
            ["app_version"] = config.ApplicationVersion,
            ["tz"] = VAConfig.Timezone,
        },
        EventType.Login => new(2) { ["app_version"] = config.ApplicationVersion, ["sdk_version"] = config.SDKVersion },
        EventType.Event => new(2) { ["ev"] = eventName, ["app_version"] = config.ApplicationVersion },
        _ => new(2) { ["amount"] = Text(amount), ["app_version"] = config.ApplicationVersion },
    };

    private static OrderedDictionary<string, object?> Complete(IDictionary<string, string?> payload, VAConfig config, long now)
    {
        foreach (var (key, valueMethod) in config.PayloadAdditions)
        {
            if (payload.ContainsKey(key))
            {
                Logger.Warn($"Key collusion on key: {key}. Ignoring payload addition, continue with parameter provided.");
            }
            else
            {
                payload.Add(key, valueMethod());
            }
        }

        payload.Add(VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline, config.IsSDKOnline);
        payload.Add(VAConfig.AnalyticsEventPayloadKeyEventCreateTimestamp, Text(now));

        // There may be the contents of a bought product besides.
        var complete = new OrderedDictionary<string, object?>(payload.Count + 1);
        foreach (var (key, value) in payload)
        {
            complete.Add(key, value);
        }

        return complete;
    }

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}

public static class AnalyticsUtils
{
    /// <summary>Now, in seconds since 1970.</summary>
    public static long GetTime() => new DateTimeOffset(Nexo.Clock.UtcNow).ToUnixTimeSeconds();
}

/// <summary>Brings up to date what an event tells of the moment in which it is buffered.</summary>
public static class EventUtils
{
    public static void AddEventCreateClientTimestampToPayload(Event? ev)
    {
        if (ev?.p != null)
        {
            ev.p[VAConfig.AnalyticsEventPayloadKeyEventCreateTimestamp] = ev.t.ToString(CultureInfo.InvariantCulture);
        }
    }

    public static void AddOnlineStatusToPayload(Event? ev, string isSdkOnline)
    {
        if (ev?.p != null)
        {
            ev.p[VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline] = isSdkOnline;
        }
    }
}
