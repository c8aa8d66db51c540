using Nexo;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Gets the name of a slot that is in use now; true ends the walk.</summary>
public delegate bool ForEachAdSlotDelegate(string adSlot);

/// <summary>Advertisements of one kind, which are shown in one slot after another.</summary>
public interface IAdSlotManageable
{
    /// <summary>Goes on with another slot.</summary>
    /// <param name="behavior">How it is found; as the settings say without one.</param>
    bool NextAdSlot(AdSlotPickBehavior? behavior = null, string? groupName = null);

    bool SetActiveAdSlot(string? adSlot);

    /// <summary>Does something with each slot in turn, and returns to the one that was in use.</summary>
    /// <param name="filterAdSlotNames">The slots that are left out.</param>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, IReadOnlyCollection<string>? filterAdSlotNames = null, bool reverseOrder = false);

    /// <summary>Does something with each slot but one in turn, and returns to the one that was in use.</summary>
    void ForEachAdSlot(ForEachAdSlotDelegate visit, string filterAdSlotName, bool reverseOrder = false);
}

public interface IAdTypeApi : IAdSlotManageable
{
    AdType Type { get; }

    void Show();

    void Destroy();

    bool Exists();

    /// <summary>These advertisements by another interface, if they have it.</summary>
    TE? Cast<TE>()
        where TE : class;
}

/// <summary>Advertisements that are loaded before they are shown.</summary>
public interface IAdTypeApiCacheable
{
    void Precache();

    bool IsAvailable();

    /// <summary>Whether there was one to show.</summary>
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

/// <summary>Advertisements that bring a picture with which they can be offered.</summary>
public interface IAdTypeApiOfferImage
{
    string? GetOfferImageUrl();

    void GetOfferImageTexture2D(Action<Texture>? onSuccess, Action<string>? onFail);

    void GetOfferImageSprite(Action<Sprite>? onSuccess, Action<string>? onFail);
}

public interface IAdTypeApiBannerAd : IAdTypeApi,
    IAdTypeApiEvent<BannerAdEventArgs, BannerAdFailedToDisplayEventArgs>, IAdTypeApiFailedMemoryThreshold<BannerAdFailedMemoryThresholdEventArgs>
{
    /// <summary>How much of the screen a banner takes, in pixels.</summary>
    int Height { get; }

    /// <summary>Where the next banner appears.</summary>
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

    /// <summary>Shows one whose end is told once.</summary>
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

    /// <summary>Reports how far the player was led toward a video.</summary>
    void Notify(RewardedAdNotificationType flags, string? surfaceName);

    void Show(string? surfaceName);

    bool ShowIfAvailableOrPrecache(string? surfaceName);

    /// <inheritdoc cref="IAdTypeApiInterstitialAd.CreateGuardFailedToDisplayZone"/>
    IGuardFailedToDisplay CreateGuardFailedToDisplayZone(Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize);
}
