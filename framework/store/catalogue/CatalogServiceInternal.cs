using Quenza.Core.Util;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Loads the product catalogue from the program's resources, from an earlier run's cache or from the studio's server.</summary>
internal sealed class CatalogServiceInternal : URApiInternalAbstract
{
    private const string ResourceName = "StandaloneCatalogProduction";

    public IQH4ProxyService? ProxyService { get; set; }

    public async Task<Result<CatalogData, URApiError>> GetCatalog(bool useMemoryCache, StoreType? storeTypeFilter)
    {
        var (catalog, error) = await GetUnprocessedCatalog(useMemoryCache, storeTypeFilter);
        return catalog == null
            ? Result<CatalogData, URApiError>.Error(error)
            : Result<CatalogData, URApiError>.Success(CatalogData.FromCatalog(catalog));
    }

    public CatalogData? GetLocalCatalogAndSyncCacheIfNecessary(Func<string, string?> resourceProvider)
    {
        var cacheFile = new EncryptedFile(ResourceName + ".bin");
        var packagedCatalog = Parse(resourceProvider(ResourceName));
        var newestCatalog = ChooseNewest(packagedCatalog, ReadCache(cacheFile), cacheFile);
        logger.Debug("Catalog version = {0}", newestCatalog?.Version);
        SyncCacheIfNecessary(newestCatalog?.Version, cacheFile).ContinueOnMainThread(logger);
        return newestCatalog;
    }

    private static CatalogData? Parse(string? json)
    {
        var catalog = new VIAPCatalog();
        var isValid = !string.IsNullOrEmpty(json) && catalog.PopulateFromJson(json);
        return isValid ? CatalogData.FromCatalog(catalog) : null;
    }

    private CatalogData? ReadCache(EncryptedFile cacheFile)
    {
        if (!cacheFile.IsExists())
        {
            return null;
        }

        var json = cacheFile.ReadAllText();
        logger.Debug("Cached Content: " + json);
        return Parse(json);
    }

    /// <summary>
    /// Returns the newer catalogue. Deletes the cached catalogue if it is not newer than the one in the game's resources.
    /// </summary>
    private CatalogData? ChooseNewest(CatalogData? packagedCatalog, CatalogData? cachedCatalog, EncryptedFile cacheFile)
    {
        if (packagedCatalog == null)
        {
            logger.Error("Cannot load local catalog from resources.");
        }

        if (cachedCatalog == null)
        {
            return packagedCatalog;
        }

        if (packagedCatalog?.Version >= cachedCatalog.Version)
        {
            logger.Debug(
                "Local Resource Catalog ({0}) is newer than the cached catalog ({1}). Deleting local cache.",
                packagedCatalog.Version,
                cachedCatalog.Version);
            cacheFile.Delete();
            return packagedCatalog;
        }

        logger.Debug(
            "Local Resource Catalog ({0}) is older than the cached catalog ({1}). Using local cache...",
            packagedCatalog?.Version,
            cachedCatalog.Version);
        return cachedCatalog;
    }

    private async Task SyncCacheIfNecessary(long? localVersion, EncryptedFile cacheFile)
    {
        try
        {
            await UpdateCache(localVersion, cacheFile);
        }
        catch (Exception e)
        {
            logger.Error("An exception occurred while loading remote catalog: " + e.Message, e);
        }
    }

    /// <summary>Stores the server's catalogue in the cache if it is newer than the local one.</summary>
    private async Task UpdateCache(long? localVersion, EncryptedFile cacheFile)
    {
        var (catalog, error) = await GetUnprocessedCatalog(useMemoryCache: false, StoreType.DirectPayAndroid);
        if (catalog == null)
        {
            logger.Error("Remote catalog api has failed: {0}", error);
            return;
        }

        if (localVersion >= catalog.Version)
        {
            logger.Debug("Remote catalog version ({0}) is lower or equal than local one ({1}). Skipping cache.", catalog.Version, localVersion);
            return;
        }

        logger.Debug("Remote catalog version ({0}) is higher than local one ({1}). Creating cache...", catalog.Version, localVersion);
        cacheFile.WriteAllText(catalog.ToJson());
        logger.Debug("Cache has been synchronized.");
    }

    /// <summary>Returns the catalogue, or null and the error if the request fails.</summary>
    private async Task<(VIAPCatalog? Catalog, URApiError Error)> GetUnprocessedCatalog(bool useMemoryCache, StoreType? storeTypeFilter)
    {
        try
        {
            var catalog = await ProxyService!.GetIAPCatalogAsync(storeTypeFilter?.ToStoreString(), useMemoryCache);

            // The error is used only if the server has responded without a catalogue.
            return (catalog, new URApiError(HttpError.Unknown, "Unknown Error", null));
        }
        catch (URApiException e)
        {
            return (null, e.ApiError ?? new URApiError(HttpError.Unknown, e.Message, null));
        }
        catch (Exception e)
        {
            logger.Error("Unexpected exception occurred while requesting API.", e);
            return (null, new URApiError(HttpError.Unknown, e.Message, null));
        }
    }
}
