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
    private const string DirectSale = "DIRECT_PAY_ANDROID";
    private const string WebStore = "QUENZA_STORE";

    public CatalogueTests()
    {
        AddProduct("barn", store: DirectSale, idStore: DirectSale);
        AddProduct("mill", store: WebStore, idStore: WebStore);

        // This product cannot be sold directly, because it has no ID for direct sales.
        AddProduct("shed", store: DirectSale, idStore: WebStore);
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
    }

    private static ICatalogService CatalogueService => ServiceUtils.LoadDependency<ICatalogService, CatalogService>();

    /// <summary>The tags of the products are trimmed, and empty tags are removed.</summary>
    [Fact]
    public void OnlyDirectlySoldProductsAreIncluded()
    {
        var catalogue = WaitFor(CatalogueService.GetCatalog(useMemoryCache: false)).SuccessValue;
        var barn = Assert.Single(catalogue.Products!);
        Assert.Equal("barn", barn.ProductCode);
        Assert.Equal("id of barn", barn.StoreProductId);
        Assert.Equal(StoreProductType.NonConsumable, barn.StoreType.ToStoreProductType());
        Assert.Equal(["new", "red"], barn.Tags!);
    }

    [Fact]
    public void AFailedRequestReturnsTheStatusOfTheServer()
    {
        AddFault(FaultKind.Refusing, "/iap");
        Assert.Equal(DefaultFaultStatus, WaitFor(CatalogueService.GetCatalog(useMemoryCache: false)).ErrorValue.StatusCode);
    }

    /// <summary>
    /// The downloaded catalogue has version 1. It is cached for later starts, until the game itself contains a newer catalogue. The
    /// packaged version is null if the game contains none.
    /// </summary>
    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(1, 1, false)]
    [InlineData(null, 1, true)]
    public void TheNewestCatalogueIsUsed(int? packagedVersion, int expectedVersionAtNextStart, bool isDownloadedVersionCached)
    {
        Assert.Equal(packagedVersion, (int?)LoadCatalogue(packagedVersion)?.Version);
        Assert.Equal(expectedVersionAtNextStart, LoadCatalogue(packagedVersion)!.Version);
        Assert.Equal(isDownloadedVersionCached, HasCachedCatalogue());

        const int newerVersion = 3;
        Assert.Equal(newerVersion, LoadCatalogue(newerVersion)!.Version);
        Assert.False(HasCachedCatalogue());
    }

    /// <summary>If a missing entry caused an error, a cached catalogue would fail at each start and never be replaced.</summary>
    [Fact]
    public void MissingEntriesAreSkipped()
    {
        const string packagedCatalogue = """
            {
              "version": 9,
              "products": [
                null,
                {
                  "productCode": "barn",
                  "stores": ["DIRECT_PAY_ANDROID"],
                  "storeProductIds": { "DIRECT_PAY_ANDROID": "b" },
                  "tags": [null, "new"]
                }
              ]
            }
            """;
        var catalogue = CatalogueService.GetLocalCatalogAndSyncCacheIfNecessary(static _ => packagedCatalogue)!;
        var barn = Assert.Single(catalogue.Products!);
        Assert.Equal(["new"], barn.Tags!);
    }

    /// <summary>Returns the catalogue that the game uses, and downloads the catalogue of the backend for the next call.</summary>
    /// <param name="packagedVersion">The version of the catalogue that the game contains, or null if it contains none.</param>
    private CatalogData? LoadCatalogue(int? packagedVersion)
    {
        var packagedCatalogue = packagedVersion == null ? "" : $$"""{ "version": {{packagedVersion}}, "products": [] }""";
        var catalogue = CatalogueService.GetLocalCatalogAndSyncCacheIfNecessary(_ => packagedCatalogue);

        // The download runs in the background. It has been cached by the time another request is completed.
        WaitFor(static () => WebJournal.Read().All(static request => request.StatusCode > 0));
        WaitFor(CatalogueService.GetCatalog(useMemoryCache: false));
        return catalogue;
    }

    private bool HasCachedCatalogue() => File.Exists(Path.Combine(Host.DataFolder, "StandaloneCatalogProduction.bin"));

    /// <param name="code">The studio's name of the product.</param>
    /// <param name="store">The store that sells the product.</param>
    /// <param name="idStore">The store in which the product has an ID.</param>
    private void AddProduct(string code, string store, string idStore) => Backend.Records<object>("products").Set(code, new
    {
        productCode = code,
        productType = "Durable",
        stores = new[] { store },
        storeProductIds = new Dictionary<string, string> { [idStore] = $"id of {code}" },
        tags = new[] { " new", "", "red " },
    });
}
