/*
 * Stands in for an analytics adapter without needing settings or an SDK: calls end in a debug log
 * entry. It becomes ready as soon as Start runs, and callers get no session events and no revenue
 * event object from it.
 */
namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Logs analytics calls instead of sending events.</summary>
public class MockAnalyticsAdapter : AbstractAnalyticsAdapter
{
    /// <summary>
    /// The empty accessors satisfy the abstract event without storing handlers, so subscribers are
    /// accepted but not called. The other two session events work the same way.
    /// </summary>
    public override event Action? OnSessionEnding
    {
        add { }
        remove { }
    }

    public override event Action? OnSessionEnded
    {
        add { }
        remove { }
    }

    public override event Action? OnSessionCreated
    {
        add { }
        remove { }
    }

    public override void Start()
    {
        // Nothing has to be validated first, so IsReady returns true from here on, even after
        // Destroy.
        _isReady = true;
        _logger.Debug("Mock Analytics starting");
    }

    public override void Destroy() => _logger.Debug("Mock Analytics destroying");

    public override void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping) =>
        _logger.Debug("Tracking Revenue: " + amount);

    public override void TrackEvent(string eventName, IDictionary<string, string?>? eventData) => _logger.Debug("Tracking Event: " + eventName);

    public override object? CreateServerRevenueEvent(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping)
    {
        _logger.Debug("Creating Server Revenue Event: " + amount);
        // Callers must handle null here, as the base signature allows.
        return null;
    }

    public override void AddConfigFromContext(string key, Func<string?> data) => _logger.Debug("Adding config from context: " + key);

    public override void RemoveConfigFromContext(string key) => _logger.Debug("Removing config from context: " + key);

    public override void DestroyAnalyticsData() => _logger.Debug("Destroy Analytics Data called...");

    public override void Enable(bool isEnabled) => _logger.Debug("Enable called with parameter: " + isEnabled);

    public override string GetImplementationId() => "Mock";
}
