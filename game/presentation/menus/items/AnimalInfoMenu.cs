using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows information about an animal pen, where the player can feed the animals or sell the pen.</summary>
public sealed class AnimalInfoMenu : WindowMenu
{
    private const float FeedingDelay = 0.1f;

    public Button AccelerateButton = null!;
    public Button SellButton = null!;
    public Button FeedButton = null!;

    public AnimalInfoMenu()
        : base(MenuType.AnimalInfo, "animalinfo_menu") =>
        SpeedUpOffer = new VideoOffer(static () => GetSurface(UiUtils.Animal.GetCurrentAnimal()), ShowSpeedUpOffer);

    internal static SceneObject Build()
    {
        var menu = new AnimalInfoMenu();
        var sellButton = Ui.SellButton("animalInfoPanel.reward", out menu.SellButton);
        var title = Ui.BoundText("animalInfoPanel.title", Styles.Title);
        var positioner = SheetPositioner.BesideItem(UiUtils.Animal.GetCurrentAnimal);
        var window = Ui.Window(title, 820, out menu.CloseButton, sellButton).PositionedBy(positioner);
        return window.With(menu).Children(
            Ui.Box("pen", Styles.Stage).Size(640, 320).Children(
                Ui.BoundImage("animalInfoPanel.image").Size(420, 290)),
            Ui.BoundOptionalText("animalInfoPanel.infotext", Styles.Body),
            BuildProduction(),
            Ui.Row().HiddenIf("animalInfoPanel.productinfo.active").Children(
                Ui.BoundText("animalInfoPanel.harvestableText.text", Styles.Headline)),

            // The rows below have a fixed position while the animals eat, so that a second tap hits the same button as the first.
            Ui.Row(gap: 40).Height(118).Children(
                Ui.Text("", Styles.Headline).With(new HarvestBinding { path = "animalInfoPanel.mood" }),
                Ui.RemainingTime("animalInfoPanel.produceTimeLeftText").ShownIf("animalInfoPanel.isWorthWaiting"),
                Ui.Row().ShownIf("animalInfoPanel.accelerateButtonContainer").Children(BuildSpeedUpButton(out menu.AccelerateButton))),
            menu.BuildFeeding());
    }

    /// <summary>
    /// Builds the part of the menu that shows the pen's product, its amount and how often it is produced, and the meter for the remaining
    /// food.
    /// </summary>
    private static UiBuilder BuildProduction() =>
        Ui.Column(gap: 22).ShownIf("animalInfoPanel.productinfo.active").Children(
            Ui.Row(gap: 18).Children(
                Ui.BoundImage("animalInfoPanel.productTypeImage").Size(84, 84),
                Ui.BoundText("animalInfoPanel.productAmountText", Styles.Number),
                Ui.BoundText("animalInfoPanel.yieldInfo", Styles.Small)),
            Ui.Row(gap: 18).Children(
                Ui.Image("ui/feed").Size(84, 84),
                Ui.Box("food", Styles.Bar).Size(520, 44).Children(
                    Ui.Box("left", Styles.OrangeBar).Fill().BindFillAmount("animalInfoPanel.foodMeter"))));

    /// <summary>Builds the button that feeds the animals. Below it is the stock of feed, or the reason why feeding is impossible.</summary>
    private UiBuilder BuildFeeding() =>
        Ui.Column(gap: 10).ShownIf("animalInfoPanel.productinfo.active").Children(
            Ui.Box("feed", Styles.Grey).Row(gap: 14).BindClickable("animalInfoPanel.feedButtonContainer")
                .StoreIn(out FeedButton).Children(
                Ui.Box("enough", Styles.Green).IgnoreLayout().Fill().ShownIf("animalInfoPanel.isFoodInStock"),
                Ui.Text("Feed", Styles.Strong),
                Ui.BoundImage("animalInfoPanel.foodTypeImage").Size(64, 64),
                Ui.BoundText("animalInfoPanel.foodCostText", Styles.Strong)),
            Ui.Text("", Styles.Small).BindText("animalInfoPanel.foodStock", "You have {0}")
                .ShownIf("animalInfoPanel.feedButtonContainer"),
            Ui.Row().HiddenIf("animalInfoPanel.feedButtonContainer").Children(
                Ui.Text("Lunch is not over yet.", Styles.Small).ShownIf("animalInfoPanel.timerContainer"),
                Ui.Text("The pen is full. Sweep the sickle over it!", Styles.Small).HiddenIf("animalInfoPanel.timerContainer")));

    /// <summary>Builds the button that plays a video to complete the construction of the pen or to fill the pen with products.</summary>
    /// <remarks>
    /// The text differs during production, because the timer beside the button shows only the next product, but the video fills the whole
    /// pen.
    /// </remarks>
    private static UiBuilder BuildSpeedUpButton(out Button button) =>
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

    private static RewardedSurfaces GetSurface(Entity? pen) => IsBeingBuilt(pen)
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
        var feedCost = config.feedCost[animal.level - 1];
        if (ProductUtils.GetNumberOfProduct(config.animalFeed) < feedCost)
        {
            ErrorPopups.ShowNotEnoughResources();
            return;
        }

        AnimalUtils.FeedAnimal();

        // The offer to speed up production is only possible after the animals have started to eat.
        Tweens.CallAfter(FeedingDelay, SpeedUpOffer!.ShowIfAvailable, Object);
    }

    private static void Sell()
    {
        GameServices.PlayEffect("uitap");
        SaleConfirmation.ShowForBuilding(
            UiUtils.uiContext.GetValue<string>("animalInfoPanel.title"),
            UiUtils.uiContext.GetValue<int>("animalInfoPanel.reward"),
            static () => AnimalUtils.SellAnimal(UiUtils.Animal.GetCurrentAnimal()!));
    }

    /// <summary>
    /// Shows the button that completes the construction or fills the pen with products. Returns false if there is nothing to speed up.
    /// </summary>
    private bool ShowSpeedUpOffer()
    {
        UiUtils.Animal.UpdateInfoPanel();
        var canSpeedUp = UiUtils.uiContext.GetValue<bool>("animalInfoPanel.accelerateButtonContainer");
        if (canSpeedUp)
        {
            AccelerateButton.Object.SetActive(true);
        }

        return canSpeedUp;
    }

    private void Accelerate()
    {
        var pen = UiUtils.Animal.GetCurrentAnimal();
        if (pen is not { hasAnimal: true })
        {
            return;
        }

        var animalId = pen.animal.data.id;
        // Events are defined only for these animals.
        if (animalId is "cow" or "chicken")
        {
            var work = IsBeingBuilt(pen) ? "construction" : "crafting";
            SendEvent($"rewarded_{animalId}_{work}");
        }

        var wasFed = pen.animal.data.isActive;
        SpeedUpOffer!.PlayVideo(() =>
        {
            SendEvent("rewarded_animal_accelerate");
            GameServices.PlayEffect("uitap");
            AnimalUtils.AccelerateAnimal(pen, wasFed);
        });
    }
}
