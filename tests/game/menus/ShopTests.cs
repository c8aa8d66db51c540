/*
 * Runs a headless game with a test shop in place of a real one and checks what players can buy,
 * what it costs and which messages they see. The constructor gives each test a rich player of
 * level 1 who owns all land, and a test then changes the level, the gold or the next outcome of
 * the shop to create its case. Purchases with gold are judged by the remaining gold, the active
 * menu and the entities in the pool. Purchases with money go through the test shop, which decides
 * the outcome, counts purchases and can report one later.
 */
using System.Numerics;
using Game.Tests.Services;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the shop menu, in which players buy items with gold and products with real money.</summary>
public sealed class ShopTests : IDisposable
{
    /// <summary>
    /// Enough for the items bought here, and the amount with which the tests compare the gold
    /// afterwards.
    /// </summary>
    private const int InitialGold = 1_000_000;
    private readonly TestShop _shop = new();
    private readonly HeadlessGame _game;

    public ShopTests()
    {
        // The shop is a field with an initializer, so it exists before this line passes its
        // Install method to the game.
        _game = new HeadlessGame(configure: _shop.Install);
        _game.Player.softCurrency = InitialGold;
        // At level 1 the first seed is unlocked and the second is still locked.
        _game.Player.xpLevel = 1;
        _game.BuyAllTiles();
        // The player was changed directly, so the UI context has to be updated by hand before the
        // frames below can show the new values.
        UiUtils.UpdateContext();
        _game.Host.RunFrames(2);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TappingASeedWithoutEnoughGoldShowsAMessage()
    {
        // One coin less than the price is the largest amount that must still be refused.
        var insufficientGold = _game.Config.crops["tomato"].purchaseCost[0] - 1;
        _game.Player.softCurrency = insufficientGold;
        var seed = _game.GetMenu<InGameMenu>().CatalogueScrollRect.GetCurrentListItems()[0].Object;
        var price = seed.GetInChildren<FeedbackAnimation>()!.Object.Get<UiTransform>()!;
        var initialPosition = price.AnchoredPosition;
        _game.Host.Tap(seed);
        // After 0.1 seconds the shaking is under way. A second later it must be over, with the
        // price exactly where it was.
        _game.Host.Run(0.1);

        // The price shakes before the message appears.
        Assert.NotEqual(initialPosition, price.AnchoredPosition);

        _game.Host.Run(1);
        Assert.Equal(initialPosition, price.AnchoredPosition);
        Assert.Equal(MenuType.CustomPopup, _game.ActiveMenu);
        Assert.Equal(insufficientGold, _game.Player.softCurrency);
        Assert.All(["Info", "not enough gold!", "okay"], text => Assert.Contains(text, _game.GetVisibleTexts()));
        Assert.Contains("Don't have enough currency.", _game.Log);
    }

    [Fact]
    public void OnlyUnlockedSeedsCanBeBought()
    {
        var seeds = _game.GetMenu<InGameMenu>().CatalogueScrollRect.GetCurrentListItems();
        var crops = _game.Pool.GetGroup(GameMatcher.Crop);
        var countBefore = crops.Count;
        // The first seed in the catalogue is the tomato, as the price in the assertion below
        // confirms.
        _game.Tap(seeds[0]);
        Assert.Equal(countBefore + 1, crops.Count);
        Assert.Equal(InitialGold - _game.Config.crops["tomato"].purchaseCost[0], _game.Player.softCurrency);

        // The next seed is locked.
        _game.Tap(seeds[1]);
        Assert.Equal(countBefore + 1, crops.Count);
    }

    [Fact]
    public void TheSeedOfANewLevelScrollsIntoView()
    {
        var list = _game.GetMenu<InGameMenu>().CatalogueScrollRect;
        var scrollView = list.Object.Get<ScrollView>()!;
        _game.Player.xpLevel = 30;
        UiUtils.UpdateContext();

        // The list has finished scrolling when the player returns to it.
        _game.Menus.PresentMenu(MenuType.LevelUp);
        _game.Host.Run(2);
        var seeds = list.GetCurrentListItems();
        // The last unlocked entry is the newest seed, because the list is sorted by level. If none
        // were unlocked, the index would be -1 and the next assertion would fail.
        var newestSeed = seeds.FindLast(static seed => UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked")!;

        // The newest seed is so far back that it is visible only if the list has scrolled.
        Assert.True(seeds.IndexOf(newestSeed) > 6);
        Assert.True(scrollView.IsInView(newestSeed.Object.Get<UiTransform>()!));
    }

    [Theory]
    [InlineData("Decorations", true)]
    [InlineData("Animals", true)]
    [InlineData("Animals", false)]
    public void TheShopClosesOnlyAfterASuccessfulPurchase(string tab, bool hasEnoughGold)
    {
        var goldBefore = hasEnoughGold ? InitialGold : 0;
        // A high level unlocks the first item of the tab, so only the gold decides about the
        // purchase.
        _game.Player.xpLevel = 50;
        _game.Player.softCurrency = goldBefore;
        _game.ShowMenu(MenuType.Shop);
        _game.Tap(tab);
        _game.Tap(_game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems()[0]);
        _game.Host.RunFrames(3);
        Assert.Equal(hasEnoughGold ? MenuType.InGame : MenuType.CustomPopup, _game.ActiveMenu);
        // Without gold, the amount must stay at 0, so it is not less than before and both sides
        // are false.
        Assert.Equal(hasEnoughGold, _game.Player.softCurrency < goldBefore);
    }

    [Fact]
    public void EachTabKeepsItsScrollPosition()
    {
        _game.Player.xpLevel = 50;
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("Decorations");
        var list = _game.GetMenu<ShopMenu>().scrollView.Object.Get<ScrollView>()!;
        // The compound assignment yields the moved position, so the variable holds the place to
        // which the list must return.
        var scrollPosition = list.Content!.AnchoredPosition += new Vector2(0, 900);
        _game.Tap("Animals");
        _game.Host.Run(0.5);
        // The last argument is a number of decimal places, so tiny rounding differences are
        // accepted.
        Assert.Equal(0, list.Content.AnchoredPosition.Y, 1);

        _game.Tap("Decorations");
        _game.Host.Run(0.5);
        Assert.Equal(scrollPosition.Y, list.Content.AnchoredPosition.Y, 1);
    }

    [Fact]
    public void TheShopOpensOnATabWithUnlockedItems()
    {
        // Decorations are unlocked first, so the shop must open on their tab.
        _game.Player.xpLevel = _game.Config.decoration.Values.Min(static decoration => decoration.unlockLevel);
        // The level is the lowest at which any decoration is unlocked, which is the earliest
        // moment when the shop has something to offer there.
        _game.ShowMenu(MenuType.Shop);

        // The player can look at a tab without unlocked items, but the shop does not open there again.
        _game.Tap("Animals");
        _game.Menus.HandleBackButton();
        _game.ShowMenu(MenuType.Shop);
        // Buying the first item reveals the open tab: only a purchase on the tab of the
        // decorations adds a decoration to the pool.
        _game.Tap(_game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems()[0]);
        _game.Host.RunFrames(3);
        Assert.Equal(1, _game.Pool.GetGroup(GameMatcher.Decoration).Count);

        // When the player returns, the last tab is open.
        _game.Player.xpLevel = _game.Config.buildings.Values.Min(static building => building.unlockLevel);
        // The level now unlocks a building, so the tab of the buildings has something to sell and
        // may be remembered.
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("Buildings");
        _game.Menus.Pop();
        _game.ShowMenu(MenuType.Shop);
        Assert.Equal("building", UiUtils.Shop.GetCurrentTab());
    }

    [Fact]
    public void AMessageDoesNotChangeTheOpenTab()
    {
        _game.Player.xpLevel = _game.Config.decoration.Values.Min(static decoration => decoration.unlockLevel);
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("Animals");
        Popup.ShowMessage("Remove Ads", "Purchase cancelled.");
        _game.Host.Run(0.5);
        // The last button of the popup is the one that closes it.
        var closeButton = _game.GetMenu<CustomPopupMenu>().Object.GetAllInChildren<Button>()[^1];
        _game.Tap(closeButton);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.Shop, _game.ActiveMenu);
        // Animals are still locked at this level. If the end of a message counted as a new visit,
        // the shop would switch to the decorations.
        Assert.Equal("animal", UiUtils.Shop.GetCurrentTab());
    }

    /// <summary>Many people double-click everything, so the second click must not buy an item below the message.</summary>
    [Fact]
    public void ADoubleClickOnAMessageBuysNothingBelow()
    {
        _game.Player.xpLevel = 50;
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("Decorations");
        _game.Player.softCurrency = 0;
        _game.Tap(_game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems()[0]);

        // The message says that there is not enough gold.
        _game.Host.Run(0.5);
        // The player must be able to afford the item now. Otherwise a second click that reached it
        // would buy nothing anyway, and the test would prove nothing.
        _game.Player.softCurrency = InitialGold;

        // The button is looked up once, before the first click closes the message, so both clicks
        // go to the same element.
        var closeButton = _game.GetMenu<CustomPopupMenu>().Object.GetAllInChildren<Button>()[^1].Object;
        _game.Host.Tap(closeButton);
        _game.Host.Tap(closeButton);
        Assert.Equal(MenuType.Shop, _game.ActiveMenu);
        Assert.Equal(InitialGold, _game.Player.softCurrency);
    }

    [Fact]
    public void OnlyLongListsHaveTwoColumns()
    {
        _game.ShowMenu(MenuType.Shop);
        (string Tab, bool HasTwoColumns)[] visits =
            [("Decorations", true), ("Animals", false), ("Decorations", true), ("Buildings", false)];
        // The decorations are visited twice, so the list must also change back from one column to
        // two.
        foreach (var (tab, hasTwoColumns) in visits)
        {
            _game.Tap(tab);
            _game.Host.RunFrames(3);
            var items = _game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems();
            // Items with the same height on the screen are in the same row.
            var areSideBySide = items[0].Object.Position.Y == items[1].Object.Position.Y;
            Assert.Equal(hasTwoColumns, areSideBySide);
        }
    }

    /// <summary>
    /// The game may fill the list before the player opens the shop for the first time, for example if a customer wants bread.
    /// </summary>
    [Fact]
    public void AllItemsAreInPlaceWhenTheShopOpensForTheFirstTime()
    {
        // The list is filled while the menu has not been shown yet, so the cards have to get their
        // size and place when it opens.
        UiUtils.Shop.UpdateShopList("building");
        UiUtils.Shop.UpdateTabs("building");
        _game.ShowMenu(MenuType.Shop);
        var items = _game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems();
        var cards = items.ConvertAll(static item => item.Object.Get<UiTransform>()!);
        Assert.All(cards, static card => Assert.True(card.Size is { X: > 800, Y: > 400 }, $"A card is only {card.Size} large."));
        // The vertical axis points upwards, so the first card is above the second.
        Assert.True(cards[0].Object.Position.Y > cards[1].Object.Position.Y);
    }

    /// <summary>A bakery needs a square of four free tiles, not just any four.</summary>
    [Fact]
    public void TheShopShowsHowManyTilesABuildingNeeds()
    {
        _game.Player.xpLevel = 50;
        var gridSize = _game.Config.grid.gridSize;

        // Every other tile is occupied, so there is no free square of four.
        for (var i = 0; i < gridSize.x * gridSize.y; i += 2)
        {
            // The index runs through the grid row by row. Of two neighbours in a row, one has an
            // even index and is occupied, so every square of four contains an occupied tile,
            // whether an even width gives stripes or an odd width gives a chessboard.
            var cell = new IntVector2(i % gridSize.x, i / gridSize.x);
            // A tile that already holds something is left as it is.
            _ = _game[cell.x, cell.y] ?? _game.AddCrop("tomato", level: 2, cell.x, cell.y);
        }

        _game.Host.RunFrames(2);
        _game.ShowMenu(MenuType.Shop);
        var card = _game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems()[0].Object;
        Assert.Equal(4, CountTileImages(card));

        _game.Host.Tap(card);
        _game.WaitForMenuAnimation();
        var popup = _game.GetMenu<CustomPopupMenu>().Object;
        Assert.Equal(MenuType.CustomPopup, _game.ActiveMenu);
        Assert.Equal(4, CountTileImages(popup));

        // A message that has nothing to do with space shows no tiles.
        _game.Menus.Pop();
        ErrorPopups.ShowNotEnoughGold();
        _game.WaitForMenuAnimation();
        // The same popup object shows both messages, so tiles left over from the first would be
        // counted here.
        Assert.Equal(0, CountTileImages(popup));

        static int CountTileImages(SceneObject element) =>
            element.GetAllInChildren<Image>().Count(static image => image.Object.Name == "ui/field");
    }

    [Fact]
    public void NewlyUnlockedItemsCanBeBoughtAtTheNextVisit()
    {
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("Animals");
        _game.Menus.Pop();
        // The level rises between the visits and nothing here updates the UI context, so opening
        // the shop must refresh the locked items.
        _game.Player.xpLevel = 50;
        _game.ShowMenu(MenuType.Shop);
        _game.Tap(_game.GetMenu<ShopMenu>().scrollView.GetCurrentListItems()[0]);
        Assert.True(_game.Player.softCurrency < InitialGold);
    }

    [Theory]
    [InlineData(PurchaseOutcome.Bought, "Purchase successful. Thank you very much!", true)]
    [InlineData(PurchaseOutcome.Cancelled, "Purchase cancelled.", false)]
    [InlineData(PurchaseOutcome.Deferred, "Your purchase has been sent for approval", false)]
    public void AMessageShowsTheResultOfAPurchase(PurchaseOutcome outcome, string expectedMessage, bool isOwned)
    {
        _shop.NextOutcome = outcome;
        _game.ShowMenu(MenuType.Shop);
        _game.Tap("offer button");
        _game.WaitForMenuAnimation();
        Assert.Contains(expectedMessage, _game.GetVisibleTexts());
        Assert.Equal(isOwned, _game.Player.hasRemoveAds);

        // Closes the message, which lies above the shop.
        _game.Menus.Pop();
        Assert.Equal(MenuType.Shop, _game.ActiveMenu);
        Assert.Equal(!isOwned, SceneObject.Find("offer button") != null);

        // Without the offer to remove ads, the list of items is in its normal position.
        const int OffsetForOffer = 125;
        // While the offer is there, the list is moved by 125 less the height reserved for the
        // banner. With a reserved height of 50, for example, 75 would be expected.
        var expectedY = isOwned ? 0 : OffsetForOffer - GameServices.GetAdManager().ReservedBannerHeight;
        Assert.Equal(expectedY, _game.GetMenu<ShopMenu>().shopContainer.Get<UiTransform>()!.AnchoredPosition.Y);
    }

    /// <summary>
    /// The shop may respond before the waiting popup covers the button. The second press must not buy the next, even better harvest.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADoublePressBuysAProductOnce(bool usesMouse)
    {
        UiUtils.Rewarded.ShowRewardedBoostMenu("harvest");
        _game.WaitForMenuAnimation();
        var button = SceneObject.Find("buy")!.Get<Button>()!;
        // The key goes to the focused element, so the button needs the focus before Enter is
        // pressed.
        Focus.MoveTo(button);
        Press();
        Press();
        _game.WaitForMenuAnimation();
        Assert.Equal(1, _shop.PurchaseCount);
        // One purchase gives a multiplier of 2. A second would have raised it further, even if the
        // purchases were counted wrongly.
        Assert.Equal(2, _game.Player.permanentHarvestMultiplier);

        // The test runs no frames between two presses, so the second comes as early as it can. The
        // mouse needs a press and a release, while the key is a single event added to the input.
        void Press()
        {
            if (usesMouse)
            {
                _game.Host.Press(GetScreenArea(button.Object).Center);
                _game.Host.Release(GetScreenArea(button.Object).Center);
            }
            else
            {
                HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
            }
        }
    }

    [Theory]
    [InlineData(MenuType.Shop)]
    [InlineData(MenuType.Storage)]
    public void TheOfferToRemoveAdsDisappearsAfterItsPurchase(MenuType menu)
    {
        _game.ShowMenu(menu);
        Assert.NotNull(SceneObject.Find("offer button"));
        // The product is bought without a tap on the button, so the open menu has to notice the
        // purchase by itself.
        GameServices.GetStoreManager().BuyProduct(StoreConfig.RemoveAds);
        _game.Host.RunFrames(2);
        Assert.Null(SceneObject.Find("offer button"));
    }

    /// <summary>Inside the panel, the offer covers neither the tabs nor the list, and leaves no gap when it disappears.</summary>
    /// <param name="initialWidth">The width of the window when the menu opens. The window is wide afterwards.</param>
    [Theory]
    [InlineData(MenuType.Shop, 1280)]
    [InlineData(MenuType.Shop, 600)]
    [InlineData(MenuType.Storage, 1280)]
    [InlineData(MenuType.Storage, 600)]
    public void TheOfferToRemoveAdsIsInsideThePanelInAWideWindow(MenuType type, int initialWidth)
    {
        Rendering.SetWindow(initialWidth, 800);
        ProductUtils.AddRemoveProduct("tomato", 1);
        _game.ShowMenu(type);
        var offer = SceneObject.Find("offer button")!;
        var panel = offer.Parent!;
        // A menu that was opened in a narrow window must rearrange itself here. If the window was
        // wide from the start, nothing changes.
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        var offerArea = GetScreenArea(offer);
        // This area is also the measure for the height of the panel after the purchase.
        var panelArea = GetScreenArea(panel);
        Assert.True(offerArea.X > panelArea.X);
        Assert.True(offerArea.Right < panelArea.Right);
        Assert.True(offerArea.Y > panelArea.Y);
        Assert.True(offerArea.Top < panelArea.Top);

        var tabsAndList = panel.GetAllInChildren<Component>().Where(static element => element is ScrollView or UITab).ToList();
        // Assert.All accepts an empty list, so without this line the next check could pass without
        // comparing anything.
        Assert.NotEmpty(tabsAndList);
        Assert.All(tabsAndList, element => Assert.False(Overlap(offerArea, GetScreenArea(element.Object))));

        _game.Tap("offer button");
        _game.WaitForMenuAnimation();
        _game.Menus.Pop();
        _game.WaitForMenuAnimation();

        // Without the offer, the panel of the storage is lower. The panel of the shop always has the same height.
        Assert.Equal(type == MenuType.Storage, GetScreenArea(panel).Height < panelArea.Height);

        // Two areas overlap if they do so on both axes. The comparisons are strict, so areas that
        // only touch at an edge do not count.
        static bool Overlap(Rect first, Rect second) =>
            first.X < second.Right && second.X < first.Right && first.Y < second.Top && second.Y < first.Top;
    }

    [Fact]
    public void WithoutAShopNothingIsOfferedForMoney()
    {
        // The constructor has installed a shop. The restart without a configuration removes it.
        _game.Restart();
        _game.ShowMenu(MenuType.Shop);
        Assert.Null(SceneObject.Find("offer button"));
    }

    [Fact]
    public void EscapeDoesNotCloseTheWaitingPopup()
    {
        Popup.ShowWaiting("Transaction in Progress");
        _game.Host.RunFrames(3);
        // The result is true although the popup stays open: the key counts as handled, so nothing
        // else should react to it.
        Assert.True(_game.Menus.HandleBackButton());
        Assert.Equal(MenuType.CustomPopup, _game.ActiveMenu);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnApprovedPurchaseIsReportedWhenThePlayerIsAtTheFarm(bool isInShop)
    {
        // The game also looks for approved purchases shortly after startup.
        _game.Host.Run(1.5);
        if (isInShop)
        {
            _game.ShowMenu(MenuType.Shop);
        }

        // The purchase is reported from outside, without any action of the player at this moment.
        _shop.ReportPurchase(StoreConfig.PermanentSeedBoost);
        _game.Host.Run(1.5);
        if (isInShop)
        {
            // In the shop, the message has to wait. It may appear only after the player has
            // returned to the farm.
            _game.Tap(_game.GetMenu<ShopMenu>().CloseButton);
        }

        _game.WaitForMenuAnimation();
        Assert.Contains("Your purchase got approved and completed!", _game.GetVisibleTexts());
        _game.Tap("Okay");
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        // Once the message is confirmed, the purchase must not be waiting any more, or it could be
        // reported again.
        Assert.False(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());
    }

    /// <summary>
    /// Converts the area of an element to screen coordinates, so that elements with different
    /// parents can be compared. The element must have a UiTransform.
    /// </summary>
    private static Rect GetScreenArea(SceneObject element) => element.Get<UiTransform>()!.ToScreen(element.Get<UiTransform>()!.Area);
}
