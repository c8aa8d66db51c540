using Quenza.Core.Util;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Provides the catalogue of products that players buy directly from the studio.</summary>
public interface ICatalogService : IService
{
    /// <summary>Requests the catalogue from the studio's server.</summary>
    Task<Result<CatalogData, URApiError>> GetCatalog(bool useMemoryCache, StoreType? storeTypeFilter = null);

    /// <summary>
    /// Returns the newest catalogue on this device, or null if there is none. If the studio has a newer one, it is downloaded for the next
    /// start.
    /// </summary>
    /// <param name="resourceProvider">Returns the text of the resource with the given name.</param>
    CatalogData? GetLocalCatalogAndSyncCacheIfNecessary(Func<string, string?> resourceProvider);
}
