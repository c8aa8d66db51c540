/*
 * Plays with the row of orders in the HUD of a headless game by tap, drag, key and resized window,
 * and checks the tooltips, the scroll position and the orders of the player. Tests change the
 * orders directly or through the order service and then run the host, so that the cards catch up.
 * Orders and GetCard use the same index, but both look it up anew on each call, so tests keep an
 * order or position in a variable if they need it after a change. Waiting times matter, because a
 * second tap soon after the first counts as a double click and is ignored.
 */
using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the row of customers and the tooltips of their orders.</summary>
public sealed class OrderStripTests : IDisposable
{
    /// <summary>
    /// Ads are on because the offer of more orders depends on a rewarded video.
    /// </summary>
    private readonly HeadlessGame _game = new(hasAds: true);
    private readonly InGameMenu _display;

    public OrderStripTests() => _display = _game.GetMenu<InGameMenu>();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Tests remove orders from this list and change them in place, so it has to be the list of the
    /// player and not a copy.
    /// </summary>
    private List<OrderData> Orders => _game.Player.orders.activeOrders;

    /// <summary>
    /// Finds the card by its current place in the row. After orders have been added, the host has
    /// to run first, so that their cards exist.
    /// </summary>
    private SceneObject GetCard(int orderIndex) => _display.OrderScrollRect.GetCurrentListItems()[orderIndex].Object;

    private bool IsTooltipOpen => _display.OrderToolTip.Object.ActiveInHierarchy;

    [Fact]
    public void TheTooltipDeliversAnOrderOnceAllProductsAreAvailable()
    {
        var order = Orders[0];
        var goldBefore = _game.Player.softCurrency;
        _game.Host.Tap(GetCard(0));
        // The products are missing, so this tap must neither deliver the order nor close the
        // tooltip.
        _game.Tap(_display.OrderToolTip);
        Assert.True(IsTooltipOpen);
        Assert.Contains(order, Orders);

        StockProductsFor(order);
        _game.Tap(_display.OrderToolTip);
        Assert.False(IsTooltipOpen);
        Assert.DoesNotContain(order, Orders);
        // The exact sum shows that the reward is paid once, although the tooltip has been tapped
        // twice.
        Assert.Equal(goldBefore + order.rewardGold, _game.Player.softCurrency);
    }

