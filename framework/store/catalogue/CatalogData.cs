using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A catalogue with what is sold directly.</summary>
public sealed record CatalogData(long Version, CatalogProduct[]? Products)
{
    public static CatalogData FromCatalog(VIAPCatalog catalog) => new(catalog.Version, CatalogProduct.FromProductDataList(catalog.Products));
}
