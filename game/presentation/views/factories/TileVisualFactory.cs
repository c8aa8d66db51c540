using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What tiles look like: bought ones in several pictures, so that the fields are not all alike.</summary>
public sealed class TileVisualFactory : VisualFactory<TileVisualFactory>
{
    public Sprite[] tileVisuals { get; } = [Ui.Picture("world/tile"), Ui.Picture("world/tile-2"), Ui.Picture("world/tile-3")];

    public Sprite lockedTileVisual { get; } = Ui.Picture("world/tile-locked");

    public Sprite tapToBuyVisual { get; } = Ui.Picture("world/tile-buy");

    public Sprite GetTileImage(int i) => tileVisuals[i];

    public int GetNumberOfTileImage() => tileVisuals.Length;

    public Sprite GetLockedTileVisual() => lockedTileVisual;

    public Sprite GetTapToBuyVisual() => tapToBuyVisual;
}
