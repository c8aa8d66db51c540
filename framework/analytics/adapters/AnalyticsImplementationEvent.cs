namespace Vrelworks.Framework.Services.Analytics;

/// <summary>What one adapter knows and others may need.</summary>
/// <param name="implementationId">The adapter that tells it.</param>
/// <param name="type">Its kind.</param>
/// <param name="data">More, for kinds without fields of their own.</param>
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

/// <summary>Asks the other adapters to track an event.</summary>
public class TrackEventRequest(string implementationId, string eventName, IDictionary<string, string?>? parameters, bool onlyOnce)
    : AnalyticsImplementationEvent(implementationId, "TrackEvent", null)
{
    public string EventName { get; } = eventName;

    public IDictionary<string, string?>? Parameters { get; } = parameters;

    /// <summary>Whether one installation sends it a single time.</summary>
    public bool OnlyOnce { get; } = onlyOnce;
}

/// <summary>The id under which an attribution provider knows the device.</summary>
public class TrackingProviderAttributionEvent(string implementationId, string advertisingId)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderAttribution", null)
{
    public string AdvertisingId { get; } = advertisingId;
}

/// <summary>Where the installation comes from.</summary>
public class TrackingProviderConversionEvent(string implementationId, IReadOnlyDictionary<string, object?> payload)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderConversion", null)
{
    public IReadOnlyDictionary<string, object?> Payload { get; } = payload;
}

/// <summary>Which link opened the game.</summary>
public class TrackingProviderAppOpenAttributionEvent(string implementationId, IReadOnlyDictionary<string, object?> payload)
    : AnalyticsImplementationEvent(implementationId, "TrackingProviderAppOpenAttribution", null)
{
    public IReadOnlyDictionary<string, object?> Payload { get; } = payload;
}
