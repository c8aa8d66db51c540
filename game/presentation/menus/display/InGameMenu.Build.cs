/*
 * Builds the object tree of the in-game HUD in code and returns its root. Build creates the menu
 * component first, because the instance builders write the elements they create into its fields
 * through StoreIn and out parameters. Texts, images and visibility then follow data through
 * binding paths such as "player.gold", while elements without a binding are reached through those
 * fields. InGameLayout receives the transforms of orders, counter, shelf, seeds and boosts and
 * moves them each frame, so several sizes here must agree with its constants. Where AdaptToWindow
 * has two callbacks, the first is for a wide window and the second for other windows.
 */
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <content>Builds the UI of the in-game menu.</content>
public sealed partial class InGameMenu
{
    /// <summary>
    /// The fields from here to DailyChallengeTimer are null until the builder of their element has
    /// run. Because they are passed as out arguments, each is assigned during that builder's call,
    /// and they are filled once Build returns.
    /// </summary>
    public Button SettingsButton = null!;
    public Button ScreenshotButton = null!;
    public Button ShopButton = null!;
    public Button StorageButton = null!;
    public CustomerFarewell FarewellAnimation = null!;
    public Button HarvestAccelerateButton = null!;
    public Button SeedBoostButton = null!;
    /// <summary>
    /// Must be stored from the element that carries the ScrollView of the seeds: Build takes the
    /// transform of this object, and InGameLayout then looks up the ScrollView on it to measure the
    /// content and to move it inside the view.
    /// </summary>
    public ListComponentBinding CatalogueScrollRect = null!;
    /// <summary>
    /// HiddenOrderArrows walks through the cards of this row and treats one as deliverable if it is
    /// active, has a ListItemButton and its child 0 is active. The "ready" box must therefore stay
    /// the first child in BuildOrderCard. Another element in front of it would make the arrows
    /// follow that element's visibility.
    /// </summary>
    public ListComponentBinding OrderScrollRect = null!;
    public OrderTooltip OrderToolTip = null!;
    /// <summary>
    /// The wrapper around the timer card, not the card itself. The card inside has its own binding,
    /// "order.timer.active", so it is visible only while the wrapper is active and the binding is
    /// true.
    /// </summary>
    public SceneObject OrderTimer = null!;
    public Button LevelButton = null!;
    /// <summary>
    /// The button sits on the wrapper row, while the card inside it is shown by
    /// "order.rewarded.active". Hiding the card through the binding does not deactivate this
    /// button's object.
    /// </summary>
    public Button OrderRewarded = null!;
    public RewardedTooltip RewardedTooltip = null!;
    public SceneObject StarterPackOfferItem = null!;
    public Label StarterPackOfferItemTimer = null!;
    public Button StarterPackOfferItemButton = null!;
    public SceneObject BoosterPackOfferItem = null!;
    public Label BoosterPackOfferItemTimer = null!;
    public Button BoosterPackOfferItemButton = null!;
    public Button DailyChallengeItem = null!;
    public Label DailyChallengeTimer = null!;
    public CatalogueUIController catalogueUiController = null!;
    public OrderUIController orderUiController = null!;

    /// <summary>
    /// Kept apart from the shelf because InGameLayout stretches only the board to make up for the
    /// shelf's shift. If the shelf moves 276 units to the left, the board becomes 552 units wider
    /// and its centre moves 276 to the right. Its left edge stays with the shelf, and its right
    /// edge ends 276 units beyond the shelf's unshifted place, so both sides of the window match.
    /// </summary>
    private UiTransform _shelfBoard = null!;

