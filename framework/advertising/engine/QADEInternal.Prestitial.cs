/*
 * Passes prestitial requests to the ad engine and republishes its events, after
 * SubscribePrestitialAdEvents has attached the handlers. The handlers do not take a slot from the
 * sender, so the class remembers the requested slots itself: PrecachePrestitialAd pushes each one
 * on a stack, and the handlers for a dismissal or a failure pop one to destroy its ad. They do so
 * before notifying listeners, and the order matters because a listener may precache again. In
 * Phase 2 of the sunset, precache and show only raise their failure events.
 */
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Prestitials.</content>
internal sealed partial class QADEInternal
{
    /// <summary>
    /// Slots that were requested and whose ads have not yet been cleaned up, with the latest on
    /// top. Each precache call adds an entry, even for a slot that is already present, and each
    /// dismissal or failure reported by the engine removes at most one.
    /// </summary>
    private readonly Stack<string> _precachedPrestitialAdSlots = new();

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdLoaded;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDismissed;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDisplayed;

    public event EventHandler<PrestitialAdFailedToDisplayEventArgs>? OnPrestitialAdFailedToDisplay;

    public event EventHandler<PrestitialAdFailedToLoadEventArgs>? OnPrestitialAdFailedToLoad;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdSkipped;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdClicked;

    /// <summary>
    /// The handlers attached here are also what empties the stack of slots. This list and the one
    /// in UnsubscribePrestitialAdEvents must name the same events.
    /// </summary>
    public void SubscribePrestitialAdEvents()
    {
        var adEngine = GetActiveAdEngineOrLog("Cannot subscribe Prestitial Ad Events due to Sunset.");
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Subscribing Prestitial Ad Events.");
        adEngine.OnPrestitialAdLoaded.AddListener(HandlePrestitialAdLoaded);
        adEngine.OnPrestitialAdDismissed.AddListener(HandlePrestitialAdDismissed);
        adEngine.OnPrestitialAdDisplayed.AddListener(HandlePrestitialAdDisplayed);
        adEngine.OnPrestitialAdFailedToDisplay.AddListener(HandlePrestitialAdFailedToDisplay);
        adEngine.OnPrestitialAdFailedToLoad.AddListener(HandlePrestitialAdFailedToLoad);
        adEngine.OnPrestitialAdSkipped.AddListener(HandlePrestitialAdSkipped);
        adEngine.OnPrestitialAdClicked.AddListener(HandlePrestitialAdClicked);
    }

