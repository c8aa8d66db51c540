using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tile of one unit; the board stretches it to its own size.</summary>
internal static class TileTemplate
{
    /// <summary>The pictures are made for tiles of two units.</summary>
    private const float PictureScale = 0.5f;

    public static SceneObject Build()
    {
        var tile = new TileViewController();
        return WorldObject.Empty("Tile").Touchable(1, 1).With(tile).Children(
            WorldObject.Empty("middle").Scaled(PictureScale).Children(
                WorldObject.Sprite("world/tile").Named("ground").Order(1).Out(out tile.visual),
                WorldObject.Empty("price").Hidden().Out(out tile.tilePriceInfo).Children(
                    Price().Out(out tile.tilePriceInfoPriceText)),
                WorldObject.Empty("offer").Hidden().Out(out tile.tapToBuyInfo).Children(
                    WorldObject.Text("Buy", FarmLooks.Offer).At(0, 0.36f).Order(4),
                    Price().At(0, -0.3f).Out(out tile.tapToBuyInfoPriceText)),
                Wild().Out(out tile.wilderness)));
    }

    private static WorldObjectBuilder Wild()
    {
        var wild = new Wilderness();
        return WorldObject.Empty("wilderness").With(wild).Hidden().Children(WorldObject.Sprite("world/tuft").Out(out wild.picture));
    }

    private static WorldObjectBuilder Price() => WorldObject.Text("", FarmLooks.Price).Order(4).Children(
        WorldObject.Sprite("ui/coin").Scaled(0.55f).Order(4));
}
