using System.Numerics;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests when advertisements are shown and which rewards they grant.</summary>
public sealed class AdTests : IDisposable
{
    private const string Interstitial = "MOB_GROWLOOP_I12";
    private const string Video = "MOB_GROWLOOP_RWD";
    private const string Banner = "MOB_GROWLOOP_BAN";

    /// <summary>The reported reason for the end of a session, unless the game is waiting for an advertisement.</summary>
    private const string EndWithoutAd = "endg";

    /// <summary>The number of completed orders after which the rules allow interstitials more often.</summary>
    private const int ExperiencedOrderCount = 50;

    /// <summary>The number of frames after which all simulated requests and callbacks are done.</summary>
    private const int FramesToSettle = 8;

    private readonly EventRecorder _events = new();
    private readonly HeadlessGame _game;

    public AdTests()
    {
        _game = new HeadlessGame(configure: _events.Install, hasAds: true);
        _game.Config.ads = new AdsConfigData
        {
            initialCompletedOrderLimit = 5,
            adRules =
            [
                new AdRule(ExperiencedOrderCount, orderThreshold: 2, storeThreshold: 3, timeLimit: 60),
                new AdRule(completedOrdersThreshold: 0, orderThreshold: 3, storeThreshold: 4, timeLimit: 300),
            ],
        };

        // All pauses after the start are over and all advertisements are loaded, so only the rules can prevent an advertisement.
        _game.Host.Now += TimeSpan.FromSeconds(301);
        Ads.PrepareInterstitial();
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(FramesToSettle);
    }

    private static AdManager Ads => GameServices.GetAdManager();

    private static SimulatedAds SimulatedAds => PlatformServices.Ads;

    private static IEnumerable<string> ShownSlots => SimulatedAds.ShownAds.Select(static ad => ad.Slot);

    /// <summary>The reported starts and ends of sessions, each with its reason.</summary>
    private string Sessions
    {
        get
        {
            var events = _events.Events.Where(static reportedEvent => reportedEvent.Name is "start" or "endgame");
            return string.Join(", ", events.Select(static reportedEvent => $"{reportedEvent.Name} {reportedEvent.Values["type"]}"));
        }
    }

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// After their first five orders, players see an interstitial after every third order. Experienced players see one after every second
    /// order. The pause between two interstitials is longer than this test.
    /// </summary>
    [Theory]
    [InlineData(5, 9, 0)]
    [InlineData(6, 2, 0)]
    [InlineData(6, 3, 1)]
    [InlineData(6, 9, 1)]
    [InlineData(50, 2, 1)]
    public void AnInterstitialIsShownAfterSeveralOrders(int earlierOrderCount, int newOrderCount, int expectedInterstitialCount)
    {
        const double SecondsBetweenOrders = 11;
        _game.Player.orders.completedOrders = earlierOrderCount;
        for (var i = 0; i < newOrderCount; i++)
        {
            Ads.ShowInterstitialFromOrder();
            _game.Host.Run(SecondsBetweenOrders);
        }

        Assert.Equal(expectedInterstitialCount, ShownSlots.Count(static slot => slot == Interstitial));
    }

    [Fact]
    public void ExperiencedPlayersSeeAnInterstitialRightAfterAnOrder()
    {
        _game.Player.orders.completedOrders = ExperiencedOrderCount;

        // The interstitial does not wait until the player lifts their finger.
        var positionOnTheFarm = new Vector2(540, 1000);
        _game.Host.Press(positionOnTheFarm);
        CompleteOrder();
        _game.Host.RunFrames(FramesToSettle);
        Assert.Empty(ShownSlots);

        CompleteOrder();
        _game.Host.RunFrames(FramesToSettle);
        Assert.Equal([Interstitial], ShownSlots);
    }

    [Fact]
    public void OrdersAndShopVisitsShareThePauseBetweenInterstitials()
    {
        _game.Player.orders.completedOrders = ExperiencedOrderCount;

        // An interstitial is due after two orders. The next one would be due after three shop visits, but it is too early.
        Repeat(Ads.ShowInterstitialFromOrder, count: 2);
        Ads.PrepareInterstitial();
        _game.Host.Run(30);
        Repeat(Ads.ShowInterstitialFromStore, count: 5);
        Assert.Equal([Interstitial], ShownSlots);

        // The pause takes 60 seconds.
        _game.Host.Run(31);
        Repeat(Ads.ShowInterstitialFromStore, count: 1);
        Assert.Equal([Interstitial, Interstitial], ShownSlots);
    }

