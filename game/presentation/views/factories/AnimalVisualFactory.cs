using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The pictures of a pen; <paramref name="previewSprites"/> begins with level 1.</summary>
public sealed record PenVisualData(string id, Sprite penBase, Sprite penFront, Sprite[] previewSprites) : IVisualData;

/// <summary>What animal pens look like.</summary>
public sealed class AnimalVisualFactory : VisualFactory<AnimalVisualFactory>
{
    public PenVisualData[] penVisuals { get; } = [.. PictureShelf.Ids("animals/", "-pen", first: "cow").Select(Read)];

    public PenVisualData GetFence(string id) => penVisuals.Of(id);

    /// <summary>The pen with its animals in one picture.</summary>
    public Sprite GetPreviewSprite(string id, int level) =>
        penVisuals.Find(id) is { } visual ? visual.previewSprites[level - 1] : penVisuals[0].previewSprites[0];

    private static PenVisualData Read(string id)
    {
        var path = $"animals/{id}-pen";
        return new(id, Ui.GetSprite(path), Ui.GetSprite($"{path}-front"), PictureShelf.Levels(path));
    }
}
