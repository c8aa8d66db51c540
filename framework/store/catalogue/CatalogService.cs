using Quenza.Core.Util;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

public class CatalogService : AbstractService, ICatalogService
{
    private readonly CatalogServiceInternal _internal = new();

    [ServiceDependency(typeof(IQH4ProxyService))]
    private readonly IQH4ProxyService? _proxyService = null;

    public void Awake() => _internal.ProxyService = _proxyService;

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public Task<Result<CatalogData, URApiError>> GetCatalog(bool useMemoryCache, StoreType? storeTypeFilter = null) =>
        _internal.GetCatalog(useMemoryCache, storeTypeFilter);

    public CatalogData? GetLocalCatalogAndSyncCacheIfNecessary(Func<string, string?> resourceProvider) =>
        _internal.GetLocalCatalogAndSyncCacheIfNecessary(resourceProvider);
}
