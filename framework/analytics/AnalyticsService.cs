using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Takes the named events that an analytics system is told of.</summary>
public interface IAnalyticsAdapter
{
    void TrackEvent(string name, IDictionary<string, string?>? payload);
}

public interface IAnalyticsService : IService
{
    /// <summary>Hands an event to every adapter, in their order.</summary>
    void TrackEvent(string name, IDictionary<string, string?>? payload = null);

    /// <summary>Deletes what is kept of events on this device.</summary>
    void DestroyAnalyticsData();
}

public class AnalyticsService : AbstractService, IAnalyticsService
{
    private List<IAnalyticsAdapter>? _adapters;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IKRVNCoreComplianceService))]
    private readonly IKRVNCoreComplianceService? _coreComplianceService = null;

    /// <param name="implementations">The studio's event SDK alone when left out.</param>
    public AnalyticsService(List<IAnalyticsAdapter>? implementations)
    {
        _adapters = implementations;
        logger.Info("Initializing AnalyticsService...");
    }

    public void Awake()
    {
        logger.Debug("Events over {0}, {1} and {2}", _persistencyService, _userService, _coreComplianceService);
        _adapters ??= [new VrelAnalyticsAdapter()];
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void TrackEvent(string name, IDictionary<string, string?>? payload = null)
    {
        foreach (var adapter in _adapters ?? [])
        {
            adapter.TrackEvent(name, payload);
        }
    }

    public void DestroyAnalyticsData()
    {
    }
}
