using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A version of the product catalogue, which lists the products that players buy directly from the studio.</summary>
public sealed record CatalogData(long Version, CatalogProduct[]? Products)
{
    public static CatalogData FromCatalog(VIAPCatalog catalog) => new(catalog.Version, CatalogProduct.FromProductDataList(catalog.Products));
}
