using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack: a larger harvest and a farm that grows twice as fast.</summary>
public sealed class BoosterPackMenu()
    : PackMenu(MenuType.BoosterPack, OfferProvider.OFFER_BOOSTER_PACK, StoreConfig.BoosterPack, "Booster Pack", "booster_pack")
{
    private const int Doubled = 2;

    public Label harvestBoostText = null!;
    public SceneObject harvestBoostX2Image = null!;

    internal static SceneObject Build()
    {
        var menu = new BoosterPackMenu();
        return menu.Sheet(
            "ui/pack-booster",
            Ui.Box("harvest", Looks.Dent).Size(330, 260).Children(
                Ui.Image("ui/iap_harvestX4").Size(140, 140).Top(14),
                Ui.Image("ui/iap_harvestX2").Size(140, 140).Top(14).Out(out menu.harvestBoostX2Image),
                Ui.Text("", Looks.Small).Bottom(16).Out(out menu.harvestBoostText)),
            Ui.Box("time", Looks.Dent).Size(330, 260).Children(
                Ui.Image("ui/clock").Size(120, 120).Top(22),
                Ui.Text("PERMANENT\n<size=36><color=#3f8a26>DOUBLE SPEED</color></size>", Looks.Small).Bottom(16)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        var isDoubled = PlayerUtils.game.player.permanentHarvestMultiplier == Doubled;
        harvestBoostX2Image.SetActive(!isDoubled);
        harvestBoostText.Text = $"PERMANENT\n<size=50><color=#83e151>{(isDoubled ? "QUADRUPLE" : "DOUBLE")} HARVEST</color></size>";
    }
}
