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
            Ui.Column(gap: 14).Children(
                Ui.Box("harvest", Looks.Shelf).Size(640, 168).Children(
                    Ui.Image("ui/iap_harvestX4").Size(130, 130).Left(26),
                    Ui.Image("ui/iap_harvestX2").Size(130, 130).Left(26).Out(out menu.harvestBoostX2Image),
                    Ui.Text("", Looks.Tag).Fill(top: 20, bottom: 30).Shift(70).Out(out menu.harvestBoostText)),
                Ui.Box("speed", Looks.Shelf).Size(640, 168).Children(
                    Ui.Image("ui/clock").Size(116, 116).Left(33),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>DOUBLE SPEED</color></size>", Looks.Tag).Shift(70))));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        var isDoubled = PlayerUtils.game.player.permanentHarvestMultiplier == Doubled;
        harvestBoostX2Image.SetActive(!isDoubled);
        harvestBoostText.Text = $"PERMANENT\n<size=50><color=#83e151>{(isDoubled ? "QUADRUPLE" : "DOUBLE")} HARVEST</color></size>";
    }
}
