using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack: four times the harvest, whatever was bought before, and a farm that grows twice as fast.</summary>
public sealed class BoosterPackMenu()
    : PackMenu(MenuType.BoosterPack, OfferProvider.OFFER_BOOSTER_PACK, StoreConfig.BoosterPack, "Booster Pack", "booster_pack")
{
    private const float RightOfPicture = 76;

    internal static SceneObject Build()
    {
        var menu = new BoosterPackMenu();
        return menu.Sheet(
            "ui/pack-booster",
            Ui.Column(gap: 14).Children(
                Ui.Box("harvest", Looks.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/iap_harvestX4").Size(140, 140).Left(30).Shift(0, 4),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>QUADRUPLE HARVEST</color></size>", Looks.Tag).Shift(RightOfPicture, 4)),
                Ui.Box("speed", Looks.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/doublespeed").Size(140, 140).Left(30).Shift(0, 4),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>DOUBLE SPEED</color></size>", Looks.Tag).Shift(RightOfPicture, 4))));
    }
}
