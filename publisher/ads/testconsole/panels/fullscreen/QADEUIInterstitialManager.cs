using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries an ad that interrupts.</summary>
public sealed class QADEUIInterstitialManager : QADEOfferPanel
{
    /// <summary>By this number testers find their loads among all others.</summary>
    private const long AppLoadId = 123456789;

    public static UiBuilder Build(bool isShared = false)
    {
        var panel = new QADEUIInterstitialManager { isShared = isShared };
        return panel.Body(
            "Interstitial",
            panel.Steps(2, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Show, PanelSteps.Dispose),
            panel.Advice(),
            panel.BrandedHud(),
            panel.ImpressionButton());
    }

    public override void Create()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Dispose();
        }

        CreateForShared();
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Show | PanelSteps.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.PrecacheInterstitialAd(SlotName);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Show()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.ShowInterstitialAd(SlotName, Surface);
            SetButtonInteractable(PanelSteps.Dispose);
        }
    }

    public override void Dispose()
    {
        if (Ads?.IsInterstitialAdExists(SlotName) == true)
        {
            Ads.DestroyInterstitialAd(SlotName);
            CollectGarbage();
        }

        SetButtonInteractable(PanelSteps.Create);
        DismissBrandedHUD();
    }

    public override void CreateForShared()
    {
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
        Ads?.ShowInterstitialAd(SlotName, Surface);
    }

    protected override string? SlotOf(object? ad) => (ad as InterstitialAd)?.SlotName;

    protected override void Listen(QADEManager ads)
    {
        Report(ads.OnInterstitialAdClicked, "HandleAdClicked", static args => $"Ad clicked at surface {args.SurfaceName}");
        Report(ads.OnInterstitialAdDismissed, "HandleAdDismissed", static args => $"Ad dismissed at surface {args.SurfaceName}", always: EndShared);
        Report(ads.OnInterstitialAdDisplayed, "HandleAdDisplayed", static args => $"Ad displayed at surface {args.SurfaceName}");
        Report(
            ads.OnInterstitialAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed to display: low memory at '{args.Stage}' at surface {args.SurfaceName}",
            always: OfferEnd);
        Report(ads.OnInterstitialAdFailedToDisplay, "HandleAdFailedToDisplay", static args => $"Ad failed to display at surface {args.SurfaceName}", always: OfferEnd);
        Report(ads.OnInterstitialAdFailedToLoad, "HandleAdFailedToLoad", static _ => "Ad failed to load.", isAutomation: true, OfferEnd);
        Report(ads.OnInterstitialAdSkipped, "HandleAdSkipped", static _ => "Ad skipped.", always: OfferEnd);
        Hear(ads.OnInterstitialAdLoaded, HandleAdLoaded);
    }

    private void OfferEnd() => SetButtonInteractable(PanelSteps.Dispose);

    private void EndShared()
    {
        if (isShared)
        {
            Ads?.DestroyInterstitialAd(SlotName);
        }
    }

    private void HandleAdLoaded(object? ad, AdEventArgs args)
    {
        if (IsOwn(ad))
        {
            var details = args.LoadedAdDetails?.ToString() ?? "NULL";
            AdLogger.Info($"QADEUIInterstitialManager: HandleAdLoaded with loadedAdDetails {details}");
            Tell($"Ad Loaded.  loadedAdDetails {details}", isAutomation: true);
            ShowBrandedHUD(Ads?.GetInterstitialBrandedHudIcon(SlotName));
        }
    }
}
