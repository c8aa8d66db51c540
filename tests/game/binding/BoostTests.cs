/*
 * Runs the whole game without a display, with a test shop and ads, and checks how boosts for
 * harvests and seeds are offered, started by a video, bought and displayed. Most tests call
 * OpenOffer and then PressOfferButton, which invokes the listener that the menu has stored in the
 * UI context, and then read the context, the player or the pool. The outcome of a purchase must be
 * set in the shop before the button is pressed.
 */
using Game.Tests.Services;
using MenuSystem;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>
/// Tests the offers of richer harvests and better seeds, which last for a limited time after a video or permanently after a purchase.
/// </summary>
public sealed class BoostTests : IDisposable
{
    /// <summary>
    /// Both names are segments of context paths, as in "rewardedboost.iap.button.listener".
    /// </summary>
    private const string VideoButton = "rewarded";
    private const string PurchaseButton = "iap";
    private readonly TestShop _shop = new();
    private readonly HeadlessGame _game;

    public BoostTests()
    {
        _game = new HeadlessGame(configure: _shop.Install, hasAds: true);
        // The video buttons work only with a loaded video, so each test starts with one. The
        // context is refreshed last, when the game has settled.
        _game.WaitForRewardedVideo();
        _game.Host.RunFrames(5);
        UiUtils.UpdateContext();
    }

    /// <summary>
    /// This is the context of the running game, not the builder of UI elements. It is read anew at
    /// each access.
    /// </summary>
    private static Context Ui => UiUtils.uiContext;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A running boost doubles the permanent multiplier. The state names the doubled value, so a
    /// permanent 2 gives "readyX4" or "activeX4", while the icon shows what applies now: 2 without
    /// the boost and 4 with it. At a permanent 4, nothing more is offered.
    /// </summary>
    [Theory]
    [InlineData(1, false, "readyX2", "collectX1")]
    [InlineData(1, true, "activeX2", "collectX2")]
    [InlineData(2, false, "readyX4", "collectX2")]
    [InlineData(2, true, "activeX4", "collectX4")]
    [InlineData(4, false, "disabled", "collectX4")]
    public void TheHarvesterShowsItsMultiplier(int permanentMultiplier, bool isRunning, string expectedState, string expectedIcon)
    {
        _game.Player.permanentHarvestMultiplier = permanentMultiplier;
        if (isRunning)
        {
            _game.Pool.ReplaceHarvestAccelerate(90);
        }

        // The player and the pool were changed directly, so the displayed values have to be
        // updated by hand. The 90 seconds then appear as "01:30".
        UiUtils.UpdateHarvestAccelerate();
        Assert.Equal(expectedState, Ui.GetValue("harvest.accelerate"));
        Assert.Equal(UtilVisualFactory.Instance.GetSprite(expectedIcon), Ui.GetValue("harvest.collect.icon"));
        Assert.Equal(isRunning ? "01:30" : null, Ui.GetValue("harvest.accelerate.timer"));
    }

    [Fact]
    public void BoostsAreNotOfferedBeforeTheirLesson()
    {
        // This is the lesson about buying seeds.
        Array.Find(_game.Config.tutorials!, static lesson => lesson.id == Lessons.Seed)!.isCompleted = false;
        UiUtils.UpdateContext();
        Assert.Equal("disabled", Ui.GetValue("harvest.accelerate"));
        Assert.Equal("disabled", Ui.GetValue("catalogue.boostbutton.state"));
    }

    [Fact]
    public void AVideoBoostsSeedsForFiveMinutes()
    {
        Assert.Equal("ready", Ui.GetValue("catalogue.boostbutton.state"));
        OpenOffer("seed");
        Assert.Equal(true, Ui.GetValue("rewardedboost.iap.active"));
        Assert.Equal("€ 2.49", Ui.GetValue("rewardedboost.iap.price"));

        PressOfferButton(VideoButton);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.Equal("active", Ui.GetValue("catalogue.boostbutton.state"));
        // A few frames have passed since the boost began, so the timer is slightly below 300
        // seconds and must be rounded.
        Assert.Equal(5 * 60f, MathF.Round(_game.Pool.seedBoost.timer));
    }

    /// <summary>Each video sets the boost to five minutes, so a player who watches the next one too early gains almost nothing.</summary>
    [Theory]
    [InlineData("seed")]
    [InlineData("harvest")]
    public void TheOfferOfARunningBoostSaysThatItsRemainingTimeIsLost(string boost)
    {
        OpenOffer(boost);
        Assert.Equal("", Ui.GetValue("rewardedboost.rewarded.notice"));

        PressOfferButton(VideoButton);
        // The offer closed when the video was used, so it has to be opened again to get a new
        // notice.
        OpenOffer(boost);
        Assert.Equal("The remaining time will be lost.", Ui.GetValue("rewardedboost.rewarded.notice"));
    }

    [Fact]
    public void TheSeedBoostIsNotOfferedToPlayersWhoHaveItPermanently()
    {
        _game.Player.hasPermanentSeedBoost = true;
        UiUtils.UpdateSeedBoost();
        Assert.Equal("disabled", Ui.GetValue("catalogue.boostbutton.state"));
    }

