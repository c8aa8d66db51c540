using System.Globalization;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>Creates events from the caller's parameters, the settings and the device information.</summary>
public static class EventFactory
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(EventFactory));

    /// <summary>Creates an event of the current session, with the player's ID and the current time.</summary>
    /// <param name="payload">
    /// The parameters from the caller, or null. The additions from the settings are written into this dictionary. The keys "o" and "t" are
    /// reserved.
    /// </param>
    /// <param name="eventName">The name of a game event. Ignored for other event types.</param>
    /// <param name="amount">The revenue in cents. Ignored for other event types.</param>
    /// <param name="mapping">The contents of a purchased product, or null.</param>
    public static Event CreateEvent(
        Session session, EventType type, IDictionary<string, string?>? payload, string? eventName, int amount, VAConfig config, SKUGemMapping? mapping)
    {
        var now = AnalyticsUtils.GetTime();
        // The field names are those of the JSON that the analytics server expects.
        var newEvent = new Event
        {
            t = now,
            u = config.UserUniqueId,
            a = config.ApplicationId,
            e = GetTypeLetter(type),
            s = new OrderedDictionary<string, string?>(2) { ["i"] = FormatNumber(session.GetIndex()), ["st"] = FormatNumber(now - session.Start) },
            d = GetDetails(type, eventName, amount, config),
        };
        if (payload != null)
        {
            newEvent.p = CreatePayload(payload, config, now);
        }

        if (mapping != null)
        {
            (newEvent.p ??= []).Add("sgu", mapping);
        }

        return newEvent;
    }

    internal static string GetTypeLetter(EventType type) => type switch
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
        EventType.Login => new() { ["app_version"] = config.ApplicationVersion, ["sdk_version"] = config.SDKVersion },
        EventType.Event => new() { ["ev"] = eventName, ["app_version"] = config.ApplicationVersion },
        _ => new() { ["amount"] = FormatNumber(amount), ["app_version"] = config.ApplicationVersion },
    };

    /// <summary>Adds the parameters from the settings, the online status and the time to the caller's parameters.</summary>
    private static OrderedDictionary<string, object?> CreatePayload(IDictionary<string, string?> payload, VAConfig config, long now)
    {
        foreach (var (key, getValue) in config.PayloadAdditions)
        {
            if (payload.ContainsKey(key))
            {
                Logger.Warn($"Key collusion on key: {key}. Ignoring payload addition, continue with parameter provided.");
            }
            else
            {
                payload.Add(key, getValue());
            }
        }

        payload.Add(VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline, config.IsSDKOnline);
        payload.Add(VAConfig.AnalyticsEventPayloadKeyEventCreateTimestamp, FormatNumber(now));

        // One more parameter may be added later: the contents of a purchased product.
        var completePayload = new OrderedDictionary<string, object?>(payload.Count + 1);
        foreach (var (key, value) in payload)
        {
            completePayload.Add(key, value);
        }

        return completePayload;
    }

    private static string FormatNumber(long number) => number.ToString(CultureInfo.InvariantCulture);
}

public static class AnalyticsUtils
{
    /// <summary>Returns the current time in seconds since 1970.</summary>
    public static long GetTime() => new DateTimeOffset(Nexo.Clock.UtcNow).ToUnixTimeSeconds();
}

/// <summary>Updates the time and the online status in an event's parameters.</summary>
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
