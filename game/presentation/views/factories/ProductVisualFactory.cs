using Nexo;

namespace Vrelworks.Orchado;

/// <param name="particleMaterial">The sprite of the particles that appear at a harvest.</param>
public sealed record ProductVisualData(string id, Sprite fruit, Sprite particleMaterial) : IVisualData;

/// <summary>Provides the sprites of products from crops, animals and buildings.</summary>
public sealed class ProductVisualFactory : VisualFactory<ProductVisualFactory>
{
    public ProductVisualData[] productVisuals { get; } = [.. LoadVisuals("fruits/", "tomato"), .. LoadVisuals("products/", "milk")];

    public Sprite GetProductImage(string id) => productVisuals.GetOrFirst(id).fruit;

    public Sprite GetCropHarvesMaterial(string id) => productVisuals.GetOrFirst(id).particleMaterial;

    private static IEnumerable<ProductVisualData> LoadVisuals(string folder, string first) => SpriteCatalog.FindIds(folder, "", first).Select(
        id => new ProductVisualData(id, Ui.GetSprite(folder + id), Ui.GetSprite($"particles/{id}")));
}