    /// <summary>
    /// Creates the whole HUD and its menu component. The order of the steps matters: the elements
    /// that InGameLayout needs are built first, then the layout, and the rest while the children
    /// are listed.
    /// </summary>
    internal static SceneObject Build()
    {
        var menu = new InGameMenu();
        var display = Ui.Box("farm display").Fill();
        // These three are built ahead of the child list because the layout needs their transforms.
        // BuildShelf also fills _shelfBoard and, through BuildSeedList, CatalogueScrollRect, so it
        // must run before both are read below.
        var orders = menu.BuildOrders();
        var boosts = menu.BuildBoostButtons();
        var shelf = menu.BuildShelf();
        // The size of 100 is only a start value, as UpdateOrders sets the width and decides
        // whether the counter is active. The counter spans 292 to 348 from the top and the row of
        // orders 138 to 342, so they overlap by 50 units. The image is not touchable, which keeps
        // it from taking taps meant for the cards.
        var counter = Ui.Box("counter", Styles.WoodPanel).Size(100, 56).Top(292).Hidden()
            .With<Image>(static image => image.IsTouchable = false);
        // The seed list is nested inside the shelf, whose builder returns only the shelf, so its
        // transform is fetched through the stored binding.
        var seeds = menu.CatalogueScrollRect.Object.Get<UiTransform>()!;
        // The constructor remembers the shelf's width and the position of the boost buttons as the
        // base for later movement. Both must already have their built values here, and nothing may
        // have moved them yet.
        var layout = new InGameLayout(
            orders.UiTransform, counter.UiTransform, shelf.UiTransform, menu._shelfBoard, seeds, boosts.UiTransform);
        // The callback runs the menu's own UpdateLayout, not the method of the same name in
        // InGameLayout, which is driven by OnLateUpdate. At this point the fields for the level,
        // tools, farewell and tooltips are still null, since their builders run in the child list
        // below.
        display.With(menu).AdaptToWindow(_ => menu.UpdateLayout());
        display.With(CreateFloatingTexts(display.Object)).With(layout);
        // The row of orders must be below the object that holds the menu: HiddenOrderArrows
        // searches its parents for InGameMenu and adds its arrows to the row's parent. The
        // finished builder is converted to the SceneObject that is returned.
        return display.Children(
            BuildGoldCounter(),
            menu.BuildLevel(),
            menu.BuildTools(),
            counter,
            orders,
            menu.BuildFarewell(),
            shelf,
            boosts,
            menu.BuildOrderTooltip(),
            menu.BuildMoreOrdersTooltip());
    }

    /// <summary>
    /// Builds the gold counter. Its left edge is at 20 minus the overhang, so with an overhang of
    /// 300 it lies at -280, outside the game area. The level subtracts the same overhang from 350,
    /// which keeps the gap at 350 - (20 + 312) = 18 units in every window.
    /// </summary>
    private static UiBuilder BuildGoldCounter() =>
        Ui.Box("gold", Styles.Pill).Size(312, 104).Row(gap: 12).AlignChildren(Anchor.Left).With<FeedbackAnimation>()
            .AsTutorialTarget("purse").AdaptToWindow(static gold => gold.TopLeft(20 - InGameLayout.Overhang, 20)).Children(
            Ui.Image("ui/coin").Size(66, 66),
            Ui.Text("0", Styles.Number).With(new AmountBinding { path = "player.gold" }).ShrinkToFit(190));

    /// <summary>Builds the player's level with a progress bar. Tapping it shows how far away the next level is.</summary>
    private UiBuilder BuildLevel() =>
        Ui.Box("level").Size(334, 120).With<Button>().StoreIn(out LevelButton)
            .AdaptToWindow(static level => level.TopLeft(350 - InGameLayout.Overhang, 8)).Children(
            Ui.Box("pill", Styles.Pill).Size(300, 104).TopRight(0, 12).Children(
                Ui.Box("progress", Styles.Bar).Fill(sides: 60, top: 26, bottom: 38).Offset(20).Children(
                    Ui.Box("done", Styles.GreenBar).Fill().BindFillAmount("player.xpProgress"))),
            Ui.Image("ui/star").Size(120, 120).Left(0).Children(
                Ui.BoundText("player.xpLevel", Styles.Strong).Offset(0, -4)));

