using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <content>Decides when a full-screen advertisement may interrupt the player, and shows it.</content>
public partial class AdManager
{
    private const string Surface = "TemporarySurfaceName";
    private const int AlwaysEnough = 999999;

    /// <summary>The time at which an advertisement was started, or null if it has ended.</summary>
    private float? _interruptedAt;

    /// <summary>The number of orders that the player has completed since the last advertisement after an order.</summary>
    public int orderInterstitialCounter { get; private set; }

    /// <summary>The number of visits to the shop since the last advertisement after a visit.</summary>
    public int storeInterstitialCounter { get; private set; }

    public DateTime previousIntersitialShowTime { get; private set; }

    /// <summary>Allows an advertisement after the first order of a session, if the balance data specifies that.</summary>
    public void SetInitialOrderInterstitialCounter()
    {
        if (ConfigUtils.config.ads.showInterstitialAfterFirstOrderOfSession)
        {
            orderInterstitialCounter = AlwaysEnough;
        }
    }

    public void OnNewSession() => SetInitialOrderInterstitialCounter();

    /// <summary>Returns the rule that applies to the number of orders that the player has completed.</summary>
    public AdRule GetAdRule()
    {
        var (rules, completed) = (ConfigUtils.config.ads.adRules, PlayerUtils.game.player.orders.completedOrders);
        return Array.Find(rules, rule => rule.completedOrdersThreshold <= completed) ?? rules[0];
    }

    public bool CanShowInterstitial() => !HasRemoveAds && Ads is { IsInitialized: true, InterstitialAd: { } interstitials } && interstitials.IsAvailable();

    public void PrepareInterstitial()
    {
        if (!HasRemoveAds)
        {
            WhenStarted(ads =>
            {
                if (IsSwallowed(_interruptedAt))
                {
                    GoOn();
                    ads.InterstitialAd!.Destroy();
                }

                Prepare(ads.InterstitialAd!);
            });
        }
    }

    public void ShowInterstitial() => WhenStarted(ads =>
    {
        if (CanShowInterstitial())
        {
            ads.InterstitialAd!.Show(Surface);
        }
        else
        {
            PrepareInterstitial();
        }
    });

    /// <summary>Shows an advertisement if the rules allow it. Called after each completed order.</summary>
    public void ShowInterstitialFromOrder()
    {
        orderInterstitialCounter += HasRemoveAds ? 0 : 1;
        if (MayInterrupt("order", WhyNone(orderInterstitialCounter, GetAdRule().orderThreshold, isInLesson: false)))
        {
            orderInterstitialCounter = 0;
            Interrupt();
        }
    }

    /// <summary>Shows an advertisement if the rules allow it, but never during a lesson. Called when the player opens the shop.</summary>
    public void ShowInterstitialFromStore()
    {
        storeInterstitialCounter += HasRemoveAds ? 0 : 1;
        if (MayInterrupt("visit to the shop", WhyNone(storeInterstitialCounter, GetAdRule().storeThreshold, Main.tutorialController?.activeTutorial != null)))
        {
            storeInterstitialCounter = 0;
            Interrupt();
        }
    }

    /// <summary>Returns the reason why no advertisement can be shown now, or null if one can be shown.</summary>
    private string? WhyNone(int count, int threshold, bool isInLesson)
    {
        var (seconds, pause) = ((Clock.Now - previousIntersitialShowTime).TotalSeconds, GetAdRule().timeLimit);
        var (completed, free) = (PlayerUtils.game.player.orders.completedOrders, ConfigUtils.config.ads.initialCompletedOrderLimit);
        return HasRemoveAds ? "the player has bought their removal"
            : Ads is not { IsInitialized: true } ? "advertising has not started"
            : !CanShowInterstitial() ? "none is loaded"
            : isInLesson ? "a lesson is going on"
            : count < threshold ? $"{count} since the last one, and {threshold} are wanted"
            : seconds <= pause ? $"{seconds:0} seconds since the last one, and more than {pause} are wanted"
            : completed <= free ? $"{completed} orders completed, and more than {free} are wanted"
            : null;
    }

    private bool MayInterrupt(string occasion, string? reason)
    {
        if (reason != null)
        {
            EngineConsole.Log($"[Interstitial] None after this {occasion}: {reason}.");
            PrepareInterstitial();
        }

        return reason == null;
    }

    /// <summary>Shows an advertisement. For analytics, the session ends here, because the player leaves the farm.</summary>
    private void Interrupt()
    {
        SessionUtils.SetEndGameType("interstitial");
        AnalyticsUtils.SendEndEvent("interstitial");
        SessionUtils.sessionData?.canResumeFromBackground = true;
        _interruptedAt = Time.RealTime;
        Ads!.InterstitialAd!.Show(Surface);
        previousIntersitialShowTime = Clock.Now;
    }

    private void HandleInterstitialClosed(object? sender, InterstitialAdEventArgs args) => _interruptedAt = null;

    private void HandleInterstitialNotShown(object? sender, AdFailedEventArgsBase args) => GoOn();

    /// <summary>
    /// Starts a new session for analytics after an advertisement could not be shown, because the last session has already been reported as
    /// ended.
    /// </summary>
    private void GoOn()
    {
        _interruptedAt = null;
        if (SessionUtils.sessionData?.endGameType == "interstitial")
        {
            SessionUtils.InitSessionData();
            AnalyticsUtils.SendStartEvent("from_interstitial");
        }
    }
}
