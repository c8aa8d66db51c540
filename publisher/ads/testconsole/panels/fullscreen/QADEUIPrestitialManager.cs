/*
 * Lets a tester take one prestitial ad through creation, precaching, display and disposal. Each
 * action checks the slot with the ad manager, performs its step and then sets the buttons for the
 * next one. Events are only reported as text; unlike on the interstitial and rewarded panels, they
 * trigger no follow-up action, and there is no branded HUD or shared mode.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for prestitial ads, which are shown before the game starts.</summary>
public sealed class QADEUIPrestitialManager : QADEAdPanel
{
    public static UiBuilder Build()
    {
        var panel = new QADEUIPrestitialManager();
        return panel.BuildPanel(
            "Prestitial",
            panel.BuildActionButtons(columns: 2, PanelActions.Create, PanelActions.Precache, PanelActions.Show, PanelActions.Dispose),
            panel.BuildAdviceLine(),
            panel.BuildImpressionButton());
    }

    public override void Create()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            // Frees the slot before it is used again. The buttons that Dispose resets are set anew
            // below.
            Dispose();
        }

        Ads?.CreatePrestitialAd(SlotName);
        // Show is offered along with Precache, so an ad can also be shown without precaching it
        // first.
        SetButtonInteractable(PanelActions.Precache | PanelActions.Show | PanelActions.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.PrecachePrestitialAd(SlotName);
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Show()
    {
        // False if Ads is null or the slot has no ad; the buttons then stay as they are.
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.ShowPrestitialAd(SlotName);
            SetButtonInteractable(PanelActions.Dispose);
        }
    }

    public override void Dispose()
    {
        if (Ads?.IsPrestitialAdExists(SlotName) == true)
        {
            Ads.DestroyPrestitialAd(SlotName);
            LogLeakedAds();
        }

        // Outside the check, so the panel returns to its starting state even if there was nothing
        // to destroy.
        SetButtonInteractable(PanelActions.Create);
    }

    protected override string? GetSlotName(object? ad) => (ad as PrestitialAd)?.SlotName;

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The second argument is the name of the event in the log.
        SubscribeAndReport(ads.OnPrestitialAdClicked, "HandleAdClicked", static _ => "Ad clicked.");
        SubscribeAndReport(ads.OnPrestitialAdDismissed, "HandleAdDismissed", static _ => "Ad dismissed.");
        SubscribeAndReport(ads.OnPrestitialAdDisplayed, "HandleAdDisplayed", static _ => "Ad displayed.");
        SubscribeAndReport(ads.OnPrestitialAdFailedToDisplay, "HandleAdFailedToDisplay", static _ => "Ad failed to display.");
        SubscribeAndReport(ads.OnPrestitialAdFailedToLoad, "HandleAdFailedToLoad", static _ => "Ad failed to load.");
        SubscribeAndReport(ads.OnPrestitialAdLoaded, "HandleAdLoaded", static _ => "Ad loaded.");
        SubscribeAndReport(ads.OnPrestitialAdSkipped, "HandleAdSkipped", static _ => "Ad skipped.");
    }
}
