using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// The products of the studio's stores. Developers can add and change products with records named "products/CODE".
/// </summary>
internal sealed class Catalogue(BackendState state)
{
    private readonly Lazy<ProductList> _defaults =
        new(() => JsonSerializer.Deserialize<ProductList>(state.Products, SerializerOptions.CamelCase)!);
    private readonly Records<JsonObject> _products = state.Records<JsonObject>("products");

    public long Version => _defaults.Value.Version;

    /// <summary>Returns the products that a store sells, or all products if <paramref name="store"/> is null or empty.</summary>
    public List<JsonObject> GetProducts(string? store)
    {
        var changedProducts = _products.All();
        var changedCodes = changedProducts.Select(GetCode).ToHashSet();
        var unchangedProducts = _defaults.Value.Products.Where(product => !changedCodes.Contains(GetCode(product)));
        var products = unchangedProducts.Concat(changedProducts).ToList();
        if (!string.IsNullOrEmpty(store))
        {
            products.RemoveAll(product => product["stores"] is not JsonArray stores || stores.All(name => (string?)name != store));
        }

        return products;
    }

    private static string? GetCode(JsonObject product) => (string?)product["productCode"];

    private sealed record ProductList(long Version, JsonObject[] Products);
}
