using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The pictures of crops.</summary>
public class CropVisualFactory
{
    public static CropVisualFactory Instance { get; } = new();

    public Sprite? GetCropImage(string id, int level, bool hasSeedBoost) => Resources.Sprite($"crops/{id}-{level}");
}
