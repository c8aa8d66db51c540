using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack: more from each harvest for good, and a farm that grows twice as fast.</summary>
public sealed class BoosterPackMenu()
    : PackMenu(MenuType.BoosterPack, OfferProvider.OFFER_BOOSTER_PACK, StoreConfig.BoosterPack, "Booster Pack", "booster_pack")
{
    private const float RightOfPicture = 76;
    private const string Double = "PERMANENT\n<size=50><color=#83e151>DOUBLE HARVEST</color></size>";
    private const string Quadruple = "PERMANENT\n<size=50><color=#83e151>QUADRUPLE HARVEST</color></size>";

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
                Ui.Box("harvest", Styles.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/iap_harvestX4").Size(140, 140).Left(30).Offset(0, 4).StoreIn(out menu._quadrupled),
                    Ui.Image("ui/iap_harvestX2").Size(140, 140).Left(30).Offset(0, 4).StoreIn(out menu.harvestBoostX2Image),
                    Ui.Text("", Styles.Tag).Offset(RightOfPicture, 4).StoreIn(out menu.harvestBoostText).StoreIn(out SceneObject promise),
                    Ui.Row(gap: 20).Offset(RightOfPicture, 4).StoreIn(out SceneObject mark).Children(
                        Ui.Image("ui/check").Size(84, 84),
                        Ui.Text(OwnedMark.Text, Styles.Strong))).With(new OwnedMark(StoreConfig.PermanentHarvestBoostTier2, promise, mark)),
                Ui.Box("speed", Styles.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/doublespeed").Size(140, 140).Left(30).Offset(0, 4),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>DOUBLE SPEED</color></size>", Styles.Tag).Offset(RightOfPicture, 4))));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        ShowHarvest();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        ShowHarvest();
    }

    private void ShowHarvest()
    {
        var isDoubled = StoreManager.Owns(StoreConfig.PermanentHarvestBoost);
        harvestBoostX2Image.Object.SetActive(!isDoubled);
        _quadrupled.SetActive(isDoubled);
        harvestBoostText.Text = isDoubled ? Quadruple : Double;
    }
}
