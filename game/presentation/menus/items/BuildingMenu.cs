using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Lists what a building can make, or shows how far its construction is.</summary>
public sealed class BuildingMenu : WindowMenu
{
    public ListComponentBinding listScrollView = null!;
    public Button SellButton = null!;
    public Button AccelerateButton = null!;
    public BuildingRecipeListController buildingRecipeListController = null!;

    public BuildingMenu()
        : base(MenuType.Building, "building_menu") =>
        Faster = new VideoOffer(static () => RewardedSurfaces.BuildingAcceleration, ShowFaster);

    internal static SceneObject Build()
    {
        var menu = new BuildingMenu();
        var sell = Ui.SellButton("building.reward", out menu.SellButton);
        return Ui.Window(Ui.BoundText("building.popup.title", Styles.Title), 940, out menu.CloseButton, sell).PlaceSheetBelow(WideDisplay.Covered.Top).With(menu).Children(
            Ui.Column(gap: 28).ShownIn("building.popup.state", "construction").Children(
                Ui.Box("site", Styles.Stage).Size(700, 400).Children(
                    Ui.BoundImage("building.popup.image").Size(340, 340)),
                Ui.Text("Under construction", Styles.Headline),
                Ui.Box("progress", Styles.Bar).Size(600, 48).Children(
                    Ui.Box("done", Styles.GreenBar).Fill().BindFill("building.popup.timerProgress")),
                Ui.Clock("building.popup.timer")),
            Ui.Scroll("recipes").WideWithMark().FitHeight(1170).Grid(columns: 1, rowHeight: 206, gap: 14).ShowInColumns(rows: 5)
                .List("building.popup.list", () => Recipe(menu.buildingRecipeListController)).StoreIn(out menu.listScrollView)
                .ShownIn("building.popup.state", "ready"),

            // What is being made has a video of its own.
            Ui.Row().ShownIn("building.popup.state", "construction").Children(
                Ui.FasterButton("building.accelerateButtonContainer", out menu.AccelerateButton)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        buildingRecipeListController.OnShow();
    }

    public override void OnMenuWillDisappear()
    {
        base.OnMenuWillDisappear();
        buildingRecipeListController.OnHide();
    }

    protected override void OnCreated() => buildingRecipeListController = new BuildingRecipeListController(listScrollView);

    protected override void OnStart()
    {
        base.OnStart();
        AccelerateButton.Clicked += () => Faster!.Watch(BuildingRecipeListController.FinishWork);
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        GameServices.PlayEffect("uiclose");
        UiUtils.Building.SetCurrentBuilding(Pools.sharedInstance.game?.gridEntity);
        menuManager.Pop();
    }

    /// <summary>
    /// What comes out, what goes in or how much of it is there, and the button that begins it; while it is being made, how far it is. Three of
    /// them stand side by side in a wide window, and are a little closer inside.
    /// </summary>
    private static UiBuilder Recipe(BuildingRecipeListController recipes)
    {
        var line = Ui.Box("recipe", Styles.Card).Height(206).Children(
            Ui.BoundImage("outputImage").Size(130, 130).AdaptToWindow(static dish => dish.Left(Layout.IsWide ? 52 : 68)).Offset(0, 6),
            Ui.Box("awaited by", Styles.Chip).Size(76, 76).TopLeft(10, 22).ShownIf("isAwaited").Children(
                Ui.BoundImage("awaitedBy").Size(74, 74),
                Ui.NumberBadge("missing").Bottom(-44)),
            Ui.Column(gap: 10).AlignChildren(Anchor.Left).AdaptToWindow(static facts => facts.Left(Layout.IsWide ? 186 : 208)).Offset(0, 6).Children(
                Ui.BoundText("title", Styles.Body).ShrinkToFit(280),
                Ui.Row(gap: 10).ShownIn("state", "selectable").Children(
                    Ui.BoundImage("inputImage").Size(64, 64),
                    Ui.Text("", Styles.Headline).BindText("inputAmount", "x{0}").ShownIn("craftableState", "true"),
                    Ui.Image("ui/check").Size(56, 56).ShownIn("craftableState", "true"),
                    Ui.BoundText("stock", Styles.Headline).ShrinkToFit(206).ShownIn("craftableState", "false")),
                Ui.Row(gap: 16).ShownIn("state", "crafting").Children(
                    Ui.Box("progress", Styles.Bar).Size(240, 44).Children(
                        Ui.Box("done", Styles.GreenBar).Fill().BindFill("progress")),
                    Ui.BoundText("timer", Styles.Body))),
            Ui.Box("create").Height(118).AdaptToWindow(static create => create.Width(Layout.IsWide ? 240 : 264).Right(Layout.IsWide ? 18 : 22)).Offset(0, 6).ShownIn("state", "selectable").BindClickable("isSelectable").StoreIn(out Button create).Children(
                Ui.Box("enough", Styles.Green).Fill().ShownIn("craftableState", "true"),
                Ui.Box("short", Styles.Grey).Fill().ShownIn("craftableState", "false"),
                Ui.BoundText("createText", Styles.Strong).Fill(sides: 25, bottom: 8).ShrinkToFit()),
            Ui.Box("faster").Row().Right(22).Offset(0, 6).ShownIn("state", "crafting").Children(
                Ui.IconButton("ui/video", Styles.Video).Size(130, 118).Hidden().StoreIn(out Button faster)));
        var buttons = new ListItemButton { button = create, secondaryButton = faster };
        buttons.OnSecondaryButtonClickEvent += recipes.Accelerate;
        return line.With(buttons);
    }

    private bool ShowFaster()
    {
        if (UiUtils.Building.GetCurrentBuilding() is { hasBuilding: true } building)
        {
            UiUtils.Building.UpdateBuildingMenu(building);
        }

        AccelerateButton.Object.SetActive(true);
        return true;
    }

    private void Sell()
    {
        GameServices.PlayEffect("uitap");
        SaleQuestion.Ask(
            $"Sell\n{UiUtils.uiContext.GetValue<string>("building.popup.title")}?",
            "Selling a building removes it\nfrom the grid, permanently",
            SaleQuestion.Price(UiUtils.uiContext.GetValue<int>("building.reward")),
            static () => BuildingUtils.SellBuilding(UiUtils.Building.GetCurrentBuilding()!));
    }
}
