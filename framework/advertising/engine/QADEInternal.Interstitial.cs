using Quenza.Ads;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Interstitials.</content>
internal sealed partial class QADEInternal
{
    public event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdLoaded;

    public event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdDismissed;

    public event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdDisplayed;

    public event EventHandler<InterstitialAdFailedToDisplayEventArgs>? OnInterstitialAdFailedToDisplay;

    public event EventHandler<InterstitialAdFailedToLoadEventArgs>? OnInterstitialAdFailedToLoad;

    public event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdSkipped;

    public event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdClicked;

    public event EventHandler<InterstitialAdFailedMemoryThresholdEventArgs>? OnInterstitialAdFailedMemoryThreshold;

    public void PrecacheInterstitialAd(string adSlot)
    {
        _logger.Debug("Precaching Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Precache Interstitial Ad");
        _qade?.PrecacheInterstitialAd(adSlot);
    }

    public void ShowInterstitialAd(string adSlot, string? surfaceName)
    {
        _logger.Debug("Showing Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log($"Show Interstitial Ad, Available: {IsInterstitialAdAvailable(adSlot)}");
        _qade?.ShowInterstitialAd(adSlot, surfaceName);
    }

    public void DestroyInterstitialAd(string adSlot)
    {
        _logger.Debug("Destroying Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Destroy Interstitial Ad");
        _qade?.DestroyInterstitialAd(adSlot);
    }

    public bool InterstitialAdExists(string adSlot) => _qade?.IsInterstitialAdExists(adSlot) == true;

    public bool IsInterstitialAdAvailable(string adSlot) => _qade?.GetInterstitialAd(adSlot)?.Available == true;

    public string? GetInterstitialAdOfferImageUrl(string adSlot) => _qade?.GetInterstitialBrandedHudIcon(adSlot)?.url;

    private static string? SlotOfInterstitial(object? sender) => (sender as InterstitialAd)?.SlotName;

    private void SubscribeInterstitialAdEvents(QADEManager facade)
    {
        facade.OnInterstitialAdLoaded.AddListener(HandleInterstitialAdLoaded);
        facade.OnInterstitialAdDismissed.AddListener(HandleInterstitialAdDismissed);
        facade.OnInterstitialAdDisplayed.AddListener(HandleInterstitialAdDisplayed);
        facade.OnInterstitialAdFailedToDisplay.AddListener(HandleInterstitialAdFailedToDisplay);
        facade.OnInterstitialAdFailedToLoad.AddListener(HandleInterstitialAdFailedToLoad);
        facade.OnInterstitialAdSkipped.AddListener(HandleInterstitialAdSkipped);
        facade.OnInterstitialAdClicked.AddListener(HandleInterstitialAdClicked);
        facade.OnInterstitialAdFailedMemoryThreshold.AddListener(HandleInterstitialAdFailedMemoryThreshold);
    }

    private void UnsubscribeInterstitialAdEvents(QADEManager facade)
    {
        facade.OnInterstitialAdLoaded.RemoveListener(HandleInterstitialAdLoaded);
        facade.OnInterstitialAdDismissed.RemoveListener(HandleInterstitialAdDismissed);
        facade.OnInterstitialAdDisplayed.RemoveListener(HandleInterstitialAdDisplayed);
        facade.OnInterstitialAdFailedToDisplay.RemoveListener(HandleInterstitialAdFailedToDisplay);
        facade.OnInterstitialAdFailedToLoad.RemoveListener(HandleInterstitialAdFailedToLoad);
        facade.OnInterstitialAdSkipped.RemoveListener(HandleInterstitialAdSkipped);
        facade.OnInterstitialAdClicked.RemoveListener(HandleInterstitialAdClicked);
        facade.OnInterstitialAdFailedMemoryThreshold.RemoveListener(HandleInterstitialAdFailedMemoryThreshold);
    }

    /// <summary>Whoever hears of the end finds the slot free for the next one.</summary>
    private void EndInterstitial(string? slot)
    {
        if (slot != null)
        {
            _logger.Debug("Destroying the Interstitial ad because end of lifecycle.");
            DestroyInterstitialAd(slot);
        }
    }

    private void HandleInterstitialAdLoaded(object? sender, AdEventArgs args)
    {
        Note("Interstitial Ad Loaded");
        OnInterstitialAdLoaded?.Invoke(service, new InterstitialAdEventArgs(null, SlotOfInterstitial(sender)));
    }

    private void HandleInterstitialAdDismissed(object? sender, AdEventArgs args)
    {
        Note("Interstitial Ad Dismissed");
        EndInterstitial(SlotOfInterstitial(sender));
        OnInterstitialAdDismissed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName));
    }

    private void HandleInterstitialAdDisplayed(object? sender, AdEventArgs args)
    {
        Note("Interstitial Ad Displayed");
        OnInterstitialAdDisplayed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, SlotOfInterstitial(sender)));
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedToDisplay(object? sender, AdEventArgs args)
    {
        Note("Interstitial Ad Failed to Display");
        var slot = SlotOfInterstitial(sender);
        EndInterstitial(slot);
        OnInterstitialAdFailedToDisplay?.Invoke(service, new InterstitialAdFailedToDisplayEventArgs(args.SurfaceName, slot));
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedToLoad(object? sender, EventArgs args)
    {
        Note("Interstitial Ad Failed to Load");
        var slot = SlotOfInterstitial(sender);
        EndInterstitial(slot);
        OnInterstitialAdFailedToLoad?.Invoke(service, new InterstitialAdFailedToLoadEventArgs(null, slot));
    }

    private void HandleInterstitialAdSkipped(object? sender, EventArgs args)
    {
        Note("Interstitial Ad Skipped");
        OnInterstitialAdSkipped?.Invoke(service, new InterstitialAdEventArgs(null, SlotOfInterstitial(sender)));
    }

    private void HandleInterstitialAdClicked(object? sender, AdEventArgs args)
    {
        Note("Interstitial Ad Clicked");
        OnInterstitialAdClicked?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, SlotOfInterstitial(sender)));
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedMemoryThreshold(object? sender, AdEventArgs args)
    {
        Note($"Interstitial Ad Failed Memory Threshold, Stage={args.Stage}");
        var slot = SlotOfInterstitial(sender);
        EndInterstitial(slot);
        OnInterstitialAdFailedMemoryThreshold?.Invoke(service, new InterstitialAdFailedMemoryThresholdEventArgs(args.SurfaceName, slot, args.Stage));
    }
}
