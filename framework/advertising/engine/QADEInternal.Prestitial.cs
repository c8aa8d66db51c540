using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Prestitials.</content>
internal sealed partial class QADEInternal
{
    private readonly Stack<string> _precachedPrestitialAdSlots = new();

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdLoaded;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDismissed;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDisplayed;

    public event EventHandler<PrestitialAdFailedToDisplayEventArgs>? OnPrestitialAdFailedToDisplay;

    public event EventHandler<PrestitialAdFailedToLoadEventArgs>? OnPrestitialAdFailedToLoad;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdSkipped;

    public event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdClicked;

    public void SubscribePrestitialAdEvents()
    {
        if (HearEngine("Cannot subscribe Prestitial Ad Events due to Sunset.") is { } facade)
        {
            _logger.Debug("Subscribing Prestitial Ad Events.");
            facade.OnPrestitialAdLoaded.AddListener(HandlePrestitialAdLoaded);
            facade.OnPrestitialAdDismissed.AddListener(HandlePrestitialAdDismissed);
            facade.OnPrestitialAdDisplayed.AddListener(HandlePrestitialAdDisplayed);
            facade.OnPrestitialAdFailedToDisplay.AddListener(HandlePrestitialAdFailedToDisplay);
            facade.OnPrestitialAdFailedToLoad.AddListener(HandlePrestitialAdFailedToLoad);
            facade.OnPrestitialAdSkipped.AddListener(HandlePrestitialAdSkipped);
            facade.OnPrestitialAdClicked.AddListener(HandlePrestitialAdClicked);
        }
    }

    public void UnsubscribePrestitialAdEvents()
    {
        if (Facade is { } facade)
        {
            _logger.Debug("Unsubscribing Prestitial Ad Events.");
            facade.OnPrestitialAdLoaded.RemoveListener(HandlePrestitialAdLoaded);
            facade.OnPrestitialAdDismissed.RemoveListener(HandlePrestitialAdDismissed);
            facade.OnPrestitialAdDisplayed.RemoveListener(HandlePrestitialAdDisplayed);
            facade.OnPrestitialAdFailedToDisplay.RemoveListener(HandlePrestitialAdFailedToDisplay);
            facade.OnPrestitialAdFailedToLoad.RemoveListener(HandlePrestitialAdFailedToLoad);
            facade.OnPrestitialAdSkipped.RemoveListener(HandlePrestitialAdSkipped);
            facade.OnPrestitialAdClicked.RemoveListener(HandlePrestitialAdClicked);
        }
    }

    public void PrecachePrestitialAd(string adSlot)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnPrestitialAdFailedToLoad?.Invoke(this, new PrestitialAdFailedToLoadEventArgs());
            return;
        }

        _precachedPrestitialAdSlots.Push(adSlot);
        _logger.Debug("Precaching Prestitial Ad of '{0}' AdSlot.", adSlot);
        Facade?.PrecachePrestitialAd(adSlot);
    }

    public void ShowPrestitialAd(string adSlot)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnPrestitialAdFailedToDisplay?.Invoke(this, new PrestitialAdFailedToDisplayEventArgs());
            return;
        }

        _logger.Debug("Showing Prestitial Ad of '{0}' AdSlot.", adSlot);
        Facade?.ShowPrestitialAd(adSlot);
    }

    public void DestroyPrestitialAd(string adSlot)
    {
        if (Facade is { } facade)
        {
            _logger.Debug("Destroying Prestitial Ad of '{0}' AdSlot.", adSlot);
            facade.DestroyPrestitialAd(adSlot);
        }
    }

    public bool PrestitialAdExists(string adSlot) => Facade?.IsPrestitialAdExists(adSlot) == true;

    public bool IsPrestitialAdAvailable(string adSlot) => Facade?.GetPrestitialAd(adSlot)?.Available == true;

    /// <summary>Destroys the ad in the slot that was precached last, even if an ad in another slot has ended.</summary>
    private void EndPrestitial()
    {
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
        EndPrestitial();
        OnPrestitialAdDismissed?.Invoke(service, new PrestitialAdEventArgs());
    }

    private void HandlePrestitialAdDisplayed(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdDisplayed()");
        OnPrestitialAdDisplayed?.Invoke(service, new PrestitialAdEventArgs());
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoPrestitial);
    }

    private void HandlePrestitialAdFailedToDisplay(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdFailedToDisplay()");
        EndPrestitial();
        OnPrestitialAdFailedToDisplay?.Invoke(service, new PrestitialAdFailedToDisplayEventArgs());
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoPrestitial);
    }

    private void HandlePrestitialAdFailedToLoad(object? sender, EventArgs args)
    {
        _logger.Debug("OnPrestitialAdFailedToLoad()");
        EndPrestitial();
        OnPrestitialAdFailedToLoad?.Invoke(service, new PrestitialAdFailedToLoadEventArgs());
    }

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