    /// <summary>Builds the buttons for shop, screenshots and settings.</summary>
    private UiBuilder BuildTools() =>
        Ui.Row(gap: 14).AdaptToWindow(static tools => tools.TopRight(20 - InGameLayout.Overhang, 16)).Children(
            Ui.IconButton("ui/shop", Styles.Tool with { Sprite = "ui/button-orange" }).Size(112, 114)
                .AsTutorialTarget("shopButton").StoreIn(out ShopButton),
            Ui.IconButton("ui/camera", Styles.Tool).Size(112, 114).StoreIn(out ScreenshotButton),
            Ui.IconButton("ui/settings", Styles.Tool).Size(112, 114).StoreIn(out SettingsButton));

    /// <summary>Creates the component that shows short messages floating up over the farm.</summary>
    private static FloatingTextManager CreateFloatingTexts(SceneObject display) => new()
    {
        canvasTransform = display,
        editorColor = Color.Parse("#fff6d8"),
        editorFont = "",
        editorRectSize = new(420, 70),
        editorTranslation = 90,
    };

    /// <summary>Builds the row of orders, with special offers before the orders and the timer of the next order after them.</summary>
    private UiBuilder BuildOrders() =>
        Ui.Scroll<ScrollRectWithEvents>("orders").Top(138).FillWidth().Height(204).Row(gap: 12).Padding(new Insets(18, 0))
            .List("order.list.content", BuildOrderCard).StoreIn(out OrderScrollRect)
            .With<HiddenOrderArrows>().AsTutorialTarget("orders").Children(
                BuildStarterPackCard(),
                BuildChallengeCard(),
                BuildNextOrderTimer(),
                BuildMoreOrdersCard());

    /// <summary>
    /// Builds the card of the starter pack. It must be among the first two children of the row,
    /// because InGameLayout reads exactly those as the cards before the orders. While active, it
    /// adds its width of 206 and a gap of 12, so the counter grows from 2204 to 2422 in a window
    /// that is not wide. The 12 is a constant there and must match the row's gap. The card starts
    /// hidden and has no visibility binding, so it is switched through StarterPackOfferItem.
    /// </summary>
    private UiBuilder BuildStarterPackCard() =>
        Ui.Box("starter pack", Styles.PurpleCard).Size(206, 190).With<Button>().Hidden()
            .StoreIn(out StarterPackOfferItem).StoreIn(out StarterPackOfferItemButton).Children(
            Ui.Image("ui/pack-starter").Size(160, 142).Top(4),
            BuildCountdown(out StarterPackOfferItemTimer));

    /// <summary>Builds the card of the daily challenge, with the plants that the player must grow and the remaining time.</summary>
    private UiBuilder BuildChallengeCard() =>
        Ui.BoundImage("dailychallenge.button.bg").Size(200, 190).With<Button>().Hidden()
            .AsTutorialTarget("challenge").StoreIn(out DailyChallengeItem).Children(
            Ui.Row(gap: 2).Top(62).List("dailychallenge.list", BuildChallengePlant),
            Ui.BoundImage("dailychallenge.button.timer").Size(150, 48).Bottom(20).Children(
                Ui.Text("", Styles.Tag).Fill(sides: 12).ShrinkToFit().StoreIn(out DailyChallengeTimer)));

    /// <summary>
    /// Builds the timer of the next order. The click handler is attached right here, so the inner
    /// button needs no field, and only the wrapper is stored.
    /// </summary>
    private UiBuilder BuildNextOrderTimer() =>
        Ui.Row().StoreIn(out OrderTimer).Children(
            Ui.Box("next order", Styles.Wood).Size(160, 190).ShownIf("order.timer.active")
                .With<Button>().OnClick(ShowNextOrderHint).Children(
                Ui.Image("ui/clock").Size(72, 72).Top(28),
                Ui.BoundText("order.timer.text", Styles.Strong).FillWidth(20).Height(60).Bottom(34).ShrinkToFit()));

