namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reports game events to one attribution system.</summary>
public interface IAttributionProvider
{
    /// <summary>
    /// Intended to be raised after a game event has been reported to the attribution system. No provider raises this event yet.
    /// </summary>
    event Action<KRVNAppAttributionProviderData>? OnAttributionProviderSignalSent;

    void Awake();

    void Start();

    void Destroy();

    string GetProviderId();

    /// <summary>Sets the value that is reported for an event. Does nothing if the event already has a value.</summary>
    void RegisterAttributionProviderEvent(string? eventKey, object? eventValue);

    /// <summary>Reports a game event to the attribution system. Returns whether the event was sent.</summary>
    bool SendAttributionProviderEvent(string? eventKey, IDictionary<string, object>? parameters);

    void SendRevenueEvent(int amount, string isoCurrencyCode, IDictionary<string, object>? parameters);
}

/// <summary>Reports game events to SKAdNetwork, Apple's service for ad attribution.</summary>
public interface IAppleSKANAttributionProvider : IAttributionProvider;
