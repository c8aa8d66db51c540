/*
 * Checks the formatting helpers and the values that UiUtils writes for the HUD, storage,
 * catalogue, shop, orders, level-up menu, daily challenge and popup. A test changes the player's
 * data on a ManualFarm, calls the matching update and reads the result from the shared UI context.
 * Gold and experience are animated, so these tests also have to run the host for some time before
 * the new value appears. Lists are stored as comma-separated item paths, with the values of each
 * item below its own path.
 */
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>Tests the values that the HUD, the storage, the shop and the orders show.</summary>
public sealed class PresenterTests : IDisposable
{
    /// <summary>Tells <see cref="UiUtils.Order.UpdateOrders"/> that no tooltip has been opened or closed.</summary>
    private const int TooltipUnchanged = 0;

    /// <summary>Tells <see cref="UiUtils.Order.UpdateOrders"/> that the tooltip of the given order has been opened.</summary>
    private const int TooltipOpened = 1;

    /// <summary>Tells <see cref="UiUtils.Order.UpdateOrders"/> that the tooltip has been closed.</summary>
    private const int TooltipClosed = 2;

    /// <summary>
    /// The value differs from its shortened form, so tests can tell the order list, which shows
    /// "1.2k", from the tooltip, which stores the plain number.
    /// </summary>
    private const int OrderReward = 1200;

    private readonly ManualFarm _farm = new();

    private static Context Ui => UiUtils.uiContext;

    public void Dispose() => _farm.Dispose();

    /// <summary>Whole days are left out, so 25 hours are shown like one hour.</summary>
    [Theory]
    [InlineData(0, "00:00")]
    [InlineData(59.4, "00:59")]
    [InlineData(59.9996, "01:00")]
    [InlineData(3600, "1:00:00")]
    [InlineData(3725, "1:02:05")]
    [InlineData(86400, "00:00")]
    [InlineData(90000, "1:00:00")]
    [InlineData(-5, "00:00")]
    public void TimesAreFormattedLikeAClock(double seconds, string text) =>
        Assert.Equal(text, UiUtils.FormatTime(TimeSpan.FromMilliseconds(Math.Round(seconds * 1000))));

    /// <summary>
    /// Digits after the first decimal are cut off, not rounded: 1,950,000 becomes 1.9m, and 999,999
    /// stays below 1m. A decimal of zero is left out, so 1,099 is 1k. Negative amounts and those
    /// below 1,000 stay as they are.
    /// </summary>
    [Theory]
    [InlineData(-5, "-5")]
    [InlineData(999, "999")]
    [InlineData(1_099, "1k")]
    [InlineData(1_200, "1.2k")]
    [InlineData(999_999, "999.9k")]
    [InlineData(1_000_000, "1m")]
    [InlineData(1_950_000, "1.9m")]
    public void LargeSumsAreShortened(long amount, string text) => Assert.Equal(text, UiUtils.FormatGold(amount));

    /// <summary>
    /// The local price wins, except when it is a bare number that the price text repeats with a
    /// currency, as in the first row. In the third row the numbers differ, so the text belongs to
    /// another price and is not used.
    /// </summary>
    [Theory]
    [InlineData("4.99", "$4.99", "$4.99")]
    [InlineData("4,99 €", "5.49", "4,99 €")]
    [InlineData("4.99", "5.49", "4.99")]
    [InlineData("4.99", "", "4.99")]
    public void ThePriceOfTheStoreIsShownWithItsCurrencyIfKnown(string local, string text, string shown) =>
        Assert.Equal(shown, UiUtils.FormatPrice(new Product { localPrice = local, priceText = text }));

    [Fact]
    public void TheGoldCounterRunsToTheLatestAmountWithinASecond()
    {
        // The counter starts from the value in the context, so the test writes it there.
        // UpdateGold only starts the animation, and the old amount stays until the host runs.
        Ui.SetValue("player.gold", 100);
        _farm.Player.softCurrency = 400;
        UiUtils.Player.UpdateGold();
        Assert.Equal(100, Ui.GetValue("player.gold"));

        // The counter has moved half of the way from 100 to 400.
        _farm.Host.Run(0.5);
        // The exact middle is 250. The range leaves room for the length of the frames.
        Assert.InRange(Ui.GetValue<int>("player.gold"), 230, 270);

        // The new target arrives while the counter is still running, so it has to go on from about
        // 250. A float can't hold 20,000,001 and would give 20,000,000, so the last step has to
        // set the exact integer.
        _farm.Player.softCurrency = 20_000_001;
        UiUtils.Player.UpdateGold();
        _farm.Host.Run(1.1);
        Assert.Equal(20_000_001, Ui.GetValue("player.gold"));
    }