    /// <summary>Builds the card that offers more orders in return for watching a video.</summary>
    private UiBuilder BuildMoreOrdersCard() =>
        Ui.Row().With<Button>().StoreIn(out OrderRewarded).Children(
            Ui.Box("more orders", Styles.Video).Size(190, 190).ShownIf("order.rewarded.active").Children(
                Ui.Image("ui/more-orders").Size(120, 120).Top(16),
                Ui.Image("ui/video").Size(60, 60).Bottom(24)));

    /// <summary>
    /// Builds the card of an order, with the customer, the requested products and the reward. If only one product is requested, its amount
    /// is shown too.
    /// </summary>
    private static UiBuilder BuildOrderCard() =>
        Ui.Box("order", Styles.Card).Size(206, 190).With<Button>().Children(
            Ui.Box("ready", Styles.GreenCard).Fill().ShownForValues("state", "ready"),
            Ui.Box("chosen", Styles.ChosenCard).Fill().ShownForValues("state", "notReadyActive"),
            Ui.BoundImage("customerImage").Size(122, 122).TopLeft(10, 8),
            Ui.Column(gap: 2).AlignChildren(Anchor.Top)
                .AdaptToWindow(static requirements => requirements.TopRight(9, 9), static requirements => requirements.TopRight(13, 13)).Children(
                BuildRequirement(index: 0),
                BuildRequirement(index: 1),
                BuildRequirement(index: 2),
                Ui.BoundText("amount", Styles.Small).Size(60, 36).ShrinkToFit().ShownForValues("state", "notReady", "notReadyActive"),
                Ui.BoundText("amount", Styles.Tag).Size(60, 36).ShrinkToFit().ShownForValues("state", "ready")),
            BuildReward(Styles.Small).ShownForValues("state", "notReady", "notReadyActive"),
            BuildReward(Styles.Tag).ShownForValues("state", "ready"));

    /// <summary>
    /// Builds the reward label of an order. The style is fixed at creation, so BuildOrderCard
    /// creates two labels with the same binding and shows one depending on the state. The maximum
    /// width keeps long amounts clear of the products: in a wide window the label ends at 10 + 132
    /// = 142, and the product tiles start at 206 - 9 - 46 = 151.
    /// </summary>
    private static UiBuilder BuildReward(TextStyle style) =>
        Ui.Text("", style).BindText("reward", FarmUiElements.GoldFormat).ShrinkToFit()
            .AdaptToWindow(static gold => gold.BottomLeft(10, 16).MaxWidth(132), static gold => gold.BottomLeft(18, 18).MaxWidth(112));

    /// <summary>Builds the image of one of the products that the customer requests.</summary>
    private static UiBuilder BuildRequirement(int index) =>
        Ui.Box("wish", Styles.PalePanel).ShownIf($"requirement.{index}.active")
            .AdaptToWindow(static requirement => requirement.Size(46, 46), static requirement => requirement.Size(52, 52)).Children(
            Ui.BoundImage($"requirement.{index}.image")
                .AdaptToWindow(static product => product.Size(49, 49), static product => product.Size(56, 56)));

    /// <summary>Builds the image of a plant that the daily challenge requires.</summary>
    private static UiBuilder BuildChallengePlant() =>
        Ui.Box("wanted", Styles.PalePanel).Size(56, 56).Children(Ui.BoundImage("image").Size(54, 54));

    /// <summary>Builds the customer who waves goodbye after a delivery.</summary>
    private UiBuilder BuildFarewell()
    {
        // Created before the elements, because its fields CustomerImage and Hand are the targets
        // of the out arguments below.
        var farewell = new CustomerFarewell();
        FarewellAnimation = farewell;

        // The negative offset lets the hand stick out 40 units beyond the right edge of the
        // customer's image.
        return Ui.Box("farewell").Size(190, 190).With(farewell).Hidden().Children(
            Ui.Image("").Fill().StoreIn(out farewell.CustomerImage),
            Ui.Image("ui/wave").Size(92, 92).BottomRight(-40, 4).StoreIn(out farewell.Hand));
    }

