/*
 * Lets the game create, precache, show and destroy interstitial ads by slot name, and gathers the
 * events of all these ads in events of the manager. ConstructInterstitialAd must run first,
 * because it sets the registry and the factory that connects a new ad. Precaching and showing
 * create a missing ad, whereas the queries and DestroyInterstitialAd only look for an existing
 * one.
 */
namespace Quenza.Ads;

/// <content>Interstitial ads.</content>
public sealed partial class QADEManager
{
    private const string InterstitialTag = "QADEManagerInterstitialAd";

    /// <summary>
    /// These event properties have no setter, so the delegates that the factory attaches keep
    /// pointing to the same objects, and the game can subscribe before any ad exists.
    /// </summary>
    public AdEvent<object?, AdEventArgs> OnInterstitialAdLoaded { get; } = new();

    public AdEvent<object?, AdEventArgs> OnInterstitialAdDismissed { get; } = new();

    public AdEvent<object?, AdEventArgs> OnInterstitialAdDisplayed { get; } = new();

    public AdEvent<object?, AdEventArgs> OnInterstitialAdFailedToDisplay { get; } = new();

    public AdEvent<object?, AdEventArgs> OnInterstitialAdClicked { get; } = new();

    public AdEvent<object?, AdEventArgs> OnInterstitialAdFailedMemoryThreshold { get; } = new();

    public AdEvent<object?, EventArgs> OnInterstitialAdFailedToLoad { get; } = new();

    public AdEvent<object?, EventArgs> OnInterstitialAdSkipped { get; } = new();

    private static AdRegistry<InterstitialAd>? InterstitialAds { get; set; }

    /// <summary>
    /// The registry is asked only if the slot is not empty. The comparison with true turns the null
    /// of a missing registry into false.
    /// </summary>
    public bool IsInterstitialAdExists(string? adSlot) =>
        !IsNullOrEmptyAdSlot(adSlot, $"{InterstitialTag} IsInterstitialAdExists: null or empty Ad Slot.")
        && InterstitialAds?.Contains(adSlot) == true;

    public void CreateInterstitialAd(string? adSlot) =>
        GetOrCreateAd(InterstitialAds, adSlot, "CreateInterstitialAd: null or empty Ad Slot.");

    public InterstitialAd? CreateInterstitialAdIfNotExists(string? adSlot) =>
        GetOrCreateAd(InterstitialAds, adSlot, "Interstitial Ad: null or empty Ad Slot.");

    /// <summary>
    /// The existence check also logs the warning for an empty slot, and ensures that the registry
    /// and the slot are not null.
    /// </summary>
    public InterstitialAd? GetInterstitialAd(string? adSlot) => IsInterstitialAdExists(adSlot) ? InterstitialAds!.Find(adSlot!) : null;

    public void PrecacheInterstitialAd(string? adSlot)
    {
        var ad = CreateInterstitialAdIfNotExists(adSlot);
        if (ad != null)
        {
            ad.Precache();
            AdLogger.Trace(InterstitialTag, "PrecacheInterstitialAd", adSlot);
        }
    }

    public void ShowInterstitialAd(string? adSlot, string? surfaceName)
    {
        var ad = CreateInterstitialAdIfNotExists(adSlot);
        // Runs even if there is no ad. A missing surface name does not prevent the ad from being
        // shown.
        LogMissingSurface(surfaceName, "ShowInterstitialAd");
        if (ad != null)
        {
            ad.Show(surfaceName);
            AdLogger.Trace(InterstitialTag, "ShowInterstitialAd", adSlot, surfaceName);
        }
    }

    /// <summary>
    /// False for a slot without an ad as well as for an ad that is not ready. Asking does not
    /// create an ad.
    /// </summary>
    public bool IsInterstitialAdAvailable(string? adSlot) => GetInterstitialAd(adSlot)?.Available == true;

    public string? GetInterstitialImageURL(string? adSlot) => GetInterstitialAd(adSlot)?.OfferImageUrl;

    public BrandedHudIcon? GetInterstitialBrandedHudIcon(string? adSlot) => GetInterstitialAd(adSlot)?.BrandedHudIcon;

    public void DestroyInterstitialAd(string? adSlot)
    {
        if (IsInterstitialAdExists(adSlot))
        {
            InterstitialAds!.Destroy(adSlot!);
        }
    }

    public AdImpressionDetails? GetLastFullScreenImpressionDetails() => adsRunner?.GetLastFullScreenImpressionDetails();

    private void ConstructInterstitialAd() => InterstitialAds = new AdRegistry<InterstitialAd>(slot =>
    {
        // All eight events are connected before the ad is returned, so a caller cannot precache or
        // show it while its events are still unforwarded.
        var ad = new NativeInterstitialAd(slot);
        ad.AdLoaded += OnInterstitialAdLoaded.Invoke;
        ad.AdDismissed += OnInterstitialAdDismissed.Invoke;
        ad.AdDisplayed += OnInterstitialAdDisplayed.Invoke;
        ad.AdFailedToDisplay += OnInterstitialAdFailedToDisplay.Invoke;
        ad.AdFailedToLoad += OnInterstitialAdFailedToLoad.Invoke;
        ad.AdSkipped += OnInterstitialAdSkipped.Invoke;
        ad.AdClicked += OnInterstitialAdClicked.Invoke;
        ad.AdFailedMemoryThreshold += OnInterstitialAdFailedMemoryThreshold.Invoke;
        return ad;
    });
}