    [Fact]
    public void ANewLevelFillsTheProgressBarBeforeItRestarts()
    {
        const float ProgressInNewLevel = 0.1f;
        // The bar shows 0.8 and the new progress is only 0.1. A bar that simply ran to its target
        // would move backwards.
        Ui.SetValue("player.xpProgress", 0.8f);
        _farm.Player.xpAfterCurrentLevel = PlayerUtils.xpForNextLevel() / 10;

        // The bar fills up in 0.9 seconds. It then restarts, and reaches its new value in 0.8 seconds.
        UiUtils.Player.UpdateXp();
        // At 0.85 seconds the bar is just short of full, because filling takes 0.9 seconds.
        _farm.Host.Run(0.85);
        Assert.InRange(GetShownProgress(), 0.95f, 1);

        // One second in total is 0.1 seconds after the restart, so the bar is somewhere between 0
        // and its new value.
        _farm.Host.Run(0.15);
        Assert.InRange(GetShownProgress(), 0, ProgressInNewLevel);

        // Both parts take 0.9 + 0.8 = 1.7 seconds, and 1.8 have passed, so the value must be exact
        // now.
        _farm.Host.Run(0.8);
        Assert.Equal(ProgressInNewLevel, GetShownProgress());

        static float GetShownProgress() => Ui.GetValue<float>("player.xpProgress");
    }

    [Fact]
    public void TheStorageListsAvailableProductsStartingWithCrops()
    {
        // The tomato stays in the products with an amount of 0. It keeps its item number but is
        // left out of the list, so the listed numbers can have gaps.
        _farm.SetProductAmount("tomato", 0);
        _farm.SetProductAmount("wheat", 3);
        _farm.SetProductAmount("bread", 2);
        UiUtils.UpdateStorage();

        // Item 1 is the tomato, which is used up.
        Assert.Equal("storage.popup.list.item.0,storage.popup.list.item.2", Ui.GetValue("storage.popup.list.content"));
        Assert.Equal("wheat", Ui.GetValue("storage.popup.list.item.0.name"));
        Assert.Equal(3, Ui.GetValue("storage.popup.list.item.0.value"));
        Assert.Equal("bread", Ui.GetValue("storage.popup.list.item.2.name"));

        _farm.Player.products.Clear();
        UiUtils.UpdateStorage();
        // An empty storage writes the text "null" and not an empty string.
        Assert.Equal("null", Ui.GetValue("storage.popup.list.content"));
    }

    [Fact]
    public void SeedsAreUnlockedAtTheirLevel()
    {
        // No tab has been chosen yet, so this check has to come before UpdateCatalogueItems, which
        // stores the name of its tab.
        Assert.Equal("none", UiUtils.GetCurrentCatalogueTab());
        _farm.Player.xpLevel = 2;
        UiUtils.UpdateCatalogueItems("catalogue_cropTab");
        Assert.Equal("catalogue_cropTab", UiUtils.GetCurrentCatalogueTab());

        // The second and the third seed.
        Assert.Equal("unlocked", Ui.GetValue("catalogue.item.1.state"));
        Assert.Equal(10, Ui.GetValue("catalogue.item.1.price"));
        Assert.Equal("locked", Ui.GetValue("catalogue.item.2.state"));
        // A locked seed shows the level that unlocks it, here one above the player's.
        Assert.Equal(3, Ui.GetValue("catalogue.item.2.unlockLevel"));
    }

    [Fact]
    public void TheShopReportsANewTab()
    {
        var selectedTabs = new List<string>();
        // This tab is chosen before the listener is added, so it is not reported. It makes sure
        // that the next call is a real change of tabs.
        UiUtils.Shop.UpdateTabs("building");
        UiUtils.Shop.OnTabChanged += selectedTabs.Add;
        UiUtils.Shop.UpdateTabs("animal");
        Assert.Equal(["animal"], selectedTabs);
    }

