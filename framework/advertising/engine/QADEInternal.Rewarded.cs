using Quenza.Ads;
using EngineArgs = Quenza.Ads.RewardedAdEventArgs;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Rewarded videos.</content>
internal sealed partial class QADEInternal
{
    public event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess;

    public event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdLoaded;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdDismissed;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdDisplayed;

    public event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnRewardedAdFailedToDisplay;

    public event EventHandler<RewardedAdFailedToLoadEventArgs>? OnRewardedAdFailedToLoad;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdClicked;

    public event EventHandler<RewardedAdFailedMemoryThresholdEventArgs>? OnRewardedAdFailedMemoryThreshold;

    public void PrecacheRewardedAd(string adSlot)
    {
        _logger.Debug("Precaching Rewarded Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Precache Rewarded Ad");
        _qade?.PrecacheRewardedAd(adSlot);
    }

    public void ShowRewardedAd(string adSlot, string? surfaceName)
    {
        _logger.Debug("Showing Rewarded Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log($"Show Rewarded Ad, Available: {IsRewardedAdAvailable(adSlot)}");
        _qade?.ShowRewardedAd(adSlot, surfaceName);
    }

    public void DestroyRewardedAd(string adSlot)
    {
        _logger.Debug("Destroying Rewarded Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Destroy Rewarded Ad");
        _qade?.DestroyRewardedAd(adSlot);
    }

    public bool RewardedAdExists(string adSlot) => _qade?.IsRewardedAdExists(adSlot) == true;

    public bool IsRewardedAdAvailable(string adSlot) => _qade?.GetRewardedAd(adSlot)?.Available == true;

    public string? GetRewardedAdOfferImageUrl(string adSlot) => _qade?.GetRewardedAdBrandedHudIcon(adSlot)?.url;

    public void Notify(string adSlot, RewardedAdNotificationType flags, string? surfaceName)
    {
        var notes = new List<string>();
        foreach (var flag in Enum.GetValues<RewardedAdNotificationType>())
        {
            if (flags.HasFlag(flag))
            {
                _logger.Debug("Notifying Rewarded Ad of '{0}' AdSlot with Flag={1}, SurfaceName={2}.", adSlot, flag, surfaceName);
                Notify(flag, adSlot, surfaceName);
                notes.Add($"{flag}: {surfaceName}");
            }
        }

        if (notes.Count > 0)
        {
            BreadcrumbRecorder.Log($"Rewarded Ad Surface Reporting: {string.Join(", ", notes)}");
        }
    }

    private static string? SlotOfRewarded(object? sender) => (sender as RewardedAd)?.SlotName;

    private void Notify(RewardedAdNotificationType flag, string adSlot, string? surfaceName)
    {
        switch (flag)
        {
            case RewardedAdNotificationType.DidPrompt:
                _qade?.DidPromptRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidPromptAccept:
                _qade?.DidPromptAcceptRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidSurface:
                _qade?.DidSurfaceRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidSurfaceClick:
                _qade?.DidSurfaceClickRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidNotOfferAd:
                _qade?.DidNotOfferAdRewardedAd(adSlot);
                break;
        }
    }

    private void SubscribeRewardedAdEvents(QADEManager facade)
    {
        facade.OnCreditValidationSuccess.AddListener(HandleCreditValidationSuccess);
        facade.OnCreditValidationFailure.AddListener(HandleCreditValidationFailure);
        facade.OnRewardedAdLoaded.AddListener(HandleRewardedAdLoaded);
        facade.OnRewardedAdDismissedWithResult.AddListener(HandleRewardedAdDismissed);
        facade.OnRewardedAdDisplayed.AddListener(HandleRewardedAdDisplayed);
        facade.OnRewardedAdFailedToDisplay.AddListener(HandleRewardedAdFailedToDisplay);
        facade.OnRewardedAdFailedToLoad.AddListener(HandleRewardedAdFailedToLoad);
        facade.OnRewardedAdClicked.AddListener(HandleRewardedAdClicked);
        facade.OnRewardedAdFailedMemoryThreshold.AddListener(HandleRewardedAdFailedMemoryThreshold);
    }

    private void UnsubscribeRewardedAdEvents(QADEManager facade)
    {
        facade.OnCreditValidationSuccess.RemoveListener(HandleCreditValidationSuccess);
        facade.OnCreditValidationFailure.RemoveListener(HandleCreditValidationFailure);
        facade.OnRewardedAdLoaded.RemoveListener(HandleRewardedAdLoaded);
        facade.OnRewardedAdDismissedWithResult.RemoveListener(HandleRewardedAdDismissed);
        facade.OnRewardedAdDisplayed.RemoveListener(HandleRewardedAdDisplayed);
        facade.OnRewardedAdFailedToDisplay.RemoveListener(HandleRewardedAdFailedToDisplay);
        facade.OnRewardedAdFailedToLoad.RemoveListener(HandleRewardedAdFailedToLoad);
        facade.OnRewardedAdClicked.RemoveListener(HandleRewardedAdClicked);
        facade.OnRewardedAdFailedMemoryThreshold.RemoveListener(HandleRewardedAdFailedMemoryThreshold);
    }

    /// <summary>Whoever hears of the end finds the slot free for the next one.</summary>
    private void EndRewarded(string? slot)
    {
        if (slot != null)
        {
            _logger.Debug("Destroying the Rewarded ad because end of lifecycle.");
            DestroyRewardedAd(slot);
        }
    }

    private static RewardedAdEventArgs ToStudio(string? slot, EngineArgs args) => new(args.SurfaceName, slot, args.DidReceiveCredit, args.ImpressionId);

    private void HandleRewardedAdLoaded(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Loaded, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdLoaded?.Invoke(service, ToStudio(slot, args));
    }

    private void HandleRewardedAdDismissed(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note(
            $"Rewarded Ad Dismissed with Result, SlotName={slot}, SurfaceName={args.SurfaceName}, "
            + $"DidReceiveCredit={args.DidReceiveCredit}, ImpressionId={args.ImpressionId}");
        EndRewarded(slot);
        OnRewardedAdDismissed?.Invoke(service, ToStudio(slot, args));
    }

    private void HandleRewardedAdDisplayed(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Displayed, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdDisplayed?.Invoke(service, ToStudio(slot, args));
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoRewardedAd);
    }

