/*
 * Builds the sheet that sells the booster pack and keeps its harvest card in step with what the
 * player owns. Build creates two harvest images in the same place, and UpdateHarvestBoost shows
 * one of them with the matching text. It runs when the menu is about to appear and again on each
 * update, so a change of ownership shows while the menu is open.
 */
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack: permanently larger harvests, and half the time for growth and production.</summary>
public sealed class BoosterPackMenu()
    : PackMenu(MenuType.BoosterPack, OfferProvider.OFFER_BOOSTER_PACK, StoreConfig.BoosterPack, "Booster Pack", "booster_pack")
{
    /// <summary>
    /// Shared by the texts and the owned mark, so that they line up beside the 140-wide images on
    /// the left of both cards.
    /// </summary>
    private const float TextOffset = 76;
    private const string DoubleHarvestText = "PERMANENT\n<size=50><color=#83e151>DOUBLE HARVEST</color></size>";
    private const string QuadrupleHarvestText = "PERMANENT\n<size=50><color=#83e151>QUADRUPLE HARVEST</color></size>";

    /// <summary>The label that promises a doubled or quadrupled harvest. The pack itself always quadruples the harvest.</summary>
    public Label harvestBoostText = null!;

    /// <summary>The image for a doubled harvest.</summary>
    public Image harvestBoostX2Image = null!;

    /// <summary>
    /// Shown in place of harvestBoostX2Image once the player permanently owns the double harvest.
    /// </summary>
    private SceneObject _harvestBoostX4Image = null!;

    internal static SceneObject Build()
    {
        // The instance comes first because BuildSheet is called on it and the builders store
        // widgets in its fields.
        var menu = new BoosterPackMenu();
        return menu.BuildSheet(
            "ui/pack-booster",
            Ui.Column(gap: 14).Children(
                Ui.Box("harvest", Styles.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/iap_harvestX4").Size(140, 140).Left(30).Offset(0, 4).StoreIn(out menu._harvestBoostX4Image),
                    Ui.Image("ui/iap_harvestX2").Size(140, 140).Left(30).Offset(0, 4).StoreIn(out menu.harvestBoostX2Image),
                    Ui.Text("", Styles.Tag).Offset(TextOffset, 4)
                        .StoreIn(out menu.harvestBoostText)
                        .StoreIn(out SceneObject boostDescription),
                    Ui.Row(gap: 20).Offset(TextOffset, 4).StoreIn(out SceneObject ownedMark).Children(
                        Ui.Image("ui/check").Size(84, 84),
                        Ui.Text(OwnedBadge.Text, Styles.Strong)))
                    .With(new OwnedBadge(StoreConfig.PermanentHarvestBoostTier2, boostDescription, ownedMark)),
                Ui.Box("speed", Styles.PurpleCard).Size(780, 176).Children(
                    Ui.Image("ui/doublespeed").Size(140, 140).Left(30).Offset(0, 4),
                    Ui.Text("PERMANENT\n<size=50><color=#83e151>DOUBLE SPEED</color></size>", Styles.Tag).Offset(TextOffset, 4))));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        UpdateHarvestBoost();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        UpdateHarvestBoost();
    }

    private void UpdateHarvestBoost()
    {
        // The promise depends on the first boost: without it the card shows the X2 image and
        // "DOUBLE HARVEST", with it the X4 image and "QUADRUPLE HARVEST". Image and text must
        // change together.
        var ownsDoubleHarvest = StoreManager.OwnsPermanently(StoreConfig.PermanentHarvestBoost);
        harvestBoostX2Image.Object.SetActive(!ownsDoubleHarvest);
        _harvestBoostX4Image.SetActive(ownsDoubleHarvest);
        harvestBoostText.Text = ownsDoubleHarvest ? QuadrupleHarvestText : DoubleHarvestText;
    }
}
