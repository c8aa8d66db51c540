using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

namespace Vrelworks.Orchado;

/// <summary>What stands around the farm while one plays: gold and level, the orders, and the shelf with the seeds.</summary>
public sealed partial class InGameMenu() : Menu(MenuType.InGame, isOverlay: false)
{
    private const float UntilPurchaseCheck = 1;
    private const float UntilArranged = 0.1f;

    private TimedOffer _starterPack = null!;
    private TimedOffer _boosterPack = null!;
    private SecondsLeft _challengeLeft;
    private float _room;
    private int _level;

    /// <summary>Whether the player looks at what a customer wants.</summary>
    public bool IsOrderOpen => OrderToolTip.Object.ActiveSelf;

    private static AdManager Ads => GameServices.GetAdManager();

    private static DailyChallengeProvider Challenges => GameServices.GetDailyChallenge();

    public override void Present(Action onComplete) => onComplete();

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        orderUiController ??= new OrderUIController(
            OrderScrollRect, OrderToolTip, OrderTimer, OrderRewarded, RewardedTooltip, StarterPackOfferItem, DailyChallengeItem.Object, Farewell);
        RefreshBoosts();
        RefreshOffers();
        MakeRoom();
        if (Challenges.IsChallengeActive())
        {
            ShowChallenge();
        }

