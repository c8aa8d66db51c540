using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

namespace Vrelworks.Orchado;

/// <summary>The HUD that surrounds the farm, with the player's gold and level, the orders and the seed shelf.</summary>
public sealed partial class InGameMenu() : Menu(MenuType.InGame, isOverlay: false)
{
    private const float PurchaseCheckDelay = 1;
    private const float ScrollResetDelay = 0.1f;

    private TimedOfferButton _starterPack = null!;
    private TimedOfferButton _boosterPack = null!;
    private CountdownText _challengeCountdown;
    private float _lastSideSpace;
    private int _lastPlayerLevel;

    /// <summary>Whether the tooltip of an order is open.</summary>
    public bool IsOrderTooltipOpen => OrderToolTip.Object.ActiveSelf;

    private static AdManager Ads => GameServices.GetAdManager();

    private static DailyChallengeProvider Challenges => GameServices.GetDailyChallenge();

    public override void Present(Action onComplete) => onComplete();

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        orderUiController ??= new OrderUIController(
            OrderScrollRect,
            OrderToolTip,
            OrderTimer,
            OrderRewarded,
            RewardedTooltip,
            StarterPackOfferItem,
            DailyChallengeItem.Object,
            FarewellAnimation);
        RefreshBoosts();
        RefreshOffers();
        ReserveBannerSpace();
        if (Challenges.IsChallengeActive())
        {
            ShowChallenge();
        }

