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

    /// <summary>Makes each slot active in turn and calls the delegate, then restores the slot that was active before.</summary>
    /// <param name="filterAdSlotNames">The slots to skip.</param>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, IReadOnlyCollection<string>? filterAdSlotNames = null, bool reverseOrder = false);

    /// <summary>Makes each slot but one active in turn and calls the delegate, then restores the slot that was active before.</summary>
    /// <param name="filterAdSlotName">The slot to skip.</param>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, string filterAdSlotName, bool reverseOrder = false);
}

public interface IAdTypeApi : IAdSlotManageable
{
    AdType Type { get; }

    void Show();

    void Destroy();

    bool Exists();

    /// <summary>Returns this API as another interface, or null if it does not implement that interface.</summary>
    TE? Cast<TE>()
        where TE : class;
}

/// <summary>Ads that must be loaded before they are shown.</summary>
public interface IAdTypeApiCacheable
{
    void Precache();

    bool IsAvailable();

    /// <summary>Shows an ad if one is loaded, otherwise starts loading one. Returns whether an ad was shown.</summary>
    bool ShowIfAvailableOrPrecache();
}

public interface IAdTypeApiEvent<TR, TFDE>
{
    event EventHandler<TR>? OnDisplayed;

    event EventHandler<TR>? OnClicked;

    event EventHandler<TFDE>? OnFailedToDisplay;
}

public interface IAdTypeApiCacheableEvent<TR, TFL>
{
    event EventHandler<TR>? OnLoaded;

    event EventHandler<TFL>? OnFailedToLoad;
}

public interface IAdTypeApiDismissibleEvent<TR>
{
    event EventHandler<TR>? OnDismissed;
}

public interface IAdTypeApiSkippableEvent<TR>
{
    event EventHandler<TR>? OnSkipped;
}

public interface IAdTypeApiFailedMemoryThreshold<TFMTE>
{
    event EventHandler<TFMTE>? OnFailedMemoryThreshold;
}

/// <summary>Ads that come with an image for offering them to the player.</summary>
public interface IAdTypeApiOfferImage
{
    string? GetOfferImageUrl();

    void GetOfferImageTexture2D(Action<Texture>? onSuccess, Action<string>? onFail);

    void GetOfferImageSprite(Action<Sprite>? onSuccess, Action<string>? onFail);
}

public interface IAdTypeApiBannerAd : IAdTypeApi,
    IAdTypeApiEvent<BannerAdEventArgs, BannerAdFailedToDisplayEventArgs>, IAdTypeApiFailedMemoryThreshold<BannerAdFailedMemoryThresholdEventArgs>
{
    /// <summary>The height of a banner, in pixels.</summary>
    int Height { get; }

    /// <summary>Sets the position of all banners created from now on.</summary>
    void SetPosition(BannerPosition position);

    void Hide();
}

public interface IAdTypeApiInterstitialAd : IAdTypeApi, IAdTypeApiCacheable, IAdTypeApiOfferImage,
    IAdTypeApiEvent<InterstitialAdEventArgs, InterstitialAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<InterstitialAdEventArgs, InterstitialAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<InterstitialAdEventArgs>, IAdTypeApiSkippableEvent<InterstitialAdEventArgs>,
    IAdTypeApiFailedMemoryThreshold<InterstitialAdFailedMemoryThresholdEventArgs>
{
    void Show(string? surfaceName);

    bool ShowIfAvailableOrPrecache(string? surfaceName);

    /// <summary>Creates a guard that shows an ad and runs the callback once, when the ad has ended or could not be shown.</summary>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, InterstitialAdEventArgs?, InterstitialAdFailedToDisplayEventArgs?> onFinalize);
}

public interface IAdTypeApiPrestitialAd : IAdTypeApi, IAdTypeApiCacheable,
    IAdTypeApiEvent<PrestitialAdEventArgs, PrestitialAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<PrestitialAdEventArgs, PrestitialAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<PrestitialAdEventArgs>, IAdTypeApiSkippableEvent<PrestitialAdEventArgs>
{
    /// <inheritdoc cref="IAdTypeApiInterstitialAd.CreateGuardFailedToDisplayZone"/>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, PrestitialAdEventArgs?, PrestitialAdFailedToDisplayEventArgs?> onFinalize);
}

public interface IAdTypeApiRewardedAd : IAdTypeApi, IAdTypeApiCacheable, IAdTypeApiOfferImage,
    IAdTypeApiEvent<RewardedAdEventArgs, RewardedAdFailedToDisplayEventArgs>,
    IAdTypeApiCacheableEvent<RewardedAdEventArgs, RewardedAdFailedToLoadEventArgs>,
    IAdTypeApiDismissibleEvent<RewardedAdEventArgs>, IAdTypeApiFailedMemoryThreshold<RewardedAdFailedMemoryThresholdEventArgs>
{
    event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess;

    event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure;

    /// <summary>Reports the steps in which the player was offered an ad.</summary>
    void Notify(RewardedAdNotificationType flags, string? surfaceName);

    void Show(string? surfaceName);

    bool ShowIfAvailableOrPrecache(string? surfaceName);

    /// <inheritdoc cref="IAdTypeApiInterstitialAd.CreateGuardFailedToDisplayZone"/>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize);
}