    /// <summary>Builds the boost buttons above the seed shelf. Each button is visible only while its boost or offer is available.</summary>
    private UiBuilder BuildBoostButtons() =>
        Ui.Row(gap: 14).AlignChildren(Anchor.Bottom).BottomRight(22, 214).AsTutorialTarget("boosts").Children(
            BuildSeedBoostButton(),
            BuildHarvestBoostButton(),
            BuildBoosterPackButton());

    /// <summary>
    /// Builds the seed boost button. The outer list of values decides about the whole button, the
    /// inner ones about its parts: "ready" shows the video badge, "active" the remaining time, and
    /// other values hide everything.
    /// </summary>
    private UiBuilder BuildSeedBoostButton() =>
        Ui.Box("seed boost").Size(136, 142).With<Button>().StoreIn(out SeedBoostButton)
            .ShownForValues("catalogue.boostbutton.state", "ready", "active").Children(
            Ui.Image("ui/round-green").Fill(),
            Ui.Image("ui/seeds").Size(92, 92).Offset(0, 10),
            Ui.Image("ui/video").Size(60, 60).BottomRight(-16, -12).ShownForValues("catalogue.boostbutton.state", "ready"),
            Ui.BoundText("catalogue.boostbutton.timer", Styles.Tag).Bottom(8).ShownForValues("catalogue.boostbutton.state", "active"));

    /// <summary>
    /// Builds the harvest boost button. A new state must be added to the outer list and also to an
    /// icon and to the badge or the timer, or parts will be missing. For example, "activeX4" shows
    /// the bound icon and the timer, while "readyX4" shows the fixed X4 image and the video badge.
    /// The bound icon uses the same path as the harvester, so both show the same picture.
    /// </summary>
    private UiBuilder BuildHarvestBoostButton() =>
        Ui.Box("harvest boost").Size(136, 142).With<Button>().StoreIn(out HarvestAccelerateButton)
            .ShownForValues("harvest.accelerate", "readyX2", "readyX4", "activeX2", "activeX4").Children(
            Ui.Image("ui/round-orange").Fill(),
            Ui.Image("ui/collectX2").Size(96, 96).Offset(-5, 14).ShownForValues("harvest.accelerate", "readyX2"),
            Ui.Image("ui/collectX4").Size(96, 96).Offset(-5, 14).ShownForValues("harvest.accelerate", "readyX4"),
            Ui.BoundImage("harvest.collect.icon").Size(96, 96).Offset(-5, 14).ShownForValues("harvest.accelerate", "activeX2", "activeX4"),
            Ui.Image("ui/video").Size(60, 60).BottomRight(-16, -12).ShownForValues("harvest.accelerate", "readyX2", "readyX4"),
            Ui.BoundText("harvest.accelerate.timer", Styles.Tag).Bottom(8).ShownForValues("harvest.accelerate", "activeX2", "activeX4"));

    /// <summary>
    /// Builds the booster pack button, which is switched through BoosterPackOfferItem. It is the
    /// widest of the row: with all three buttons, the row takes 136 + 14 + 136 + 14 + 190 = 490
    /// units. InGameLayout then needs 294 free units to place the row beside the shelf, as it
    /// shrinks it there to 0.6 at most. With less space, the row goes onto the shelf.
    /// </summary>
    private UiBuilder BuildBoosterPackButton() =>
        Ui.Box("booster pack", Styles.PurpleCard).Size(190, 186).With<Button>().Hidden()
            .StoreIn(out BoosterPackOfferItem).StoreIn(out BoosterPackOfferItemButton).Children(
            Ui.Image("ui/pack-booster").Size(156, 138).Top(4),
            BuildCountdown(out BoosterPackOfferItemTimer));

    /// <summary>Builds the label with the remaining time of an offer.</summary>
    private static UiBuilder BuildCountdown(out Label timeLabel) =>
        Ui.Image("ui/dailychallenge_timer_normal").Size(150, 48).Bottom(20).Children(
            Ui.Text("", Styles.Tag).Fill(sides: 12).ShrinkToFit().StoreIn(out timeLabel));

