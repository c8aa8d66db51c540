using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Provides tile sprites. Tiles that the player has bought have several sprites for variety.</summary>
public sealed class TileVisualFactory : VisualFactory<TileVisualFactory>
{
    public Sprite[] tileVisuals { get; } = [Ui.GetSprite("world/tile"), Ui.GetSprite("world/tile-2"), Ui.GetSprite("world/tile-3")];

    public Sprite lockedTileVisual { get; } = Ui.GetSprite("world/tile-locked");

    public Sprite tapToBuyVisual { get; } = Ui.GetSprite("world/tile-buy");

    public Sprite GetTileImage(int i) => tileVisuals[i];

    public int GetNumberOfTileImage() => tileVisuals.Length;

    public Sprite GetLockedTileVisual() => lockedTileVisual;

    public Sprite GetTapToBuyVisual() => tapToBuyVisual;
}
