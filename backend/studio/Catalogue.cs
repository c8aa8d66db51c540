using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// What the studio's shops sell: the products that the world was given, and those that developers have added or changed as "products/CODE".
/// </summary>
internal sealed class Catalogue(BackendState world)
{
    private readonly Lazy<Shelf> _shelf = new(() => JsonSerializer.Deserialize<Shelf>(world.Products, JsonForms.CamelCase)!);
    private readonly Records<JsonObject> _products = world.Records<JsonObject>("products");

    public long Version => _shelf.Value.Version;

    /// <summary>All products, or those that one store sells.</summary>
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
