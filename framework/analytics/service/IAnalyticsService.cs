using Vrelworks.Framework.Core.Services.Base;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Through this the game and the framework report what happens. Each adapter gets everything, in their order.</summary>
public interface IAnalyticsService : IService
{
    /// <summary>What one adapter tells the others. Any thread.</summary>
    event Action<AnalyticsImplementationEvent>? ImplementationEventDelegate;

    event Action? OnSessionEnding;

    event Action? OnSessionEnded;

    event Action? OnSessionCreated;

    Environment Environment { get; }

    bool IsReady();

    /// <summary>Has one adapter make the event that a server reports for us. Nothing is sent.</summary>
    object? CreateServerRevenueEvent(string? implementationId, int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null);

    /// <param name="amount">Cents.</param>
    /// <param name="parameters">More about the purchase.</param>
    /// <param name="mapping">What was bought.</param>
    void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null);

    void TrackEvent(string name, IDictionary<string, string?>? payload = null);

    void PublishEvent(AnalyticsImplementationEvent ev);

    /// <summary>Deletes what is kept of events on this device.</summary>
    void DestroyAnalyticsData();

    /// <summary>What an attribution provider last told of the installation.</summary>
    IReadOnlyDictionary<string, object?>? GetTrackingProviderConversionPayload(string implementationId);

    /// <summary>What an attribution provider last told of the link that opened the game.</summary>
    IReadOnlyDictionary<string, object?>? GetTrackingProviderAppOpenAttributionPayload(string implementationId);

    IAnalyticsAdapter? GetImplementationById(string id);
}
