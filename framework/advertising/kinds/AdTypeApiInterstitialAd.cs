/*
 * Connects the shared loading, showing and offer image logic to the interstitial methods of the
 * adapter. The base classes choose and check the slot, then call the protected overrides here,
 * which only forward it. Results of loading and showing come back through the events, whose
 * handlers are held by the adapter and not by this object.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class AdTypeApiInterstitialAd(AdvertisingService service, IAdvertisingInternalInterstitialAd internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiOfferImageAbstract<IAdvertisingInternalInterstitialAd>(service, internalAdapter, adSlotManager), IAdTypeApiInterstitialAd
{
    /// <summary>
    /// Handlers are attached to the adapter itself, so they stay subscribed until they are removed,
    /// even if this API object is no longer used.
    /// </summary>
    public event EventHandler<InterstitialAdEventArgs>? OnLoaded
    {
        add => Adapter.OnInterstitialAdLoaded += value;
        remove => Adapter.OnInterstitialAdLoaded -= value;
    }

    public event EventHandler<InterstitialAdFailedToLoadEventArgs>? OnFailedToLoad
    {
        add => Adapter.OnInterstitialAdFailedToLoad += value;
        remove => Adapter.OnInterstitialAdFailedToLoad -= value;
    }

    public event EventHandler<InterstitialAdEventArgs>? OnDisplayed
    {
        add => Adapter.OnInterstitialAdDisplayed += value;
        remove => Adapter.OnInterstitialAdDisplayed -= value;
    }

    public event EventHandler<InterstitialAdEventArgs>? OnClicked
    {
        add => Adapter.OnInterstitialAdClicked += value;
        remove => Adapter.OnInterstitialAdClicked -= value;
    }

    public event EventHandler<InterstitialAdFailedToDisplayEventArgs>? OnFailedToDisplay
    {
        add => Adapter.OnInterstitialAdFailedToDisplay += value;
        remove => Adapter.OnInterstitialAdFailedToDisplay -= value;
    }

    public event EventHandler<InterstitialAdEventArgs>? OnDismissed
    {
        add => Adapter.OnInterstitialAdDismissed += value;
        remove => Adapter.OnInterstitialAdDismissed -= value;
    }

    public event EventHandler<InterstitialAdEventArgs>? OnSkipped
    {
        add => Adapter.OnInterstitialAdSkipped += value;
        remove => Adapter.OnInterstitialAdSkipped -= value;
    }

    public event EventHandler<InterstitialAdFailedMemoryThresholdEventArgs>? OnFailedMemoryThreshold
    {
        add => Adapter.OnInterstitialAdFailedMemoryThreshold += value;
        remove => Adapter.OnInterstitialAdFailedMemoryThreshold -= value;
    }

    /// <summary>
    /// The base classes put this value in their log messages, so it tells the ad kinds apart there.
    /// </summary>
    public override AdType Type => AdType.InterstitialAd;

    /// <summary>
    /// Called by the inherited Destroy with the checked slot. A direct call skips the check and the
    /// unscheduling that Destroy does.
    /// </summary>
    public override void DestroyAdFromAdSlot(string adSlot) => Adapter.DestroyInterstitialAd(adSlot);

    protected override string? GetOfferImageUrlFromAdSlot(string adSlot) => Adapter.GetInterstitialAdOfferImageUrl(adSlot);

    /// <summary>
    /// Each call creates a new guard around this same API object, so guards share its events and
    /// active slot.
    /// </summary>
    public IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, InterstitialAdEventArgs?, InterstitialAdFailedToDisplayEventArgs?> onFinalize) =>
        new GuardFailedToDisplayInterstitialAd(this, onFinalize);

    /// <summary>
    /// The surface name is null when the caller used Show or ShowIfAvailableOrPrecache without an
    /// argument, and it is passed on as null.
    /// </summary>
    protected override void ShowInternal(string adSlot, string? surfaceName) => Adapter.ShowInterstitialAd(adSlot, surfaceName);

    protected override void PrecacheInternal(string adSlot) => Adapter.PrecacheInterstitialAd(adSlot);

    protected override bool IsAvailableInternal(string adSlot) => Adapter.IsInterstitialAdAvailable(adSlot);

    /// <summary>
    /// Asks a different question from IsAvailableInternal: ShowIfAvailableOrPrecache relies on
    /// availability and does not consult this result.
    /// </summary>
    protected override bool ExistsInternal(string adSlot) => Adapter.InterstitialAdExists(adSlot);
}
