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

/// <summary>One event as it is stored and sent: the fields are the keys of its JSON, in this order.</summary>
public class Event
{
    /// <summary>When it was made, in seconds since 1970.</summary>
    public long t;

    /// <summary>The player.</summary>
    public string? u;

    /// <summary>The application.</summary>
    public string? a;

    /// <summary>The letter of its type.</summary>
    public string? e;

    /// <summary>The session.</summary>
    public OrderedDictionary<string, string?>? s;

    /// <summary>What its type always tells.</summary>
    public OrderedDictionary<string, string?>? d;

    /// <summary>What the caller and the settings add.</summary>
    public OrderedDictionary<string, object?>? p;

    // A text that looks like a date stays a text.
    private static readonly JsonSerializerSettings Texts = new() { DateParseHandling = DateParseHandling.None };

    public static Event? FromJson(string json) => JsonConvert.DeserializeObject<Event>(json, Texts);

    public string ToJson() => JsonConvert.SerializeObject(this, Texts);

    /// <summary>Later changes to the maps of one are not seen in the other.</summary>
    public Event Copy() => new() { t = t, u = u, a = a, e = e, s = Copy(s), d = Copy(d), p = Copy(p) };

    private static OrderedDictionary<string, T>? Copy<T>(OrderedDictionary<string, T>? map) => map == null ? null : new OrderedDictionary<string, T>(map);
}
