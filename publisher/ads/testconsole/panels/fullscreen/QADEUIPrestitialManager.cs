using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries an ad that comes before the game.</summary>
public sealed class QADEUIPrestitialManager : QADEAdPanel
{
    public static UiBuilder Build()
    {
        var panel = new QADEUIPrestitialManager();
        return panel.Body(
            "Prestitial",
            panel.Steps(2, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Show, PanelSteps.Dispose),
            panel.Advice(),
            panel.ImpressionButton());
    }

    public override void Create()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Dispose();
        }

        Ads?.CreatePrestitialAd(SlotName);
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Show | PanelSteps.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.PrecachePrestitialAd(SlotName);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Show()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.ShowPrestitialAd(SlotName);
            SetButtonInteractable(PanelSteps.Dispose);
        }
    }

    public override void Dispose()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.DestroyPrestitialAd(SlotName);
            CollectGarbage();
        }

        SetButtonInteractable(PanelSteps.Create);
    }

    protected override string? SlotOf(object? ad) => (ad as PrestitialAd)?.SlotName;

    protected override void Listen(QADEManager ads)
    {
        Report(ads.OnPrestitialAdClicked, "HandleAdClicked", static _ => "Ad clicked.");
        Report(ads.OnPrestitialAdDismissed, "HandleAdDismissed", static _ => "Ad dismissed.");
        Report(ads.OnPrestitialAdDisplayed, "HandleAdDisplayed", static _ => "Ad displayed.");
        Report(ads.OnPrestitialAdFailedToDisplay, "HandleAdFailedToDisplay", static _ => "Ad failed to display.");
        Report(ads.OnPrestitialAdFailedToLoad, "HandleAdFailedToLoad", static _ => "Ad failed to load.");
        Report(ads.OnPrestitialAdLoaded, "HandleAdLoaded", static _ => "Ad loaded.");
        Report(ads.OnPrestitialAdSkipped, "HandleAdSkipped", static _ => "Ad skipped.");
    }
}
