using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>
/// The rules by which advertisements are shown: full-screen ones after some orders and visits to the shop, videos when the player
/// wants their reward, and a banner. Who has bought their removal sees only the videos.
/// </summary>
public partial class AdManager : AbstractService, IService
{
    private static IAdvertisingService Ads => GameServices.GetAdService();

    private static bool HasRemoveAds => PlayerUtils.game.player.hasRemoveAds;

    /// <summary>Begins to count; called when the game starts.</summary>
    public void Initialize()
    {
        Ads.RewardedAd.OnLoaded += HandleOnVideoLoaded;
        previousIntersitialShowTime = Clock.Now - TimeSpan.FromSeconds(GetAdRule().timeLimit);
        SetInitialOrderInterstitialCounter();
    }

    /// <summary>Whether a video can be offered now.</summary>
    public bool CanShowRewardedVideo() => Ads.IsInitialized && Ads.RewardedAd.IsAvailable();

    public void PrepareRewardedVideo() => WhenStarted(static () =>
    {
        if (!Ads.RewardedAd.IsAvailable())
        {
            Ads.RewardedAd.Precache();
        }
    });

    /// <param name="callback">Gives the reward; only run when it was earned.</param>
    public void ShowRewardedVideo(Action callback, RewardedSurfaces? rewardedSurface = null) => WhenStarted(() =>
    {
        var guard = Ads.RewardedAd.CreateGuardFailedToDisplayZone((wasShown, dismissed, _) =>
        {
            if (!wasShown)
            {
                SessionUtils.SetEndGameType("endg");
            }

            if (dismissed is { DidReceiveCredit: true })
            {
                callback();
            }

            if (!Ads.RewardedAd.IsAvailable())
            {
                Ads.RewardedAd.Precache();
            }
        });
        if (guard.IsAvailable())
        {
            SessionUtils.SetEndGameType("rewarded");
        }

        guard.ShowIfAvailableOrPrecache(rewardedSurface?.ToString());
    });

    /// <summary>Reports how far the player was led toward a video.</summary>
    public void NotifyRewardedAd(RewardedAdNotificationType notificationType, RewardedSurfaces? rewardedSurface = null) =>
        WhenStarted(() => Ads.RewardedAd.Notify(notificationType, rewardedSurface?.ToString()));

    public void ShowBanner()
    {
        EngineConsole.Log("[Banner] Attempt to show.");
        if (HasRemoveAds)
        {
            return;
        }

        SetBannerPosition(BannerPosition.TopCenter);
        WhenStarted(static () => Ads.BannerAd.Show());
        var store = GameServices.GetStoreManager();
        store.OnStoreUpdate -= Handle_OnStoreUpdate;
        store.OnStoreUpdate += Handle_OnStoreUpdate;
    }

    public void HideBanner() => WhenStarted(static () => Ads.BannerAd.Hide());

    public void SetBannerPosition(BannerPosition position) => WhenStarted(() => Ads.BannerAd.SetPosition(position));

    public void Handle_OnStoreUpdate(object? sender, EventArgs args)
    {
        if (HasRemoveAds)
        {
            HideBanner();
        }
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
        Ads.RewardedAd.OnLoaded -= HandleOnVideoLoaded;
        GameServices.GetStoreManager().OnStoreUpdate -= Handle_OnStoreUpdate;
    }

    /// <summary>Runs an action once the advertising service has started; never when it could not.</summary>
    private static void WhenStarted(Action action) => Ads.CreateGuardInitializationZone(hasStarted =>
    {
        if (hasStarted)
        {
            action();
        }
    });

    private void HandleOnVideoLoaded(object? sender, RewardedAdEventArgs args)
    {
    }
}
