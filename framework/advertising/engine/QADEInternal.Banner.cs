/*
 * Passes banner calls to the ad engine and turns the engine's callbacks into events of the
 * advertising service. ShowBannerAd creates a slot's banner on first use, at the position last
 * stored by SetPosition, and then shows it. The Handle methods log, raise the matching event and,
 * for displays and clicks, send analytics, but they hear nothing until SubscribeBannerAdEvents has
 * attached them. ActiveAdEngine can be null, and calls then do not reach any engine.
 */
using Quenza.Ads;
using Vrelworks.Framework.Services.Compliance;
using EnginePosition = Quenza.Ads.BannerPosition;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Banners.</content>
internal sealed partial class QADEInternal
{
    /// <summary>
    /// Stays null until SetPosition receives a position it can translate. Until then ShowBannerAd
    /// uses the configured default.
    /// </summary>
    private EnginePosition? _currentBannerPosition;

    public event EventHandler<BannerAdEventArgs>? OnBannerAdDisplayed;

    public event EventHandler<BannerAdEventArgs>? OnBannerAdClicked;

    public event EventHandler<BannerAdFailedToDisplayEventArgs>? OnBannerAdFailedToDisplay;

    public event EventHandler<BannerAdFailedMemoryThresholdEventArgs>? OnBannerAdFailedMemoryThreshold;

    public void SubscribeBannerAdEvents()
    {
        var adEngine = GetActiveAdEngineOrLog("Cannot subscribe Banner Ad Events due to Sunset.");
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Subscribing Banner Ad Events.");
        adEngine.OnBannerAdDisplayed.AddListener(HandleBannerAdDisplayed);
        adEngine.OnBannerAdFailedToDisplay.AddListener(HandleBannerAdFailedToDisplay);
        adEngine.OnBannerAdClicked.AddListener(HandleBannerAdClicked);
        adEngine.OnBannerAdFailedMemoryThreshold.AddListener(HandleBannerAdFailedMemoryThreshold);
    }

    public void UnsubscribeBannerAdEvents()
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Unsubscribing Banner Ad Events.");
        // Each listener added in SubscribeBannerAdEvents needs its counterpart here, or the engine
        // goes on calling this object.
        adEngine.OnBannerAdDisplayed.RemoveListener(HandleBannerAdDisplayed);
        adEngine.OnBannerAdFailedToDisplay.RemoveListener(HandleBannerAdFailedToDisplay);
        adEngine.OnBannerAdClicked.RemoveListener(HandleBannerAdClicked);
        adEngine.OnBannerAdFailedMemoryThreshold.RemoveListener(HandleBannerAdFailedMemoryThreshold);
    }

    /// <summary>Sets the position of all banners that are created from now on. The slot and the safe area are ignored.</summary>
    public void SetPosition(string adSlot, BannerPosition position, bool useSafeAreaOnly)
    {
        // A position that cannot be translated leaves the earlier one in force: after
        // BottomCenter, an unknown value still gives Bottom.
        if (ToEnginePosition(position) is { } enginePosition)
        {
            _currentBannerPosition = enginePosition;
            _logger.Debug("Set Banner Position={0}", enginePosition);
        }
    }

    public void ShowBannerAd(string adSlot)
    {
        // Answers with a failure event without calling the engine, so that a caller waiting for an
        // outcome still gets one.
        if (SunsetActivation.IsPhase2)
        {
            OnBannerAdFailedToDisplay?.Invoke(this, new BannerAdFailedToDisplayEventArgs());
            return;
        }

        _logger.Debug("Showing Banner Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Show Banner Ad");
        // The position matters only on creation. A banner that already exists is shown where it
        // is, even if SetPosition has been called since.
        if (!BannerAdExists(adSlot))
        {
            // Tries the stored position, then the configured default, then Top. With nothing
            // stored and Centered configured the result is Middle, and a configured value that
            // cannot be translated gives Top.
            var position = _currentBannerPosition ?? ToEnginePosition(_adsContext.GetConfigDefaultBannerPosition()) ?? EnginePosition.Top;
            ActiveAdEngine?.CreateBannerAd(adSlot, position, useSafeAreaOnly: true);
        }

        ActiveAdEngine?.ShowBannerAd(adSlot);
    }

    public void HideBannerAd(string adSlot)
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Hiding Banner Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Hide Banner Ad");
        adEngine.HideBannerAd(adSlot);
    }

    public void DestroyBannerAd(string adSlot)
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Destroying Banner Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Destroy Banner Ad");
        adEngine.DestroyBannerAd(adSlot);
    }

    /// <summary>
    /// Comparing with true turns the null of a missing engine into false.
    /// </summary>
    public bool BannerAdExists(string adSlot) => ActiveAdEngine?.IsBannerAdExists(adSlot) == true;

    private EnginePosition? ToEnginePosition(BannerPosition position)
    {
        switch (position)
        {
            case BannerPosition.TopCenter:
                return EnginePosition.Top;
            case BannerPosition.Centered:
                return EnginePosition.Middle;
            case BannerPosition.BottomCenter:
                return EnginePosition.Bottom;
            default:
                // Logs and returns null instead of throwing, so that each caller can choose its
                // fallback: SetPosition keeps the old value and ShowBannerAd moves on to the next
                // choice.
                _logger.Error("Unhandled Banner Position Type: {0}", position);
                return null;
        }
    }

    private void HandleBannerAdDisplayed(object? sender, EventArgs args)
    {
        LogWithBreadcrumb("OnBannerAdDisplayed()", "Banner Ad Displayed");
        OnBannerAdDisplayed?.Invoke(service, new BannerAdEventArgs());
        // Runs after the event, so subscribers have reacted before the impression is tracked.
        // Without an ad utility only the tracking is skipped.
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoBanner);
    }

    private void HandleBannerAdFailedToDisplay(object? sender, EventArgs args)
    {
        LogWithBreadcrumb("OnBannerAdFailedToDisplay()", "Banner Ad Failed to Display");
        OnBannerAdFailedToDisplay?.Invoke(service, new BannerAdFailedToDisplayEventArgs());
    }

    private void HandleBannerAdClicked(object? sender, EventArgs args)
    {
        LogWithBreadcrumb("HandleBannerAdClicked()", "Banner Ad Clicked");
        OnBannerAdClicked?.Invoke(service, new BannerAdEventArgs());
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoBanner);
    }

    private void HandleBannerAdFailedMemoryThreshold(object? sender, AdEventArgs args)
    {
        LogWithBreadcrumb($"OnBannerAdFailedMemoryThreshold(Stage={args.Stage})", $"Banner Ad Memory Threshold, Stage={args.Stage}");
        // Copies only the stage out of the engine's arguments, which keeps the engine's own type
        // away from subscribers.
        OnBannerAdFailedMemoryThreshold?.Invoke(service, new BannerAdFailedMemoryThresholdEventArgs(args.Stage));
    }
}
