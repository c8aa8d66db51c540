/*
 * Gives the game access to rewarded ads by slot and relays the events of every ad to the manager's
 * own events. ConstructRewardedAd has to run first: it subscribes to reward claims and creates the
 * static registry, whose factory connects each new ad to those events. Precaching and showing
 * obtain their ad through CreateRewardedAdIfNotExists, whereas queries and offer reports use
 * GetRewardedAd and only reach an ad that already exists.
 */
namespace Quenza.Ads;

/// <content>Rewarded ads.</content>
public sealed partial class QADEManager
{
    private const string RewardedTag = "QADEManagerRewardedAd";

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdLoaded { get; } = new();

    /// <summary>
    /// DidReceiveCredit in the arguments tells whether the reward was earned. The result of the
    /// claim validation arrives separately, through the credit validation events.
    /// </summary>
    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdDismissedWithResult { get; } = new();

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdDisplayed { get; } = new();

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdFailedToDisplay { get; } = new();

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdFailedToLoad { get; } = new();

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdClicked { get; } = new();

    public AdEvent<object?, RewardedAdEventArgs> OnRewardedAdFailedMemoryThreshold { get; } = new();

    /// <summary>The rewarded ads, keyed by slot. Null until a session has started.</summary>
    private static AdRegistry<RewardedAd>? RewardedAds { get; set; }

    /// <summary>
    /// Also false while the registry is still null, because the lifted comparison with true turns a
    /// null result into false.
    /// </summary>
    public bool IsRewardedAdExists(string? adSlot) =>
        !IsNullOrEmptyAdSlot(adSlot, $"{RewardedTag} IsRewardedAdExists: null or empty Ad Slot.") && RewardedAds?.Contains(adSlot) == true;

    public void CreateRewardedAd(string? adSlot) => GetOrCreateAd(RewardedAds, adSlot, "CreateRewardedAd: null or empty Ad Slot.");

    public RewardedAd? CreateRewardedAdIfNotExists(string? adSlot) =>
        GetOrCreateAd(RewardedAds, adSlot, $"{RewardedTag} CreateRewardedAdIfNotExists: null or empty Ad Slot.");

    /// <summary>
    /// Never creates an ad. The existence check has already ruled out a null registry and a null
    /// slot, which is why both null-forgiving operators hold.
    /// </summary>
    public RewardedAd? GetRewardedAd(string? adSlot) => IsRewardedAdExists(adSlot) ? RewardedAds!.Find(adSlot!) : null;

    public void PrecacheRewardedAd(string? adSlot)
    {
        var ad = CreateRewardedAdIfNotExists(adSlot);
        if (ad != null)
        {
            ad.Precache();
            AdLogger.Trace(RewardedTag, "PrecacheRewardedAd", adSlot);
        }
    }

    /// <summary>Shows the ad of a slot. If the ad is missing or not loaded, the plug-in reports the failure.</summary>
    public void ShowRewardedAd(string? adSlot, string? surfaceName)
    {
        var ad = CreateRewardedAdIfNotExists(adSlot);
        // A missing surface doesn't stop the ad from being shown; the name is passed on as it is.
        LogMissingSurface(surfaceName, "ShowRewardedAd");
        if (ad != null)
        {
            ad.Show(surfaceName);
            AdLogger.Trace(RewardedTag, "ShowRewardedAd", adSlot, surfaceName);
        }
    }

    /// <summary>
    /// False for an unknown slot as well as for an ad that isn't loaded, so callers can't tell the
    /// two apart.
    /// </summary>
    public bool IsRewardedAdAvailable(string? adSlot) => GetRewardedAd(adSlot)?.Available == true;

    public string? GetRewardedAdImageURL(string? adSlot) => GetRewardedAd(adSlot)?.OfferImageUrl;

    public BrandedHudIcon? GetRewardedAdBrandedHudIcon(string? adSlot) => GetRewardedAd(adSlot)?.BrandedHudIcon;

    /// <summary>
    /// Like the other offer reports below, this is dropped without a log message here if the slot
    /// has no ad yet.
    /// </summary>
    public void DidPromptRewardedAd(string? adSlot, string? surfaceName) => GetRewardedAd(adSlot)?.DidPrompt(surfaceName);

    public void DidPromptAcceptRewardedAd(string? adSlot, string? surfaceName) => GetRewardedAd(adSlot)?.DidPromptAccept(surfaceName);

    public void DidSurfaceRewardedAd(string? adSlot, string? surfaceName) => GetRewardedAd(adSlot)?.DidSurface(surfaceName);

    public void DidSurfaceClickRewardedAd(string? adSlot, string? surfaceName) => GetRewardedAd(adSlot)?.DidSurfaceClick(surfaceName);

    public void DidNotOfferAdRewardedAd(string? adSlot) => GetRewardedAd(adSlot)?.DidNotOfferAd();

    public void DestroyRewardedAd(string? adSlot)
    {
        if (IsRewardedAdExists(adSlot))
        {
            RewardedAds!.Destroy(adSlot!);
        }
    }

    private void ConstructRewardedAd()
    {
        // If this method is called again, the subscription is replaced instead of duplicated.
        Credit.CreditAvailable -= CreditAvailable;
        Credit.CreditAvailable += CreditAvailable;
        RewardedAds = new AdRegistry<RewardedAd>(slot =>
        {
            var ad = new NativeRewardedAd(slot);
            // Binds to the AdEvent object, not to its current listeners, so listeners added after
            // the ad was created are still called.
            ad.AdLoaded += OnRewardedAdLoaded.Invoke;
            ad.AdDisplayed += OnRewardedAdDisplayed.Invoke;
            // Needs a lambda instead of a direct subscription in order to log the surface before
            // the event is forwarded.
            ad.AdFailedToDisplay += (sender, args) =>
            {
                AdLogger.Trace(RewardedTag, "RewardedAdAdFailedToDisplay", args.SurfaceName);
                OnRewardedAdFailedToDisplay.Invoke(sender, args);
            };
            ad.AdFailedToLoad += OnRewardedAdFailedToLoad.Invoke;
            ad.AdDismissedWithResult += OnRewardedAdDismissedWithResult.Invoke;
            ad.AdFailedMemoryThreshold += OnRewardedAdFailedMemoryThreshold.Invoke;
            ad.AdClicked += OnRewardedAdClicked.Invoke;
            return ad;
        });
    }
}
