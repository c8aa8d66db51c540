/*
 * Separates the advertising service from the ad engine behind it. Each kind of advertisement has
 * an interface with its events, the calls that connect and disconnect them, and the calls on one
 * slot, and IAdvertisingInternal joins these with startup, consent and the Disable and Enable
 * switches. Slots are named by the adSlot string, and the outcome of loading or showing comes back
 * through events, not return values. InternalFactory decides which engine is built.
 */
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Marks the interfaces that an ad engine implements.</summary>
public interface IAdvertisingInternalBase;

public interface IAdvertisingInternalBannerAd : IAdvertisingInternalBase
{
    /// <summary>
    /// In QADEInternal the handlers raise this with the advertising service as sender, not the
    /// engine, so subscribers should not cast the sender to an engine type.
    /// </summary>
    event EventHandler<BannerAdEventArgs>? OnBannerAdDisplayed;

    event EventHandler<BannerAdEventArgs>? OnBannerAdClicked;

    event EventHandler<BannerAdFailedToDisplayEventArgs>? OnBannerAdFailedToDisplay;

    event EventHandler<BannerAdFailedMemoryThresholdEventArgs>? OnBannerAdFailedMemoryThreshold;

    /// <summary>
    /// Attaches the handlers that raise the four events above. QADEInternal attaches nothing while
    /// it has no active ad engine and does not catch up by itself, so the call has to come when the
    /// engine exists.
    /// </summary>
    void SubscribeBannerAdEvents();

    void UnsubscribeBannerAdEvents();

    /// <summary>Sets the position of all banners that are created later.</summary>
    /// <remarks>
    /// The publisher's ad engine ignores <paramref name="adSlot"/> and <paramref name="useSafeAreaOnly"/>. It always keeps banners away from
    /// areas such as notches.
    /// </remarks>
    void SetPosition(string adSlot, BannerPosition position, bool useSafeAreaOnly);

    /// <summary>
    /// Creates the banner first if the slot has none, so banners need no precache call, unlike the
    /// other kinds.
    /// </summary>
    void ShowBannerAd(string adSlot);

    void HideBannerAd(string adSlot);

    /// <summary>
    /// Also the way to let a new position take effect, because the position is read only when
    /// ShowBannerAd has to create a banner.
    /// </summary>
    void DestroyBannerAd(string adSlot);

    bool BannerAdExists(string adSlot);
}

/// <summary>
/// Interstitials are loaded by one call and shown by another. Whether a slot has an advertisement
/// and whether that advertisement is ready to show are therefore two questions, answered by
/// InterstitialAdExists and IsInterstitialAdAvailable.
/// </summary>
public interface IAdvertisingInternalInterstitialAd : IAdvertisingInternalBase
{
    event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdLoaded;

    event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdDismissed;

    event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdDisplayed;

    event EventHandler<InterstitialAdFailedToDisplayEventArgs>? OnInterstitialAdFailedToDisplay;

    event EventHandler<InterstitialAdFailedToLoadEventArgs>? OnInterstitialAdFailedToLoad;

    event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdSkipped;

    event EventHandler<InterstitialAdEventArgs>? OnInterstitialAdClicked;

    event EventHandler<InterstitialAdFailedMemoryThresholdEventArgs>? OnInterstitialAdFailedMemoryThreshold;

    void SubscribeInterstitialAdEvents();

    void UnsubscribeInterstitialAdEvents();

    void PrecacheInterstitialAd(string adSlot);

    void ShowInterstitialAd(string adSlot, string? surfaceName);

    void DestroyInterstitialAd(string adSlot);

    bool InterstitialAdExists(string adSlot);

    bool IsInterstitialAdAvailable(string adSlot);

    /// <summary>
    /// Can return null, so callers need a way to go on without an image.
    /// </summary>
    string? GetInterstitialAdOfferImageUrl(string adSlot);
}

/// <summary>
/// Has the same load and show steps as an interstitial, but ShowPrestitialAd takes no surface name,
/// and there is neither a memory threshold event nor an offer image.
/// </summary>
public interface IAdvertisingInternalPrestitialAd : IAdvertisingInternalBase
{
    event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdLoaded;

    event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDismissed;

    event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdDisplayed;

    event EventHandler<PrestitialAdFailedToDisplayEventArgs>? OnPrestitialAdFailedToDisplay;

    event EventHandler<PrestitialAdFailedToLoadEventArgs>? OnPrestitialAdFailedToLoad;

    event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdSkipped;

    event EventHandler<PrestitialAdEventArgs>? OnPrestitialAdClicked;

    void SubscribePrestitialAdEvents();

    void UnsubscribePrestitialAdEvents();

    void PrecachePrestitialAd(string adSlot);

    void ShowPrestitialAd(string adSlot);

    void DestroyPrestitialAd(string adSlot);

