using Vrelworks.Framework.Core.Services.Base;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>
/// Sends the events of the game and the framework to all analytics adapters, in the order in which the adapters were added.
/// </summary>
public interface IAnalyticsService : IService
{
    /// <summary>Raised when an adapter publishes an event to the other adapters. Can be raised on any thread.</summary>
    event Action<AnalyticsImplementationEvent>? ImplementationEventDelegate;

    event Action? OnSessionEnding;

    event Action? OnSessionEnded;

    event Action? OnSessionCreated;

    Environment Environment { get; }

    bool IsReady();

    /// <summary>
    /// Creates a revenue event in an adapter's format, for a server to send on behalf of the game. The game itself does not send it.
    /// </summary>
    object? CreateServerRevenueEvent(string? implementationId, int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null);

    /// <summary>Tracks a purchase and its price.</summary>
    /// <param name="amount">The price in cents.</param>
    /// <param name="parameters">Additional details of the purchase.</param>
    /// <param name="mapping">The contents of the purchased product.</param>
    void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null);

    void TrackEvent(string name, IDictionary<string, string?>? payload = null);

    void PublishEvent(AnalyticsImplementationEvent ev);

    /// <summary>Deletes all analytics data on this device.</summary>
    void DestroyAnalyticsData();

    /// <summary>Returns an attribution provider's latest data about which advertisement led to the installation, or null.</summary>
    IReadOnlyDictionary<string, object?>? GetTrackingProviderConversionPayload(string implementationId);

    /// <summary>Returns an attribution provider's latest data about the link that opened the game, or null.</summary>
    IReadOnlyDictionary<string, object?>? GetTrackingProviderAppOpenAttributionPayload(string implementationId);

    IAnalyticsAdapter? GetImplementationById(string id);
}
