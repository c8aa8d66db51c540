using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Tells about a plant and its levels, and sells it.</summary>
public sealed class ItemInfoMenu : WindowMenu
{
    public Button AccelerateButton = null!;
    public Button SellButton = null!;

    public ItemInfoMenu()
        : base(MenuType.ItemInfo, "plantinfo_menu") =>
        Faster = new VideoOffer(static () => RewardedSurfaces.HarvestAcceleration, ShowFaster);

    internal static SceneObject Build()
    {
        var menu = new ItemInfoMenu();
        var sell = Ui.Box("sell", Styles.Wood).Row().ShownIf("itemInfoPanel.sellButtonContainer").With<Button>().StoreIn(out menu.SellButton).Children(
            Ui.Text("", Styles.Strong).BindText("itemInfoPanel.reward", $"Sell {FarmParts.Gold}").ShrinkToFit(500).ShownIf("itemInfoPanel.reward"),
            Ui.BoundText("itemInfoPanel.sellText", Styles.Strong).HiddenIf("itemInfoPanel.reward"));
        return Ui.Window(Ui.BoundText("itemInfoPanel.title", Styles.Title), 820, out menu.CloseButton, sell).Beside(StandsBeside.Thing(UiUtils.Crop.GetCurrentCrop)).With(menu).Children(
            Ui.Box("plant", Styles.Stage).Size(640, 300).Children(
                Ui.BoundImage("itemInfoPanel.plantImage").Size(250, 250).ShownIf("itemInfoPanel.imageContainer.single"),
                Ui.Scroll<ScrollRectSnapBack>("levels").Size(570, 280).Row().List("itemInfoPanel.cropLevels.content", Level)
                    .BindPosition("itemInfoPanel.cropLevels.contentPosition")
                    .ShownIf("itemInfoPanel.imageContainer.multiple")),
            Ui.Column(gap: 8).ShownIf("itemInfoPanel.fruit.active").Children(
                Ui.Row(gap: 18).Children(
                    Ui.BoundImage("itemInfoPanel.fruit.image").Size(84, 84),
                    Ui.BoundText("itemInfoPanel.fruitInfo", Styles.Number)),
                Ui.BoundText("itemInfoPanel.yieldInfo", Styles.Small)),
            Ui.Column(gap: 20).ShownIf("itemInfoPanel.secret.active").Children(
                Ui.Line("itemInfoPanel.fruitInfo", Styles.Body),
                Ui.Line("itemInfoPanel.yieldInfo", Styles.Body)),
            Ui.Text("", Styles.Headline).Wrap(700).With(new HarvestBinding { path = "itemInfoPanel.harvestInfo" }),
            Ui.Clock("itemInfoPanel.timer").ShownIf("itemInfoPanel.timerContainer"),
            Ui.FasterButton("itemInfoPanel.accelerateButtonContainer", out menu.AccelerateButton));
    }

    protected override void OnStart()
    {
        base.OnStart();
        AccelerateButton.Clicked += () => Faster!.Watch(Accelerate);
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        UiUtils.Crop.SetCurrentCrop(Pools.sharedInstance.game?.gridEntity);
        base.onCloseButtonClicked();
    }

    /// <summary>A level in the row of all levels: the present one is larger, those to come are shadows.</summary>
    private static UiBuilder Level() =>
        Ui.Box("level").Size(190, 280).Children(
            Ui.Box("scaled").Size(130, 130).BindScale("image.scale").Children(
                Ui.BoundImage("image").Size(130, 130).BindColor("image.color")),
            Ui.NumberBadge("text").Bottom(2).ShownIn("state", "active"));

    private bool ShowFaster()
    {
        UiUtils.Crop.UpdateItemInfoPanel();
        var helps = UiUtils.uiContext.GetValue<bool>("itemInfoPanel.accelerateButtonContainer");
        if (helps)
        {
            AccelerateButton.Object.SetActive(true);
        }

        return helps;
    }

    private void Accelerate()
    {
        Report("rewarded_plant_accelerate");
        GameServices.PlayEffect("uitap");
        if (UiUtils.Crop.GetCurrentCrop() is { } crop)
        {
            CropUtils.AccelerateCrop(crop);
        }
    }

    private void Sell()
    {
        Report("sell");
        GameServices.PlayEffect("uitap");
        var crop = UiUtils.Crop.GetCurrentCrop();
        var reward = UiUtils.uiContext.GetValue<int>("itemInfoPanel.reward");
        var isWorthless = reward <= 0;
        SaleQuestion.Ask(
            isWorthless ? $"Destroy\n{UiUtils.uiContext.GetValue<string>("itemInfoPanel.title")}?" : "Sell",
            $"{(isWorthless ? "Destroying" : "Selling")} a plant removes it\nfrom the grid, permanently",
            isWorthless ? "Destroy" : SaleQuestion.Price(reward),
            () => GiveUp(crop));
    }

    private static void GiveUp(Entity? crop)
    {
        if (crop is { IsEnabled: true, isDestroy: false })
        {
            crop.isCompost = true;
        }
    }
}
