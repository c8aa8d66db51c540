/*
 * Fills the analytics interface with empty methods and fixed answers, so that code which needs the
 * service can run without uploads. The tracking methods are virtual, and a subclass overrides
 * those it wants to observe. PublishEvent is the way for a test to reach the subscribers of
 * ImplementationEventDelegate.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;

namespace Framework.Tests.Analytics;

/// <summary>An analytics service that sends nothing. Tests override the methods whose calls they check.</summary>
internal class FakeAnalytics : AbstractService, IAnalyticsService
{
    public event Action<AnalyticsImplementationEvent>? ImplementationEventDelegate;

    /// <summary>
    /// The empty accessors accept a handler and drop it, so subscribing works but the handler is
    /// never called. The other two session events do the same.
    /// </summary>
    public event Action? OnSessionEnding
    {
        add { }
        remove { }
    }

    public event Action? OnSessionEnded
    {
        add { }
        remove { }
    }

    public event Action? OnSessionCreated
    {
        add { }
        remove { }
    }

    public Vrelworks.Framework.Core.Infra.Environment Environment => Vrelworks.Framework.Core.Infra.Environment.Production;

    public virtual void TrackEvent(string name, IDictionary<string, string?>? payload = null)
    {
    }

    public virtual void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null)
    {
    }

    /// <summary>
    /// Callers get null unless a subclass overrides this.
    /// </summary>
    public virtual object? CreateServerRevenueEvent(
        string? implementationId, int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null) => null;

    public virtual void DestroyAnalyticsData()
    {
    }

    /// <summary>
    /// C# lets only the declaring class raise an event, so tests and subclasses need this method.
    /// Without subscribers it does nothing.
    /// </summary>
    public void PublishEvent(AnalyticsImplementationEvent ev) => ImplementationEventDelegate?.Invoke(ev);

    public bool IsReady() => true;

    public IReadOnlyDictionary<string, object?>? GetTrackingProviderConversionPayload(string implementationId) => null;

    public IReadOnlyDictionary<string, object?>? GetTrackingProviderAppOpenAttributionPayload(string implementationId) => null;

    public IAnalyticsAdapter? GetImplementationById(string id) => null;

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
