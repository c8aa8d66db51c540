using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The sprites of an animal pen. The first element of <paramref name="previewSprites"/> is for level 1.</summary>
public sealed record PenVisualData(string id, Sprite penBase, Sprite penFront, Sprite[] previewSprites) : IVisualData;

/// <summary>Provides the sprites of animal pens.</summary>
public sealed class AnimalVisualFactory : VisualFactory<AnimalVisualFactory>
{
    public PenVisualData[] penVisuals { get; } = [.. SpriteCatalog.FindIds("animals/", "-pen", first: "cow").Select(LoadVisual)];

    public PenVisualData GetFence(string id) => penVisuals.GetOrFirst(id);

    /// <summary>Returns a single sprite of the pen with its animals.</summary>
    public Sprite GetPreviewSprite(string id, int level) =>
        penVisuals.Find(id) is { } visual ? visual.previewSprites[level - 1] : penVisuals[0].previewSprites[0];

    private static PenVisualData LoadVisual(string id)
    {
        var path = $"animals/{id}-pen";
        return new(id, Ui.GetSprite(path), Ui.GetSprite($"{path}-front"), SpriteCatalog.GetLevelSprites(path));
    }
}
