using System.Globalization;
using Nexo;

namespace Outside.Shop;

/// <summary>What the practice shop knows of the things that it sells.</summary>
internal sealed record ShopCatalogue(string Currency, string PriceFormat, IReadOnlyDictionary<string, ShopCatalogue.Entry> Products)
{
    public static ShopCatalogue Read(string text) =>
        RecordJson.Read<ShopCatalogue>(text) ?? throw new InvalidDataException("The catalogue of the practice shop is empty.");

    /// <summary>None when the shop does not have it.</summary>
    public ShopProduct? Find(ShopArticle article) => !Products.TryGetValue(article.Id, out var entry) ? null : new ShopProduct(
        article.Id,
        article.StoreIds.GetValueOrDefault(SimulatedShop.Store, article.Id),
        article.Kind,
        string.Format(CultureInfo.InvariantCulture, PriceFormat, entry.Price),
        entry.Title,
        entry.Description,
        Currency,
        entry.Price);

    /// <param name="Picture">Shows it in the buy panel.</param>
    public sealed record Entry(string Title, string Description, decimal Price, string Picture);
}
