using Quenza.Core.Util;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>What the store sells in which players pay the studio itself.</summary>
public interface ICatalogService : IService
{
    /// <summary>Asks the studio.</summary>
    Task<Result<CatalogData, URApiError>> GetCatalog(bool useMemoryCache, StoreType? storeTypeFilter = null);

    /// <summary>The newest catalogue that this device has; none when it has none. A newer one of the studio is there at the next start.</summary>
    /// <param name="resourceProvider">Gives the text of a resource by its name.</param>
    CatalogData? GetLocalCatalogAndSyncCacheIfNecessary(Func<string, string?> resourceProvider);
}
