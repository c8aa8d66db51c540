/*
 * Takes a rewarded ad through its life cycle and shows whether the reward was granted. The button
 * actions check that the ad exists, use the shared variants for the calls to the ad manager, and
 * then set the buttons. Once the ad has loaded, the panel shows the branded HUD and reports that
 * the offer was made; showing the ad reports that it was accepted. The credit result arrives in
 * separate events, matched by slot and surface, and stays in the reward display until Dispose
 * clears it.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for rewarded ads.</summary>
public sealed class QADEUIRewardedManager : QADEOfferPanel
{
    private const string NullText = "NULL";
    /// <summary>
    /// Build places this display on the panel, the two credit handlers fill it, and Dispose empties
    /// it.
    /// </summary>
    private readonly RewardDisplay _rewardDisplay = new();

    public static UiBuilder Build(bool isShared = false)
    {
        var panel = new QADEUIRewardedManager { isShared = isShared };
        return panel.BuildPanel(
            "Rewarded ad",
            panel.BuildActionButtons(columns: 2, PanelActions.Create, PanelActions.Precache, PanelActions.Show, PanelActions.Dispose),
            panel.BuildAdviceLine(),
            panel._rewardDisplay.Build(),
            panel.BuildBrandedHud(),
            panel.BuildImpressionButton());
    }

    public override void Create()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            // Besides destroying the old ad, this clears the previous reward, so a result on
            // display cannot be mistaken for one of the new ad.
            Dispose();
        }

        CreateForShared();
        SetButtonInteractable(PanelActions.Precache | PanelActions.Show | PanelActions.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            PrecacheForShared();
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Show()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            ShowForShared();
            SetButtonInteractable(PanelActions.Dispose);
        }
    }

    public override void Dispose()
    {
        // Guards only the destruction and the leak log, since both make sense only for an ad that
        // still exists.
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            Ads.DestroyRewardedAd(SlotName);
            LogLeakedAds();
        }

        // The panel is reset in any case, because the game's advertising service may have destroyed the ad.
        SetButtonInteractable(PanelActions.Create);
        DismissBrandedHUD();
        _rewardDisplay.Clear();
    }

    public override void CreateForShared() => Ads?.CreateRewardedAd(SlotName);

    public override void PrecacheForShared() => Ads?.PrecacheRewardedAd(SlotName);

    /// <summary>
    /// Completes the offer that HandleAdLoaded reported for the same surface: acceptance and click
    /// are reported first, then the ad is shown. A shared caller gets these reports too, because
    /// they are made here and not in Show.
    /// </summary>
    public override void ShowForShared()
    {
        Ads?.DidPromptAcceptRewardedAd(SlotName, SurfaceName);
        Ads?.DidSurfaceClickRewardedAd(SlotName, SurfaceName);
        Ads?.ShowRewardedAd(SlotName, SurfaceName);
    }

    protected override string? GetSlotName(object? ad) => (ad as RewardedAd)?.SlotName;

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The second argument is the name of the event in the log.
        SubscribeAndReport(ads.OnRewardedAdClicked, "HandleAdClicked", static args => $"Ad clicked. At surface: '{args.SurfaceName}'");
        // DidReceiveCredit decides the wording: false for surface "A_SHOW_BUTTON" gives "Ad
        // dismissed without credit. At surface: 'A_SHOW_BUTTON'".
        SubscribeAndReport(ads.OnRewardedAdDismissedWithResult, "HandleAdDismissed", DescribeDismissal, onEveryEvent: DestroySharedAd);
        SubscribeAndReport(ads.OnRewardedAdDisplayed, "OnAdDisplayed", static args => $"Ad displayed. At surface: '{args.SurfaceName}'");
        SubscribeAndReport(
            ads.OnRewardedAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed memory threshold: low memory at '{args.Stage}' at surface: '{args.SurfaceName}'",
            onEveryEvent: EnableOnlyDisposeButton);
        SubscribeAndReport(
            ads.OnRewardedAdFailedToDisplay,
            "HandleAdFailedToDisplay",
            static args => $"Ad failed to display. at surface: '{args.SurfaceName}' AdLifeCycleCallbackDetails:{FormatCallbackDetails(args)}",
            isForAutomatedTests: true,
            onEveryEvent: EnableOnlyDisposeButton);
        SubscribeAndReport(
            ads.OnRewardedAdFailedToLoad,
            "HandleAdFailedToLoad",
            static args => $"Ad failed to load. AdLifeCycleCallbackDetails: {FormatCallbackDetails(args)}",
            isForAutomatedTests: true,
            onEveryEvent: EnableOnlyDisposeButton);
        // These three events do more than report a text, so their handlers filter out other slots'
        // events themselves.
        Subscribe(ads.OnRewardedAdLoaded, HandleAdLoaded);
        Subscribe(ads.OnCreditValidationFailure, HandleCreditValidationFailure);
        Subscribe(ads.OnCreditValidationSuccess, HandleCreditValidationSuccess);
    }

    private static string DescribeDismissal(RewardedAdEventArgs args) =>
        $"Ad dismissed {(args.DidReceiveCredit ? "with" : "without")} credit. At surface: '{args.SurfaceName}'";

    /// <summary>
    /// Missing details become the text "NULL", so the message shows that none were supplied.
    /// </summary>
    private static string FormatCallbackDetails(RewardedAdEventArgs args) => args.AdLifeCycleCallbackDetails?.ToString() ?? NullText;

    /// <summary>
    /// Used after a failed load or display and after low memory, where disposing of the ad is the
    /// only step left.
    /// </summary>
    private void EnableOnlyDisposeButton() => SetButtonInteractable(PanelActions.Dispose);

    /// <summary>
    /// Applies to shared panels only, and leaves the buttons and the reward display alone, so a
    /// credit result remains visible after the ad is dismissed.
    /// </summary>
    private void DestroySharedAd()
    {
        if (isShared)
        {
            Ads?.DestroyRewardedAd(SlotName);
        }
    }

    private void HandleAdLoaded(object? ad, RewardedAdEventArgs args)
    {
        // Without this check, another slot's ad would show this panel's HUD and report an offer
        // for this slot.
        if (!IsOwnAd(ad))
        {
            return;
        }

        var details = args.LoadedAdDetails?.ToString() ?? NullText;
        var callbackDetails = FormatCallbackDetails(args);
        AdLogger.Info(
            $"QADEUIRewardedManager: HandleAdLoaded with impressionId:{args.ImpressionId} loadedAdDetails:{details} "
            + $"adLifeCycleCallbackDetails:{callbackDetails}");
        ShowMessage($"Ad Loaded.  loadedAdDetails {details}.  adLifeCycleCallbackDetails {callbackDetails}", isForAutomatedTests: true);
        ShowBrandedHUD(Ads?.GetRewardedAdBrandedHudIcon(SlotName));
        // Both reports are made even if the ad has no icon and no HUD appears. They use the same
        // surface name that ShowForShared later passes on acceptance.
        Ads?.DidPromptRewardedAd(SlotName, SurfaceName);
        Ads?.DidSurfaceRewardedAd(SlotName, SurfaceName);
    }

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs credit)
    {
        if (IsOwnCredit(credit))
        {
            // The display is filled first because the log and the message below read the current
            // reward from it.
            _rewardDisplay.Show(credit);
            AdLogger.Info($"QADEUIRewardedManager HandleCreditValidationSuccess current reward: {_rewardDisplay.currentReward}");
            ShowMessage(
                $"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Success: {_rewardDisplay.currentRewardLabel}",
                isForAutomatedTests: true);
        }
    }

    private void HandleCreditValidationFailure(CreditFailureEventArgs credit)
    {
        if (!IsOwnCredit(credit))
        {
            return;
        }

        AdLogger.Info($"QADEUIRewardedManager HandleCreditValidationFailure failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
        var errorText = $"{credit.ErrorCode} - {credit.ErrorMessage}";
        // The error takes the place of the reward in the label. Code 7 with message "timeout"
        // reads "7 - timeout", the same text as in the message below.
        _rewardDisplay.rewardLabel.Text = errorText;
        ShowMessage(
            $"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Failed: {errorText}", isForAutomatedTests: true);
    }

    /// <summary>
    /// Both names must match. A panel with slot "A" accepts only credits for surface
    /// "A_SHOW_BUTTON", so a credit earned in slot "A" at another surface is ignored.
    /// </summary>
    private bool IsOwnCredit(CreditEventArgs credit) => credit.SlotName == SlotName && credit.SurfaceName == SurfaceName;
}