    [Fact]
    public void UnlockingAnItemUpdatesTheShopWithoutRebuildingItsList()
    {
        var listChangeCount = 0;
        UiUtils.Shop.UpdateShopList("animal");
        Assert.Equal("chicken", Ui.GetValue("shop.popup.list.item.0.id"));
        Assert.Equal("locked", Ui.GetValue("shop.popup.list.item.0.state"));

        // The listener is added after the first list has been written, and adding it does not call
        // it. The count stays 0 because the second update writes an equal list, which the context
        // does not report, while the state and the price of the item do change.
        Ui.RegisterListener("shop.popup.list.content", _ => listChangeCount++);
        _farm.Player.xpLevel = 3;
        UiUtils.Shop.UpdateShopList("animal");
        Assert.Equal("unlocked", Ui.GetValue("shop.popup.list.item.0.state"));
        Assert.Equal(50, Ui.GetValue("shop.popup.list.item.0.price"));
        Assert.Equal(0, listChangeCount);
    }

    [Fact]
    public void AnUnknownTabOfTheShopKeepsTheItemsOfTheLastTab()
    {
        UiUtils.Shop.UpdateShopList("animal");
        UiUtils.Shop.UpdateShopList("unknown");
        // The name of the tab is stored even if no items belong to it. The items in the context
        // are still those of the animals.
        Assert.Equal("unknown", UiUtils.Shop.GetCurrentTab());
        Assert.Equal("chicken", Ui.GetValue("shop.popup.list.item.0.id"));
    }

    [Fact]
    public void AnOrderShowsWhetherItCanBeFilledAndWhetherItsTooltipIsOpen()
    {
        // Two tomatoes are needed and two are stored below, so an exact match is enough for
        // "ready". The storage has nothing for the second order.
        var readyOrder = CreateOrder(("tomato", 2));
        var waitingOrder = CreateOrder(("wheat", 3), ("bread", 1));
        _farm.Player.orders.activeOrders.AddRange([readyOrder, waitingOrder]);
        _farm.SetProductAmount("tomato", 2);
        UiUtils.Order.UpdateOrders(TooltipOpened, waitingOrder);
        Assert.Equal(["ready", "notReadyActive"], GetOrderStates());

        // With this value, the missing order does not mean that the tooltip is closed. The order
        // opened before stays active.
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
        Assert.Equal(["ready", "notReadyActive"], GetOrderStates());

        UiUtils.Order.UpdateOrders(TooltipClosed, activeOrder: null);
        Assert.Equal(["ready", "notReady"], GetOrderStates());

        // Buildings and pens consume products that the customer needs.
        ProductUtils.RemoveProduct("tomato", 1);
        // One of two tomatoes is left. UpdateOrders is not called in between, so removing a
        // product has to refresh the list by itself.
        Assert.Equal(["notReady", "notReady"], GetOrderStates());

        static IEnumerable<object?> GetOrderStates() => [Ui.GetValue("order.list.item.0.state"), Ui.GetValue("order.list.item.1.state")];
    }

    [Fact]
    public void TheListOfOrdersShowsTheirRewardsAndRequirements()
    {
        // Two of the three spaces are used. The unused one must be switched off explicitly, or it
        // could still show a requirement of an earlier order.
        _farm.Player.orders.activeOrders.Add(CreateOrder(("wheat", 3), ("bread", 1)));
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
        Assert.Equal("1.2k", Ui.GetValue("order.list.item.0.reward"));

        // There is space for three requirements.
        var areVisible = Enumerable.Range(0, 3).Select(static i => Ui.GetValue<bool>($"order.list.item.0.requirement.{i}.active"));
        Assert.Equal([true, true, false], areVisible);

        _farm.Player.orders.activeOrders.Clear();
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
        // As in the storage, an empty list is the text "null".
        Assert.Equal("null", Ui.GetValue("order.list.content"));
    }

    /// <summary>An order that can be filled is not reported as waiting, even if it takes products that another order needs.</summary>
    [Fact]
    public void AnOrderIsWaitingOnlyIfTheStorageHasTooLittleForIt()
    {
        var orderOfFive = CreateOrder(("bread", 5), ("wheat", 9));
        var orderOfSix = CreateOrder(("bread", 6));
        _farm.Player.orders.activeOrders.AddRange([orderOfFive, orderOfSix]);
        _farm.SetProductAmount("bread", 4);
        // With 4 loaves, the first order lacks 1 and the second lacks 2. The first one is returned
        // with its own missing amount, and its missing wheat plays no role in a search for bread.
        Assert.Equal(orderOfFive, UiUtils.Order.FindWaitingOrder("bread", out var missingAmount));
        Assert.Equal(1, missingAmount);

        // Each of the two tooltips says that there is enough, although there is not enough for both orders.
        _farm.SetProductAmount("bread", 10);
        // Ten loaves cover 5 and 6 when each order is checked alone, although both together need
        // 11.
        Assert.Null(UiUtils.Order.FindWaitingOrder("bread", out _));

        // The missing amount is the one that the tooltip of this order shows, not the total for all orders.
        var orderOfTwelve = CreateOrder(("bread", 12));
        _farm.Player.orders.activeOrders.Add(orderOfTwelve);
        // 12 - 10 = 2 loaves are missing for this order. All three orders together need 23, which
        // would give 13.
        Assert.Equal(orderOfTwelve, UiUtils.Order.FindWaitingOrder("bread", out missingAmount));
        Assert.Equal(2, missingAmount);
    }

