using System.Globalization;
using Nexo;

namespace Outside.Shop;

/// <summary>The products of the simulated shop.</summary>
internal sealed record ShopCatalogue(string Currency, string PriceFormat, IReadOnlyDictionary<string, ShopCatalogue.Entry> Products)
{
    public static ShopCatalogue Read(string text) =>
        RecordJson.Read<ShopCatalogue>(text) ?? throw new InvalidDataException("The catalogue of the simulated shop is empty.");

    /// <summary>Returns the name, price and description of a requested product, or null if the shop does not sell it.</summary>
    public ShopProduct? Find(ShopProductDefinition definition) =>
        !Products.TryGetValue(definition.Id, out var entry) ? null : new ShopProduct(
            definition.Id,
            definition.StoreIds.GetValueOrDefault(SimulatedShop.Store, definition.Id),
            definition.Kind,
            string.Format(CultureInfo.InvariantCulture, PriceFormat, entry.Price),
            entry.Title,
            entry.Description,
            Currency,
            entry.Price);

    /// <param name="Picture">The name of the image in the purchase panel.</param>
    public sealed record Entry(string Title, string Description, decimal Price, string Picture);
}
