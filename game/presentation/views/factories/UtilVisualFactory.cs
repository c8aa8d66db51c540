using Nexo;

namespace Vrelworks.Orchado;

public sealed record UtilVisualData(string id, Sprite sprite) : IVisualData;

/// <summary>Icons of boosts, tools and offers.</summary>
public sealed class UtilVisualFactory : VisualFactory<UtilVisualFactory>
{
    public UtilVisualData[] visuals { get; } =
    [
        new("collectX1", Ui.Picture("ui/harvester")),
        new("collectX2", Ui.Picture("ui/harvester")),
        new("collectX4", Ui.Picture("ui/harvester")),
    ];

    public Sprite GetSprite(string id) => visuals.Of(id).sprite;
}
