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

/// <summary>When the player sees advertisements, and what they pay.</summary>
public sealed class AdTests : IDisposable
{
    private const string Interstitial = "MOB_GROWLOOP_I12";
    private const string Video = "MOB_GROWLOOP_RWD";
    private const string Banner = "MOB_GROWLOOP_BAN";

    /// <summary>Frames in which everything that was asked for has happened.</summary>
    private const int Moment = 8;

    private readonly EventRecorder _events = new();
    private readonly PlayedGame _game;

    public AdTests()
    {
        _game = new PlayedGame(prepare: _events.Install, hasAds: true);
        _game.Config.ads = new AdsConfigData
        {
            initialCompletedOrderLimit = 5,
            adRules =
            [
                new AdRule(50, 2, 3, 60),
                new AdRule(0, 3, 4, 300),
            ],
        };

        // Long enough after the start for every pause to be over, with all advertisements at hand: only the rules can keep one back.
        _game.Host.Now += TimeSpan.FromSeconds(301);
        Ads.PrepareInterstitial();
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(Moment);
    }

    private static AdManager Ads => GameServices.GetAdManager();

    private static SimulatedAds Neighbours => PlatformServices.Ads;

    private static IEnumerable<string> Shown => Neighbours.ShownAds.Select(static ad => ad.Slot);