    [Fact]
    public void AnOfferStaysOpenUntilAVideoIsLoaded()
    {
        OpenOffer("seed");

        // No video is loaded any more.
        GameServices.GetAdService().RewardedAd!.Destroy();
        PressOfferButton(VideoButton);
        Assert.Equal(MenuType.RewardedBoost, _game.ActiveMenu);
        Assert.False(_game.Pool.hasSeedBoost);

        // The next video is loaded during this time.
        _game.Host.Run(3);
        // The offer is still open from the first attempt, so its button is pressed again without
        // another call of OpenOffer.
        PressOfferButton(VideoButton);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.True(_game.Pool.hasSeedBoost);
    }

    [Fact]
    public void TheHarvestBoostCanBeBoughtTwice()
    {
        // The order matters: the first purchase raises the multiplier from 1 to 2, and the second
        // from 2 to 4.
        foreach (var (multiplier, expectedText) in new[] { (2, "twice"), (4, "four times") })
        {
            OpenOffer("harvest");
            PressOfferButton(PurchaseButton);
            Assert.Equal(multiplier, _game.Player.permanentHarvestMultiplier);
            Assert.Equal(MenuType.CustomPopup, _game.ActiveMenu);
            Assert.Contains(expectedText, Ui.GetValue<string>("custompopup.headline"));

            // Closes the message with its button.
            Ui.GetValue<Action>("custompopup.button2.listener")!();
            _game.Host.RunFrames(2);
            Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        }
    }

    /// <summary>
    /// The player can close the confirmation without its button, and a purchase may be approved while the offer is still open.
    /// </summary>
    [Theory]
    [InlineData("harvest", null)]
    [InlineData("seed", null)]
    [InlineData("harvest", StoreConfig.PermanentHarvestBoost)]
    [InlineData("harvest", StoreConfig.BoosterPack)]
    public void ABoughtBoostIsNoLongerOffered(string boost, string? laterApprovedProduct)
    {
        // Without a later product, the purchase succeeds at once. Otherwise it stays pending, and
        // the offer remains open until the shop reports the approval.
        _shop.NextOutcome = laterApprovedProduct == null ? PurchaseOutcome.Bought : PurchaseOutcome.Deferred;
        OpenOffer(boost);
        PressOfferButton(PurchaseButton);

        // Closes the message about the purchase without its button.
        _game.Menus.Pop();
        _game.Host.RunFrames(2);
        if (laterApprovedProduct != null)
        {
            Assert.Equal(MenuType.RewardedBoost, _game.ActiveMenu);
            // The approved product need not be the one on offer: the booster pack also ends the
            // harvest offer.
            _shop.ReportPurchase(laterApprovedProduct);
            _game.Host.RunFrames(2);
        }

        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void AFailedPurchaseSaysWhyAndLeavesTheOfferOpen()
    {
        _shop.NextOutcome = PurchaseOutcome.Cancelled;
        OpenOffer("seed");
        PressOfferButton(PurchaseButton);
        Assert.Equal("Permanent Double Seed", Ui.GetValue("custompopup.title"));
        Assert.Equal("Purchase cancelled.", Ui.GetValue("custompopup.text"));
        Assert.Equal(true, Ui.GetValue("custompopup.closebutton.active"));

        // Closes the message with its button.
        Ui.GetValue<Action>("custompopup.button1.listener")!();
        _game.Host.RunFrames(2);
        Assert.Equal(MenuType.RewardedBoost, _game.ActiveMenu);
        Assert.False(_game.Player.hasPermanentSeedBoost);
    }

    /// <summary>The player has paid for the product before, but does not have it on this new farm.</summary>
    [Fact]
    public void AnEarlierPurchaseIsExplainedWithTheWayToRestoreIt()
    {
        _shop.NextOutcome = PurchaseOutcome.AlreadyOwned;
        OpenOffer("seed");
        PressOfferButton(PurchaseButton);
        Assert.Equal("You have already purchased this item!", Ui.GetValue("custompopup.text"));
        Assert.Contains("Restore it in the settings", Ui.GetValue<string>("custompopup.headline"));
    }

    [Fact]
    public void UnknownBoostsAreNotOffered()
    {
        // OpenOffer cannot be used here, because it requires that the offer appears.
        UiUtils.Rewarded.ShowRewardedBoostMenu("unknown");
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void ThePurchaseCanBeHiddenInAnOffer()
    {
        OpenOffer("seed");
        UiUtils.IAP.RewardedBoostMenu_IAPBar(show: false, StoreConfig.PermanentSeedBoost);
        Assert.Equal(false, Ui.GetValue("rewardedboost.iap.active"));
    }

    private void OpenOffer(string boost)
    {
        UiUtils.Rewarded.ShowRewardedBoostMenu(boost);
        _game.Host.RunFrames(2);
        // Checking the menu here makes a test fail at the opening and not later at a missing
        // listener.
        Assert.Equal(MenuType.RewardedBoost, _game.ActiveMenu);
    }

    private void PressOfferButton(string button)
    {
        // Calls the listener directly instead of tapping the screen. It throws if no listener is
        // set, so an offer must have been opened before.
        Ui.GetValue<Action>($"rewardedboost.{button}.button.listener")!();
        _game.Host.RunFrames(4);
    }
}
