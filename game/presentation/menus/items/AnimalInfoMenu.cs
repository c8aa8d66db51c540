using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Tells about a pen, feeds its animals and sells it.</summary>
public sealed class AnimalInfoMenu : WindowMenu
{
    private const float UntilFirstBite = 0.1f;

    public Button AccelerateButton = null!;
    public Button SellButton = null!;
    public Button FeedButton = null!;

    public AnimalInfoMenu()
        : base(MenuType.AnimalInfo, "animalinfo_menu") =>
        Faster = new VideoOffer(static () => SurfaceFor(UiUtils.Animal.GetCurrentAnimal()), ShowFaster);

    internal static SceneObject Build()
    {
        var menu = new AnimalInfoMenu();
        var sell = Ui.SellButton("animalInfoPanel.reward", out menu.SellButton);
        return Ui.Window(Ui.BoundText("animalInfoPanel.title", Styles.Title), 820, out menu.CloseButton, sell).Beside(StandsBeside.Thing(UiUtils.Animal.GetCurrentAnimal)).With(menu).Children(
            Ui.Box("pen", Styles.Stage).Size(640, 320).Children(
                Ui.BoundImage("animalInfoPanel.image").Size(420, 290)),
            Ui.Line("animalInfoPanel.infotext", Styles.Body),
            Ui.Column(gap: 22).ShownIf("animalInfoPanel.productinfo.active").Children(
                Ui.Row(gap: 18).Children(
                    Ui.BoundImage("animalInfoPanel.productTypeImage").Size(84, 84),
                    Ui.BoundText("animalInfoPanel.productAmountText", Styles.Number),
                    Ui.BoundText("animalInfoPanel.yieldInfo", Styles.Small)),
                Ui.Row(gap: 18).Children(
                    Ui.Image("ui/feed").Size(84, 84),
                    Ui.Box("food", Styles.Bar).Size(520, 44).Children(
                        Ui.Box("left", Styles.OrangeBar).Fill().BindFill("animalInfoPanel.foodMeter")))),
            Ui.Row().HiddenIf("animalInfoPanel.productinfo.active").Children(
                Ui.BoundText("animalInfoPanel.harvestableText.text", Styles.Headline)),

            // All below keeps its place while the animals eat, so that a second tap meets what the first one did.
            Ui.Row(gap: 40).Height(118).Children(
                Ui.Text("", Styles.Headline).With(new HarvestBinding { path = "animalInfoPanel.mood" }),
                Ui.Clock("animalInfoPanel.produceTimeLeftText").ShownIf("animalInfoPanel.isWorthWaiting"),
                Ui.Row().ShownIf("animalInfoPanel.accelerateButtonContainer").Children(FasterButton(out menu.AccelerateButton))),
            Ui.Column(gap: 10).ShownIf("animalInfoPanel.productinfo.active").Children(
                Ui.Box("feed", Styles.Grey).Row(gap: 14).BindClickable("animalInfoPanel.feedButtonContainer").StoreIn(out menu.FeedButton).Children(
                    Ui.Box("enough", Styles.Green).IgnoreLayout().Fill().ShownIf("animalInfoPanel.isFoodInStock"),
                    Ui.Text("Feed", Styles.Strong),
                    Ui.BoundImage("animalInfoPanel.foodTypeImage").Size(64, 64),
                    Ui.BoundText("animalInfoPanel.foodCostText", Styles.Strong)),
                Ui.Text("", Styles.Small).BindText("animalInfoPanel.foodStock", "You have {0}").ShownIf("animalInfoPanel.feedButtonContainer"),
                Ui.Row().HiddenIf("animalInfoPanel.feedButtonContainer").Children(
                    Ui.Text("Lunch is not over yet.", Styles.Small).ShownIf("animalInfoPanel.timerContainer"),
                    Ui.Text("The pen is full. Sweep the sickle over it!", Styles.Small).HiddenIf("animalInfoPanel.timerContainer"))));
    }

    /// <summary>Beside it stands the time until the next milk, of which a pen gives hundreds; the video brings them all.</summary>
    private static UiBuilder FasterButton(out Button button) =>
        Ui.Box("faster", Styles.Video).Row(gap: 18).With<Button>().Hidden().StoreIn(out button).Children(
            Ui.Image("ui/video").Size(64, 64),
            Ui.Text("Speed up", Styles.Video.Text).HiddenIf("animalInfoPanel.productinfo.active"),
            Ui.Text("Fill the pen", Styles.Video.Text).ShownIf("animalInfoPanel.productinfo.active"));

    protected override void OnStart()
    {
        base.OnStart();
        AccelerateButton.Clicked += Accelerate;
        FeedButton.Clicked += Feed;
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        UiUtils.Animal.SetCurrentAnimal(Pools.sharedInstance.game?.gridEntity);
        base.onCloseButtonClicked();
    }

    private static RewardedSurfaces SurfaceFor(Entity? pen) => IsBeingBuilt(pen)
        ? RewardedSurfaces.AnimalGrowthAcceleration
        : RewardedSurfaces.AnimalFeedAcceleration;

    private static bool IsBeingBuilt(Entity? pen) => pen is { hasAnimal: true } && pen.animal.data.isUnderConstruction;

    private void Feed()
    {
        GameServices.PlayEffect("uitap");
        if (UiUtils.Animal.GetCurrentAnimal() is not { hasAnimal: true } pen)
        {
            return;
        }

        var animal = pen.animal.data;
        var config = AnimalUtils.GetAnimalConfig(animal.id);
        if (ProductUtils.GetNumberOfProduct(config.animalFeed) < config.feedCost[animal.level - 1])
        {
            Refusals.NotEnoughResources();
            return;
        }

        AnimalUtils.FeedAnimal();

        // There is nothing to speed up before the first bite.
        Tweens.CallAfter(UntilFirstBite, Faster!.Renew, Object);
    }

    private static void Sell()
    {
        GameServices.PlayEffect("uitap");
        var reward = UiUtils.uiContext.GetValue<int>("animalInfoPanel.reward");
        SaleQuestion.Ask(
            $"Sell\n{UiUtils.uiContext.GetValue<string>("animalInfoPanel.title")}?",
            "Selling a building removes it\nfrom the grid, permanently",
            SaleQuestion.Price(reward),
            static () => AnimalUtils.SellAnimal(UiUtils.Animal.GetCurrentAnimal()!));
    }

    private bool ShowFaster()
    {
        UiUtils.Animal.UpdateInfoPanel();
        var helps = UiUtils.uiContext.GetValue<bool>("animalInfoPanel.accelerateButtonContainer");
        if (helps)
        {
            AccelerateButton.Object.SetActive(true);
        }

        return helps;
    }

    private void Accelerate()
    {
        var pen = UiUtils.Animal.GetCurrentAnimal();
        if (pen is not { hasAnimal: true })
        {
            return;
        }

        if (pen.animal.data.id is "cow" or "chicken")
        {
            Report($"rewarded_{pen.animal.data.id}_{(IsBeingBuilt(pen) ? "construction" : "crafting")}");
        }

        var wasFed = pen.animal.data.isActive;
        Faster!.Watch(() =>
        {
            Report("rewarded_animal_accelerate");
            GameServices.PlayEffect("uitap");
            AnimalUtils.AccelerateAnimal(pen, wasFed);
        });
    }
}
