using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The pictures of animal pens.</summary>
public class AnimalVisualFactory
{
    public static AnimalVisualFactory Instance { get; } = new();

    public Sprite? GetPreviewSprite(string id, int level) => Resources.Sprite($"animals/{id}");
}
