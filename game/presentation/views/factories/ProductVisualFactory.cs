using Nexo;

namespace Vrelworks.Orchado;

/// <param name="particleMaterial">The sprite of the particles that appear at a harvest.</param>
public sealed record ProductVisualData(string id, Sprite fruit, Sprite particleMaterial) : IVisualData;

/// <summary>Provides the sprites of products from crops, animals and buildings.</summary>
public sealed class ProductVisualFactory : VisualFactory<ProductVisualFactory>
{
    public ProductVisualData[] productVisuals { get; } = [.. Read("fruits/", "tomato"), .. Read("products/", "milk")];

    public Sprite GetProductImage(string id) => productVisuals.Of(id).fruit;

    public Sprite GetCropHarvesMaterial(string id) => productVisuals.Of(id).particleMaterial;

    private static IEnumerable<ProductVisualData> Read(string folder, string first) => PictureShelf.Ids(folder, "", first).Select(
        id => new ProductVisualData(id, Ui.GetSprite(folder + id), Ui.GetSprite($"particles/{id}")));
}
