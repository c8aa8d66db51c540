using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The pictures of buildings.</summary>
public class BuildingVisualFactory
{
    public static BuildingVisualFactory Instance { get; } = new();

    public Sprite? GetBuildingSprite(string id, int level) => Resources.Sprite($"buildings/{id}-{level}");
}
