namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Sends events to one analytics system.</summary>
public interface IAnalyticsAdapter
{
    event Action? OnSessionEnding;

    event Action? OnSessionEnded;

    event Action? OnSessionCreated;

    void SetService(IAnalyticsService? service);

    IAnalyticsService? GetService();

    object? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping);

    void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping);

    void TrackEvent(string eventName, IDictionary<string, string?>? eventData);

    /// <summary>Adds a parameter to all future events. The function is called for each event and returns the parameter's value.</summary>
    void AddConfigFromContext(string key, Func<string?> data);

    void RemoveConfigFromContext(string key);

    void Start();

    void Awake();

    void Destroy();

    bool IsReady();

    string GetImplementationId();

    void DestroyAnalyticsData();

    /// <summary>
    /// Returns whether the adapter always complies with the platform's tracking rules, so that it may run without the player's permission.
    /// </summary>
    bool IsFullyiOS14Compliant();

    void Enable(bool isEnabled);

    /// <summary>Called when all analytics adapters have started.</summary>
    void OnServiceReady();
}