    /// <param name="story">The stored story. Orders of the oldest version have only its end, which follows the customer's name.</param>
    /// <param name="expectedStory">The displayed story, with {0} for the customer's name.</param>
    [Theory]
    [InlineData("{0} is hungry.", "{0} is hungry.")]
    [InlineData("'s order", "{0}'s order")]
    public void TheTooltipShowsTheStoryAndTheMissingProducts(string story, string expectedStory)
    {
        // Requirements are numbered in the order in which they are passed here: 0 is the tomato, 1
        // is the wheat, and 2 is unused.
        var order = CreateOrder(("tomato", 2), ("wheat", 3));
        order.story = story;
        _farm.SetProductAmount("tomato", 5);
        UiUtils.Order.UpdateTooltip(order);

        // CreateOrder sets no customer, and the tooltip is expected to name customer 0.
        var customerName = CustomerVisualFactory.Instance.GetCustomer(0).name;
        Assert.Equal(expectedStory.Replace("{0}", customerName), Ui.GetValue("order.tooltip.text"));
        Assert.Equal("ready", Ui.GetValue("order.tooltip.storage.0.state"));
        // The storage shows the whole amount of 5, not only the 2 that the order needs.
        Assert.Equal(5, Ui.GetValue("order.tooltip.storage.0.text"));
        Assert.Equal("notReady", Ui.GetValue("order.tooltip.storage.1.state"));
        Assert.Equal(3, Ui.GetValue("order.tooltip.requirement.1.text"));
        Assert.Equal(false, Ui.GetValue("order.tooltip.requirement.2.active"));
        Assert.Equal(OrderReward, Ui.GetValue("order.tooltip.reward"));
    }

    /// <summary>If a missing amount were rounded down, the player could produce too little.</summary>
    [Theory]
    [InlineData(999, "999")]
    [InlineData(8_200, "8.2k")]
    [InlineData(8_201, "8.3k")]
    [InlineData(999_950, "1m")]
    public void OnlyMissingAmountsAreRoundedUpOnACustomersCard(int requiredAmount, string expectedText)
    {
        var order = CreateOrder(("wheat", requiredAmount));
        _farm.Player.orders.activeOrders.Add(order);
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
        UiUtils.Order.UpdateTooltip(order);
        // The storage has no wheat yet, so the amount counts as missing and is rounded up to the
        // next tenth: 8,201 gives 8.3k, and 999,950 reaches 1,000k, which is written as 1m.
        Assert.Equal(expectedText, Ui.GetValue("order.list.item.0.amount"));
        // Only the start is compared, up to the "<" that follows the amount. An available amount,
        // checked below, has nothing after it.
        Assert.StartsWith($"{expectedText} <", Ui.GetValue<string>("order.tooltip.requirement.0.need"), StringComparison.Ordinal);

        // An available amount is rounded down, like gold.
        _farm.SetProductAmount("wheat", requiredAmount);
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
        UiUtils.Order.UpdateTooltip(order);
        // The same numbers are now cut off: 8,201 gives 8.2k, and 999,950 gives 999.9k.
        var availableText = UiUtils.FormatGold(requiredAmount);
        Assert.Equal(availableText, Ui.GetValue("order.list.item.0.amount"));
        Assert.Equal(availableText, Ui.GetValue("order.tooltip.requirement.0.need"));
    }

