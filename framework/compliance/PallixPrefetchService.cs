using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Fetches the experiment-backed settings ahead of the services that need them.</summary>
public interface IPallixPrefetchService : IService;

/// <summary>Without a server to ask, every reader keeps its own defaults.</summary>
public class PallixPrefetchService : AbstractService, IPallixPrefetchService
{
    [ServiceDependency(typeof(IQdkService))]
    private readonly IQdkService? _qdkService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    public void Awake() => logger.Debug("Prefetch with {0} and {1}", _qdkService, _persistencyService);

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
