namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Turns milestones of the game into signals for one attribution system.</summary>
public interface IAttributionProvider
{
    /// <summary>For signals that were sent; no provider raises it so far.</summary>
    event Action<KRVNAppAttributionProviderData>? OnAttributionProviderSignalSent;

    void Awake();

    void Start();

    void Destroy();

    string GetProviderId();

    /// <summary>Gives a milestone its value. The first one stays.</summary>
    void RegisterAttributionProviderEvent(string? eventKey, object? eventValue);

    /// <summary>Whether a signal was sent.</summary>
    bool SendAttributionProviderEvent(string? eventKey, IDictionary<string, object>? parameters);

    void SendRevenueEvent(int amount, string isoCurrencyCode, IDictionary<string, object>? parameters);
}

/// <summary>The attribution system of one platform's own ad network.</summary>
public interface IAppleSKANAttributionProvider : IAttributionProvider;