    /// <summary>Players serve several customers in a row and expect each of them where they last saw them.</summary>
    [Fact]
    public void CustomersKeepTheirPositionWhenLaterCustomersLeave()
    {
        Rendering.SetWindow(1600, 900);
        GameServices.GetOrders().bulkGenerate(6);
        // Lets the row come to rest, because the position measured next is the reference for all
        // later ones.
        _game.Host.Run(2);
        var initialX = GetCard(0).Position.X;
        // Removes orders from the end, so the card at index 0 belongs to the same customer
        // throughout. The loop stops when this customer is the last one left.
        while (Orders.Count > 1)
        {
            Orders.RemoveAt(Orders.Count - 1);
            TestFarm.UpdateOrderCards();

            // A tap on the farm does not move the customers either.
            _game.Host.Tap(_game.GetScreenPosition(0, 0));
            _game.Host.Run(0.5);
            Assert.Equal(initialX, GetCard(0).Position.X, 0.01f);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(6)]
    public void TheTooltipFollowsItsCustomerWhenTheWindowIsResized(int customerIndex)
    {
        Rendering.SetWindow(1366, 768);
        GameServices.GetOrders().bulkGenerate(6);
        _game.Host.Run(1);
        _game.Host.Tap(GetCard(customerIndex));
        // The window gets narrower twice and then wider than at the start, so the row has to adapt
        // in both directions while the tooltip stays open.
        foreach (var (width, height) in new[] { (1100, 700), (560, 900), (1600, 900) })
        {
            Rendering.SetWindow(width, height);
            _game.Host.Run(1);
            Assert.True(IsTooltipOpen);
            // Compares the arrow of the tooltip with the card after each change, because both
            // move. A fixed position would not show whether they still belong together.
            Assert.Equal(GetCard(customerIndex).Position.X, _display.OrderToolTip.notReadyArrow.Position.X, 0.1f);
        }
    }

    /// <summary>Many people double-click everything, so the second click must have no effect.</summary>
    [Fact]
    public void TheSecondClickOfADoubleClickDoesNotReachThePlantBelow()
    {
        // Fill the farm, so that there is a plant below the tooltip.
        _game.BuyAllTiles();
        // Each pass plants one tomato, so the loop ends when the last empty tile is taken.
        while (GridUtils.HasEmptyTile(_game.Pool.gridEntity!))
        {
            _game.PlaceOnEmptyTiles(size: 1, cell => _game.AddCrop("tomato", level: 2, cell.x, cell.y));
        }

        // With the products in stock, the first click on the tooltip delivers the order. Otherwise
        // the tooltip would stay open and catch the second click itself.
        StockProductsFor(Orders[0]);
        _game.Host.Tap(GetCard(0));
        // Separates the tap on the card from the taps on the tooltip, so that these are not taken
        // for a double click.
        _game.Host.Run(0.5);

        // The first click delivers the order and closes the tooltip.
        var tooltip = _display.OrderToolTip.Object;
        // The variable keeps the element, since both this tap and the later ones need its position
        // after the tooltip has closed.
        _game.Host.Tap(tooltip);
        _game.Host.Tap(tooltip);
        _game.Host.Run(0.5);
        Assert.False(IsTooltipOpen);
        // If the second click had reached the plant, its info panel would be the active menu now.
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);

        // A later click at the same position reaches the plant.
        _game.Host.Tap(tooltip);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemInfo, _game.ActiveMenu);
    }

    [Fact]
    public void ADoubleClickThatClosesAMenuOpensNoOrderBehindIt()
    {
        // The panel of the storage grows with the number of products. With all of them, its close button is in front of an order.
        foreach (var product in _game.Config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1);
        }

        _game.ShowMenu(MenuType.Storage);
        // A share of the window size, not the position of an element: 90 % of the width and 83.5 %
        // of the height. The point lies on both the close button and the order only while the
        // storage lists all products.
        var edgeOfCloseButton = new Vector2(Screen.Width * 0.9f, Screen.Height * 0.835f);
        _game.Host.Tap(edgeOfCloseButton);
        // The first tap has closed the storage, so this one falls on the order behind it.
        _game.Host.Tap(edgeOfCloseButton);
        Assert.False(IsTooltipOpen);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);

        // A later click at the same position opens the order.
        _game.Host.Run(0.5);
        _game.Host.Tap(edgeOfCloseButton);
        Assert.True(IsTooltipOpen);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void AnArrowLeadsToAReadyOrderOutsideTheVisibleArea(int readyOrderIndex)
    {
        const string Arrow = "ui/onward";
        GameServices.GetOrders().bulkGenerate(6);
        _game.Host.Run(0.5);
        // No order is ready yet, so there must be no arrow. This also shows that the arrow found
        // later is due to the changes below.
        Assert.Null(SceneObject.Find(Arrow));

        // Only one order can be delivered.
        for (var i = 0; i < Orders.Count; i++)
        {
            // One piece of each product is enough for the chosen order, while the others need
            // 1000. Stocking the chosen order therefore cannot make another one ready.
            var amount = i == readyOrderIndex ? 1 : 1000;
            Orders[i].requirements = Orders[i].requirements.Keys.ToDictionary(static product => product, _ => amount);
        }

        StockProductsFor(Orders[readyOrderIndex]);

        // Scrolls to the other end of the row.
        var farthestCard = GetCard(Orders.Count - 1 - readyOrderIndex).Get<UiTransform>()!;
        // The index of the card is mirrored: 0 leads to the last card, and 5 to the card five
        // places before the last. Scrolling there moves the ready order out of view.
        GetCard(0).GetInParents<ScrollView>()!.ScrollIntoView(farthestCard, farthestCard.Area);
        _game.Host.Run(1.2);
        var arrowArea = GetScreenArea(SceneObject.Find(Arrow)!);
        // The left edge may be at most the window width minus the width of the arrow, so the whole
        // arrow is inside the window horizontally.
        Assert.InRange(arrowArea.X, 0, Screen.Width - arrowArea.Width);

        _game.Tap(Arrow);
        // The order has to scroll into view before the arrow disappears, so the check needs this
        // time.
        _game.Host.Run(0.6);
        Assert.Null(SceneObject.Find(Arrow));

        // The order is visible now.
        Assert.InRange(GetScreenArea(GetCard(readyOrderIndex)).Right, 200, Screen.Width);
    }

    [Fact]
    public void TheTooltipMovesToTheTappedOrderAndClosesAtTheNextTap()
    {
        _game.Host.Tap(GetCard(0));
        var initialArrowX = _display.OrderToolTip.notReadyArrow.Position.X;
        _game.Host.Tap(GetCard(2));
        // The card at index 2 is further right than the one at index 0. Two quick taps on
        // different cards both count, unlike two on the same card.
        Assert.True(_display.OrderToolTip.notReadyArrow.Position.X > initialArrowX);

        // Many people double-click everything, so the second click is ignored.
        _game.Host.Tap(GetCard(2));
        Assert.True(IsTooltipOpen);

        // After 0.3 seconds, a tap on the same card counts as a new one and closes the tooltip.
        _game.Host.Run(0.3);
        _game.Host.Tap(GetCard(2));
        Assert.False(IsTooltipOpen);

        _game.Host.Tap(GetCard(0));
        // The centre of the window lies outside the row, so this tap closes the tooltip without
        // choosing another order.
        _game.Host.Tap(new Vector2(Screen.Width / 2f, Screen.Height / 2f));
        Assert.False(IsTooltipOpen);
    }

    [Fact]
    public void EscapeClosesTheTooltipBeforeItOpensTheSettings()
    {
        _game.Host.Tap(GetCard(0));
        // One key press must take one step only: it closes the tooltip and leaves the settings for
        // the next press.
        _game.Host.PressKeys(Key.Escape);
        Assert.False(IsTooltipOpen);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);

        _game.Host.PressKeys(Key.Escape);
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    [Fact]
    public void EscapeClosesTheOfferOfMoreOrdersBeforeItOpensTheSettings()
    {
        _game.WaitForRewardedVideo();
        _game.Host.RunFrames(5);
        // Has to come after the video is available, because it decides whether the offer can be
        // clicked.
        UiUtils.Order.UpdateOrderRewarded();
        _display.OrderRewarded.Click();

        // The second click of a double click does not close the offer.
        _game.Host.Run(0.2);
        // A pause of 0.2 seconds is still short enough for a double click.
        _display.OrderRewarded.Click();
        _game.Host.Run(0.5);
        Assert.True(_display.RewardedTooltip.Object.ActiveInHierarchy);

        _game.Host.PressKeys(Key.Escape);
        Assert.False(_display.RewardedTooltip.Object.ActiveInHierarchy);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);

        _game.Host.PressKeys(Key.Escape);
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    [Fact]
    public void TheKeyboardFocusStaysOnItsCustomerWhenAnotherArrives()
    {
        GameServices.GetOrders().bulkGenerate(2);
        _game.Host.Run(0.5);
        Focus.MoveTo(GetCard(1).Get<IFocusable>()!);
        GameServices.GetOrders().bulkGenerate(1);
        _game.Host.Run(0.5);
        // Compares the element that has the focus with the card, so the test fails if the focus is
        // lost or has moved to a neighbour.
        Assert.Same(GetCard(1), Assert.IsAssignableFrom<Component>(Focus.Owner).Object);
    }

    /// <summary>The tap may be processed before or after the arrival. On a slow machine, it may refer to an outdated image.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TappingACustomerWhileAnotherArrivesOpensTheRightOrder(bool isProcessedAfterArrival)
    {
        var card = GetCard(2);
        // The area is local to the card. Its centre is converted to world coordinates first and
        // then to the screen, where touches are reported.
        var position = Camera.Main.WorldToScreen(Vector2.Transform(card.Get<UiTransform>()!.Area.Center, card.WorldMatrix));
        // Records the number of the frame that the player sees now. If the press is processed
        // after the arrival, the game can still tell which image it refers to.
        var press = new InputEvent(InputKind.PointerDown, Point: position, VisibleFrame: Rendering.FrameNumber);
        // The same two steps in both orders. Each is followed by a frame, so the first has taken
        // effect before the second begins.
        Action[] steps = isProcessedAfterArrival ? [AddOrder, Press] : [Press, AddOrder];
        foreach (var step in steps)
        {
            step();
            _game.Host.RunFrames();
        }

        _game.Host.Release(position);
        _game.Host.Run(0.3);
        Assert.True(IsTooltipOpen);
        // The tooltip being open is not enough, since it could show a neighbour. The reward tells
        // which order it shows.
        Assert.Equal(Orders[2].rewardGold, UiUtils.uiContext.GetValue<int>("order.tooltip.reward"));

        void Press() => HostInput.Add(press);
        // Hands the arrival to the tweens with no delay instead of calling it here, so it happens
        // while the host runs the next frame.
        static void AddOrder() => Tweens.CallAfter(0, static () => GameServices.GetOrders().bulkGenerate(1));
    }

    /// <summary>The touch closes the tooltip and still starts harvesting.</summary>
    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1400, 900)]
    public void TheSickleHarvestsWhileATooltipIsOpen(int width, int height)
    {
        Rendering.SetWindow(width, height);
        _game.Host.Run(0.5);
        var plant = _game.Pool.GetGroup(GameMatcher.Crop).Entities.First(static crop => crop.crop.data.level > 1);
        // Gives the plant fruit, so that the zero at the end proves a harvest and not a plant that
        // was empty from the start.
        plant.crop.data.fruitAmount = 7;
        var cell = plant.gridElement.origin;
        _game.Host.Tap(GetCard(0));
        _game.Host.Run(1);
        Assert.True(IsTooltipOpen);

        // A single gesture has to do both: its touch closes the tooltip, and its movement harvests
        // the plant.
        _game.DragSickleTo(cell.x, cell.y);
        _game.Host.RunFrames(3);
        Assert.Equal(0, plant.crop.data.fruitAmount);
        Assert.False(IsTooltipOpen);
    }

    [Fact]
    public void AnOrderCanBeDeliveredFromItsTooltipWhenAnotherOrderHasArrived()
    {
        _game.Host.Tap(GetCard(0));
        // Keeps the order itself, because the test has to find out later whether this very order
        // is gone, whatever its index is by then.
        var order = Orders[0];
        GameServices.GetOrders().bulkGenerate(1);
        _game.Host.RunFrames(2);
        StockProductsFor(order);
        // Measured before the delivery, which removes the card of this customer.
        var customerX = GetCard(0).Position.X;
        _game.Tap(_display.OrderToolTip);
        Assert.DoesNotContain(order, Orders);

        // The customer waves where they were waiting.
        Assert.Equal(customerX, _display.FarewellAnimation.Object.Position.X, 0.01f);
    }

    /// <summary>If the new order had closed the tooltip, the second tap would open it again.</summary>
    [Fact]
    public void ATapOnTheSameCustomerClosesTheTooltipWhenAnotherOrderHasArrived()
    {
        _game.Host.Tap(GetCard(1));
        GameServices.GetOrders().bulkGenerate(1);
        // Long enough for the next tap not to be ignored as part of a double click.
        _game.Host.Run(0.5);
        _game.Host.Tap(GetCard(1));
        Assert.False(IsTooltipOpen);
    }

    [Fact]
    public void APartlyHiddenOrderScrollsIntoView()
    {
        GameServices.GetOrders().bulkGenerate(3);
        _game.Host.RunFrames(2);
        // Takes the first card whose right edge is beyond the window. If all cards fitted, First
        // would throw, which is why the test adds orders beforehand.
        var partlyHiddenCard = Enumerable.Range(0, Orders.Count).Select(GetCard).First(card => GetRightEdge(card) > Screen.Width);
        var cardY = Camera.Main.WorldToScreen(new Vector2(0, partlyHiddenCard.Position.Y)).Y;
        // A point 15 pixels from the right edge of the window, at the height of the card. The
        // centre of the card may be outside the window and could not be tapped.
        var visiblePartOfCard = new Vector2(Screen.Width - 15, cardY);
        _game.Host.Tap(visiblePartOfCard);
        _game.Host.Run(0.3);
        // The row scrolls just far enough for the right edges of card and window to meet, with a
        // tolerance of one pixel.
        Assert.Equal(Screen.Width, GetRightEdge(partlyHiddenCard), 1f);
        Assert.InRange(GetRightEdge(_display.OrderToolTip.Object), 0, Screen.Width);
    }

    /// <summary>The row is sorted every second. A hidden timer comes after the offer of more orders.</summary>
    [Fact]
    public void TheTimerOfTheNextOrderIsReplacedWhenNoMoreOrdersFit()
    {
        var timer = _display.OrderTimer;
        var offerOfMoreOrders = _display.OrderRewarded.Object;
        // Slightly more than the second between two sortings, so at least one has taken place.
        _game.Host.Run(1.1);
        AssertAreLast(timer, offerOfMoreOrders);

        // Asks for as many orders as the row can hold, so there is no room left and no next order
        // to wait for.
        GameServices.GetOrders().bulkGenerate(OrderProvider.MaxOrders);
        _game.Host.Run(1.1);
        AssertAreLast(offerOfMoreOrders, timer);

        // The starter pack and the daily challenge always come first.
        Assert.Equal(0, _display.StarterPackOfferItem.SiblingIndex);
        Assert.Equal(1, _display.DailyChallengeItem.Object.SiblingIndex);

        // Compares the last two children in their order, so it fails if they are swapped or if a
        // card comes after them.
        static void AssertAreLast(SceneObject secondLast, SceneObject last) =>
            Assert.Equal([secondLast, last], last.Parent!.Children.TakeLast(2));
    }

    [Fact]
    public void ANewCustomerClosesTheOfferOfMoreOrders()
    {
        OpenOfferOfMoreOrders();
        Assert.InRange(GetRightEdge(_display.RewardedTooltip.Object), 0, Screen.Width);

        GameServices.GetOrders().bulkGenerate(1);
        // No frame has run since the arrival, so the offer must close immediately and not with the
        // next update.
        Assert.False(_display.RewardedTooltip.Object.ActiveInHierarchy);
    }

    /// <summary>A touch on the offer closes the tooltip of an order anyway, but a key press does not.</summary>
    [Fact]
    public void OpeningTheOfferOfMoreOrdersWithTheKeyboardClosesTheTooltip()
    {
        // Opens the tooltip by key, so that no touch is involved that would close it by itself.
        Focus.MoveTo(GetCard(3).Get<IFocusable>()!);
        _game.Host.PressKeys(Key.Enter);
        Assert.True(IsTooltipOpen);

        OpenOfferOfMoreOrders();
        Assert.True(_display.RewardedTooltip.Object.ActiveInHierarchy);
        Assert.False(IsTooltipOpen);
    }

    [Fact]
    public void AVideoCreatesThreeMoreOrders()
    {
        OpenOfferOfMoreOrders();
        // Counted after the offer is open and right before the video, so that an order arriving
        // during the preparation does not distort the result.
        var countBefore = Orders.Count;
        _game.Tap("Yes!");
        // The orders arrive when the video is over. The test waits for the first change and then
        // expects all three at once.
        _game.RunUntil(() => Orders.Count > countBefore);
        Assert.Equal(countBefore + 3, Orders.Count);
        Assert.False(_display.RewardedTooltip.Object.ActiveInHierarchy);
    }

    /// <summary>A player who serves several customers in a row taps the same position each time, so the button must not move.</summary>
    [Fact]
    public void TheDeliverButtonStaysInPlaceForStoriesOfAnyLength()
    {
        var buttonPositions = new List<float>();
        string[] stories =
        [
            "{0} is hungry.",
            "{0} dances until supper. Supper is late.",
            "“Wind from the west, hunger from everywhere,” reports {0}.",
        ];
        foreach (var story in stories)
        {
            Orders[0].story = story;
            Orders[0].requirements = new() { ["tomato"] = 1 };
            // Stocks the one tomato that the order needs, so that the tooltip offers the delivery.
            // Nothing is delivered, so the stock grows by one in each round.
            ProductUtils.AddRemoveProduct("tomato", 1);
            _game.Host.Tap(GetCard(0));
            _game.Host.Run(0.5);
            buttonPositions.Add(SceneObject.Find("deliver")!.Position.Y);
            // Closes the tooltip without delivering, so that the same order is at index 0 in the
            // next round and only its story differs.
            _game.Host.Tap(GetCard(0));
            _game.Host.Run(0.5);
        }

        // Repeats the first position as the expected value for all three stories, without any
        // tolerance.
        Assert.Equal([buttonPositions[0], buttonPositions[0], buttonPositions[0]], buttonPositions);
    }

    /// <summary>
    /// Converts the right end of the local area to world and then to screen coordinates. The result
    /// is in pixels and comparable with the width of the window.
    /// </summary>
    private static float GetRightEdge(SceneObject element)
    {
        var area = element.Get<UiTransform>()!.Area;
        return Camera.Main.WorldToScreen(Vector2.Transform(new Vector2(area.X + area.Width, 0), element.WorldMatrix)).X;
    }

    private static Rect GetScreenArea(SceneObject element) => element.Get<UiTransform>()!.ToScreen(element.Get<UiTransform>()!.Area);

    /// <summary>
    /// Adds the full amounts to whatever is in stock already, so there may be more than the order
    /// needs.
    /// </summary>
    private static void StockProductsFor(OrderData order)
    {
        foreach (var (product, amount) in order.requirements)
        {
            ProductUtils.AddRemoveProduct(product, amount);
        }
    }

    /// <summary>
    /// The order of the steps matters: the video has to be available before the offer is updated,
    /// and the offer has to be updated before its click. The final wait lets the tooltip of the
    /// offer finish opening, so that callers can measure or tap it.
    /// </summary>
    private void OpenOfferOfMoreOrders()
    {
        _game.WaitForRewardedVideo();
        _game.Host.RunFrames(5);
        UiUtils.Order.UpdateOrderRewarded();
        _display.OrderRewarded.Click();
        _game.Host.Run(0.7);
    }
}