    /// <summary>The starts and ends of sessions that were reported.</summary>
    private string Sessions => string.Join(
        ", ", _events.Events.Where(static told => told.Name is "start" or "endgame").Select(static told => $"{told.Name} {told.Values["type"]}"));

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(5, 9, 0)]
    [InlineData(6, 2, 0)]
    [InlineData(6, 3, 1)]
    [InlineData(6, 9, 1)]
    [InlineData(50, 2, 1)]
    public void OrdersAreInterruptedAfterSome(int completedBefore, int orders, int expected)
    {
        _game.Player.orders.completedOrders = completedBefore;
        for (var i = 0; i < orders; i++)
        {
            Ads.ShowInterstitialFromOrder();
            _game.Host.Run(11);
        }

        Assert.Equal(expected, Shown.Count(static slot => slot == Interstitial));
    }

    [Fact]
    public void WhoHasBeenServedEnoughIsInterruptedAtOnce()
    {
        _game.Player.orders.completedOrders = 50;
        _game.Host.Press(new Vector2(540, 1000));
        Deliver();
        _game.Host.RunFrames(Moment);
        Assert.Empty(Shown);
        Deliver();
        _game.Host.RunFrames(Moment);
        Assert.Equal([Interstitial], Shown);
    }

    [Fact]
    public void OrdersAndVisitsToTheShopShareTheirPause()
    {
        _game.Player.orders.completedOrders = 50;
        Repeat(Ads.ShowInterstitialFromOrder, 2);
        Ads.PrepareInterstitial();
        _game.Host.Run(30);
        Repeat(Ads.ShowInterstitialFromStore, 5);
        Assert.Equal([Interstitial], Shown);
        _game.Host.Run(31);
        Repeat(Ads.ShowInterstitialFromStore, 1);
        Assert.Equal([Interstitial, Interstitial], Shown);
    }

    [Fact]
    public void NobodyIsInterruptedWhoHasBoughtThat()
    {
        _game.Player.orders.completedOrders = 50;
        Ads.ShowBanner();
        _game.Host.RunFrames(Moment);
        Assert.Equal(Banner, Neighbours.BannerSlot);
        GameServices.GetStoreManager().BuyProduct(StoreConfig.RemoveAds);
        _game.Host.RunFrames(Moment);
        Assert.Null(Neighbours.BannerSlot);

        Ads.ShowBanner();
        Repeat(Ads.ShowInterstitialFromOrder, 9);
        Repeat(Ads.ShowInterstitialFromStore, 9);
        Assert.Null(Neighbours.BannerSlot);
        Assert.Empty(Shown);
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(Moment);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    [Fact]
    public void WhereAdvertisementsRunAlreadyNobodyWaitsForThem()
    {
        GameServices.GetAdService().RewardedAd!.Destroy();
        Assert.False(Ads.CanShowRewardedVideo());
        new AdManager().PrepareRewardedVideo();
        _game.Host.RunFrames(Moment);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    /// <summary>The display begins where the banner will end, and has the whole screen once there will be none.</summary>
    [Fact]
    public void TheBannerLiesOverNothing()
    {
        var display = _game.Menu<InGameMenu>().Object.Get<Rectangle>()!;
        var (screen, begun) = (display.Object.Parent!.Get<Rectangle>()!.Size.Y, display.Size.Y);
        Ads.ShowBanner();
        _game.Host.RunFrames(Moment);
        Assert.True(Ads.BannerHeight > 0);
        Assert.Equal((begun, begun), (screen - Ads.BannerHeight, display.Size.Y));
        Assert.Equal(-Ads.BannerHeight / 2, display.AnchoredPosition.Y);
        _game.Player.hasRemoveAds = true;
        Ads.Handle_OnStoreUpdate(null, EventArgs.Empty);
        _game.Host.RunFrames(Moment);
        Assert.Equal((screen, 0), (display.Size.Y, display.AnchoredPosition.Y));
    }

    /// <summary>A network that says nothing leaves the strip as empty as one that has nothing.</summary>
    [Theory]
    [InlineData(AdOutcome.Failed, 1)]
    [InlineData(AdOutcome.NoResponse, 31)]
    public void AnEmptyStripGivesItsRoomBackUntilThereIsABanner(AdOutcome outcome, double seconds)
    {
        _game.Restart(prepare: () => Behave(manners => manners with { Load = outcome }));
        _game.Host.Run(seconds);
        Assert.Equal(0, Ads.ReservedBannerHeight);
        Behave(static manners => manners with { Load = AdOutcome.Succeeded });
        _game.Host.Run(31);
        Assert.True(Ads.ReservedBannerHeight > 0);
    }

    /// <summary>Their sheets are raised for the offer below them, and the banner pushes down the purse, also while it is still awaited.</summary>
    [Theory]
    [InlineData(MenuType.Shop, AdOutcome.Succeeded)]
    [InlineData(MenuType.Storage, AdOutcome.Succeeded)]
    [InlineData(MenuType.Shop, AdOutcome.NoResponse)]
    public void WhoShopsUnderABannerSeesThePurse(MenuType menu, AdOutcome outcome)
    {
        _game.Restart(prepare: () =>
        {
            new TestShop().Install();
            Behave(manners => manners with { Load = outcome });
        });
        _game.Host.Run(1);
        Assert.Equal(outcome == AdOutcome.Succeeded, Ads.BannerHeight > 0);
        _game.Open(menu);
        _game.Host.Run(1);
        Assert.NotNull(SceneObject.Find("offer button"));
        var (title, purse) = (SceneObject.Find("ui/ribbon")!, UiUtils.uiContext.GetValue<SceneObject>("tutorialref.purse")!);
        Assert.True(HeightOf(title, static area => area.Top) < HeightOf(purse, static area => area.Y));
    }

    [Fact]
    public void TheBannerIsThereAgainAfterARestart()
    {
        _game.Restart();
        _game.Host.Run(1);
        Assert.Equal(Banner, Neighbours.BannerSlot);
    }

    [Theory]
    [InlineData(AdViewer.WatchesToEnd, AdOutcome.Succeeded, 1)]
    [InlineData(AdViewer.ClosesImmediately, AdOutcome.Succeeded, 0)]
    [InlineData(AdViewer.WatchesToEnd, AdOutcome.Failed, 0)]
    [InlineData(AdViewer.WatchesToEnd, AdOutcome.LowMemory, 0)]
    public void AVideoPaysWhenItWasWatched(AdViewer viewer, AdOutcome outcome, int expected)
    {
        var rewards = 0;
        LoadVideo();
        Behave(manners => manners with { Viewer = viewer, Show = outcome });
        Watch(() => rewards++);
        Assert.Equal(expected, rewards);
        Assert.Equal("endg", SessionUtils.sessionData!.endGameType);
        Assert.Equal(outcome == AdOutcome.Succeeded ? [new ShownAd(Video, "NewOrders")] : [], Neighbours.ShownAds);

        // Nothing of it is left for the next one to pay.
        LoadVideo();
        Behave(static manners => manners with { Viewer = AdViewer.WatchesToEnd, Show = AdOutcome.Succeeded });
        var others = 0;
        Watch(() => others++);
        Assert.Equal((expected, 1), (rewards, others));
    }

    /// <summary>Whoever pulls the plug right after the video keeps what it has brought.</summary>
    [Fact]
    public void ARewardIsSavedAtOnce()
    {
        var isSaved = false;
        LoadVideo();
        Ads.ShowRewardedVideo(() =>
        {
            _game.Player.softCurrency = 987_654;
            MainThread.Post(() => isSaved = GameServices.GetDB().GetString("player", "")!.Contains("987654", StringComparison.Ordinal));
        });
        _game.Host.RunFrames(Moment);
        Assert.True(isSaved);
    }

    /// <summary>An advertisement covers the game, which then goes to the background and comes back.</summary>
    [Theory]
    [InlineData(true, AdOutcome.Succeeded, "endgame rewarded, start from_rewarded, endgame endg, start newg")]
    [InlineData(false, AdOutcome.Succeeded, "endgame interstitial, start from_interstitial, endgame endg, start newg")]
    [InlineData(false, AdOutcome.Failed, "endgame interstitial, start from_interstitial, endgame endg, start newg")]
    public void AnAdvertisementIsReportedAsABreak(bool isVideo, AdOutcome outcome, string expected)
    {
        _game.Player.orders.completedOrders = 50;
        LoadVideo();
        Ads.PrepareInterstitial();
        _game.Host.RunFrames(Moment);
        _events.Events.Clear();
        Behave(manners => manners with { Show = outcome });
        if (isVideo)
        {
            Watch(static () => { });
        }
        else
        {
            Repeat(Ads.ShowInterstitialFromOrder, 2);
        }

        _game.Host.PauseFor(TimeSpan.FromSeconds(30));
        _game.Host.RunFrames(2);
        Assert.Equal(expected, Sessions);
    }

    /// <summary>A network that has taken an advertisement and shows nothing costs the player one video, not all others.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatIsNeverShownIsGivenUp(bool isVideo)
    {
        _game.Player.orders.completedOrders = 50;
        LoadVideo();
        Ads.PrepareInterstitial();
        _game.Host.RunFrames(Moment);
        Behave(static manners => manners with { Show = AdOutcome.NoResponse });
        if (isVideo)
        {
            Watch(static () => Assert.Fail("A reward for nothing."));
        }
        else
        {
            Repeat(Ads.ShowInterstitialFromOrder, 2);
        }

        Assert.NotEqual("endg", SessionUtils.sessionData!.endGameType);
        Behave(static manners => manners with { Show = AdOutcome.Succeeded });
        _game.Host.Run(100);
        Assert.Equal(("endg", true, true), (SessionUtils.sessionData!.endGameType, Ads.CanShowRewardedVideo(), Ads.CanShowInterstitial()));
        var rewards = 0;
        Watch(() => rewards++);
        Assert.Equal(1, rewards);
    }

    /// <summary>Each step that a menu reports reaches the network once, in the order of the steps.</summary>
    [Fact]
    public void TheNetworkLearnsHowFarThePlayerWasLed()
    {
        LoadVideo();
        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidSurfaceClick | RewardedAdNotificationType.DidPrompt, RewardedSurfaces.NewOrders);
        Assert.Equal([$"didPrompt {Video} NewOrders", $"didSurfaceClick {Video} NewOrders"], Neighbours.Events.TakeLast(2));
    }

    /// <summary>Otherwise every video that the player asked for meanwhile would come at once.</summary>
    [Fact]
    public void NothingWaitsForEverForASilentNetwork()
    {
        _game.Restart(prepare: static () => Behave(static manners => manners with { Start = AdOutcome.NoResponse }));
        Watch(static () => Assert.Fail("A reward for nothing."));
        Assert.False(GameServices.GetAdService().HasReportedInitialization);
        _game.Host.Run(81);
        Assert.True(GameServices.GetAdService().HasReportedInitialization);
        Watch(static () => Assert.Fail("A reward for nothing."));
        Assert.Empty(Shown);
    }

    [Fact]
    public void TheFarmIsPlayedWithoutAdvertisements()
    {
        _game.Restart(prepare: static () => Behave(static manners => manners with { Start = AdOutcome.Failed }));
        _game.Host.Run(11);
        Assert.False(Ads.CanShowRewardedVideo());
        Watch(static () => Assert.Fail("A reward for nothing."));
        Ads.ShowBanner();
        Ads.ShowInterstitialFromOrder();
        _game.Host.RunFrames(2);
        Assert.Equal([], _game.Errors);
    }

    /// <summary>Nothing comes through while they are disabled, and what was there is gone.</summary>
    [Fact]
    public void AllAdvertisementsCanBeDisabled()
    {
        LoadVideo();
        Ads.ShowBanner();
        _game.Host.RunFrames(Moment);
        Assert.Equal(Banner, Neighbours.BannerSlot);
        GameServices.GetAdService().Disable();
        Watch(static () => Assert.Fail("A reward for nothing."));
        Assert.Equal((null, false), (Neighbours.BannerSlot, Ads.CanShowRewardedVideo()));

        var rewards = 0;
        GameServices.GetAdService().Enable();
        Assert.False(Ads.CanShowRewardedVideo());
        LoadVideo();
        Watch(() => rewards++);
        Assert.Equal(1, rewards);
    }

    /// <summary>The game draws them itself, so nothing of them has to be taken away.</summary>
    [Fact]
    public void OffersToDrawComeAlsoWhileAdvertisementsAreDisabled()
    {
        _game.Restart(prepare: static () => AdsContext.Builder.Create(Context.GetInstance()).AppendAdSlot("OFFERS", AdType.CustomContent));
        var service = GameServices.GetAdService();
        service.Disable();
        ICustomContent[] offers = [];
        service.CustomContent!.OnLoaded += (_, args) => offers = args.Contents!;
        service.CustomContent.Load();
        _game.Host.RunFrames(Moment);
        Assert.Equal(["OFFERS", "OFFERS", "OFFERS"], offers.Select(static offer => offer.SlotName));
        Array.ForEach(offers, static offer => offer.Dispose());
        service.CustomContent.Destroy();
        Assert.False(service.CustomContent.Exists());
    }

    /// <summary>A prestitial belongs to no place in the game, so none is noted.</summary>
    [Fact]
    public void APrestitialIsNotedInItsOwnWords()
    {
        _game.Restart(prepare: static () => AdsContext.Builder.Create(Context.GetInstance()).AppendAdSlot("DAWN", AdType.PrestitialAd));
        var lines = new List<string>();
        EngineConsole.MessageLogged += (text, _, _) => lines.AddRange(text.Contains("'DAWN' with", StringComparison.Ordinal) ? [text[text.LastIndexOf('[')..]] : []);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        GameServices.GetAdService().PrestitialAd!.Show();
        GameServices.GetAdService().PrestitialAd!.Destroy();
        Assert.Equal(["[PrestitialAd] Showing Ad 'DAWN' with Standard API.", "[PrestitialAd] Destroying Ad 'DAWN' with AdSlot API."], lines);
    }

    /// <summary>Menus ask it whenever they are drawn anew.</summary>
    [Fact]
    public void AskingForAVideoTakesNoMemory()
    {
        LoadVideo();
        Assert.Equal(0, AllocatedMemory.Measure(static () => Ads.CanShowRewardedVideo()));
    }

    [Theory]
    [InlineData(false, "picture")]
    [InlineData(true, "Retrieve Image URL ")]
    public void AnOfferHasAPictureOrSaysWhyNot(bool isBroken, string expected)
    {
        var heard = new List<string>();
        LoadVideo();
        if (isBroken)
        {
            _game.World.Faults.Add(new Backend.Fault(Backend.FaultKind.Broken) { Address = "offer.png" });
        }

        GameServices.GetAdService().RewardedAd!.GetOfferImageSprite(_ => heard.Add("picture"), problem => heard.Add(problem.Split('\'')[0]));
        _game.Host.FrameDuration = 1e-3;
        _game.RunUntil(() =>
        {
            Thread.Yield();
            return heard.Count > 0;
        });
        Assert.Equal([expected], heard);
    }

    private static void Behave(Func<AdSimulationSettings, AdSimulationSettings> change) => Neighbours.Settings = change(Neighbours.Settings);

    private void LoadVideo()
    {
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(Moment);
        Assert.True(Ads.CanShowRewardedVideo());
    }

    private void Watch(Action reward)
    {
        Ads.ShowRewardedVideo(reward, RewardedSurfaces.NewOrders);
        _game.Host.RunFrames(Moment);
    }

    [Fact]
    public void TheFarmMakesNoRoomForBannersOfTesters()
    {
        Ads.HideBanner();
        QADEManager.Instance!.CreateBannerAd("tested", Quenza.Ads.BannerPosition.Bottom, useSafeAreaOnly: true);
        QADEManager.Instance.ShowBannerAd("tested");
        _game.Host.Run(1);
        Assert.Equal(("tested", 0), (Neighbours.BannerSlot, Ads.BannerHeight));
    }

    /// <summary>The console itself is not opened again.</summary>
    [Fact]
    public void WhatTestersHaveChosenCountsFromTheNextStart()
    {
        Assert.DoesNotContain("initializeAuthManager", Neighbours.Events);
        QADEUIManager.Open();
        Scene.FindAll<QADEUIManager>().Single().OnSettingsButtonPressed();
        _game.Host.RunFrames(2);
        Scene.FindAll<Toggle>().Single(static toggle => toggle.Object.Name == "Load configuration before start").Click();
        _game.Restart();
        _game.Host.Run(10);
        Assert.Contains("initializeAuthManager", Neighbours.Events);
        Assert.True(GameServices.GetAdService().IsInitialized);
    }

    private static float HeightOf(SceneObject part, Func<Rect, float> edge) =>
        Vector2.Transform(new Vector2(0, edge(part.Get<Rectangle>()!.Area)), part.WorldMatrix).Y;

    private void Repeat(Action action, int count)
    {
        for (var i = 0; i < count; i++)
        {
            action();
            _game.Host.RunFrames(Moment);
        }
    }
    private void Deliver()
    {
        var order = new OrderData { id = 999, requirements = new() { ["tomato"] = 1 }, rewardGold = 1 };
        _game.Player.orders.activeOrders.Add(order);
        ProductUtils.AddRemoveProduct("tomato", 1);
        Assert.True(GameServices.GetOrders().tryCompleteQuest(order.id));
    }

}
