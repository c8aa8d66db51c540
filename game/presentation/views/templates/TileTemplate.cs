using Nexo;

namespace Vrelworks.Orchado;

internal static class TileTemplate
{
    public static SceneObject Build()
    {
        var tile = new TileViewController();
        return Thing.Empty("Tile").Touchable(2, 2).With(tile).Children(
            Thing.Sprite("world/tile").Named("ground").Order(1).Out(out tile.visual),
            Thing.Empty("price").Hidden().Out(out tile.tilePriceInfo).Children(
                Price().Out(out tile.tilePriceInfoPriceText)),
            Thing.Empty("offer").Hidden().Out(out tile.tapToBuyInfo).Children(
                Thing.Text("Buy", FarmLooks.Price).At(0, 0.32f).Order(4),
                Price().At(0, -0.3f).Out(out tile.tapToBuyInfoPriceText)),
            Thing.Sprite("world/tuft").Named("wilderness").At(0, -0.5f).Hidden().Out(out tile.wilderness));
    }

    private static ThingPart Price() => Thing.Text("", FarmLooks.Price).Order(4);
}
