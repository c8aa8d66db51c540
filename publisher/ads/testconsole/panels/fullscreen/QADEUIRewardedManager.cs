using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries an ad that pays.</summary>
public sealed class QADEUIRewardedManager : QADEOfferPanel
{
    private const string Nothing = "NULL";
    private readonly EarnedReward _reward = new();

    public static UiBuilder Build(bool isShared = false)
    {
        var panel = new QADEUIRewardedManager { isShared = isShared };
        return panel.Body(
            "Rewarded ad",
            panel.Steps(2, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Show, PanelSteps.Dispose),
            panel.Advice(),
            panel._reward.Build(),
            panel.BrandedHud(),
            panel.ImpressionButton());
    }

    public override void Create()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            Dispose();
        }

        CreateForShared();
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Show | PanelSteps.Dispose);
    }

    public override void Precache()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            PrecacheForShared();
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Show()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            ShowForShared();
            SetButtonInteractable(PanelSteps.Dispose);
        }
    }

    public override void Dispose()
    {
        if (Ads?.IsRewardedAdExists(SlotName) == true)
        {
            Ads.DestroyRewardedAd(SlotName);
            CollectGarbage();
        }

        // The game's own service may have ended the ad already.
        SetButtonInteractable(PanelSteps.Create);
        DismissBrandedHUD();
        _reward.Forget();
    }

    public override void CreateForShared() => Ads?.CreateRewardedAd(SlotName);

    public override void PrecacheForShared() => Ads?.PrecacheRewardedAd(SlotName);

    public override void ShowForShared()
    {
        Ads?.DidPromptAcceptRewardedAd(SlotName, Surface);
        Ads?.DidSurfaceClickRewardedAd(SlotName, Surface);
        Ads?.ShowRewardedAd(SlotName, Surface);
    }

    protected override string? SlotOf(object? ad) => (ad as RewardedAd)?.SlotName;

    protected override void Listen(QADEManager ads)
    {
        Report(ads.OnRewardedAdClicked, "HandleAdClicked", static args => $"Ad clicked. At surface: '{args.SurfaceName}'");
        Report(ads.OnRewardedAdDismissedWithResult, "HandleAdDismissed", DescribeEnd, always: EndShared);
        Report(ads.OnRewardedAdDisplayed, "OnAdDisplayed", static args => $"Ad displayed. At surface: '{args.SurfaceName}'");
        Report(
            ads.OnRewardedAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed memory threshold: low memory at '{args.Stage}' at surface: '{args.SurfaceName}'",
            always: OfferEnd);
        Report(
            ads.OnRewardedAdFailedToDisplay,
            "HandleAdFailedToDisplay",
            static args => $"Ad failed to display. at surface: '{args.SurfaceName}' AdLifeCycleCallbackDetails:{LifeOf(args)}",
            isAutomation: true,
            OfferEnd);
        Report(
            ads.OnRewardedAdFailedToLoad,
            "HandleAdFailedToLoad",
            static args => $"Ad failed to load. AdLifeCycleCallbackDetails: {LifeOf(args)}",
            isAutomation: true,
            OfferEnd);
        Hear(ads.OnRewardedAdLoaded, HandleAdLoaded);
        Hear(ads.OnCreditValidationFailure, HandleCreditValidationFailure);
        Hear(ads.OnCreditValidationSuccess, HandleCreditValidationSuccess);
    }

    private static string DescribeEnd(RewardedAdEventArgs args) =>
        $"Ad dismissed {(args.DidReceiveCredit ? "with" : "without")} credit. At surface: '{args.SurfaceName}'";

    private static string LifeOf(RewardedAdEventArgs args) => args.AdLifeCycleCallbackDetails?.ToString() ?? Nothing;

    private void OfferEnd() => SetButtonInteractable(PanelSteps.Dispose);

    private void EndShared()
    {
        if (isShared)
        {
            Ads?.DestroyRewardedAd(SlotName);
        }
    }

    private void HandleAdLoaded(object? ad, RewardedAdEventArgs args)
    {
        if (!IsOwn(ad))
        {
            return;
        }

        var details = args.LoadedAdDetails?.ToString() ?? Nothing;
        AdLogger.Info(
            $"QADEUIRewardedManager: HandleAdLoaded with impressionId:{args.ImpressionId} loadedAdDetails:{details} adLifeCycleCallbackDetails:{LifeOf(args)}");
        Tell($"Ad Loaded.  loadedAdDetails {details}.  adLifeCycleCallbackDetails {LifeOf(args)}", isAutomation: true);
        ShowBrandedHUD(Ads?.GetRewardedAdBrandedHudIcon(SlotName));
        Ads?.DidPromptRewardedAd(SlotName, Surface);
        Ads?.DidSurfaceRewardedAd(SlotName, Surface);
    }

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs credit)
    {
        if (IsOwn(credit))
        {
            _reward.Take(credit);
            AdLogger.Info($"QADEUIRewardedManager HandleCreditValidationSuccess current reward: {_reward.currentReward}");
            Tell($"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Success: {_reward.currentRewardLabel}", isAutomation: true);
        }
    }

    private void HandleCreditValidationFailure(CreditFailureEventArgs credit)
    {
        if (IsOwn(credit))
        {
            AdLogger.Info($"QADEUIRewardedManager HandleCreditValidationFailure failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
            var text = _reward.rewardLabel.Text = $"{credit.ErrorCode} - {credit.ErrorMessage}";
            Tell($"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Failed: {text}", isAutomation: true);
        }
    }

    private bool IsOwn(CreditEventArgs credit) => credit.SlotName == SlotName && credit.SurfaceName == Surface;
}
