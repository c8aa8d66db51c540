using Nexo;

namespace Vrelworks.Orchado;

/// <param name="particleMaterial">What a harvest throws into the air.</param>
public sealed record ProductVisualData(string id, Sprite fruit, Sprite particleMaterial) : IVisualData;

/// <summary>What products look like, from the fields and from animals and buildings.</summary>
public sealed class ProductVisualFactory : VisualFactory<ProductVisualFactory>
{
    public ProductVisualData[] productVisuals { get; } = [.. Read("fruits/", "tomato"), .. Read("products/", "milk")];

    public Sprite GetProductImage(string id) => productVisuals.Of(id).fruit;

    public Sprite GetCropHarvesMaterial(string id) => productVisuals.Of(id).particleMaterial;

    private static IEnumerable<ProductVisualData> Read(string folder, string first) => PictureShelf.Ids(folder, "", first).Select(
        id => new ProductVisualData(id, Ui.GetSprite(folder + id), Ui.GetSprite($"particles/{id}")));
}