    /// <summary>Builds the shelf with the storage button, the seeds and the harvester.</summary>
    private UiBuilder BuildShelf() =>
        Ui.Box("shelf").Bottom(-40).FillWidth(-20).Height(310).Children(
            Ui.Box("board", Styles.WoodPanel).Fill().StoreIn(out _shelfBoard).Children(

                // In a very narrow window, the area below the screen is visible.
                Ui.Box("foot", Styles.WoodPanel).Fill(bottom: -6000)),
            Ui.IconButton("ui/basket", Styles.Round).Size(164, 174).Offset(0, 20).StoreIn(out StorageButton)
                .AsTutorialTarget("storageButton").AdaptToWindow(static storage => storage.Right(30), static storage => storage.Left(40)),
            BuildSeedList(),
            BuildHarvester());

    /// <summary>
    /// Builds the scrollable seeds. FitSeedList leaves 34 units on the left and 396 on the right in
    /// a wide window, otherwise 215 on each side. The gap of -2 lets wide-window cards overlap
    /// slightly: ten cards take 10 * 128 - 9 * 2 = 1262 units there, compared to 1490 otherwise.
    /// </summary>
    private UiBuilder BuildSeedList() =>
        Ui.Scroll("seeds").FillHeight(top: 24, bottom: 54).Row()
            .List("catalogue.content", BuildSeedCard).StoreIn(out CatalogueScrollRect).With<ListEdgeFade>().AsTutorialTarget("seeds")
            .AdaptToWindow(InGameLayout.FitSeedList)
            .AdaptToWindow(static seeds => seeds.Gap(-2), static seeds => seeds.Gap(10));

    /// <summary>
    /// Builds the harvester. In a wide window it stands to the left of the storage button, which
    /// ends at 30 + 164 = 194 from the right. The harvester covers 208 to 372, within the 396 units
    /// that InGameLayout keeps free after the seeds. A larger button or offset needs a larger
    /// SpaceAfterSeeds.
    /// </summary>
    private static UiBuilder BuildHarvester()
    {
        // The component needs its collectorImage before the first touch, as it hides that image on
        // pointer down and shows it again on pointer up. The round button around it stays visible.
        var harvester = new HarvesterButton();
        return Ui.Box("harvester", Styles.RoundGreen).Size(164, 174).Offset(0, 20).With(harvester).AsTutorialTarget("harvester")
            .AdaptToWindow(static button => button.Right(208), static button => button.Right(40)).Children(
            Ui.BoundImage("harvest.collect.icon").Size(110, 110).Offset(0, 6).StoreIn(out harvester.collectorImage));
    }

    /// <summary>
    /// Builds the card of a seed that can be bought. The cards are narrower in a wide window, so that all of them fit side by side.
    /// </summary>
    private static UiBuilder BuildSeedCard() =>
        Ui.Box("seed", Styles.Card).Height(206).EnabledIfUnlocked("state")
            .AdaptToWindow(static seed => seed.Width(128), static seed => seed.Width(140)).Children(
            Ui.BoundImage("image").BindColor("image.color")
                .AdaptToWindow(static image => image.Size(98, 104).Top(16), static image => image.Size(104, 104).Top(24)),
            Ui.Text("", Styles.Small).BindText("price", FarmUiElements.GoldFormat).ShrinkToFit().Bottom(32)
                .With<FeedbackAnimation>().ShownForValues("state", "unlocked")
                .AdaptToWindow(static price => price.MaxWidth(108), static price => price.MaxWidth(118)),
            Ui.LockedOverlay("unlockLevel", isSlim: true));

