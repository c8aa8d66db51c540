using Quenza.Ads;
using Vrelworks.Framework.Services.Compliance;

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

    public void SubscribeInterstitialAdEvents()
    {
        if (HearEngine("Cannot subscribing Interstital Ad Events due to Sunset.") is { } facade)
        {
            _logger.Debug("Subscribing Interstitial Ad Events.");
            facade.OnInterstitialAdLoaded.AddListener(HandleInterstitialAdLoaded);
            facade.OnInterstitialAdDismissed.AddListener(HandleInterstitialAdDismissed);
            facade.OnInterstitialAdDisplayed.AddListener(HandleInterstitialAdDisplayed);
            facade.OnInterstitialAdFailedToDisplay.AddListener(HandleInterstitialAdFailedToDisplay);
            facade.OnInterstitialAdFailedToLoad.AddListener(HandleInterstitialAdFailedToLoad);
            facade.OnInterstitialAdSkipped.AddListener(HandleInterstitialAdSkipped);
            facade.OnInterstitialAdClicked.AddListener(HandleInterstitialAdClicked);
            facade.OnInterstitialAdFailedMemoryThreshold.AddListener(HandleInterstitialAdFailedMemoryThreshold);
        }
    }

    public void UnsubscribeInterstitialAdEvents()
    {
        if (Facade is { } facade)
        {
            _logger.Debug("Unsubscribing Interstitial Ad Events.");
            facade.OnInterstitialAdLoaded.RemoveListener(HandleInterstitialAdLoaded);
            facade.OnInterstitialAdDismissed.RemoveListener(HandleInterstitialAdDismissed);
            facade.OnInterstitialAdDisplayed.RemoveListener(HandleInterstitialAdDisplayed);
            facade.OnInterstitialAdFailedToDisplay.RemoveListener(HandleInterstitialAdFailedToDisplay);
            facade.OnInterstitialAdFailedToLoad.RemoveListener(HandleInterstitialAdFailedToLoad);
            facade.OnInterstitialAdSkipped.RemoveListener(HandleInterstitialAdSkipped);
            facade.OnInterstitialAdClicked.RemoveListener(HandleInterstitialAdClicked);
            facade.OnInterstitialAdFailedMemoryThreshold.RemoveListener(HandleInterstitialAdFailedMemoryThreshold);
        }
    }

    public void PrecacheInterstitialAd(string adSlot)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnInterstitialAdFailedToLoad?.Invoke(this, new InterstitialAdFailedToLoadEventArgs(null));
            return;
        }

        _logger.Debug("Precaching Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Precache Interstitial Ad");
        Facade?.PrecacheInterstitialAd(adSlot);
    }

    public void ShowInterstitialAd(string adSlot, string? surfaceName)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnInterstitialAdFailedToDisplay?.Invoke(this, new InterstitialAdFailedToDisplayEventArgs(surfaceName));
            return;
        }

        _logger.Debug("Showing Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log($"Show Interstitial Ad, Available: {IsInterstitialAdAvailable(adSlot)}");
        Facade?.ShowInterstitialAd(adSlot, surfaceName);
    }

    public void DestroyInterstitialAd(string adSlot)
    {
        if (Facade is { } facade)
        {
            _logger.Debug("Destroying Interstitial Ad of '{0}' AdSlot.", adSlot);
            BreadcrumbRecorder.Log("Destroy Interstitial Ad");
            facade.DestroyInterstitialAd(adSlot);
        }
    }

    public bool InterstitialAdExists(string adSlot) => Facade?.IsInterstitialAdExists(adSlot) == true;

    public bool IsInterstitialAdAvailable(string adSlot) => Facade?.GetInterstitialAd(adSlot)?.Available == true;

    public string? GetInterstitialAdOfferImageUrl(string adSlot) => Facade?.GetInterstitialBrandedHudIcon(adSlot)?.url;

    private static string? SlotOfInterstitial(object? sender) => (sender as InterstitialAd)?.SlotName;

    /// <summary>Destroys an ad that has ended. Must be called before listeners are notified, so that they can load the next ad into the slot.</summary>
    private void EndInterstitial(string? slot)
    {
        if (slot != null)
        {
            _logger.Debug("Destroying the Interstitial ad because end of lifecycle.");
            DestroyInterstitialAd(slot);
        }
    }

    private void NoteInterstitial(string name, string words, string details) => Note($"OnInterstitialAd{name}({details})", $"Interstitial Ad {words}, {details}");

    private void HandleInterstitialAdLoaded(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("Loaded", "Loaded", $"(SlotName={slot}");
        OnInterstitialAdLoaded?.Invoke(service, new InterstitialAdEventArgs(null, slot, null));
    }

    private void HandleInterstitialAdDismissed(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("Dismissed", "Dismissed", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        EndInterstitial(slot);
        OnInterstitialAdDismissed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName));
    }

    private void HandleInterstitialAdDisplayed(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("Displayed", "Displayed", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        OnInterstitialAdDisplayed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, slot, null));
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedToDisplay(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("FailedToDisplay", "Failed to Display", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        EndInterstitial(slot);
        OnInterstitialAdFailedToDisplay?.Invoke(service, new InterstitialAdFailedToDisplayEventArgs(args.SurfaceName, slot));
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedToLoad(object? sender, EventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("FailedToLoad", "Failed to Load", $"SlotName={slot}");
        EndInterstitial(slot);
        OnInterstitialAdFailedToLoad?.Invoke(service, new InterstitialAdFailedToLoadEventArgs(null, slot));
    }

    private void HandleInterstitialAdSkipped(object? sender, EventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("Skipped", "Skipped", $"SlotName={slot}");
        OnInterstitialAdSkipped?.Invoke(service, new InterstitialAdEventArgs(null, slot, null));
    }

    private void HandleInterstitialAdClicked(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("Clicked", "Clicked", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        OnInterstitialAdClicked?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, slot, null));
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedMemoryThreshold(object? sender, AdEventArgs args)
    {
        var slot = SlotOfInterstitial(sender);
        NoteInterstitial("FailedMemoryThreshold", "Failed Memory Threshold", $"SlotName={slot}, SurfaceName={args.SurfaceName}, Stage={args.Stage}");
        EndInterstitial(slot);
        OnInterstitialAdFailedMemoryThreshold?.Invoke(service, new InterstitialAdFailedMemoryThresholdEventArgs(args.SurfaceName, slot, args.Stage));
    }
}
