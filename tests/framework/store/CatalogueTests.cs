using Backend;
using Framework.Tests.Bridge;
using Nexo;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store;

/// <summary>Tests which catalogue of directly sold products is used. The catalogue of the embedded backend has version 1.</summary>
public sealed class CatalogueTests : BackendTest
{
    public CatalogueTests()
    {
        AddProduct("barn", "DIRECT_PAY_ANDROID", "DIRECT_PAY_ANDROID");
        AddProduct("mill", "QUENZA_STORE", "QUENZA_STORE");
        AddProduct("shed", "DIRECT_PAY_ANDROID", "QUENZA_STORE");
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
    }

    private static ICatalogService Catalogues => ServiceUtils.LoadDependency<ICatalogService, CatalogService>();

    [Fact]
    public void OnlyDirectlySoldProductsAreIncluded()
    {
        var barn = Assert.Single(WaitFor(Catalogues.GetCatalog(useMemoryCache: false)).SuccessValue.Products!);
        Assert.Equal("barn", barn.ProductCode);
        Assert.Equal("id of barn", barn.StoreProductId);
        Assert.Equal(StoreProductType.NonConsumable, barn.StoreType.ToStoreProductType());
        Assert.Equal(["new", "red"], barn.Tags!);

        AddFault(FaultKind.Refusing, "/iap");
        Assert.Equal(503, WaitFor(Catalogues.GetCatalog(useMemoryCache: false)).ErrorValue.StatusCode);
    }

    /// <summary>The studio's catalogue is cached for the next start, until the program itself contains a newer one.</summary>
    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(1, 1, false)]
    [InlineData(null, 1, true)]
    public void TheNewestCatalogueIsUsed(int? packagedVersion, int expected, bool isCached)
    {
        Assert.Equal(packagedVersion, (int?)LoadCatalogue(packagedVersion)?.Version);
        Assert.Equal(expected, LoadCatalogue(packagedVersion)!.Version);
        Assert.Equal(isCached, HasCache());
        Assert.Equal(3, LoadCatalogue(3)!.Version);
        Assert.False(HasCache());
    }

    /// <summary>If a missing entry caused an error, a cached catalogue would fail at each start and never be replaced.</summary>
    [Fact]
    public void MissingEntriesAreSkipped()
    {
        const string text = """
            {
              "version": 9,
              "products": [
                null,
                { "productCode": "barn", "stores": ["DIRECT_PAY_ANDROID"], "storeProductIds": { "DIRECT_PAY_ANDROID": "b" }, "tags": [null, "new"] }
              ]
            }
            """;
        var barn = Assert.Single(Catalogues.GetLocalCatalogAndSyncCacheIfNecessary(static _ => text)!.Products!);
        Assert.Equal(["new"], barn.Tags!);
    }

    private CatalogData? LoadCatalogue(int? packagedVersion)
    {
        var catalogue = Catalogues.GetLocalCatalogAndSyncCacheIfNecessary(
            _ => packagedVersion == null ? "" : $$"""{ "version": {{packagedVersion}}, "products": [] }""");

        // The catalogue is cached before the next request starts.
        WaitFor(static () => WebJournal.Read().All(static request => request.StatusCode > 0));
        WaitFor(Catalogues.GetCatalog(useMemoryCache: false));
        return catalogue;
    }

    private bool HasCache() => File.Exists(Path.Combine(Host.DataFolder, "StandaloneCatalogProduction.bin"));

    private void AddProduct(string code, string store, string idStore) => Backend.Records<object>("products").Set(code, new
    {
        productCode = code,
        productType = "Durable",
        stores = new[] { store },
        storeProductIds = new Dictionary<string, string> { [idStore] = $"id of {code}" },
        tags = new[] { " new", "", "red " },
    });
}