    public void UnsubscribePrestitialAdEvents()
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Unsubscribing Prestitial Ad Events.");
        adEngine.OnPrestitialAdLoaded.RemoveListener(HandlePrestitialAdLoaded);
        adEngine.OnPrestitialAdDismissed.RemoveListener(HandlePrestitialAdDismissed);
        adEngine.OnPrestitialAdDisplayed.RemoveListener(HandlePrestitialAdDisplayed);
        adEngine.OnPrestitialAdFailedToDisplay.RemoveListener(HandlePrestitialAdFailedToDisplay);
        adEngine.OnPrestitialAdFailedToLoad.RemoveListener(HandlePrestitialAdFailedToLoad);
        adEngine.OnPrestitialAdSkipped.RemoveListener(HandlePrestitialAdSkipped);
        adEngine.OnPrestitialAdClicked.RemoveListener(HandlePrestitialAdClicked);
    }

    public void PrecachePrestitialAd(string adSlot)
    {
        // Returns before the slot is pushed, so a refused request leaves no entry for a later
        // event to pop.
        if (SunsetActivation.IsPhase2)
        {
            OnPrestitialAdFailedToLoad?.Invoke(this, new PrestitialAdFailedToLoadEventArgs());
            return;
        }

        // The slot is stored, so that its ad can be destroyed after it has been shown.
        _precachedPrestitialAdSlots.Push(adSlot);
        _logger.Debug("Precaching Prestitial Ad of '{0}' AdSlot.", adSlot);
        // Comes after the push, so the slot is already on the stack if the engine reports a
        // failure during this very call.
        ActiveAdEngine?.PrecachePrestitialAd(adSlot);
    }

    public void ShowPrestitialAd(string adSlot)
    {
        // The failure is raised directly and not through HandlePrestitialAdFailedToDisplay, so no
        // slot is popped and no failed display is tracked.
        if (SunsetActivation.IsPhase2)
        {
            OnPrestitialAdFailedToDisplay?.Invoke(this, new PrestitialAdFailedToDisplayEventArgs());
            return;
        }

        _logger.Debug("Showing Prestitial Ad of '{0}' AdSlot.", adSlot);
        ActiveAdEngine?.ShowPrestitialAd(adSlot);
    }

    /// <summary>
    /// Works on the named slot only and does not touch the stack. DestroyFinishedPrestitial pops
    /// its entry first and then calls this method.
    /// </summary>
    public void DestroyPrestitialAd(string adSlot)
    {
        var adEngine = ActiveAdEngine;
        if (adEngine != null)
        {
            _logger.Debug("Destroying Prestitial Ad of '{0}' AdSlot.", adSlot);
            adEngine.DestroyPrestitialAd(adSlot);
        }
    }

    public bool PrestitialAdExists(string adSlot) => ActiveAdEngine?.IsPrestitialAdExists(adSlot) == true;

    /// <summary>
    /// A missing engine or a slot without an ad counts as not available.
    /// </summary>
    public bool IsPrestitialAdAvailable(string adSlot) => ActiveAdEngine?.GetPrestitialAd(adSlot)?.Available == true;

    /// <summary>
    /// Destroys the prestitial ad that was requested last. If several slots are in use, this is not necessarily the ad that has ended.
    /// </summary>
    private void DestroyFinishedPrestitial()
    {
        // TryPop returns false on an empty stack, so an event without a remembered slot destroys
        // nothing. With one precached slot "a", the dismissal pops and destroys "a", and a second
        // ending event finds the stack empty.
        if (_precachedPrestitialAdSlots.TryPop(out var slot))
        {
            _logger.Debug("Destroying the Prestitial ad because end of lifecycle.");
            DestroyPrestitialAd(slot);
        }
    }

    private void HandlePrestitialAdLoaded(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdLoaded()");
        OnPrestitialAdLoaded?.Invoke(service, new PrestitialAdEventArgs());
    }

    private void HandlePrestitialAdDismissed(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdDismissed()");
        // Must stay ahead of the event. If "a" has ended and a listener precaches "b" in response,
        // the stack holds "a" and "b"; popping only then would destroy the new "b".
        DestroyFinishedPrestitial();
        OnPrestitialAdDismissed?.Invoke(service, new PrestitialAdEventArgs());
    }

    private void HandlePrestitialAdDisplayed(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdDisplayed()");
        OnPrestitialAdDisplayed?.Invoke(service, new PrestitialAdEventArgs());
        // Runs only if no listener has thrown. A missing ad utility merely skips the tracking.
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoPrestitial);
    }

    private void HandlePrestitialAdFailedToDisplay(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdFailedToDisplay()");
        DestroyFinishedPrestitial();
        OnPrestitialAdFailedToDisplay?.Invoke(service, new PrestitialAdFailedToDisplayEventArgs());
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoPrestitial);
    }

    /// <summary>
    /// A failed load ends the slot's life as a dismissal does, so its entry is removed here too. No
    /// tracking call is made, unlike for a failed display.
    /// </summary>
    private void HandlePrestitialAdFailedToLoad(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdFailedToLoad()");
        DestroyFinishedPrestitial();
        OnPrestitialAdFailedToLoad?.Invoke(service, new PrestitialAdFailedToLoadEventArgs());
    }

    /// <summary>
    /// Leaves the stack alone, because the slot is released by a dismissal or failure and not by a
    /// skip.
    /// </summary>
    private void HandlePrestitialAdSkipped(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdSkipped()");
        OnPrestitialAdSkipped?.Invoke(service, new PrestitialAdEventArgs());
    }

    private void HandlePrestitialAdClicked(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdClicked()");
        OnPrestitialAdClicked?.Invoke(service, new PrestitialAdEventArgs());
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoPrestitial);
    }
}
