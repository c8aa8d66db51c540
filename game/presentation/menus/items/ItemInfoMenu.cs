/*
 * Builds the window for the selected plant, and handles both its removal and the video that speeds
 * up its growth. The window is bound to values under "itemInfoPanel", and the handlers read some
 * of the same values back, so the display and the behavior depend on the same data. Selling takes
 * two steps: Sell opens a dialog, whose callback marks the plant through RemoveCrop. Speeding up
 * goes through SpeedUpOffer, which gets ShowSpeedUpOffer as a callback and receives Accelerate
 * when the button is clicked.
 */
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows information about a plant and its levels. The player can sell the plant here.</summary>
public sealed class ItemInfoMenu : WindowMenu
{
    /// <summary>
    /// Build assigns both buttons through out arguments, so they are set before OnStart subscribes
    /// to their clicks.
    /// </summary>
    public Button AccelerateButton = null!;
    public Button SellButton = null!;

    public ItemInfoMenu()
        : base(MenuType.ItemInfo, "plantinfo_menu") =>
        SpeedUpOffer = new VideoOffer(static () => RewardedSurfaces.HarvestAcceleration, ShowSpeedUpOffer);

    internal static SceneObject Build()
    {
        var menu = new ItemInfoMenu();
        // The button shows either the price or the sell text, depending on "itemInfoPanel.reward".
        // Sell reads the same path to choose its dialog, so the caption and the dialog must keep
        // using one value.
        var sellButton = Ui.Box("sell", Styles.Wood).Row().ShownIf("itemInfoPanel.sellButtonContainer")
            .With<Button>().StoreIn(out menu.SellButton).Children(
            Ui.Text("", Styles.Strong).BindText("itemInfoPanel.reward", $"Sell {FarmUiElements.GoldFormat}").ShrinkToFit(500)
                .ShownIf("itemInfoPanel.reward"),
            Ui.BoundText("itemInfoPanel.sellText", Styles.Strong).HiddenIf("itemInfoPanel.reward"));
        var title = Ui.BoundText("itemInfoPanel.title", Styles.Title);
        var positioner = SheetPositioner.BesideItem(UiUtils.Crop.GetCurrentCrop);
        var window = Ui.Window(title, 820, out menu.CloseButton, sellButton).PositionedBy(positioner);
        // The stage holds a single image and a scrollable row of levels, each with its own
        // visibility flag. The fruit and secret columns share the fruitInfo and yieldInfo texts,
        // but style them differently and show them under separate flags.
        return window.With(menu).Children(
            Ui.Box("plant", Styles.Stage).Size(640, 300).Children(
                Ui.BoundImage("itemInfoPanel.plantImage").Size(250, 250).ShownIf("itemInfoPanel.imageContainer.single"),
                Ui.Scroll<ScrollRectSnapBack>("levels").Size(570, 280).Row().List("itemInfoPanel.cropLevels.content", BuildLevel)
                    .BindPosition("itemInfoPanel.cropLevels.contentPosition")
                    .ShownIf("itemInfoPanel.imageContainer.multiple")),
            Ui.Column(gap: 8).ShownIf("itemInfoPanel.fruit.active").Children(
                Ui.Row(gap: 18).Children(
                    Ui.BoundImage("itemInfoPanel.fruit.image").Size(84, 84),
                    Ui.BoundText("itemInfoPanel.fruitInfo", Styles.Number)),
                Ui.BoundText("itemInfoPanel.yieldInfo", Styles.Small)),
            Ui.Column(gap: 20).ShownIf("itemInfoPanel.secret.active").Children(
                Ui.BoundOptionalText("itemInfoPanel.fruitInfo", Styles.Body),
                Ui.BoundOptionalText("itemInfoPanel.yieldInfo", Styles.Body)),
            Ui.Text("", Styles.Headline).Wrap(700).With(new HarvestBinding { path = "itemInfoPanel.harvestInfo" }),
            Ui.RemainingTime("itemInfoPanel.timer").ShownIf("itemInfoPanel.timerContainer"),
            Ui.SpeedUpButton("itemInfoPanel.accelerateButtonContainer", out menu.AccelerateButton));
    }

    protected override void OnStart()
    {
        base.OnStart();
        // A click only requests the video. Accelerate is handed over as a callback, so the growth
        // isn't sped up by the click itself.
        AccelerateButton.Clicked += () => SpeedUpOffer!.PlayVideo(Accelerate);
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        // The selection changes before the base class handles the closing. It becomes the game's
        // grid entity, or null if no game exists.
        UiUtils.Crop.SetCurrentCrop(Pools.sharedInstance.game?.gridEntity);
        base.onCloseButtonClicked();
    }

    /// <summary>Builds an item in the row of all levels. The current level is larger, and future levels are silhouettes.</summary>
    private static UiBuilder BuildLevel() =>
        Ui.Box("level").Size(190, 280).Children(
            Ui.Box("scaled").Size(130, 130).BindScale("image.scale").Children(
                Ui.BoundImage("image").Size(130, 130).BindColor("image.color")),
            Ui.NumberBadge("text").Bottom(2).ShownForValues("state", "active"));

    /// <summary>Shows the button that speeds up the plant's growth. Returns false if there is nothing to speed up.</summary>
    private bool ShowSpeedUpOffer()
    {
        // Refreshes the panel before the flag is read, so that the result doesn't rest on values
        // from an earlier update.
        UiUtils.Crop.UpdateItemInfoPanel();
        var canSpeedUp = UiUtils.uiContext.GetValue<bool>("itemInfoPanel.accelerateButtonContainer");
        if (canSpeedUp)
        {
            AccelerateButton.Object.SetActive(true);
        }

        return canSpeedUp;
    }

    private void Accelerate()
    {
        SendEvent("rewarded_plant_accelerate");
        GameServices.PlayEffect("uitap");
        // The plant is looked up when this callback runs, not when the button was clicked. Without
        // a selected plant, the event and the sound still occur, but nothing is accelerated.
        if (UiUtils.Crop.GetCurrentCrop() is { } crop)
        {
            CropUtils.AccelerateCrop(crop);
        }
    }

    private void Sell()
    {
        SendEvent("sell");
        GameServices.PlayEffect("uitap");
        // Both callbacks below capture this plant, so confirming affects the plant for which the
        // dialog was opened, even if the selection has changed since.
        var crop = UiUtils.Crop.GetCurrentCrop();
        var price = UiUtils.uiContext.GetValue<int>("itemInfoPanel.reward");
        // A reward of 50 opens the sale dialog with "+50" on its button, while 0 skips this branch
        // and leads to the "Destroy" dialog.
        if (price > 0)
        {
            SaleConfirmation.Show(
                "Sell",
                "Selling a plant removes it\nfrom the grid, permanently",
                SaleConfirmation.FormatPrice(price),
                () => RemoveCrop(crop));
            return;
        }

        // A plant without a price can only be destroyed.
        var title = UiUtils.uiContext.GetValue<string>("itemInfoPanel.title");
        SaleConfirmation.Show(
            $"Destroy\n{title}?",
            "Destroying a plant removes it\nfrom the grid, permanently",
            "Destroy",
            () => RemoveCrop(crop));
    }

    private static void RemoveCrop(Entity? crop)
    {
        // The plant may have changed while the dialog was open. The pattern also rejects null, so
        // a missing, disabled or already destroyed plant is left alone. The dialog's callback
        // closes the menu in either case.
        if (crop is { IsEnabled: true, isDestroy: false })
        {
            // Removal is only requested here by setting a flag on the entity. This method doesn't
            // destroy the entity or pay out any gold itself.
            crop.isCompost = true;
        }
    }
}
