using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>
/// Decides when to show advertisements: a banner, videos for a reward, and full-screen advertisements when the player completes an order or
/// opens the shop.
/// </summary>
/// <remarks>
/// Players who have bought the removal of advertisements see only the videos. The game also works without the advertising service.
/// </remarks>
public partial class AdManager : AbstractService, IService
{
    /// <summary>How long to wait for an advertising network to show an advertisement or to report a failure, in seconds.</summary>
    private const float ResponseTimeout = 30;

    /// <summary>Calls to the advertising service that are delayed until it has started, or null if there are none.</summary>
    private Action? _pendingCalls;
    private bool _hasStarted;

    /// <summary>Raised when a video advertisement has been loaded and can be shown.</summary>
    public event Action? OnVideoLoaded;

    /// <summary>The advertising service, or null if it has not been started or is not available.</summary>
    private static IAdvertisingService? Ads
    {
        get
        {
            if (!ServiceLocator.Instance.HasService<IAdvertisingService>())
            {
                return null;
            }

            // A service that could not be initialised has no advertisements.
            var service = GameServices.GetAdService();
            return service is { RewardedAd: not null } ? service : null;
        }
    }

    private static bool HasRemoveAds => PlayerUtils.game.player.hasRemoveAds;

    /// <summary>Initialises the counters for full-screen advertisements. Called when the game starts.</summary>
    public void Initialize()
    {
        previousIntersitialShowTime = Clock.Now - TimeSpan.FromSeconds(GetAdRule().timeLimit);
        SetInitialOrderInterstitialCounter();
    }

    /// <summary>Starts the advertising service. Called after the farm is shown, so that the player does not wait for it.</summary>
    public void StartAdvertising()
    {
        GameServices.StartAdvertising();
        if (Ads is { } ads)
        {
            ads.RewardedAd!.OnLoaded += HandleOnVideoLoaded;
            ads.RewardedAd.OnFailedMemoryThreshold += HandleVideoWithoutMemory;
            ads.InterstitialAd!.OnDismissed += HandleInterstitialClosed;
            ads.InterstitialAd.OnFailedToDisplay += HandleInterstitialNotShown;
            ads.InterstitialAd.OnFailedMemoryThreshold += HandleInterstitialNotShown;
            ads.BannerAd!.OnDisplayed += HandleBannerShown;
            ads.BannerAd.OnFailedToDisplay += HandleBannerMissing;
            ads.BannerAd.OnFailedMemoryThreshold += HandleBannerMissing;
        }

        _hasStarted = true;
        _pendingCalls?.Invoke();
        _pendingCalls = null;
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
        if (Ads is { RewardedAd: { } videos, InterstitialAd: { } interstitials, BannerAd: { } banners })
        {
            videos.OnLoaded -= HandleOnVideoLoaded;
            videos.OnFailedMemoryThreshold -= HandleVideoWithoutMemory;
            interstitials.OnDismissed -= HandleInterstitialClosed;
            interstitials.OnFailedToDisplay -= HandleInterstitialNotShown;
            interstitials.OnFailedMemoryThreshold -= HandleInterstitialNotShown;
            banners.OnDisplayed -= HandleBannerShown;
            banners.OnFailedToDisplay -= HandleBannerMissing;
            banners.OnFailedMemoryThreshold -= HandleBannerMissing;
        }

        GameServices.GetStoreManager().OnStoreUpdate -= Handle_OnStoreUpdate;
    }

    /// <summary>Calls the action as soon as the advertising service has started. Never calls it if the service is not available.</summary>
    private void RunWhenStarted(Action<IAdvertisingService> action)
    {
        var ads = Ads;
        if (ads != null)
        {
            ads.CreateGuardInitializationZone(hasStarted =>
            {
                if (hasStarted)
                {
                    action(ads);
                }
            });
        }
        else if (!_hasStarted)
        {
            _pendingCalls += () => RunWhenStarted(action);
        }
    }

    /// <summary>
    /// Returns whether an advertising network has not reported the end of an advertisement in time. Without this check, no more
    /// advertisements would be shown until the next start.
    /// </summary>
    private static bool HasTimedOut(float? shownAt) => Time.RealTime - shownAt > ResponseTimeout;

    private void HandleOnVideoLoaded(object? sender, RewardedAdEventArgs args) => OnVideoLoaded?.Invoke();
}
