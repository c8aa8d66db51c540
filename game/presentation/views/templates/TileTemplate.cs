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
        return Thing.Empty("Tile").Touchable(1, 1).With(tile).Children(
            Thing.Empty("middle").Scaled(PictureScale).Children(
                Thing.Sprite("world/tile").Named("ground").Order(1).Out(out tile.visual),
                Thing.Empty("price").Hidden().Out(out tile.tilePriceInfo).Children(
                    Price().Out(out tile.tilePriceInfoPriceText)),
                Thing.Empty("offer").Hidden().Out(out tile.tapToBuyInfo).Children(
                    Thing.Text("Buy", FarmLooks.Offer).At(0, 0.36f).Order(4),
                    Price().At(0, -0.3f).Out(out tile.tapToBuyInfoPriceText)),
                Wild().Out(out tile.wilderness)));
    }

    private static ThingPart Wild()
    {
        var wild = new Wilderness();
        return Thing.Empty("wilderness").With(wild).Hidden().Children(Thing.Sprite("world/tuft").Out(out wild.picture));
    }

    private static ThingPart Price() => Thing.Text("", FarmLooks.Price).Order(4).Children(
        Thing.Sprite("ui/coin").Scaled(0.55f).Order(4));
}
