using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Lists the recipes of a building, or shows the progress of its construction.</summary>
public sealed class BuildingMenu : WindowMenu
{
    public ListComponentBinding listScrollView = null!;
    public Button SellButton = null!;
    public Button AccelerateButton = null!;
    public BuildingRecipeListController buildingRecipeListController = null!;

    public BuildingMenu()
        : base(MenuType.Building, "building_menu") =>
        SpeedUpOffer = new VideoOffer(static () => RewardedSurfaces.BuildingAcceleration, ShowSpeedUpOffer);

    internal static SceneObject Build()
    {
        var menu = new BuildingMenu();
        var sellButton = Ui.SellButton("building.reward", out menu.SellButton);
        var title = Ui.BoundText("building.popup.title", Styles.Title);
        var window = Ui.Window(title, 940, out menu.CloseButton, sellButton).PlaceSheetBelow(InGameLayout.CoveredInsets.Top);
        return window.With(menu).Children(
            Ui.Column(gap: 28).ShownForValues("building.popup.state", "construction").Children(
                Ui.Box("site", Styles.Stage).Size(700, 400).Children(
                    Ui.BoundImage("building.popup.image").Size(340, 340)),
                Ui.Text("Under construction", Styles.Headline),
                Ui.Box("progress", Styles.Bar).Size(600, 48).Children(
                    Ui.Box("done", Styles.GreenBar).Fill().BindFillAmount("building.popup.timerProgress")),
                Ui.RemainingTime("building.popup.timer")),
            Ui.Scroll("recipes").WideWithScrollIndicator().FitHeight(1170).Grid(columns: 1, rowHeight: 206, gap: 14).ShowInColumns(maxRows: 5)
                .List("building.popup.list", () => BuildRecipe(menu.buildingRecipeListController)).StoreIn(out menu.listScrollView)
                .ShownForValues("building.popup.state", "ready"),

            // Recipes in progress have their own video button.
            Ui.Row().ShownForValues("building.popup.state", "construction").Children(
                Ui.SpeedUpButton("building.accelerateButtonContainer", out menu.AccelerateButton)));
    }

    public override void OnMenuWillAppear()
    {
        // The menu stays active while a dialog covers it. The list must not scroll when the dialog closes.
        var isOpening = !Object.ActiveSelf;
        base.OnMenuWillAppear();
        buildingRecipeListController.OnShow();
        if (isOpening)
        {
            buildingRecipeListController.ResetScrolling();
        }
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
        AccelerateButton.Clicked += () => SpeedUpOffer!.PlayVideo(BuildingRecipeListController.CompleteWork);
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        GameServices.PlayEffect("uiclose");
        UiUtils.Building.SetCurrentBuilding(Pools.sharedInstance.game?.gridEntity);
        menuManager.Pop();
    }

    /// <summary>
    /// Builds the row of a recipe: the product, the ingredients and the start button, or the progress while the product is being made. In a
    /// wide window, up to three rows are shown side by side, so their gaps are smaller.
    /// </summary>
    private static UiBuilder BuildRecipe(BuildingRecipeListController controller)
    {
        var recipeRow = Ui.Box("recipe", Styles.Card).Height(206).Children(
            Ui.BoundImage("outputImage").Size(130, 130).AdaptToWindow(static dish => dish.Left(Layout.IsWide ? 52 : 68)).Offset(0, 6),
            BuildWaitingCustomer(),
            BuildRecipeDetails(),
            BuildStartButton(out var startButton),
            Ui.Box("faster").Row().Right(22).Offset(0, 6).ShownForValues("state", "crafting").Children(
                Ui.IconButton("ui/video", Styles.Video).Size(130, 118).Hidden().StoreIn(out Button speedUpButton)));
        var buttons = new ListItemButton { button = startButton, secondaryButton = speedUpButton };
        buttons.OnSecondaryButtonClickEvent += controller.Accelerate;
        return recipeRow.With(buttons);
    }

    /// <summary>Builds the button that starts a recipe. It is green if the player has enough ingredients, and grey otherwise.</summary>
    private static UiBuilder BuildStartButton(out Button button) =>
        Ui.Box("create").Height(118)
            .AdaptToWindow(static create => create.Width(Layout.IsWide ? 240 : 264).Right(Layout.IsWide ? 18 : 22)).Offset(0, 6)
            .ShownForValues("state", "selectable").BindClickable("isSelectable").StoreIn(out button).Children(
            Ui.Box("enough", Styles.Green).Fill().ShownForValues("craftableState", "true"),
            Ui.Box("short", Styles.Grey).Fill().ShownForValues("craftableState", "false"),
            Ui.BoundText("createText", Styles.Strong).Fill(sides: 25, bottom: 8).ShrinkToFit());

    /// <summary>Builds the badge with the customer who is waiting for the product, and the missing amount.</summary>
    private static UiBuilder BuildWaitingCustomer() =>
        Ui.Box("awaited by", Styles.PalePanel).Size(76, 76).TopLeft(10, 22).ShownIf("isAwaited").Children(
            Ui.BoundImage("awaitedBy").Size(74, 74),
            Ui.NumberBadge("missing").Bottom(-44));

    /// <summary>Builds the name of the product, and below it the ingredients or the progress.</summary>
    private static UiBuilder BuildRecipeDetails() =>
        Ui.Column(gap: 10).AlignChildren(Anchor.Left)
            .AdaptToWindow(static details => details.Left(Layout.IsWide ? 186 : 208)).Offset(0, 6).Children(
            Ui.BoundText("title", Styles.Body).ShrinkToFit(280),
            Ui.Row(gap: 10).ShownForValues("state", "selectable").Children(
                Ui.BoundImage("inputImage").Size(64, 64),
                Ui.Text("", Styles.Headline).BindText("inputAmount", "x{0}").ShownForValues("craftableState", "true"),
                Ui.Image("ui/check").Size(56, 56).ShownForValues("craftableState", "true"),
                Ui.BoundText("stock", Styles.Headline).ShrinkToFit(206).ShownForValues("craftableState", "false")),
            Ui.Row(gap: 16).ShownForValues("state", "crafting").Children(
                Ui.Box("progress", Styles.Bar).Size(240, 44).Children(
                    Ui.Box("done", Styles.GreenBar).Fill().BindFillAmount("progress")),
                Ui.BoundText("timer", Styles.Body)));

    /// <summary>
    /// Updates the menu and activates the button that speeds up the construction. Always returns true, although the button is visible only
    /// during a construction.
    /// </summary>
    private bool ShowSpeedUpOffer()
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
        SaleConfirmation.ShowForBuilding(
            UiUtils.uiContext.GetValue<string>("building.popup.title"),
            UiUtils.uiContext.GetValue<int>("building.reward"),
            static () => BuildingUtils.SellBuilding(UiUtils.Building.GetCurrentBuilding()!));
    }
}