    bool PrestitialAdExists(string adSlot);

    bool IsPrestitialAdAvailable(string adSlot);
}

/// <summary>
/// Rewarded videos report the reward in two places: the arguments of OnRewardedAdDismissed carry
/// DidReceiveCredit, and the two credit validation events report separately. A video can be
/// dismissed without credit, so a dismissal alone is no reason to pay out.
/// </summary>
public interface IAdvertisingInternalRewardedAd : IAdvertisingInternalBase
{
    event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess;

    event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure;

    event EventHandler<RewardedAdEventArgs>? OnRewardedAdLoaded;

    event EventHandler<RewardedAdEventArgs>? OnRewardedAdDismissed;

    event EventHandler<RewardedAdEventArgs>? OnRewardedAdDisplayed;

    event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnRewardedAdFailedToDisplay;

    event EventHandler<RewardedAdFailedToLoadEventArgs>? OnRewardedAdFailedToLoad;

    event EventHandler<RewardedAdEventArgs>? OnRewardedAdClicked;

    event EventHandler<RewardedAdFailedMemoryThresholdEventArgs>? OnRewardedAdFailedMemoryThreshold;

    void SubscribeRewardedAdEvents();

    void UnsubscribeRewardedAdEvents();

    void PrecacheRewardedAd(string adSlot);

    void ShowRewardedAd(string adSlot, string? surfaceName);

    void DestroyRewardedAd(string adSlot);

    bool RewardedAdExists(string adSlot);

    bool IsRewardedAdAvailable(string adSlot);

    string? GetRewardedAdOfferImageUrl(string adSlot);

    void Notify(string adSlot, RewardedAdNotificationType flags, string? surfaceName);
}

/// <summary>
/// Has no call to show anything, because the game draws this content itself. OnCustomContentLoaded
/// hands over the content objects, and the game reports displays and clicks through those.
/// </summary>
public interface IAdvertisingInternalCustomContent : IAdvertisingInternalBase
{
    event EventHandler<CustomContentFailedToLoadEventArgs>? OnCustomContentFailedToLoad;

    event EventHandler<CustomContentLoadEventArgs>? OnCustomContentLoaded;

    event EventHandler<CustomContentFailedHandleClickEventArgs>? OnCustomContentFailedHandleClick;

    event EventHandler<CustomContentHandleClickEventArgs>? OnCustomContentHandleClick;

    void SubscribeCustomContentEvents();

    void UnsubscribeCustomContentEvents();

    void PrecacheCustomContent(string adSlot);

    void DestroyCustomContent(string adSlot);

    bool CustomContentExists(string adSlot);
}

/// <summary>An ad engine, as used by the advertising service.</summary>
public interface IAdvertisingInternal : IDisposable, ITargetingApi,
    IAdvertisingInternalBannerAd, IAdvertisingInternalInterstitialAd, IAdvertisingInternalPrestitialAd, IAdvertisingInternalRewardedAd,
    IAdvertisingInternalCustomContent
{
    /// <summary>Raised once, when the ad engine has started or has failed to start in time.</summary>
    event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    event EventHandler<TrackCallEventArgs>? OnTrackCall;

    event EventHandler<TrackImpressionEventArgs>? OnTrackImpression;

    /// <summary>
    /// Differs from HasReportedInitialization: after a start that failed to finish in time, that
    /// one is true while this one is still false.
    /// </summary>
    bool IsInitialized { get; }

    /// <summary>Whether <see cref="OnSdkInitialized"/> has been raised.</summary>
    bool HasReportedInitialization { get; }

    bool IsDisabled { get; }

    /// <summary>Returns whether the settings contain all app IDs and keys that the ad engine needs.</summary>
    bool Validate();

    /// <summary>Sets the service that provides the player's publisher ID (QID). Must be called before <see cref="Initialize"/>.</summary>
    void SetQidService(IQidService qidService);

    void SetQdkService(IQdkService? qdkService);

    /// <summary>
    /// With null there is no GDPR adapter, and QADEInternal then passes no consent decisions to the
    /// ad networks.
    /// </summary>
    void SetComplianceService(IComplianceService? complianceService);

    /// <summary>Sets the manager of the declared ad slots. Only used by ad engines that select slots themselves.</summary>
    void SetAdSlotManager(IAdSlotManager adSlotManager);

    /// <summary>
    /// Returns no result. The outcome arrives through OnSdkInitialized, so subscribe to it before
    /// this call or check HasReportedInitialization.
    /// </summary>
    void Initialize();

    void Disable();

    void Enable();
}

/// <summary>Creates the ad engine.</summary>
internal static class InternalFactory
{
    /// <summary>
    /// The engine receives the service so that its handlers can name it as the sender of their
    /// events.
    /// </summary>
    public static IAdvertisingInternal Create(AdvertisingService service) => new QADEInternal(service);
}
