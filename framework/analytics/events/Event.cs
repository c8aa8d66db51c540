using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Analytics.Events;

public enum EventType
{
    Install = 0,
    Login = 1,
    Event = 2,
    Revenue = 3,
    ServerRevenue = 4,
}

/// <summary>An event as it is stored and sent. The field names and their order are those of its JSON.</summary>
public class Event
{
    /// <summary>When the event was created, in seconds since 1970.</summary>
    public long t;

    /// <summary>The player's ID.</summary>
    public string? u;

    /// <summary>The application's ID.</summary>
    public string? a;

    /// <summary>The event type, as a single letter.</summary>
    public string? e;

    /// <summary>The session's index and the number of seconds since its start.</summary>
    public OrderedDictionary<string, string?>? s;

    /// <summary>Details that depend on the event type, such as the device for an installation or the amount for a purchase.</summary>
    public OrderedDictionary<string, string?>? d;

    /// <summary>The event's parameters, which come from both the caller and the settings.</summary>
    public OrderedDictionary<string, object?>? p;

    // Keeps strings that look like dates as strings.
    private static readonly JsonSerializerSettings JsonSettings = new() { DateParseHandling = DateParseHandling.None };

    public static Event? FromJson(string json) => JsonConvert.DeserializeObject<Event>(json, JsonSettings);

    public string ToJson() => JsonConvert.SerializeObject(this, JsonSettings);

    /// <summary>Copies the event and its dictionaries, so that changes to the original do not affect the copy.</summary>
    public Event Copy() => new() { t = t, u = u, a = a, e = e, s = Copy(s), d = Copy(d), p = Copy(p) };

    private static OrderedDictionary<string, T>? Copy<T>(OrderedDictionary<string, T>? map) => map == null ? null : new OrderedDictionary<string, T>(map);
}
