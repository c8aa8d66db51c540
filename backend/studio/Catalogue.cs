using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// The products of the studio's stores. Developers can add and change products with records named "products/CODE".
/// </summary>
internal sealed class Catalogue(BackendState world)
{
    private readonly Lazy<Shelf> _shelf = new(() => JsonSerializer.Deserialize<Shelf>(world.Products, JsonForms.CamelCase)!);
    private readonly Records<JsonObject> _products = world.Records<JsonObject>("products");

    public long Version => _shelf.Value.Version;

    /// <summary>Returns the products that a store sells, or all products if it is null or empty.</summary>
    public List<JsonObject> In(string? store)
    {
        var changed = _products.All();
        var unchanged = _shelf.Value.Products.Where(product => !changed.Exists(other => CodeOf(other) == CodeOf(product)));
        var products = unchanged.Concat(changed).ToList();
        if (!string.IsNullOrEmpty(store))
        {
            products.RemoveAll(product => product["stores"] is not JsonArray stores || stores.All(name => (string?)name != store));
        }

        return products;
    }

    private static string? CodeOf(JsonObject product) => (string?)product["productCode"];

    private sealed record Shelf(long Version, JsonObject[] Products);
}
