/*
 * Lets the game handle prestitial ads by slot name and passes their events on to events of the
 * manager. ConstructPrestitialAd must run first, because it sets the registry and the factory that
 * connects a new ad. Precaching and showing create a missing ad, while the queries and
 * DestroyPrestitialAd leave an unknown slot alone.
 */
namespace Quenza.Ads;

/// <content>Prestitial ads.</content>
public sealed partial class QADEManager
{
    private const string PrestitialTag = "QADEManagerPrestitialAd";

    public AdEvent<object?, EventArgs> OnPrestitialAdLoaded { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdDismissed { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdDisplayed { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdFailedToDisplay { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdFailedToLoad { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdSkipped { get; } = new();

    public AdEvent<object?, EventArgs> OnPrestitialAdClicked { get; } = new();

    private static AdRegistry<PrestitialAd>? PrestitialAds { get; set; }

    public bool IsPrestitialAdExists(string? adSlot) =>
        !IsNullOrEmptyAdSlot(adSlot, $"{PrestitialTag} IsPrestitialAdExists: null or empty Ad Slot.")
        && PrestitialAds?.Contains(adSlot) == true;

    public void CreatePrestitialAd(string? adSlot) => GetOrCreateAd(PrestitialAds, adSlot, "CreatePrestitialAd: null or empty Ad Slot.");

    public PrestitialAd? CreatePrestitialAdIfNotExists(string? adSlot) =>
        GetOrCreateAd(PrestitialAds, adSlot, $"{PrestitialTag} CreatePrestitialAdIfNotExists: null or empty Ad Slot.");

    /// <summary>
    /// Goes through the existence check, so an empty slot logs a warning and gives null, and the
    /// registry is not null when Find is called.
    /// </summary>
    public PrestitialAd? GetPrestitialAd(string? adSlot) => IsPrestitialAdExists(adSlot) ? PrestitialAds!.Find(adSlot!) : null;

    public void PrecachePrestitialAd(string? adSlot) => CreatePrestitialAdIfNotExists(adSlot)?.Precache();

    /// <summary>
    /// Calls Show on a newly created ad too, but an ad is shown only once it is loaded, so
    /// PrecachePrestitialAd should come well before.
    /// </summary>
    public void ShowPrestitialAd(string? adSlot) => CreatePrestitialAdIfNotExists(adSlot)?.Show();

    public bool IsPrestitialAdAvailable(string? adSlot) => GetPrestitialAd(adSlot)?.Available == true;

    public void DestroyPrestitialAd(string? adSlot)
    {
        if (IsPrestitialAdExists(adSlot))
        {
            PrestitialAds!.Destroy(adSlot!);
        }
    }

    private void ConstructPrestitialAd() => PrestitialAds = new AdRegistry<PrestitialAd>(slot =>
    {
        // Runs when an ad has to be created for a slot. The handlers are attached here because the
        // game may never touch the ad object itself.
        var ad = new NativePrestitialAd(slot);
        ad.AdLoaded += OnPrestitialAdLoaded.Invoke;
        ad.AdDismissed += OnPrestitialAdDismissed.Invoke;
        ad.AdDisplayed += OnPrestitialAdDisplayed.Invoke;
        ad.AdFailedToDisplay += OnPrestitialAdFailedToDisplay.Invoke;
        ad.AdFailedToLoad += OnPrestitialAdFailedToLoad.Invoke;
        ad.AdSkipped += OnPrestitialAdSkipped.Invoke;
        ad.AdClicked += OnPrestitialAdClicked.Invoke;
        return ad;
    });
}