    private void HandleRewardedAdFailedToDisplay(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Failed to Display, SlotName={slot}, SurfaceName={args.SurfaceName}");
        EndRewarded(slot);
        OnRewardedAdFailedToDisplay?.Invoke(service, new(args.SurfaceName, slot, args.DidReceiveCredit, args.ImpressionId));
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoRewardedAd);
    }

    private void HandleRewardedAdFailedToLoad(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Failed to Load, SlotName={slot}");
        EndRewarded(slot);
        OnRewardedAdFailedToLoad?.Invoke(service, new(slot));
    }

    private void HandleRewardedAdClicked(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Clicked, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdClicked?.Invoke(service, ToStudio(slot, args));
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoRewardedAd);
    }

    private void HandleRewardedAdFailedMemoryThreshold(object? sender, EngineArgs args)
    {
        var slot = SlotOfRewarded(sender);
        Note($"Rewarded Ad Failed Memory Threshold, SlotName={slot}, SurfaceName={args.SurfaceName}, Stage={args.Stage}");
        EndRewarded(slot);
        OnRewardedAdFailedMemoryThreshold?.Invoke(service, new(args.SurfaceName, slot, args.Stage));
    }

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs args)
    {
        Note($"Rewarded Credit Success, SurfaceName={args.SurfaceName}");
        OnCreditValidationSuccess?.Invoke(
            service, new(args.SlotName, args.SurfaceName, args.RewardType, args.RewardValue, args.RewardValidity, args.RewardValiditySignature));
    }

    private void HandleCreditValidationFailure(CreditFailureEventArgs args)
    {
        Note($"Rewarded Credit Failed, SurfaceName={args.SurfaceName}");
        OnCreditValidationFailure?.Invoke(service, new(args.SlotName, args.SurfaceName, args.ErrorCode, args.ErrorMessage));
    }
}
