namespace Vrelworks.Framework.Services.Analytics;

/// <summary>An event that an analytics adapter publishes to the other adapters.</summary>
/// <param name="implementationId">ID of the adapter that publishes the event.</param>
/// <param name="data">Additional data, for event types without properties of their own.</param>
public class AnalyticsImplementationEvent(string implementationId, string type, object? data)
{
    public AnalyticsImplementationEvent(string type, object? data)
        : this("", type, data)
    {
    }

    public string ImplementationId { get; } = implementationId;

    public string Type { get; } = type;

    public object? Data { get; } = data;
}

/// <summary>Requests that the other adapters track an event.</summary>
public class TrackEventRequest(string implementationId, string eventName, IDictionary<string, string?>? parameters, bool onlyOnce)
    : AnalyticsImplementationEvent(implementationId, "TrackEvent", null)
{
    public string EventName { get; } = eventName;

    public IDictionary<string, string?>? Parameters { get; } = parameters;

    /// <summary>Whether the event is tracked only once per installation.</summary>
    public bool OnlyOnce { get; } = onlyOnce;
}

/// <summary>Contains the ID that an attribution provider has assigned to the device.</summary>
public class TrackingProviderAttributionEvent(string implementationId, string advertisingId)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderAttribution", null)
{
    public string AdvertisingId { get; } = advertisingId;
}

/// <summary>Contains an attribution provider's data about which advertisement led to the installation.</summary>
public class TrackingProviderConversionEvent(string implementationId, IReadOnlyDictionary<string, object?> payload)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderConversion", null)
{
    public IReadOnlyDictionary<string, object?> Payload { get; } = payload;
}

/// <summary>Contains an attribution provider's data about the link that opened the game.</summary>
public class TrackingProviderAppOpenAttributionEvent(string implementationId, IReadOnlyDictionary<string, object?> payload)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderAppOpenAttribution", null)
{
    public IReadOnlyDictionary<string, object?> Payload { get; } = payload;
}