    [Fact]
    public void RemovingAdsLeavesOnlyRewardedVideos()
    {
        _game.Player.orders.completedOrders = ExperiencedOrderCount;
        Ads.ShowBanner();
        _game.Host.RunFrames(FramesToSettle);
        Assert.Equal(Banner, SimulatedAds.BannerSlot);

        GameServices.GetStoreManager().BuyProduct(StoreConfig.RemoveAds);
        _game.Host.RunFrames(FramesToSettle);
        Assert.Null(SimulatedAds.BannerSlot);

        Ads.ShowBanner();
        Repeat(Ads.ShowInterstitialFromOrder, count: 9);
        Repeat(Ads.ShowInterstitialFromStore, count: 9);
        Assert.Null(SimulatedAds.BannerSlot);
        Assert.Empty(ShownSlots);

        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    [Fact]
    public void AdvertisementsAreAvailableIfTheServiceHasAlreadyStarted()
    {
        GameServices.GetAdService().RewardedAd!.Destroy();
        Assert.False(Ads.CanShowRewardedVideo());

        // A manager that is created now must not wait for the start of the service.
        new AdManager().PrepareRewardedVideo();
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    /// <summary>The HUD begins below the space that is reserved for the banner, and fills the screen if there will be no banner.</summary>
    [Fact]
    public void TheBannerCoversNothing()
    {
        var hud = _game.GetMenu<InGameMenu>().Object.Get<UiTransform>()!;
        var screenHeight = hud.Object.Parent!.Get<UiTransform>()!.Size.Y;
        var initialHeight = hud.Size.Y;
        Ads.ShowBanner();
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(Ads.BannerHeight > 0);
        Assert.Equal(initialHeight, screenHeight - Ads.BannerHeight);
        Assert.Equal(initialHeight, hud.Size.Y);
        Assert.Equal(-Ads.BannerHeight / 2, hud.AnchoredPosition.Y);

        _game.Player.hasRemoveAds = true;
        Ads.Handle_OnStoreUpdate(null, EventArgs.Empty);
        _game.Host.RunFrames(FramesToSettle);
        Assert.Equal(screenHeight, hud.Size.Y);
        Assert.Equal(0, hud.AnchoredPosition.Y);
    }

    /// <summary>Space is reserved before the first banner appears. A purchase can be restored earlier, during the tutorial.</summary>
    [Fact]
    public void RemovingAdsBeforeTheFirstBannerFreesItsSpace()
    {
        var hud = _game.GetMenu<InGameMenu>().Object.Get<UiTransform>()!;
        var screenHeight = hud.Object.Parent!.Get<UiTransform>()!.Size.Y;
        Assert.True(hud.Size.Y < screenHeight);

        GameServices.GetStoreManager().BuyProduct(StoreConfig.RemoveAds);
        Assert.Equal(screenHeight, hud.Size.Y);
    }

    /// <summary>A network that does not respond is treated like a network without advertisements.</summary>
    [Theory]
    [InlineData(AdOutcome.Failed, 1)]
    [InlineData(AdOutcome.NoResponse, 31)]
    public void SpaceForABannerIsReservedOnlyIfThereIsABanner(AdOutcome outcome, double secondsUntilResult)
    {
        _game.Restart(configure: () => UpdateAdSettings(settings => settings with { Load = outcome }));
        _game.Host.Run(secondsUntilResult);
        Assert.Equal(0, Ads.ReservedBannerHeight);

        UpdateAdSettings(static settings => settings with { Load = AdOutcome.Succeeded });
        _game.Host.Run(31);
        Assert.True(Ads.ReservedBannerHeight > 0);
    }

    /// <summary>
    /// Menu panels move up to make room for the offer below them, and a banner pushes the gold display down. They must not overlap, even
    /// while the banner is loading.
    /// </summary>
    [Theory]
    [InlineData(MenuType.Shop, AdOutcome.Succeeded)]
    [InlineData(MenuType.Storage, AdOutcome.Succeeded)]
    [InlineData(MenuType.Shop, AdOutcome.NoResponse)]
    public void TheGoldDisplayIsVisibleInMenusBelowABanner(MenuType menu, AdOutcome outcome)
    {
        _game.Restart(configure: () =>
        {
            new TestShop().Install();
            UpdateAdSettings(settings => settings with { Load = outcome });
        });
        _game.Host.Run(1);
        Assert.Equal(outcome == AdOutcome.Succeeded, Ads.BannerHeight > 0);

        _game.ShowMenu(menu);
        _game.Host.Run(1);
        Assert.NotNull(SceneObject.Find("offer button"));

        var title = SceneObject.Find("ui/ribbon")!;
        var goldDisplay = UiUtils.uiContext.GetValue<SceneObject>("tutorialref.purse")!;
        var titleTop = GetEdge(title, static area => area.Top);
        var goldDisplayBottom = GetEdge(goldDisplay, static area => area.Y);
        Assert.True(titleTop < goldDisplayBottom);
    }

    [Fact]
    public void TheBannerReturnsAfterARestart()
    {
        _game.Restart();
        _game.Host.Run(1);
        Assert.Equal(Banner, SimulatedAds.BannerSlot);
    }

    [Theory]
    [InlineData(AdViewerBehavior.WatchesToEnd, AdOutcome.Succeeded, 1)]
    [InlineData(AdViewerBehavior.ClosesImmediately, AdOutcome.Succeeded, 0)]
    [InlineData(AdViewerBehavior.WatchesToEnd, AdOutcome.Failed, 0)]
    [InlineData(AdViewerBehavior.WatchesToEnd, AdOutcome.LowMemory, 0)]
    public void ARewardRequiresWatchingTheVideoToTheEnd(AdViewerBehavior viewer, AdOutcome outcome, int expectedRewardCount)
    {
        var rewardCount = 0;
        LoadVideo();
        UpdateAdSettings(settings => settings with { Viewer = viewer, Show = outcome });
        WatchVideo(() => rewardCount++);
        Assert.Equal(expectedRewardCount, rewardCount);
        Assert.Equal(EndWithoutAd, SessionUtils.sessionData!.endGameType);
        Assert.Equal(outcome == AdOutcome.Succeeded ? [new ShownAd(Video, "NewOrders")] : [], SimulatedAds.ShownAds);

        // The next video does not grant the reward of this one.
        LoadVideo();
        UpdateAdSettings(static settings => settings with { Viewer = AdViewerBehavior.WatchesToEnd, Show = AdOutcome.Succeeded });
        var nextRewardCount = 0;
        WatchVideo(() => nextRewardCount++);
        Assert.Equal(expectedRewardCount, rewardCount);
        Assert.Equal(1, nextRewardCount);
    }

    /// <summary>The player keeps the reward even if the power fails right after the video.</summary>
    [Fact]
    public void ARewardIsSavedImmediately()
    {
        var isSaved = false;
        LoadVideo();
        Ads.ShowRewardedVideo(() =>
        {
            _game.Player.softCurrency = 987_654;
            MainThread.Post(() => isSaved = GameServices.GetDB().GetString("player", "")!.Contains("987654", StringComparison.Ordinal));
        });
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(isSaved);
    }

    /// <summary>
    /// The advertisement ends one session, and the player ends the next one by minimising the game. Both ends are reported with their
    /// reason.
    /// </summary>
    [Theory]
    [InlineData(true, AdOutcome.Succeeded, "endgame rewarded, start from_rewarded, endgame endg, start newg")]
    [InlineData(false, AdOutcome.Succeeded, "endgame interstitial, start from_interstitial, endgame endg, start newg")]
    [InlineData(false, AdOutcome.Failed, "endgame interstitial, start from_interstitial, endgame endg, start newg")]
    public void AnAdvertisementIsReportedAsAPause(bool isVideo, AdOutcome outcome, string expectedSessions)
    {
        _game.Player.orders.completedOrders = ExperiencedOrderCount;
        LoadVideo();
        Ads.PrepareInterstitial();
        _game.Host.RunFrames(FramesToSettle);
        _events.Events.Clear();
        UpdateAdSettings(settings => settings with { Show = outcome });
        ShowAdvertisement(isVideo, onReward: static () => { });
        _game.Host.PauseFor(TimeSpan.FromSeconds(30));
        _game.Host.RunFrames(2);
        Assert.Equal(expectedSessions, Sessions);
    }

    /// <summary>A network may accept an advertisement and never show it. Later advertisements are not affected.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnAdvertisementThatIsNeverShownTimesOut(bool isVideo)
    {
        _game.Player.orders.completedOrders = ExperiencedOrderCount;
        LoadVideo();
        Ads.PrepareInterstitial();
        _game.Host.RunFrames(FramesToSettle);
        UpdateAdSettings(static settings => settings with { Show = AdOutcome.NoResponse });
        ShowAdvertisement(isVideo, onReward: static () => Assert.Fail("A reward for nothing."));
        Assert.NotEqual(EndWithoutAd, SessionUtils.sessionData!.endGameType);
        UpdateAdSettings(static settings => settings with { Show = AdOutcome.Succeeded });

        // The game gives up waiting for the advertisement during this time.
        _game.Host.Run(100);
        Assert.Equal(EndWithoutAd, SessionUtils.sessionData!.endGameType);
        Assert.True(Ads.CanShowRewardedVideo());
        Assert.True(Ads.CanShowInterstitial());

        var rewardCount = 0;
        WatchVideo(() => rewardCount++);
        Assert.Equal(1, rewardCount);
    }

    /// <summary>Each step that a menu reports is sent to the network once, in the order of the steps.</summary>
    [Fact]
    public void TheStepsBeforeARewardedVideoAreReportedToTheNetwork()
    {
        LoadVideo();
        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidSurfaceClick | RewardedAdNotificationType.DidPrompt, RewardedSurfaces.NewOrders);
        Assert.Equal([$"didPrompt {Video} NewOrders", $"didSurfaceClick {Video} NewOrders"], SimulatedAds.Events.TakeLast(2));
    }

    /// <summary>Without a timeout, all videos that the player requested in the meantime would start at once.</summary>
    [Fact]
    public void StartingAnUnresponsiveNetworkTimesOut()
    {
        _game.Restart(configure: static () => UpdateAdSettings(static settings => settings with { Start = AdOutcome.NoResponse }));
        WatchVideo(static () => Assert.Fail("A reward for nothing."));
        Assert.False(GameServices.GetAdService().HasReportedInitialization);

        // The timeout is 80 seconds.
        _game.Host.Run(81);
        Assert.True(GameServices.GetAdService().HasReportedInitialization);
        WatchVideo(static () => Assert.Fail("A reward for nothing."));
        Assert.Empty(ShownSlots);
    }

    [Fact]
    public void TheGameWorksWithoutAdvertisements()
    {
        _game.Restart(configure: static () => UpdateAdSettings(static settings => settings with { Start = AdOutcome.Failed }));
        _game.Host.Run(11);
        Assert.False(Ads.CanShowRewardedVideo());

        WatchVideo(static () => Assert.Fail("A reward for nothing."));
        Ads.ShowBanner();
        Ads.ShowInterstitialFromOrder();
        _game.Host.RunFrames(2);
        Assert.Equal([], _game.Errors);
    }

    /// <summary>While advertisements are disabled, none are shown or loaded, and loaded ones are deleted.</summary>
    [Fact]
    public void AllAdvertisementsCanBeDisabled()
    {
        LoadVideo();
        Ads.ShowBanner();
        _game.Host.RunFrames(FramesToSettle);
        Assert.Equal(Banner, SimulatedAds.BannerSlot);

        GameServices.GetAdService().Disable();
        WatchVideo(static () => Assert.Fail("A reward for nothing."));
        Assert.Null(SimulatedAds.BannerSlot);
        Assert.False(Ads.CanShowRewardedVideo());

        var rewardCount = 0;
        GameServices.GetAdService().Enable();
        Assert.False(Ads.CanShowRewardedVideo());

        LoadVideo();
        WatchVideo(() => rewardCount++);
        Assert.Equal(1, rewardCount);
    }

    /// <summary>Custom content consists of offers that the game draws itself, so disabling advertisements does not affect them.</summary>
    [Fact]
    public void CustomContentIsLoadedWhileAdvertisementsAreDisabled()
    {
        _game.Restart(configure: static () =>
            AdsContext.Builder.Create(Context.GetInstance()).AppendAdSlot("OFFERS", AdType.CustomContent));
        var service = GameServices.GetAdService();
        service.Disable();
        ICustomContent[] offers = [];
        service.CustomContent!.OnLoaded += (_, args) => offers = args.Contents!;
        service.CustomContent.Load();
        _game.Host.RunFrames(FramesToSettle);

        // The simulated network has three offers for each slot.
        Assert.Equal(["OFFERS", "OFFERS", "OFFERS"], offers.Select(static offer => offer.SlotName));

        Array.ForEach(offers, static offer => offer.Dispose());
        service.CustomContent.Destroy();
        Assert.False(service.CustomContent.Exists());
    }

    /// <summary>A prestitial is not shown at a certain place in the game, so its log messages contain no placement.</summary>
    [Fact]
    public void APrestitialIsLoggedWithoutAPlacement()
    {
        _game.Restart(configure: static () =>
            AdsContext.Builder.Create(Context.GetInstance()).AppendAdSlot("DAWN", AdType.PrestitialAd));
        var loggedTexts = new List<string>();
        EngineConsole.MessageLogged += (text, _, _) =>
        {
            if (text.Contains("'DAWN' with", StringComparison.Ordinal))
            {
                loggedTexts.Add(text[text.LastIndexOf('[')..]);
            }
        };
        Logger.GlobalSettings.Level = LogLevel.Debug;
        GameServices.GetAdService().PrestitialAd!.Show();
        GameServices.GetAdService().PrestitialAd!.Destroy();
        Assert.Equal(
            ["[PrestitialAd] Showing Ad 'DAWN' with Standard API.", "[PrestitialAd] Destroying Ad 'DAWN' with AdSlot API."],
            loggedTexts);
    }

    /// <summary>Menus check for a video whenever they are refreshed, so the check must not create garbage.</summary>
    [Fact]
    public void CheckingForAVideoAllocatesNoMemory()
    {
        LoadVideo();
        Assert.Equal(0, AllocatedMemory.Measure(static () => Ads.CanShowRewardedVideo()));
    }

    [Theory]
    [InlineData(false, "image")]
    [InlineData(true, "Retrieve Image URL ")]
    public void AnOfferImageIsLoadedOrTheErrorReported(bool isBroken, string expectedResult)
    {
        var results = new List<string>();
        LoadVideo();
        if (isBroken)
        {
            _game.Backend.Faults.Add(new Backend.Fault(Backend.FaultKind.Broken) { Address = "offer.png" });
        }

        GameServices.GetAdService().RewardedAd!.GetOfferImageSprite(
            _ => results.Add("image"), error => results.Add(error.Split('\'')[0]));

        // Game time barely advances, because the backend responds in real time.
        _game.Host.FrameDuration = 1e-3;
        _game.RunUntil(() =>
        {
            Thread.Yield();
            return results.Count > 0;
        });
        Assert.Equal([expectedResult], results);
    }

    private static void UpdateAdSettings(Func<AdSimulationSettings, AdSimulationSettings> change) =>
        SimulatedAds.Settings = change(SimulatedAds.Settings);

    private void LoadVideo()
    {
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    private void WatchVideo(Action onReward)
    {
        Ads.ShowRewardedVideo(onReward, RewardedSurfaces.NewOrders);
        _game.Host.RunFrames(FramesToSettle);
    }

    /// <summary>Shows a video or an interstitial. Experienced players see an interstitial after every second order.</summary>
    private void ShowAdvertisement(bool isVideo, Action onReward)
    {
        if (isVideo)
        {
            WatchVideo(onReward);
        }
        else
        {
            Repeat(Ads.ShowInterstitialFromOrder, count: 2);
        }
    }

    [Fact]
    public void TestBannersReserveNoSpace()
    {
        Ads.HideBanner();
        QADEManager.Instance!.CreateBannerAd("tested", Quenza.Ads.BannerPosition.Bottom, useSafeAreaOnly: true);
        QADEManager.Instance.ShowBannerAd("tested");
        _game.Host.Run(1);
        Assert.Equal("tested", SimulatedAds.BannerSlot);
        Assert.Equal(0, Ads.BannerHeight);
    }

    /// <summary>The setting persists after a restart, but the test console itself stays closed.</summary>
    [Fact]
    public void SettingsOfTheTestConsoleApplyFromTheNextStart()
    {
        Assert.DoesNotContain("initializeAuthManager", SimulatedAds.Events);
        QADEUIManager.Open();
        Scene.FindAll<QADEUIManager>().Single().OnSettingsButtonPressed();
        _game.Host.RunFrames(2);
        Scene.FindAll<Toggle>().Single(static toggle => toggle.Object.Name == "Load configuration before start").Click();
        _game.Restart();
        _game.Host.Run(10);
        Assert.Contains("initializeAuthManager", SimulatedAds.Events);
        Assert.True(GameServices.GetAdService().IsInitialized);
    }

    private static float GetEdge(SceneObject element, Func<Rect, float> getEdge) =>
        Vector2.Transform(new Vector2(0, getEdge(element.Get<UiTransform>()!.Area)), element.WorldMatrix).Y;

    private void Repeat(Action action, int count)
    {
        for (var i = 0; i < count; i++)
        {
            action();
            _game.Host.RunFrames(FramesToSettle);
        }
    }

    private void CompleteOrder()
    {
        var order = new OrderData { id = 999, requirements = new() { ["tomato"] = 1 }, rewardGold = 1 };
        _game.Player.orders.activeOrders.Add(order);
        ProductUtils.AddRemoveProduct("tomato", 1);
        Assert.True(GameServices.GetOrders().tryCompleteQuest(order.id));
    }
}