    [Fact]
    public void TheLevelUpMenuNamesOnlyNewlyUnlockedItems()
    {
        // The menu lists what becomes available on exactly this level: a plant and an animal, but
        // no building.
        _farm.Player.xpLevel = 2;
        UiUtils.UpdateLevelUpInfoPanel();
        Assert.True(IsShown("unlocked"));
        Assert.True(IsShown("plant"));
        Assert.False(IsShown("building"));
        Assert.True(IsShown("animal"));
        Assert.Equal("wheat seed", Ui.GetValue("levelup.plantname"));
        Assert.Equal("cow", Ui.GetValue("levelup.animalname"));
        Assert.Equal("Level 2", Ui.GetValue("levelup.level"));

        // Nothing is unlocked at this level, until the decoration is added.
        _farm.Player.xpLevel = 9;
        UiUtils.UpdateLevelUpInfoPanel();
        Assert.False(IsShown("unlocked"));

        ConfigUtils.config.decoration["bench"] = new() { id = "bench", name = "Bench", unlockLevel = 9 };
        // The update reads the config again, so a decoration added after the first call is found.
        // One kind of item is enough to show the "unlocked" part.
        UiUtils.UpdateLevelUpInfoPanel();
        Assert.True(IsShown("unlocked"));
        Assert.False(IsShown("plant"));
        Assert.True(IsShown("decoration"));
        Assert.Equal("Bench", Ui.GetValue("levelup.decorationname"));

        // The kind is joined directly to "container", as in "levelup.plantcontainer".
        static bool IsShown(string kind) => Ui.GetValue<bool>($"levelup.{kind}container");
    }

    [Fact]
    public void AChallengeMarksTheCropsThatAreOnTheFarm()
    {
        // This crop has the type and the level of the first order, so that item gets a checkmark
        // and the normal material. No wheat grows on the farm, so the second item stays grey.
        _farm.AddCrop("tomato", level: 2);
        var challenge = new DailyChallenge { orders = [new() { type = "tomato", level = 2 }, new() { type = "wheat", level = 3 }] };
        UiUtils.UpdateDailyChallengeMenu(challenge);
        Assert.Equal("dailychallenge.item.0,dailychallenge.item.1", Ui.GetValue("dailychallenge.list"));

        // A crop is called a sprout on level 2, and a plant on level 3.
        ExpectItem(0, "sprout", isChecked: true, Material.Default);
        ExpectItem(1, "plant", isChecked: false, Material.Greyscale);

        // A challenge without orders does not change the menu.
        UiUtils.UpdateDailyChallengeMenu(new DailyChallenge { orders = [] });
        // The list still holds both items, which shows that the call returned without writing an
        // empty one.
        Assert.Equal("dailychallenge.item.0,dailychallenge.item.1", Ui.GetValue("dailychallenge.list"));

        static void ExpectItem(int index, string name, bool isChecked, Material backgroundMaterial)
        {
            Assert.Equal(name, Ui.GetValue<string>($"dailychallenge.item.{index}.name"));
            Assert.Equal(isChecked, Ui.GetValue<bool>($"dailychallenge.item.{index}.checkmark.enabled"));
            Assert.Equal(backgroundMaterial, Ui.GetValue<Material>($"dailychallenge.item.{index}.bg.material"));
        }
    }

    [Fact]
    public void APopupShowsOnlyButtonsWithAListener()
    {
        var clickCount = 0;
        // The first button has a text but no action, and the missing action is what hides it.
        UiUtils.ShowCustomPopup(
            "Info", "Really?", "no", option1: null, "yes", option2: () => clickCount++, popupHeight: 500, showCloseButton: false);
        Assert.Equal(false, Ui.GetValue("custompopup.button1.active"));
        Assert.Equal(true, Ui.GetValue("custompopup.button2.active"));
        Assert.Equal("yes", Ui.GetValue("custompopup.button2.text"));
        // The height is passed as an integer and stored as a float.
        Assert.Equal(500f, Ui.GetValue("custompopup.size"));

        // The context stores the action of the button, so calling it stands for a click. It runs
        // the given callback and also plays the tap sound, which the callback itself does not do.
        Ui.GetValue<Action>("custompopup.button2.listener")!();
        Assert.Equal(1, clickCount);
        Assert.Equal("uitap", _farm.PlayedEffects[^1]);
    }

    /// <summary>
    /// Builds an order from pairs of product and amount. A product may appear only once, because
    /// ToDictionary throws on a duplicate key. Tests that need another story replace it afterwards.
    /// </summary>
    private static OrderData CreateOrder(params (string Product, int Amount)[] requirements) => new()
    {
        requirements = requirements.ToDictionary(static requirement => requirement.Product, static requirement => requirement.Amount),
        rewardGold = OrderReward,
        story = "{0} is hungry.",
    };
}