    /// <summary>Builds the tooltip with the selected customer's message, requirements and reward.</summary>
    private UiBuilder BuildOrderTooltip()
    {
        var tooltip = new OrderTooltip();
        // The whole bubble is the button, and the "Deliver!" box has none of its own. Background
        // and arrows ignore the layout, so they take no space in the column. In the narrower
        // bubble, 460 minus 24 of padding on both sides leaves 412 units, which is the wrap width
        // of the text and also the space for three amounts of 120 with two gaps of 26.
        return Ui.Box("order tooltip", Styles.Bubble).Padding(new Insets(24, 48, 24, 36)).Top(368).Column(gap: 18)
            .With(tooltip).With<Button>().With<PopIn>().Hidden().AsTutorialTarget("orderTooltip").StoreIn(out OrderToolTip)
            .AdaptToWindow(static bubble => bubble.Width(500), static bubble => bubble.Width(460)).Children(
                Ui.Box("ready", Styles.GreenBubble).IgnoreLayout().Fill().ShownForValues("order.tooltip.state", "ready"),
                Ui.Image("ui/tooltip-arrow").IgnoreLayout().Top(-36).ShownForValues("order.tooltip.state", "notReady")
                    .StoreIn(out tooltip.notReadyArrow),
                Ui.Image("ui/tooltip-arrow-green").IgnoreLayout().Top(-36).ShownForValues("order.tooltip.state", "ready")
                    .AsTutorialTarget("orderArrow").StoreIn(out tooltip.readyArrow),

                // The text always takes three lines, so that the buttons below it have the same position for every customer.
                Ui.BoundText("order.tooltip.text", Styles.Small).Wrap(412).Height(120).ShrinkToFit(),
                Ui.Row(gap: 26).Children(
                    BuildTooltipRequirement(index: 0),
                    BuildTooltipRequirement(index: 1),
                    BuildTooltipRequirement(index: 2)),
                Ui.Row(gap: 12).Children(
                    Ui.Image("ui/coin").Size(64, 64).StoreIn(out tooltip.coinImage),
                    Ui.BoundText("order.tooltip.reward", Styles.Number).ShrinkToFit(290)),
                Ui.Box("deliver", Styles.Green).Row().ShownForValues("order.tooltip.state", "ready").AsTutorialTarget("deliverButton")
                    .Children(Ui.Text("Deliver!", Styles.Strong)));
    }

    /// <summary>
    /// Builds the UI element that shows a required product and its amount, or the missing amount if the player does not have enough.
    /// </summary>
    private static UiBuilder BuildTooltipRequirement(int index) =>
        Ui.Column(gap: 4).ShownIf($"order.tooltip.requirement.{index}.active").Children(
            Ui.BoundImage($"order.tooltip.requirement.{index}.image").Size(104, 104).Children(
                Ui.Image("ui/check").Size(56, 56).BottomRight(-14, -10).ShownForValues($"order.tooltip.storage.{index}.state", "ready")),
            Ui.BoundText($"order.tooltip.requirement.{index}.need", Styles.Body)
                .BindColor($"order.tooltip.requirement.{index}.text.color")
                .AdaptToWindow(static text => text.Height(Layout.IsWide ? 84 : 60).With<Label>(static label => label.Wraps = Layout.IsWide))
                .ShrinkToFit(120));

    /// <summary>Builds the tooltip that asks whether the player wants to watch a video for more orders.</summary>
    private UiBuilder BuildMoreOrdersTooltip()
    {
        var tooltip = new RewardedTooltip();
        // Unlike the order tooltip, this bubble has no button of its own, only the one stored in
        // tooltip.yes. It starts 20 units below the counter, which ends at 348, and its arrow
        // reaches 36 units up from there.
        return Ui.Box("more orders bubble", Styles.Bubble).Width(460).Top(368).Column(gap: 18).With(tooltip).With<PopIn>().Hidden()
            .With<Image>(static bubble => bubble.IsTouchable = true).StoreIn(out RewardedTooltip).Children(
                Ui.Image("ui/tooltip-arrow").IgnoreLayout().Top(-36).StoreIn(out tooltip.arrow),
                Ui.Image("ui/more-orders").Size(130, 130),
                Ui.Text("Watch a video for\n3 more orders?", Styles.Body),
                Ui.IconTextButton("ui/video", "Yes!", Styles.Green).StoreIn(out tooltip.yes));
    }
}
