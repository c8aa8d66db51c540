using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>
/// The rules by which advertisements are shown: full-screen ones after some orders and visits to the shop, videos when the player
/// wants their reward, and a banner. Who has bought their removal sees only the videos. Where there are no advertisements, the farm is
/// played without.
/// </summary>
public partial class AdManager : AbstractService, IService
{
    /// <summary>Seconds of play after which an advertisement that was to cover the farm does not come any more.</summary>
    private const float LongestSilence = 30;

    /// <summary>What was asked for before the farm was played.</summary>
    private Action? _waiting;
    private bool _hasBegun;

    /// <summary>Raised when there is a video to offer.</summary>
    public event Action? OnVideoLoaded;

    /// <summary>None until the farm is played, and in a run without advertisements.</summary>
    private static IAdvertisingService? Ads =>
        ServiceLocator.Instance.HasService<IAdvertisingService>() && GameServices.GetAdService() is { RewardedAd: not null } ads ? ads : null;

    private static bool HasRemoveAds => PlayerUtils.game.player.hasRemoveAds;

    /// <summary>Begins to count; called when the game starts.</summary>
    public void Initialize()
    {
        previousIntersitialShowTime = Clock.Now - TimeSpan.FromSeconds(GetAdRule().timeLimit);
        SetInitialOrderInterstitialCounter();
    }

    /// <summary>Lets advertisements begin; called when the farm is played, which must not wait for them.</summary>
    public void Begin()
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

        _hasBegun = true;
        _waiting?.Invoke();
        _waiting = null;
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

    /// <summary>Runs an action once the advertising service has started; never when it could not.</summary>
    private void WhenStarted(Action<IAdvertisingService> action)
    {
        if (Ads is { } ads)
        {
            ads.CreateGuardInitializationZone(hasStarted =>
            {
                if (hasStarted)
                {
                    action(ads);
                }
            });
        }
        else if (!_hasBegun)
        {
            _waiting += () => WhenStarted(action);
        }
    }

    /// <summary>Whether a network has neither shown its advertisement nor said why. Without this there would be none for the rest of the run.</summary>
    private static bool IsSwallowed(float? shownAt) => Time.RealTime - shownAt > LongestSilence;

    private void HandleOnVideoLoaded(object? sender, RewardedAdEventArgs args) => OnVideoLoaded?.Invoke();
}