        // All is in its place in the first picture already.
        Object.Get<WideDisplay>()!.Arrange();
    }

    public override void OnMenuDidAppear()
    {
        base.OnMenuDidAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        catalogueUiController?.ShowNewSeed();
    }

    public override bool PutAway() => orderUiController.PutAway();

    /// <summary>The display never closes; the back key opens the settings.</summary>
    public override bool HandleBackButton()
    {
        onSettingsButtonClicked();
        return true;
    }

    protected override void OnCreated()
    {
        _starterPack = new TimedOffer(
            OfferProvider.OFFER_STARTER_PACK, MenuType.StarterPack, menuManager, StarterPackOfferItem, StarterPackOfferItemTimer);
        _boosterPack = new TimedOffer(
            OfferProvider.OFFER_BOOSTER_PACK, MenuType.BoosterPack, menuManager, BoosterPackOfferItem, BoosterPackOfferItemTimer);
        GameServices.GetStoreManager().OnStoreUpdate += NotePurchase;
        Ads.OnVideoLoaded += RefreshBoosts;
        Ads.OnBannerChanged += MakeRoom;
        MakeRoom();
        Challenges.OnDailyChallengeStarted += ShowChallenge;
        Challenges.OnDailyChallengeExpired += HideChallenge;
        Challenges.OnDailyChallengeCompleted += HideChallenge;
    }

    protected override void OnStart()
    {
        LevelButton.Clicked += TellOfLevel;
        SettingsButton.Clicked += onSettingsButtonClicked;
        ScreenshotButton.Clicked += onScreenshotButtonClicked;
        ShopButton.Clicked += OnShopButtonClicked;
        StorageButton.Clicked += OnStorageButtonClicked;
        HarvestAccelerateButton.Clicked += OnHarvestAccelerateButtonClicked;
        SeedBoostButton.Clicked += OnSeedBoostButtonClicked;
        StarterPackOfferItemButton.Clicked += OnStarterPackButtonClicked;
        BoosterPackOfferItemButton.Clicked += OnBoosterPackButtonClicked;
        DailyChallengeItem.Clicked += OnDailyChallengeButtonClicked;
        catalogueUiController = new CatalogueUIController(CatalogueScrollRect);
        catalogueUiController.ShowNewSeed();
        Main.tutorialController?.OnStepComplete += _ => RefreshBoosts();
        Util.DelayedCall(UntilPurchaseCheck, TellOfPurchases);
    }

    protected override void OnEnabled() => AppLifeCycleManager.OnResume += OnResume;

    protected override void OnDisabled() => AppLifeCycleManager.OnResume -= OnResume;

    protected override void OnDestroyed()
    {
        GameServices.GetStoreManager().OnStoreUpdate -= NotePurchase;
        Ads.OnVideoLoaded -= RefreshBoosts;
        Ads.OnBannerChanged -= MakeRoom;
        Challenges.OnDailyChallengeStarted -= ShowChallenge;
        Challenges.OnDailyChallengeExpired -= HideChallenge;
        Challenges.OnDailyChallengeCompleted -= HideChallenge;
    }

    protected override void OnUpdate()
    {
        _starterPack.Update();
        _boosterPack.Update();
        if (_room != WideDisplay.Room)
        {
            _room = WideDisplay.Room;
            Tweens.CallAfter(UntilArranged, catalogueUiController.Rearrange, Object);
        }

        // Behind the window that tells of the level, so that nothing moves away from under a finger later.
        if (PlayerUtils.game.player.xpLevel != _level)
        {
            _level = PlayerUtils.game.player.xpLevel;
            catalogueUiController.ShowNewSeed();
        }

        if (DailyChallengeItem.IsActive && Challenges.IsChallengeActive())
        {
            TellChallengeTime();
        }
    }

    /// <summary>
    /// Whoever touches the star wants to know what fills it. With a hundred customers to a level, its bar seems to stand still. Those who wait may
    /// have come at another level and bring less, so they count first: the number holds in whatever order they are served.
    /// </summary>
    private void TellOfLevel()
    {
        var player = PlayerUtils.game.player;
        var (missing, customers) = ((double)PlayerUtils.xpForNextLevel() - player.xpAfterCurrentLevel, 0.0);
        foreach (var order in player.orders.activeOrders.OrderBy(static order => order.rewardXp))
        {
            if (missing <= 0)
            {
                break;
            }

            missing -= order.rewardXp;
            customers++;
        }

        customers += Math.Ceiling(Math.Max(0, missing) / OrderBalance.GetRewardXp());
        Tell(LevelButton.Object.Get<Rectangle>()!, customers > 1 ? $"Serve {customers} customers to level up!" : "Serve a customer to level up!");
    }

    private void TellOfNextOrder() => Tell(OrderTimer.Get<Rectangle>()!, "Someone is on the way!");

    /// <summary>Says something about a part of the display, right below the customers.</summary>
    private void Tell(Rectangle part, string text)
    {
        var orders = OrderScrollRect.Object.Get<Rectangle>()!;
        var below = Vector2.Transform(new Vector2(0, orders.Area.Y), orders.Object.WorldMatrix).Y - (2 * FarmView.Scale);
        FloatingTextManager.SayOver(new Vector3(Vector2.Transform(part.Area.Center, part.Object.WorldMatrix).X, below, 0), text);
    }

    private static void Report(string action) => AnalyticsUtils.SendUIEvent(action, "ingame_menu");

    private static void RefreshBoosts()
    {
        UiUtils.UpdateHarvestAccelerate();
        UiUtils.UpdateSeedBoost();
    }

    private static void TellOfPurchases()
    {
        if (Main.tutorialController is not { isRunning: true })
        {
            PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(null);
        }
    }

    private static void onScreenshotButtonClicked()
    {
        Report("screenshot");
        GameServices.PlayEffect("uitap");
        Screenshot.Instance().Take();
    }

    private static void OnHarvestAccelerateButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        UiUtils.Rewarded.ShowRewardedBoostMenu("harvest");
        Report(PlayerUtils.game.player.permanentHarvestMultiplier == 2 ? "quad_production_menu" : "double_production_menu");
    }

    private static void OnSeedBoostButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        UiUtils.Rewarded.ShowRewardedBoostMenu("seed");
        Report("boost_seed_menu");
    }

    private void onSettingsButtonClicked()
    {
        Report("settings");
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(MenuType.Settings);
    }

    private void OnShopButtonClicked()
    {
        Ads.ShowInterstitialFromStore();
        Open(MenuType.Shop, "shop");
    }

    private void OnStorageButtonClicked() => Open(MenuType.Storage, "storage");

    private void OnStarterPackButtonClicked() => _starterPack.Open();

    private void OnBoosterPackButtonClicked() => _boosterPack.Open();

    private void OnDailyChallengeButtonClicked() => Open(MenuType.DailyChallenge, "daily_challenge_menu");

    private void Open(MenuType menu, string action)
    {
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(menu);
        Report(action);
    }

    private void NotePurchase(object? sender, EventArgs args)
    {
        // What others have approved arrives at any time. Whoever has a menu open is told when he closes it.
        Util.DelayedCall(UntilPurchaseCheck, () =>
        {
            if (menuManager.activeMenu == this)
            {
                TellOfPurchases();
            }
        });
    }

    private void RefreshOffers()
    {
        var store = GameServices.GetStoreManager();
        _starterPack.Refresh(store.hasStarterPack);
        _boosterPack.Refresh(store.hasBoosterPack);
    }

    private void ShowChallenge()
    {
        DailyChallengeItem.Object.SetActive(true);
        UiUtils.UpdateDailyChallengeButton();
        TellChallengeTime();
    }

    private void TellChallengeTime() => _challengeLeft.Show(DailyChallengeTimer, Challenges.GetActiveChallenge()!.GetRemainingTime());

    private void HideChallenge() => DailyChallengeItem.Object.SetActive(false);

    /// <summary>Puts all in its place at once, also below an advertisement, where no frame comes by.</summary>
    private void FitWindow()
    {
        if (IsActive)
        {
            MakeRoom();
            Layout.AdaptToWindow(CatalogueScrollRect.Object);
            Object.Get<WideDisplay>()!.Arrange();
        }
    }

    /// <summary>Neither the display nor the farm lies under the banner.</summary>
    private void MakeRoom()
    {
        var (display, height) = (Object.Get<Rectangle>()!, WideDisplay.RoomForBanner);
        (display.SizeDelta, display.AnchoredPosition) = (new Vector2(0, -height), new Vector2(0, height / -2));
        FarmView.LeaveRoom(height / Canvas.ReferenceSize.Y);
    }

    private void OnResume(object? sender, EventArgs args) => RefreshOffers();
}
