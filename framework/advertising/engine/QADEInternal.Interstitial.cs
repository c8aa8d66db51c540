/*
 * Passes interstitial requests for a named slot to the ad engine and republishes the engine's
 * events as framework events. Callers enter through the precache, show and destroy methods; the
 * engine answers through the Handle methods, which it can reach only after
 * SubscribeInterstitialAdEvents has run. Each handler recovers the slot from the sender, logs it
 * and raises the matching event with service as the sender. The handlers for a dismissal, a
 * failure to load or display and a failed memory threshold destroy the ad before they raise
 * theirs. In Phase 2 of the sunset, precache and show report a failure at once and leave the
 * engine alone.
 */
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

    /// <summary>
    /// Adds one listener for each engine event that is republished here. A listener added to this
    /// list needs its counterpart in UnsubscribeInterstitialAdEvents, or the engine keeps calling
    /// this object after it has unsubscribed.
    /// </summary>
    public void SubscribeInterstitialAdEvents()
    {
        var adEngine = GetActiveAdEngineOrLog("Cannot subscribing Interstital Ad Events due to Sunset.");
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Subscribing Interstitial Ad Events.");
        adEngine.OnInterstitialAdLoaded.AddListener(HandleInterstitialAdLoaded);
        adEngine.OnInterstitialAdDismissed.AddListener(HandleInterstitialAdDismissed);
        adEngine.OnInterstitialAdDisplayed.AddListener(HandleInterstitialAdDisplayed);
        adEngine.OnInterstitialAdFailedToDisplay.AddListener(HandleInterstitialAdFailedToDisplay);
        adEngine.OnInterstitialAdFailedToLoad.AddListener(HandleInterstitialAdFailedToLoad);
        adEngine.OnInterstitialAdSkipped.AddListener(HandleInterstitialAdSkipped);
        adEngine.OnInterstitialAdClicked.AddListener(HandleInterstitialAdClicked);
        adEngine.OnInterstitialAdFailedMemoryThreshold.AddListener(HandleInterstitialAdFailedMemoryThreshold);
    }

    public void UnsubscribeInterstitialAdEvents()
    {
        // A missing engine holds no listeners to remove, so this path returns without the message
        // that subscribing passes on.
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Unsubscribing Interstitial Ad Events.");
        adEngine.OnInterstitialAdLoaded.RemoveListener(HandleInterstitialAdLoaded);
        adEngine.OnInterstitialAdDismissed.RemoveListener(HandleInterstitialAdDismissed);
        adEngine.OnInterstitialAdDisplayed.RemoveListener(HandleInterstitialAdDisplayed);
        adEngine.OnInterstitialAdFailedToDisplay.RemoveListener(HandleInterstitialAdFailedToDisplay);
        adEngine.OnInterstitialAdFailedToLoad.RemoveListener(HandleInterstitialAdFailedToLoad);
        adEngine.OnInterstitialAdSkipped.RemoveListener(HandleInterstitialAdSkipped);
        adEngine.OnInterstitialAdClicked.RemoveListener(HandleInterstitialAdClicked);
        adEngine.OnInterstitialAdFailedMemoryThreshold.RemoveListener(HandleInterstitialAdFailedMemoryThreshold);
    }

    /// <summary>
    /// In Phase 2 the failure event is raised before this method returns, so a listener that
    /// precaches again from its handler would re-enter this method. Outside Phase 2 the outcome
    /// arrives through HandleInterstitialAdLoaded or HandleInterstitialAdFailedToLoad; with no
    /// active engine the request is dropped after it has been logged.
    /// </summary>
    public void PrecacheInterstitialAd(string adSlot)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnInterstitialAdFailedToLoad?.Invoke(this, new InterstitialAdFailedToLoadEventArgs(surfaceName: null));
            return;
        }

        _logger.Debug("Precaching Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Precache Interstitial Ad");
        ActiveAdEngine?.PrecacheInterstitialAd(adSlot);
    }

    public void ShowInterstitialAd(string adSlot, string? surfaceName)
    {
        if (SunsetActivation.IsPhase2)
        {
            // Carries the caller's surface name, so that the refusal can be matched to the
            // placement that asked. The sender is this object, whereas the engine's own failures
            // are raised with service.
            OnInterstitialAdFailedToDisplay?.Invoke(this, new InterstitialAdFailedToDisplayEventArgs(surfaceName));
            return;
        }

        _logger.Debug("Showing Interstitial Ad of '{0}' AdSlot.", adSlot);
        // Availability is read before the show request, so the breadcrumb records the state that
        // the request met. It is only recorded: the engine is asked to show the ad even when the
        // value is False.
        BreadcrumbRecorder.Log($"Show Interstitial Ad, Available: {IsInterstitialAdAvailable(adSlot)}");
        ActiveAdEngine?.ShowInterstitialAd(adSlot, surfaceName);
    }

    /// <summary>
    /// Has no Phase 2 check of its own and depends only on whether an engine is active.
    /// DestroyFinishedInterstitial also ends up here, so the breadcrumb covers both callers'
    /// requests and the automatic cleanup.
    /// </summary>
    public void DestroyInterstitialAd(string adSlot)
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Destroying Interstitial Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Destroy Interstitial Ad");
        adEngine.DestroyInterstitialAd(adSlot);
    }

    /// <summary>
    /// Comparing with true turns the null of a missing engine into false.
    /// </summary>
    public bool InterstitialAdExists(string adSlot) => ActiveAdEngine?.IsInterstitialAdExists(adSlot) == true;

    /// <summary>
    /// False covers three cases: no active engine, no ad for the slot, and an ad that is not
    /// available.
    /// </summary>
    public bool IsInterstitialAdAvailable(string adSlot) => ActiveAdEngine?.GetInterstitialAd(adSlot)?.Available == true;

    public string? GetInterstitialAdOfferImageUrl(string adSlot) => ActiveAdEngine?.GetInterstitialBrandedHudIcon(adSlot)?.url;

    /// <summary>
    /// Gives null when the sender is missing or is not an InterstitialAd. The handlers accept that:
    /// the cleanup is skipped and listeners receive a null slot.
    /// </summary>
    private static string? GetInterstitialSlot(object? sender) => (sender as InterstitialAd)?.SlotName;

    /// <summary>
    /// Destroys an ad that has ended. Must be called before listeners are notified, so that they can load the next ad into the slot.
    /// </summary>
    private void DestroyFinishedInterstitial(string? slot)
    {
        // Without a slot name there is nothing to address the ad by, so it is left as it is and
        // the listeners are still notified.
        if (slot != null)
        {
            _logger.Debug("Destroying the Interstitial ad because end of lifecycle.");
            DestroyInterstitialAd(slot);
        }
    }

    /// <summary>
    /// Builds both texts from one set of details. For example, "FailedToLoad", "Failed to Load" and
    /// "SlotName=main" become "OnInterstitialAdFailedToLoad(SlotName=main)" and "Interstitial Ad
    /// Failed to Load, SlotName=main".
    /// </summary>
    private void LogInterstitialEvent(string eventName, string description, string details) =>
        LogWithBreadcrumb($"OnInterstitialAd{eventName}({details})", $"Interstitial Ad {description}, {details}");

    private void HandleInterstitialAdLoaded(object? sender, AdEventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("Loaded", "Loaded", $"(SlotName={slot}");
        OnInterstitialAdLoaded?.Invoke(service, new InterstitialAdEventArgs(surfaceName: null, slot, stage: null));
    }

    private void HandleInterstitialAdDismissed(object? sender, AdEventArgs args)
    {
        // The slot is read into a local first, because the log text and the cleanup both need it.
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("Dismissed", "Dismissed", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        DestroyFinishedInterstitial(slot);
        OnInterstitialAdDismissed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName));
    }

    private void HandleInterstitialAdDisplayed(object? sender, AdEventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("Displayed", "Displayed", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        OnInterstitialAdDisplayed?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, slot, stage: null));
        // Tracking comes after the listeners, so an exception thrown by one of them would prevent
        // the impression from being counted.
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoInterstitial);
    }

    private void HandleInterstitialAdFailedToDisplay(object? sender, AdEventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("FailedToDisplay", "Failed to Display", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        DestroyFinishedInterstitial(slot);

        // Listeners receive the slot name as the stage.
        OnInterstitialAdFailedToDisplay?.Invoke(service, new InterstitialAdFailedToDisplayEventArgs(args.SurfaceName, stage: slot));
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoInterstitial);
    }

    /// <summary>
    /// The arguments are plain EventArgs without a surface name, so listeners receive null for it
    /// and can identify the ad only by its slot.
    /// </summary>
    private void HandleInterstitialAdFailedToLoad(object? sender, EventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("FailedToLoad", "Failed to Load", $"SlotName={slot}");
        DestroyFinishedInterstitial(slot);
        OnInterstitialAdFailedToLoad?.Invoke(service, new InterstitialAdFailedToLoadEventArgs(surfaceName: null, stage: slot));
    }

    /// <summary>
    /// A skip does not destroy the ad; cleanup is left to the handlers that call
    /// DestroyFinishedInterstitial.
    /// </summary>
    private void HandleInterstitialAdSkipped(object? sender, EventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("Skipped", "Skipped", $"SlotName={slot}");
        OnInterstitialAdSkipped?.Invoke(service, new InterstitialAdEventArgs(surfaceName: null, slot, stage: null));
    }

    private void HandleInterstitialAdClicked(object? sender, AdEventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent("Clicked", "Clicked", $"SlotName={slot}, SurfaceName={args.SurfaceName}");
        OnInterstitialAdClicked?.Invoke(service, new InterstitialAdEventArgs(args.SurfaceName, slot, stage: null));
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoInterstitial);
    }

    /// <summary>
    /// Treated as the end of the ad, like a failed load. The stage passed on here is the engine's
    /// own value, unlike in the two failure handlers above, which put the slot name there.
    /// </summary>
    private void HandleInterstitialAdFailedMemoryThreshold(object? sender, AdEventArgs args)
    {
        var slot = GetInterstitialSlot(sender);
        LogInterstitialEvent(
            "FailedMemoryThreshold", "Failed Memory Threshold", $"SlotName={slot}, SurfaceName={args.SurfaceName}, Stage={args.Stage}");
        DestroyFinishedInterstitial(slot);
        OnInterstitialAdFailedMemoryThreshold?.Invoke(
            service, new InterstitialAdFailedMemoryThresholdEventArgs(args.SurfaceName, slot, args.Stage));
    }
}