        // Lay out everything now, so that nothing moves after the first frame.
        Object.Get<InGameLayout>()!.UpdateLayout();
    }

    public override void OnMenuDidAppear()
    {
        base.OnMenuDidAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        catalogueUiController?.ScrollToNewSeed();
    }

    public override bool TryCloseTooltip() => orderUiController.TryCloseTooltips();

    /// <summary>Opens the settings instead of closing the menu, because this menu always stays open.</summary>
    public override bool HandleBackButton()
    {
        onSettingsButtonClicked();
        return true;
    }

    protected override void OnCreated()
    {
        _starterPack = new TimedOfferButton(
            OfferProvider.OFFER_STARTER_PACK,
            StoreConfig.StarterPack,
            MenuType.StarterPack,
            menuManager,
            StarterPackOfferItem,
            StarterPackOfferItemTimer);
        _boosterPack = new TimedOfferButton(
            OfferProvider.OFFER_BOOSTER_PACK,
            StoreConfig.BoosterPack,
            MenuType.BoosterPack,
            menuManager,
            BoosterPackOfferItem,
            BoosterPackOfferItemTimer);
        GameServices.GetStoreManager().OnStoreUpdate += OnStoreUpdate;
        Ads.OnVideoLoaded += RefreshBoosts;
        Ads.OnBannerChanged += ReserveBannerSpace;
        ReserveBannerSpace();
        Challenges.OnDailyChallengeStarted += ShowChallenge;
        Challenges.OnDailyChallengeExpired += HideChallenge;
        Challenges.OnDailyChallengeCompleted += HideChallenge;
    }

    protected override void OnStart()
    {
        LevelButton.Clicked += ShowLevelHint;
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
        catalogueUiController.ScrollToNewSeed();

        // Boosts are offered only after one of the lessons.
        Main.tutorialController?.OnStepComplete += _ => RefreshBoosts();
        Util.DelayedCall(PurchaseCheckDelay, ShowPurchaseInformation);
    }

    protected override void OnEnabled() => AppLifeCycleManager.OnResume += OnResume;

    protected override void OnDisabled() => AppLifeCycleManager.OnResume -= OnResume;

    protected override void OnDestroyed()
    {
        GameServices.GetStoreManager().OnStoreUpdate -= OnStoreUpdate;
        Ads.OnVideoLoaded -= RefreshBoosts;
        Ads.OnBannerChanged -= ReserveBannerSpace;
        Challenges.OnDailyChallengeStarted -= ShowChallenge;
        Challenges.OnDailyChallengeExpired -= HideChallenge;
        Challenges.OnDailyChallengeCompleted -= HideChallenge;
    }

    protected override void OnUpdate()
    {
        _starterPack.Update();
        _boosterPack.Update();
        if (_lastSideSpace != InGameLayout.SideSpace)
        {
            _lastSideSpace = InGameLayout.SideSpace;

            // Scroll after the shelf has its new size.
            Tweens.CallAfter(ScrollResetDelay, catalogueUiController.ResetScrolling, Object);
        }

        // Scroll while the level-up menu still covers the shelf, so that no seed moves away from the player's finger later.
        if (PlayerUtils.game.player.xpLevel != _lastPlayerLevel)
        {
            _lastPlayerLevel = PlayerUtils.game.player.xpLevel;
            catalogueUiController.ScrollToNewSeed();
        }

        if (DailyChallengeItem.IsActive && Challenges.IsChallengeActive())
        {
            UpdateChallengeTimer();
        }
    }

    /// <summary>Shows how many customers the player must serve to level up, because a single order barely moves the progress bar.</summary>
    private void ShowLevelHint()
    {
        var customerCount = CountCustomersUntilNextLevel();
        var hint = customerCount > 1 ? $"Serve {customerCount} customers to level up!" : "Serve a customer to level up!";
        ShowHint(LevelButton.Object.Get<UiTransform>()!, hint);
    }

    /// <summary>Returns how many customers the player must serve to reach the next level, whichever orders are delivered first.</summary>
    /// <remarks>
    /// The current orders are counted one by one, smallest reward first, because their rewards may differ from those of future orders.
    /// </remarks>
    private static double CountCustomersUntilNextLevel()
    {
        var player = PlayerUtils.game.player;
        var missingXp = (double)PlayerUtils.xpForNextLevel() - player.xpAfterCurrentLevel;
        var customerCount = 0;
        foreach (var order in player.orders.activeOrders.OrderBy(static order => order.rewardXp))
        {
            if (missingXp <= 0)
            {
                break;
            }

            missingXp -= order.rewardXp;
            customerCount++;
        }

        var futureCustomerCount = Math.Ceiling(Math.Max(0, missingXp) / OrderBalance.GetRewardXp());
        return customerCount + futureCustomerCount;
    }

    private void ShowNextOrderHint() => ShowHint(OrderTimer.Get<UiTransform>()!, "Someone is on the way!");

    /// <summary>Shows a floating text about an element of the HUD. The text appears just below the orders.</summary>
    private void ShowHint(UiTransform element, string text)
    {
        var orders = OrderScrollRect.Object.Get<UiTransform>()!;
        var ordersBottom = Vector2.Transform(new Vector2(0, orders.Area.Y), orders.Object.WorldMatrix).Y;
        var elementCenter = Vector2.Transform(element.Area.Center, element.Object.WorldMatrix);
        var position = new Vector3(elementCenter.X, ordersBottom - (2 * FarmCamera.Scale), 0);
        FloatingTextManager.ShowAbove(position, text);
    }

    private static void SendEvent(string action) => AnalyticsUtils.SendUIEvent(action, "ingame_menu");

    private static void RefreshBoosts()
    {
        UiUtils.UpdateHarvestAccelerate();
        UiUtils.UpdateSeedBoost();
    }

    private static void ShowPurchaseInformation()
    {
        if (Main.tutorialController is not { isRunning: true })
        {
            PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(null);
        }
    }

    private static void onScreenshotButtonClicked()
    {
        SendEvent("screenshot");
        GameServices.PlayEffect("uitap");
        Screenshot.Instance().Take();
    }

    private static void OnHarvestAccelerateButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        UiUtils.Rewarded.ShowRewardedBoostMenu("harvest");
        var hasPermanentBoost = PlayerUtils.game.player.permanentHarvestMultiplier == 2;
        SendEvent(hasPermanentBoost ? "quad_production_menu" : "double_production_menu");
    }

    private static void OnSeedBoostButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        UiUtils.Rewarded.ShowRewardedBoostMenu("seed");
        SendEvent("boost_seed_menu");
    }

    private void onSettingsButtonClicked()
    {
        SendEvent("settings");
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(MenuType.Settings);
    }

    private void OnShopButtonClicked()
    {
        Ads.ShowInterstitialFromStore();
        OpenMenu(MenuType.Shop, "shop");
    }

    private void OnStorageButtonClicked() => OpenMenu(MenuType.Storage, "storage");

    private void OnStarterPackButtonClicked() => _starterPack.Open();

    private void OnBoosterPackButtonClicked() => _boosterPack.Open();

    private void OnDailyChallengeButtonClicked() => OpenMenu(MenuType.DailyChallenge, "daily_challenge_menu");

    private void OpenMenu(MenuType menu, string eventAction)
    {
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(menu);
        SendEvent(eventAction);
    }

    private void OnStoreUpdate(object? sender, EventArgs args)
    {
        // The player may have removed advertisements before the first banner was requested, while its space was already reserved.
        ReserveBannerSpace();

        // A purchase can be approved by another person at any time. If a menu is open, the player is notified when they next close
        // the shop, the storage or the settings with a click, or when the game starts again.
        Util.DelayedCall(PurchaseCheckDelay, () =>
        {
            if (menuManager.activeMenu == this)
            {
                ShowPurchaseInformation();
            }
        });
    }

    private void RefreshOffers()
    {
        _starterPack.Refresh();
        _boosterPack.Refresh();
    }

    private void ShowChallenge()
    {
        DailyChallengeItem.Object.SetActive(true);
        UiUtils.UpdateDailyChallengeButton();
        UpdateChallengeTimer();
    }

    private void UpdateChallengeTimer() =>
        _challengeCountdown.Show(DailyChallengeTimer, Challenges.GetActiveChallenge()!.GetRemainingTime());

    private void HideChallenge() => DailyChallengeItem.Object.SetActive(false);

    /// <summary>
    /// Updates the layout as soon as the window has changed instead of in the next frame, because no frames run while an advertisement is
    /// shown.
    /// </summary>
    private void UpdateLayout()
    {
        if (!IsActive)
        {
            return;
        }

        ReserveBannerSpace();
        Layout.AdaptToWindow(CatalogueScrollRect.Object);
        Object.Get<InGameLayout>()!.UpdateLayout();
    }

    /// <summary>Moves the HUD and the view of the farm down, so that the ad banner does not cover them.</summary>
    private void ReserveBannerSpace()
    {
        var bannerHeight = InGameLayout.BannerHeight;
        var display = Object.Get<UiTransform>()!;
        display.SizeDelta = new Vector2(0, -bannerHeight);
        display.AnchoredPosition = new Vector2(0, bannerHeight / -2);
        FarmCamera.ReserveBannerSpace(bannerHeight / Canvas.ReferenceSize.Y);
    }

    private void OnResume(object? sender, EventArgs args) => RefreshOffers();
}
