using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds a tile with a size of one unit. The board scales it to its own tile size.</summary>
internal static class TileTemplate
{
    /// <summary>
    /// The scale of the sprites. They are drawn for tiles with a size of two units, but this tile has a size of one unit.
    /// </summary>
    private const float SpriteScale = 0.5f;

    public static SceneObject Build()
    {
        var tile = new TileViewController();
        return WorldObject.Empty("Tile").Touchable(1, 1).With(tile).Children(
            WorldObject.Empty("middle").Scaled(SpriteScale).Children(
                WorldObject.Sprite("world/tile").Named("ground").Order(1).StoreIn(out tile.visual),
                WorldObject.Empty("price").Hidden().StoreIn(out tile.tilePriceInfo).Children(
                    BuildPrice().StoreIn(out tile.tilePriceInfoPriceText)),
                WorldObject.Empty("offer").Hidden().StoreIn(out tile.tapToBuyInfo).Children(
                    WorldObject.Text("Buy", FarmTextStyles.Offer).At(0, 0.36f).Order(4),
                    BuildPrice().At(0, -0.3f).StoreIn(out tile.tapToBuyInfoPriceText)),
                BuildWilderness().StoreIn(out tile.wilderness)));
    }

    private static WorldObjectBuilder BuildWilderness()
    {
        var wild = new Wilderness();
        return WorldObject.Empty("wilderness").With(wild).Hidden().Children(WorldObject.Sprite("world/tuft").StoreIn(out wild.renderer));
    }

    private static WorldObjectBuilder BuildPrice() => WorldObject.Text("", FarmTextStyles.Price).Order(4).Children(
        WorldObject.Sprite("ui/coin").Scaled(0.55f).Order(4));
}
