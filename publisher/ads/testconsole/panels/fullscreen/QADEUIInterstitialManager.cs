/*
 * Drives a single interstitial slot from four buttons and shows what happens to its ad. The button
 * actions check that the ad exists, call the ad manager and then set which buttons can be pressed
 * next. The shared variants skip both the check and the buttons, and set the app load ID before
 * each call. Events come back through the subscriptions: failures and skips leave only Dispose,
 * while a loaded ad brings up the branded HUD of the base class.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for interstitial ads.</summary>
public sealed class QADEUIInterstitialManager : QADEOfferPanel
{
    /// <summary>The app load ID sent with this panel's ad requests, so that testers can find the requests on the servers.</summary>
    private const long AppLoadId = 123456789;

    public static UiBuilder Build(bool isShared = false)
    {
        var panel = new QADEUIInterstitialManager { isShared = isShared };
        return panel.BuildPanel(
            "Interstitial",
            panel.BuildActionButtons(columns: 2, PanelActions.Create, PanelActions.Precache, PanelActions.Show, PanelActions.Dispose),
            panel.BuildAdviceLine(),
            panel.BuildBrandedHud(),
            panel.BuildImpressionButton());
    }

    public override void Create()
    {
        // The comparison with true also covers a null Ads, which counts as no existing ad.
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            // The slot's earlier ad is destroyed before a new one is created under the same name.
            // Dispose also resets the buttons, so they are set again at the end of this method.
            Dispose();
        }

        // Going through the shared variant sets the app load ID before the ad is created.
        CreateForShared();
        SetButtonInteractable(PanelActions.Precache | PanelActions.Show | PanelActions.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.PrecacheInterstitialAd(SlotName);
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Show()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.ShowInterstitialAd(SlotName, SurfaceName);
            SetButtonInteractable(PanelActions.Dispose);
        }
    }

    public override void Dispose()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.DestroyInterstitialAd(SlotName);
            LogLeakedAds();
        }

        // Runs even if no ad exists, because DestroySharedAd may already have destroyed it without
        // touching the buttons.
        SetButtonInteractable(PanelActions.Create);
        // This also stops a running image download, which could otherwise show the HUD for an ad
        // that is gone.
        DismissBrandedHUD();
    }

    public override void CreateForShared()
    {
        // The ID is not an argument of the ad call, so it has to be set beforehand.
        NativeInterface.SetQadeAppLoadId(AppLoadId);
        Ads?.CreateInterstitialAd(SlotName);
    }

    public override void PrecacheForShared()
    {
        NativeInterface.SetQadeAppLoadId(AppLoadId);
        Ads?.PrecacheInterstitialAd(SlotName);
    }

    public override void ShowForShared()
    {
        NativeInterface.SetQadeAppLoadId(AppLoadId);
        Ads?.ShowInterstitialAd(SlotName, SurfaceName);
    }

    /// <summary>
    /// An object of another ad type gives null here instead of a cast exception.
    /// </summary>
    protected override string? GetSlotName(object? ad) => (ad as InterstitialAd)?.SlotName;

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The second argument is the name of the event in the log.
        SubscribeAndReport(ads.OnInterstitialAdClicked, "HandleAdClicked", static args => $"Ad clicked at surface {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnInterstitialAdDismissed,
            "HandleAdDismissed",
            static args => $"Ad dismissed at surface {args.SurfaceName}",
            onEveryEvent: DestroySharedAd);
        SubscribeAndReport(ads.OnInterstitialAdDisplayed, "HandleAdDisplayed", static args => $"Ad displayed at surface {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnInterstitialAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed to display: low memory at '{args.Stage}' at surface {args.SurfaceName}",
            onEveryEvent: EnableOnlyDisposeButton);
        SubscribeAndReport(
            ads.OnInterstitialAdFailedToDisplay,
            "HandleAdFailedToDisplay",
            static args => $"Ad failed to display at surface {args.SurfaceName}",
            onEveryEvent: EnableOnlyDisposeButton);
        SubscribeAndReport(
            ads.OnInterstitialAdFailedToLoad,
            "HandleAdFailedToLoad",
            static _ => "Ad failed to load.",
            isForAutomatedTests: true,
            onEveryEvent: EnableOnlyDisposeButton);
        SubscribeAndReport(ads.OnInterstitialAdSkipped, "HandleAdSkipped", static _ => "Ad skipped.", onEveryEvent: EnableOnlyDisposeButton);
        // Loading uses a handler of its own because it also fetches the HUD icon, and that handler
        // has to check whose ad it is.
        Subscribe(ads.OnInterstitialAdLoaded, HandleAdLoaded);
    }

    /// <summary>
    /// After a failure or a skip, the tester has to dispose of the ad before creating another.
    /// </summary>
    private void EnableOnlyDisposeButton() => SetButtonInteractable(PanelActions.Dispose);

    /// <summary>
    /// Only a shared panel destroys its ad on dismissal. Otherwise the ad remains until Dispose or
    /// the next Create.
    /// </summary>
    private void DestroySharedAd()
    {
        if (isShared)
        {
            Ads?.DestroyInterstitialAd(SlotName);
        }
    }

    private void HandleAdLoaded(object? ad, AdEventArgs args)
    {
        if (IsOwnAd(ad))
        {
            var details = args.LoadedAdDetails?.ToString() ?? "NULL";
            AdLogger.Info($"QADEUIInterstitialManager: HandleAdLoaded with loadedAdDetails {details}");
            ShowMessage($"Ad Loaded.  loadedAdDetails {details}", isForAutomatedTests: true);
            // A missing icon, or one with an empty URL, is ignored by ShowBrandedHUD, so ads
            // without a HUD need no check here.
            ShowBrandedHUD(Ads?.GetInterstitialBrandedHudIcon(SlotName));
        }
    }
}
