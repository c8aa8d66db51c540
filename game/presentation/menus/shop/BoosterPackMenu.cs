using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack: more from each harvest for good, and a farm that grows twice as fast.</summary>
public sealed class BoosterPackMenu()
    : PackMenu(MenuType.BoosterPack, OfferProvider.OFFER_BOOSTER_PACK, StoreConfig.BoosterPack, "Booster Pack", "booster_pack")
{
    private const float RightOfPicture = 76;
    private const int Doubled = 2;

    /// <summary>Says how much more a harvest brings.</summary>
    public Label harvestBoostText = null!;

    /// <summary>The picture of the doubled harvest.</summary>
    public Image harvestBoostX2Image = null!;

    private SceneObject _quadrupled = null!;

    internal static SceneObject Build()
    {
        var menu = new BoosterPackMenu();
        return menu.Sheet(
            "ui/pack-booster",
            Ui.Column(gap: 14).Children(
                Ui.Box("harvest", Looks.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/iap_harvestX4").Size(140, 140).Left(30).Shift(0, 4).Out(out menu._quadrupled),
                    Ui.Image("ui/iap_harvestX2").Size(140, 140).Left(30).Shift(0, 4).Out(out menu.harvestBoostX2Image),
                    Ui.Text("", Looks.Tag).Shift(RightOfPicture, 4).Out(out menu.harvestBoostText)),
                Ui.Box("speed", Looks.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/doublespeed").Size(140, 140).Left(30).Shift(0, 4),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>DOUBLE SPEED</color></size>", Looks.Tag).Shift(RightOfPicture, 4))));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        var isDoubled = PlayerUtils.game.player.permanentHarvestMultiplier == Doubled;
        harvestBoostX2Image.Object.SetActive(!isDoubled);
        _quadrupled.SetActive(isDoubled);
        harvestBoostText.Text = $"PERMANENT\n<size=50><color=#83e151>{(isDoubled ? "QUADRUPLE" : "DOUBLE")} HARVEST</color></size>";
    }
}
