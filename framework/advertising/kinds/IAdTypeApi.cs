using Nexo;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Called for each slot while that slot is active. Returns true to stop the loop.</summary>
public delegate bool ForEachAdSlotDelegate(string adSlot);

/// <summary>Selects the slot in which ads of one kind are shown.</summary>
public interface IAdSlotManageable
{
    /// <summary>Picks another slot and makes it active. Returns false if there is no slot to pick.</summary>
    /// <param name="behavior">How to pick the slot, or null to use the behaviour from the settings.</param>
    bool NextAdSlot(AdSlotPickBehavior? behavior = null, string? groupName = null);

    bool SetActiveAdSlot(string? adSlot);

    /// <summary>Makes each slot active in turn and calls the delegate, then restores the previously active slot.</summary>
    /// <param name="filterAdSlotNames">The slots to skip.</param>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, IReadOnlyCollection<string>? filterAdSlotNames = null, bool reverseOrder = false);

    /// <summary>Makes each slot except one active in turn and calls the delegate, then restores the previously active slot.</summary>
    /// <param name="filterAdSlotName">The slot to skip.</param>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, string filterAdSlotName, bool reverseOrder = false);
}

/// <summary>The operations shared by banners and full-screen ads.</summary>
public interface IAdTypeApi : IAdSlotManageable
{
    AdType Type { get; }

    void Show();

    void Destroy();

    bool Exists();

    /// <summary>Returns this API as another interface, or null if it does not implement that interface.</summary>
    TInterface? Cast<TInterface>()
        where TInterface : class;
}

/// <summary>Ads that must be loaded before they are shown.</summary>
public interface IAdTypeApiCacheable
{
    void Precache();

    bool IsAvailable();

    /// <summary>Shows an ad if one is loaded, otherwise starts loading one. Returns whether an ad was shown.</summary>
    bool ShowIfAvailableOrPrecache();
}

/// <summary>The events of all ads that the ad engine displays.</summary>
public interface IAdTypeApiEvent<TEventArgs, TFailedToDisplayArgs>
{
    event EventHandler<TEventArgs>? OnDisplayed;

    event EventHandler<TEventArgs>? OnClicked;

    event EventHandler<TFailedToDisplayArgs>? OnFailedToDisplay;
}

/// <summary>The events raised when an ad has been loaded or could not be loaded.</summary>
public interface IAdTypeApiCacheableEvent<TEventArgs, TFailedToLoadArgs>
{
    event EventHandler<TEventArgs>? OnLoaded;

    event EventHandler<TFailedToLoadArgs>? OnFailedToLoad;
}

/// <summary>The event raised when the player closes an ad.</summary>
public interface IAdTypeApiDismissibleEvent<TEventArgs>
{
    event EventHandler<TEventArgs>? OnDismissed;
}

/// <summary>The event raised when the player skips the rest of an ad.</summary>
public interface IAdTypeApiSkippableEvent<TEventArgs>
{
    event EventHandler<TEventArgs>? OnSkipped;
}

/// <summary>The event raised when an ad fails because memory is low.</summary>
public interface IAdTypeApiFailedMemoryThreshold<TEventArgs>
{
    event EventHandler<TEventArgs>? OnFailedMemoryThreshold;
}

/// <summary>Provides the offer image of an ad, which the game shows to invite the player to watch the ad.</summary>
public interface IAdTypeApiOfferImage
{
    string? GetOfferImageUrl();

    void GetOfferImageTexture2D(Action<Texture>? onSuccess, Action<string>? onFail);

    void GetOfferImageSprite(Action<Sprite>? onSuccess, Action<string>? onFail);
}

/// <summary>Shows banners, which cover part of the game.</summary>
public interface IAdTypeApiBannerAd : IAdTypeApi,
    IAdTypeApiEvent<BannerAdEventArgs, BannerAdFailedToDisplayEventArgs>, IAdTypeApiFailedMemoryThreshold<BannerAdFailedMemoryThresholdEventArgs>
{
    /// <summary>The height of a banner, in pixels.</summary>
    int Height { get; }

    /// <summary>Sets the position of all banners that are created later.</summary>
    void SetPosition(BannerPosition position);

    void Hide();
}

/// <summary>Loads and shows interstitial ads, which fill the screen at breaks in the game.</summary>
public interface IAdTypeApiInterstitialAd : IAdTypeApi, IAdTypeApiCacheable, IAdTypeApiOfferImage,
    IAdTypeApiEvent<InterstitialAdEventArgs, InterstitialAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<InterstitialAdEventArgs, InterstitialAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<InterstitialAdEventArgs>, IAdTypeApiSkippableEvent<InterstitialAdEventArgs>,
    IAdTypeApiFailedMemoryThreshold<InterstitialAdFailedMemoryThresholdEventArgs>
{
    void Show(string? surfaceName);

    bool ShowIfAvailableOrPrecache(string? surfaceName);

    /// <summary>Creates an object that shows an ad and runs the callback once, when the ad has ended or could not be shown.</summary>
    /// <remarks>If the ad fails because memory is low, the callback is not run until the next ad of this kind ends.</remarks>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, InterstitialAdEventArgs?, InterstitialAdFailedToDisplayEventArgs?> onFinalize);
}

/// <summary>Loads and shows prestitial ads, which fill the screen before the game starts.</summary>
public interface IAdTypeApiPrestitialAd : IAdTypeApi, IAdTypeApiCacheable,
    IAdTypeApiEvent<PrestitialAdEventArgs, PrestitialAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<PrestitialAdEventArgs, PrestitialAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<PrestitialAdEventArgs>, IAdTypeApiSkippableEvent<PrestitialAdEventArgs>
{
    /// <inheritdoc cref="IAdTypeApiInterstitialAd.CreateGuardFailedToDisplayZone"/>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, PrestitialAdEventArgs?, PrestitialAdFailedToDisplayEventArgs?> onFinalize);
}

/// <summary>Loads and shows rewarded ads, which reward the player for watching.</summary>
public interface IAdTypeApiRewardedAd : IAdTypeApi, IAdTypeApiCacheable, IAdTypeApiOfferImage,
    IAdTypeApiEvent<RewardedAdEventArgs, RewardedAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<RewardedAdEventArgs, RewardedAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<RewardedAdEventArgs>, IAdTypeApiFailedMemoryThreshold<RewardedAdFailedMemoryThresholdEventArgs>
{
    event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess;

    event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure;

    /// <summary>Reports which stages of a rewarded ad offer have been reached.</summary>
    void Notify(RewardedAdNotificationType flags, string? surfaceName);

    void Show(string? surfaceName);

    bool ShowIfAvailableOrPrecache(string? surfaceName);

    /// <inheritdoc cref="IAdTypeApiInterstitialAd.CreateGuardFailedToDisplayZone"/>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize);
}
