using Game.Tests.Services;
using Game.Tests.Tutorial;
using MenuSystem;
using Vrelworks.Framework.Core.App;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests when the packs are offered, each for one day, and what happens when the player buys one.</summary>
public sealed class PackTests : IDisposable
{
    private const string OwnedText = "Already yours";
    private const string OrderLessonTrigger = "discovered_level2_tomato";

    /// <summary>The time from the start of an offer to the start of the next one.</summary>
    private static readonly TimeSpan OfferInterval = TimeSpan.FromDays(4);

    private readonly EventRecorder _events = new();
    private readonly TestShop _shop = new();
    private readonly HeadlessGame _game;
    private readonly InGameMenu _display;

    public PackTests()
    {
        _game = new HeadlessGame(configure: () =>
        {
            _shop.Install();
            _events.Install();
        });
        _display = _game.GetMenu<InGameMenu>();

        // The starter pack is offered from the player's second visit and level 3 on.
        _game.Player.xpLevel = 3;
        GameServices.GetDB().SetInt("game_index", 2, flush: true);
        GameServices.GetStore().FetchProducts(null);
        _game.Host.RunFrames(2);
        UpdateOffers();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewOfferOpensByItselfAndShowsAButtonUntilItEnds()
    {
        Assert.Equal(MenuType.StarterPack, _game.ActiveMenu);
        Assert.Contains(_game.GetVisibleTexts(), static text => text.StartsWith("23:59:", StringComparison.Ordinal));
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        Assert.True(_display.StarterPackOfferItem.ActiveInHierarchy);

        _game.Tap(_display.StarterPackOfferItemButton);
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.StarterPack, _game.ActiveMenu);

        // The offer lasts for one day.
        _game.Host.Now += TimeSpan.FromDays(1);
        _game.Host.RunFrames(3);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.False(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    [Fact]
    public void BuyingAPackReturnsToTheFarm()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().purchaseButton);
        _game.WaitForMenuAnimation();
        _game.ConfirmPopup();
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.True(_game.Player.hasStarterPack);
        Assert.Equal(
            ["first_popup first_time", "visible first_time", "button_click first_time", "purchase_completed first_time"],
            _events.GetValuePairs("offers", "type", "state"));
        Assert.False(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    [Fact]
    public void APackThatWasApprovedMeanwhileIsNoLongerOffered()
    {
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        _game.Tap(_game.GetMenu<StarterPackMenu>().purchaseButton);
        _game.WaitForMenuAnimation();
        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.StarterPack, _game.ActiveMenu);

        _shop.ReportPurchase(StoreConfig.StarterPack);
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    /// <summary>Resuming the game is not enough: a menu may still be open, and reading a web page pauses the game as well.</summary>
    [Fact]
    public void ANewOfferOpensOnlyWhenThePlayerIsBackAtTheFarm()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.ShowMenu(MenuType.Settings);
        _game.Host.PauseFor(OfferInterval);
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);

        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.StarterPack, _game.ActiveMenu);
    }

    /// <summary>
    /// A new offer normally opens when the player returns to the game. It must not open when they return from a payment, because the
    /// purchased product may be part of the pack.
    /// </summary>
    [Theory]
    [InlineData(PurchaseOutcome.Bought, false)]
    [InlineData(PurchaseOutcome.Deferred, false)]
    [InlineData(PurchaseOutcome.Cancelled, true)]
    public void NoPackIsOfferedRightAfterAPurchase(PurchaseOutcome outcome, bool isOfferedAtOnce)
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.ShowMenu(MenuType.Shop);
        _game.Host.PauseFor(OfferInterval);
        _shop.NextOutcome = outcome;
        _game.Tap(_game.GetMenu<ShopMenu>().RemoveAdsButton);
        _game.WaitForMenuAnimation();
        _game.Menus.Pop();
        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        Assert.Equal(isOfferedAtOnce, _game.ActiveMenu == MenuType.StarterPack);

        // A start shortly after the purchase may belong to it, so it does not open the offer either.
        _game.Restart(TimeSpan.FromMinutes(10), _shop.Install);
        _game.Host.Run(1.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);

        _game.Host.PauseFor(TimeSpan.FromHours(1));
        _game.WaitForMenuAnimation();
        Assert.Equal(!isOfferedAtOnce, _game.ActiveMenu == MenuType.StarterPack);
    }

    /// <summary>
    /// The purchase was approved while the game was closed, or the program crashed after the payment. The shop reports it only after the
    /// farm has loaded.
    /// </summary>
    [Fact]
    public void NoPackIsOfferedAfterAPurchaseWasCompletedWhileTheGameWasClosed()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.ShowMenu(MenuType.Shop);
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        _game.Tap(_game.GetMenu<ShopMenu>().RemoveAdsButton);
        _game.WaitForMenuAnimation();

        // The purchase is approved while the game is closed.
        _shop.UnconfirmedPurchases.Add(StoreConfig.RemoveAds);
        _game.Restart(OfferInterval, _shop.Install);
        _game.Host.Run(1.5);
        Assert.Equal(MenuType.PurchaseInformation, _game.ActiveMenu);

        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void APackThatWasApprovedWhileTheGameWasClosedHasNoButton()
    {
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        _game.Tap(_game.GetMenu<StarterPackMenu>().purchaseButton);
        _game.WaitForMenuAnimation();
        _shop.UnconfirmedPurchases.Add(StoreConfig.StarterPack);
        _game.Restart(configure: _shop.Install);
        _game.Host.Run(0.5);
        Assert.True(_game.Player.hasStarterPack);
        Assert.False(_game.GetMenu<InGameMenu>().StarterPackOfferItem.ActiveInHierarchy);
    }

    [Fact]
    public void ANewOfferDoesNotOpenBelowAPrivacyDialog()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.WaitForMenuAnimation();
        GameServices.GetGDPRClientService().ShowPrivacySettingsDialog();
        _game.WaitFor(static () => VXApp.IsWaitingForPlayer);
        _game.Host.PauseFor(OfferInterval);
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void APackIsOfferedEvenIfThePlayerOwnsPartOfIt()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.Player.hasRemoveAds = true;
        _game.Player.hasPermanentSeedBoost = true;
        UpdateOffers();
        Assert.True(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    /// <summary>The purchase may be approved while the player looks at the pack.</summary>
    [Theory]
    [InlineData(StoreConfig.PermanentSeedBoost, "Permanent\ndouble seeds")]
    [InlineData(StoreConfig.RemoveAds, "No ads unless\nyou want one")]
    public void APackMarksProductsThatThePlayerAlreadyOwns(string product, string hiddenPromise)
    {
        Assert.DoesNotContain(OwnedText, _game.GetVisibleTexts());
        GameServices.GetStoreManager().BuyProduct(product);
        _game.Host.RunFrames(2);
        Assert.Single(_game.GetVisibleTexts(), OwnedText);
        Assert.DoesNotContain(hiddenPromise, _game.GetVisibleTexts());
    }

    [Theory]
    [InlineData(1, "DOUBLE HARVEST")]
    [InlineData(2, "QUADRUPLE HARVEST")]
    [InlineData(4, OwnedText)]
    public void TheBoosterPackOffersTheNextHarvestMultiplier(int permanentMultiplier, string expectedPromise)
    {
        _game.Player.hasStarterPack = true;
        _game.Player.xpLevel = 5;
        _game.Player.permanentHarvestMultiplier = permanentMultiplier;

        // From level 5 on, the owners of the starter pack are offered the booster pack two days after the last offer has begun.
        _game.Host.PauseFor(TimeSpan.FromDays(3));
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.BoosterPack, _game.ActiveMenu);

        var promiseText = Assert.Single(
            _game.GetVisibleTexts(), static text => text == OwnedText || text.Contains("HARVEST", StringComparison.Ordinal));
        Assert.Contains(expectedPromise, promiseText, StringComparison.Ordinal);
        Assert.Equal(permanentMultiplier == 1, _game.GetMenu<BoosterPackMenu>().harvestBoostX2Image.Object.ActiveSelf);
    }

    /// <summary>The shop of a phone may respond late, and other menus may open in the meantime.</summary>
    [Theory]
    [InlineData(PurchaseOutcome.Bought)]
    [InlineData(PurchaseOutcome.Cancelled)]
    [InlineData(PurchaseOutcome.Deferred)]
    public void APurchaseClosesItsPopupEvenIfAnotherMenuHasOpened(PurchaseOutcome outcome)
    {
        var completePurchase = static () => { };
        _shop.NextOutcome = outcome;
        _shop.ScheduleCompletion = complete => completePurchase = complete;
        _game.Tap(_game.GetMenu<StarterPackMenu>().purchaseButton);
        _game.WaitForMenuAnimation();
        _game.ShowMenu(MenuType.LevelUp);
        completePurchase();
        _game.WaitForMenuAnimation();
        _game.Menus.Pop();
        Assert.Equal(MenuType.StarterPack, _game.ActiveMenu);
    }

    /// <summary>The position of the challenge varies, because the pack precedes it and the player may have scrolled the row.</summary>
    [Fact]
    public void TheLessonAboutTheChallengePointsAtTheChallenge()
    {
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        _game.Player.xpLevel = 9;
        GameServices.GetOrders().bulkGenerate(5);
        GameServices.GetDailyChallenge().CreateNewDailyChallenge();

        // Scrolls the row of customers.
        const int CustomersY = 1680;
        _game.Host.Drag(new(900, CustomersY), new(300, CustomersY));

        var lesson = Array.Find(_game.Config.tutorials!, static lesson => lesson.id == "Challenge1")!;
        lesson.isCompleted = false;
        lesson.conditions = [];
        Main.tutorialController = new TutorialController([lesson]) { isEnabled = true };
        var tutorialPlayer = new TutorialPlayer(_game);
        tutorialPlayer.CompleteLesson(tutorialPlayer.WaitForLesson()!);
        Assert.Equal(MenuType.DailyChallenge, _game.ActiveMenu);
    }

    /// <summary>A new player has no record of completed lessons before the first save.</summary>
    [Fact]
    public void ClosingAnOfferStartsTheLessonAboutOrdersEvenWithoutARecordOfLessons()
    {
        _game.Player.tutorialData = null;
        TutorialController.context.RemoveTrigger(OrderLessonTrigger);
        _game.Tap(_game.GetMenu<StarterPackMenu>().CloseButton);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.True(TutorialController.context.HasTrigger(OrderLessonTrigger));
    }

    /// <summary>Opens and closes a menu, because the HUD updates its offers when it becomes the topmost menu.</summary>
    private void UpdateOffers()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.Menus.Pop();
        _game.Host.Run(1.5);
    }
}
