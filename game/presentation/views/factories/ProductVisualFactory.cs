using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The pictures of products.</summary>
public class ProductVisualFactory
{
    public static ProductVisualFactory Instance { get; } = new();

    public Sprite? GetProductImage(string id) => Resources.Sprite($"fruits/{id}");

    /// <summary>What a harvest effect throws.</summary>
    public Sprite? GetCropHarvesMaterial(string id) => GetProductImage(id);
}
