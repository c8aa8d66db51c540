using Game.Tests.Services;
using Game.Tests.Tutorial;
using MenuSystem;
using Vrelworks.Framework.Core.App;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>The packs that are offered for a day.</summary>
public sealed class PackTests : IDisposable
{
    private const string Owned = "Already yours";
    private readonly EventRecorder _events = new();
    private readonly TestShop _shop = new();
    private readonly PlayedGame _game;
    private readonly InGameMenu _display;

    public PackTests()
    {
        _game = new PlayedGame(prepare: () =>
        {
            _shop.Install();
            _events.Install();
        });
        _display = _game.Menu<InGameMenu>();
        _game.Player.xpLevel = 3;
        GameServices.GetDB().SetInt("game_index", 2, true);
        GameServices.GetStore().FetchProducts(null);
        _game.Host.RunFrames(2);
        Refresh();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewOfferOpensByItselfAndLeavesASignUntilItEnds()
    {
        Assert.Equal(MenuType.StarterPack, _game.OpenMenu);
        Assert.Contains(_game.Texts(), static text => text.StartsWith("23:59:", StringComparison.Ordinal));
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        Assert.True(_display.StarterPackOfferItem.ActiveInHierarchy);

        _game.Tap(_display.StarterPackOfferItemButton);
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.StarterPack, _game.OpenMenu);
        _game.Host.Now += TimeSpan.FromDays(1);
        _game.Host.RunFrames(3);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        Assert.False(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    [Fact]
    public void ABoughtPackBringsThePlayerBackToTheFarm()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().purchaseButton);
        _game.Host.Run(0.7);
        _game.Tap("custompopup.button2");
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        Assert.True(_game.Player.hasStarterPack);
        Assert.Equal(
            ["first_popup first_time", "visible first_time", "button_click first_time", "purchase_completed first_time"],
            _events.Pairs("offers", "type", "state"));
        Assert.False(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    [Fact]
    public void APackThatWasApprovedMeanwhileIsForSaleNoMore()
    {
        _shop.Answer = ShopAnswer.Waiting;
        _game.Tap(_game.Menu<StarterPackMenu>().purchaseButton);
        _game.Host.Run(0.7);
        _game.Menus.Pop();
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.StarterPack, _game.OpenMenu);
        _shop.Deliver(StoreConfig.StarterPack);
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
    }

    /// <summary>Who comes back may find a menu open that he left, and each page that he reads pauses the game, too.</summary>
    [Fact]
    public void ANewOfferWaitsUntilThePlayerIsBackAtTheFarm()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        _game.Open(MenuType.Settings);
        _game.Host.PauseFor(TimeSpan.FromDays(4));
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.Settings, _game.OpenMenu);
        _game.Menus.Pop();
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.StarterPack, _game.OpenMenu);
    }

    /// <summary>Coming back from the payment counts as a start, and what was bought may be in the pack. The program may end in between.</summary>
    [Theory]
    [InlineData(ShopAnswer.Bought, false)]
    [InlineData(ShopAnswer.Waiting, false)]
    [InlineData(ShopAnswer.Cancelled, true)]
    public void WhoHasJustPaidIsOfferedAPackLater(ShopAnswer answer, bool isOfferedAtOnce)
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        _game.Open(MenuType.Shop);
        _game.Host.PauseFor(TimeSpan.FromDays(4));
        _shop.Answer = answer;
        _game.Tap(_game.Menu<ShopMenu>().RemoveAdsButton);
        _game.Host.Run(0.7);
        _game.Menus.Pop();
        _game.Menus.Pop();
        _game.Host.Run(0.7);
        Assert.Equal(isOfferedAtOnce, _game.OpenMenu == MenuType.StarterPack);

        _game.Restart(TimeSpan.FromMinutes(10), _shop.Install);
        _game.Host.Run(1.5);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        _game.Host.PauseFor(TimeSpan.FromHours(1));
        _game.Host.Run(0.7);
        Assert.Equal(!isOfferedAtOnce, _game.OpenMenu == MenuType.StarterPack);
    }

    /// <summary>Somebody has approved it, or the program has died when it was paid. The shop opens after the farm.</summary>
    [Fact]
    public void WhatWasPaidWhileTheGameWasClosedIsNotOfferedFirst()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        _game.Open(MenuType.Shop);
        _shop.Answer = ShopAnswer.Waiting;
        _game.Tap(_game.Menu<ShopMenu>().RemoveAdsButton);
        _game.Host.Run(0.7);
        _shop.Paid.Add(StoreConfig.RemoveAds);
        _game.Restart(TimeSpan.FromDays(4), _shop.Install);
        _game.Host.Run(1.5);
        Assert.Equal(MenuType.PurchaseInformation, _game.OpenMenu);
        _game.Menus.Pop();
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
    }

    [Fact]
    public void ANewOfferDoesNotOpenBelowAQuestionAboutPrivacy()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        _game.Host.Run(0.7);
        GameServices.GetGDPRClientService().ShowPrivacySettingsDialog();
        _game.Await(static () => VXApp.IsWaitingForPlayer);
        _game.Host.PauseFor(TimeSpan.FromDays(4));
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
    }

    [Fact]
    public void WhoOwnsPartOfAPackIsStillOfferedIt()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        (_game.Player.hasRemoveAds, _game.Player.hasPermanentSeedBoost) = (true, true);
        Refresh();
        Assert.True(_display.StarterPackOfferItem.ActiveInHierarchy);
    }

    /// <summary>His purchase may be approved while he looks at the pack.</summary>
    [Theory]
    [InlineData(StoreConfig.PermanentSeedBoost, "Double seeds\nfor ever")]
    [InlineData(StoreConfig.RemoveAds, "No ads unless\nyou want one")]
    public void WhatThePlayerHasAlreadyIsNoPromiseOfAPack(string product, string promise)
    {
        Assert.DoesNotContain(Owned, _game.Texts());
        GameServices.GetStoreManager().BuyProduct(product);
        _game.Host.RunFrames(2);
        Assert.Single(_game.Texts(), Owned);
        Assert.DoesNotContain(promise, _game.Texts());
    }

    [Theory]
    [InlineData(1, "DOUBLE HARVEST")]
    [InlineData(2, "QUADRUPLE HARVEST")]
    [InlineData(4, Owned)]
    public void TheBoosterPackPromisesTheNextBetterHarvests(int multiplier, string promise)
    {
        (_game.Player.hasStarterPack, _game.Player.xpLevel, _game.Player.permanentHarvestMultiplier) = (true, 5, multiplier);
        _game.Host.PauseFor(TimeSpan.FromDays(3));
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.BoosterPack, _game.OpenMenu);
        var said = Assert.Single(_game.Texts(), static text => text == Owned || text.Contains("HARVEST", StringComparison.Ordinal));
        Assert.Contains(promise, said, StringComparison.Ordinal);
        Assert.Equal(multiplier == 1, _game.Menu<BoosterPackMenu>().harvestBoostX2Image.Object.ActiveSelf);
    }

    /// <summary>The shop of a phone takes its time, and other menus may open meanwhile.</summary>
    [Theory]
    [InlineData(ShopAnswer.Bought)]
    [InlineData(ShopAnswer.Cancelled)]
    [InlineData(ShopAnswer.Waiting)]
    public void NothingIsLeftOfAPurchaseOverWhichAnotherMenuHasOpened(ShopAnswer answer)
    {
        var answerNow = static () => { };
        (_shop.Answer, _shop.WhenAnswered) = (answer, send => answerNow = send);
        _game.Tap(_game.Menu<StarterPackMenu>().purchaseButton);
        _game.Host.Run(0.7);
        _game.Open(MenuType.LevelUp);
        answerNow();
        _game.Host.Run(0.7);
        _game.Menus.Pop();
        Assert.Equal(MenuType.StarterPack, _game.OpenMenu);
    }

    /// <summary>The pack stands before the challenge, and the player may have moved the row.</summary>
    [Fact]
    public void TheLessonAboutTheChallengePointsAtItAndNotAtThePack()
    {
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        _game.Player.xpLevel = 9;
        GameServices.GetOrders().bulkGenerate(5);
        GameServices.GetDailyChallenge().CreateNewDailyChallenge();
        _game.Host.Drag(new(900, 1680), new(300, 1680));

        var lesson = Array.Find(_game.Config.tutorials!, static lesson => lesson.id == "Challenge1")!;
        (lesson.isCompleted, lesson.conditions) = (false, []);
        Main.tutorialController = new TutorialController([lesson]) { isEnabled = true };
        var pupil = new Pupil(_game);
        pupil.Obey(pupil.Await()!);
        Assert.Equal(MenuType.DailyChallenge, _game.OpenMenu);
    }

    /// <summary>A new player has no record of lessons before the first save.</summary>
    [Fact]
    public void ClosingAnOfferRemindsOfTheFirstOrderEvenWithoutARecordOfLessons()
    {
        _game.Player.tutorialData = null;
        TutorialController.context.RemoveTrigger("discovered_level2_tomato");
        _game.Tap(_game.Menu<StarterPackMenu>().CloseButton);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        Assert.True(TutorialController.context.HasTrigger("discovered_level2_tomato"));
    }

    /// <summary>The display looks after its offers whenever it comes to the top.</summary>
    private void Refresh()
    {
        _game.Open(MenuType.Settings);
        _game.Menus.Pop();
        _game.Host.Run(1.5);
    }
}
