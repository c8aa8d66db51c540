using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <content>Decides when a full-screen advertisement may interrupt the player, and shows it.</content>
public partial class AdManager
{
    private const string SurfaceName = "TemporarySurfaceName";
    private const int CountAboveAllThresholds = 999999;

    /// <summary>The time when the current full-screen advertisement was started, or null if none is shown.</summary>
    private float? _interstitialShownAt;

    /// <summary>
    /// The number of orders that the player has completed since the last full-screen advertisement that followed an order.
    /// </summary>
    public int orderInterstitialCounter { get; private set; }

    /// <summary>
    /// The number of times that the player has opened the shop since the last full-screen advertisement that was shown on opening the shop.
    /// </summary>
    public int storeInterstitialCounter { get; private set; }

    public DateTime previousIntersitialShowTime { get; private set; }

    /// <summary>Allows an advertisement after the first order of a session, if the balance data specifies that.</summary>
    public void SetInitialOrderInterstitialCounter()
    {
        if (ConfigUtils.config.ads.showInterstitialAfterFirstOrderOfSession)
        {
            orderInterstitialCounter = CountAboveAllThresholds;
        }
    }

    public void OnNewSession() => SetInitialOrderInterstitialCounter();

    /// <summary>
    /// Returns the current rule for full-screen advertisements, which depends on how many orders the player has completed.
    /// </summary>
    public AdRule GetAdRule()
    {
        var rules = ConfigUtils.config.ads.adRules;
        var completedOrders = PlayerUtils.game.player.orders.completedOrders;
        return Array.Find(rules, rule => rule.completedOrdersThreshold <= completedOrders) ?? rules[0];
    }

    public bool CanShowInterstitial() =>
        !HasRemoveAds && Ads is { IsInitialized: true, InterstitialAd: { } interstitials } && interstitials.IsAvailable();

    public void PrepareInterstitial()
    {
        if (HasRemoveAds)
        {
            return;
        }

        RunWhenStarted(ads =>
        {
            // The service has never reported the end of the last advertisement.
            if (HasTimedOut(_interstitialShownAt))
            {
                RestartSession();
                ads.InterstitialAd!.Destroy();
            }

            LoadIfNeeded(ads.InterstitialAd!);
        });
    }

    public void ShowInterstitial() => RunWhenStarted(ads =>
    {
        if (CanShowInterstitial())
        {
            ads.InterstitialAd!.Show(SurfaceName);
        }
        else
        {
            PrepareInterstitial();
        }
    });

    /// <summary>
    /// Shows a full-screen advertisement if <see cref="AdsConfigData"/> allows it, even during a lesson. Called after each completed
    /// order.
    /// </summary>
    public void ShowInterstitialFromOrder()
    {
        if (!HasRemoveAds)
        {
            orderInterstitialCounter++;
        }

        var reason = FindReasonAgainstInterstitial(orderInterstitialCounter, GetAdRule().orderThreshold, isBlockedByLesson: false);
        if (reason != null)
        {
            SkipInterstitial("order", reason);
            return;
        }

        orderInterstitialCounter = 0;
        ShowLoadedInterstitial();
    }

    /// <summary>
    /// Shows a full-screen advertisement if <see cref="AdsConfigData"/> allows it, but never during a lesson. Called when the player
    /// opens the shop.
    /// </summary>
    public void ShowInterstitialFromStore()
    {
        if (!HasRemoveAds)
        {
            storeInterstitialCounter++;
        }

        var isInLesson = Main.tutorialController?.activeTutorial != null;
        var reason = FindReasonAgainstInterstitial(storeInterstitialCounter, GetAdRule().storeThreshold, isInLesson);
        if (reason != null)
        {
            SkipInterstitial("visit to the shop", reason);
            return;
        }

        storeInterstitialCounter = 0;
        ShowLoadedInterstitial();
    }

    /// <summary>Returns the reason why no advertisement can be shown now, or null if one can be shown.</summary>
    private string? FindReasonAgainstInterstitial(int occasionCount, int requiredOccasionCount, bool isBlockedByLesson)
    {
        if (HasRemoveAds)
        {
            return "the player has bought the removal of advertisements";
        }

        if (Ads is not { IsInitialized: true })
        {
            return "the advertising service has not started";
        }

        if (!CanShowInterstitial())
        {
            return "no advertisement is loaded";
        }

        if (isBlockedByLesson)
        {
            return "a lesson is active";
        }

        if (occasionCount < requiredOccasionCount)
        {
            return $"{occasionCount} occasions since the last advertisement, but {requiredOccasionCount} are required";
        }

        var minimumSeconds = GetAdRule().timeLimit;
        var secondsSinceLastAd = (Clock.Now - previousIntersitialShowTime).TotalSeconds;
        if (secondsSinceLastAd <= minimumSeconds)
        {
            return $"{secondsSinceLastAd:0} seconds since the last advertisement, but more than {minimumSeconds} are required";
        }

        var orderCountWithoutAds = ConfigUtils.config.ads.initialCompletedOrderLimit;
        var completedOrderCount = PlayerUtils.game.player.orders.completedOrders;
        if (completedOrderCount <= orderCountWithoutAds)
        {
            return $"{completedOrderCount} orders completed, but more than {orderCountWithoutAds} are required";
        }

        return null;
    }

    /// <summary>Logs why no advertisement is shown now, and loads one for the next time.</summary>
    private void SkipInterstitial(string occasion, string reason)
    {
        EngineConsole.Log($"[Interstitial] Not shown after this {occasion}: {reason}.");
        PrepareInterstitial();
    }

    /// <summary>Shows the loaded advertisement. Reports the end of the session to analytics, because the player leaves the farm.</summary>
    private void ShowLoadedInterstitial()
    {
        SessionUtils.SetEndGameType("interstitial");
        AnalyticsUtils.SendEndEvent("interstitial");
        SessionUtils.sessionData?.canResumeFromBackground = true;
        _interstitialShownAt = Time.RealTime;
        Ads!.InterstitialAd!.Show(SurfaceName);
        previousIntersitialShowTime = Clock.Now;
    }

    private void HandleInterstitialClosed(object? sender, InterstitialAdEventArgs args) => _interstitialShownAt = null;

    private void HandleInterstitialNotShown(object? sender, AdFailedEventArgsBase args) => RestartSession();

    /// <summary>
    /// Starts a new analytics session after an advertisement has failed, because the previous session was reported as ended when the
    /// advertisement was started.
    /// </summary>
    private void RestartSession()
    {
        _interstitialShownAt = null;
        if (SessionUtils.sessionData?.endGameType == "interstitial")
        {
            SessionUtils.InitSessionData();
            AnalyticsUtils.SendStartEvent("from_interstitial");
        }
    }
}
