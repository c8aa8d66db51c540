using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Videos that the player watches for a reward.</summary>
public partial class AdManager
{
    /// <summary>What the video pays that was shown last. Each pays once, whoever hears of its end.</summary>
    private Action? _reward;
    private float? _videoShownAt;

    /// <summary>Whether a video can be offered now.</summary>
    public bool CanShowRewardedVideo() => Ads is { IsInitialized: true, RewardedAd: { } videos } && videos.IsAvailable();

    public void PrepareRewardedVideo() => WhenStarted(ads =>
    {
        if (IsSwallowed(_videoShownAt))
        {
            Forget();
            ads.RewardedAd!.Destroy();
        }

        Prepare(ads.RewardedAd!);
    });

    /// <param name="callback">Gives the reward; only run when it was earned.</param>
    public void ShowRewardedVideo(Action callback, RewardedSurfaces? rewardedSurface = null) => WhenStarted(ads =>
    {
        var guard = ads.RewardedAd!.CreateGuardFailedToDisplayZone((_, dismissed, failed) =>
        {
            if (failed != null)
            {
                Forget();
            }

            if (dismissed != null)
            {
                Pay(dismissed.DidReceiveCredit);
            }

            Prepare(ads.RewardedAd);
        });
        if (guard.IsAvailable())
        {
            SessionUtils.SetEndGameType("rewarded");
            (_reward, _videoShownAt) = (callback, Time.RealTime);
        }

        guard.ShowIfAvailableOrPrecache(rewardedSurface?.ToString());
    });

    /// <summary>Reports how far the player was led toward a video.</summary>
    public void NotifyRewardedAd(RewardedAdNotificationType notificationType, RewardedSurfaces? rewardedSurface = null) =>
        WhenStarted(ads => ads.RewardedAd!.Notify(notificationType, rewardedSurface?.ToString()));

    private static void Prepare(IAdTypeApiCacheable ads)
    {
        if (!ads.IsAvailable())
        {
            ads.Precache();
        }
    }

    /// <summary>The reward is on the disk before anything can happen to it.</summary>
    private void Pay(bool isEarned)
    {
        var reward = _reward;
        (_reward, _videoShownAt) = (null, null);
        if (isEarned && reward != null)
        {
            reward();
            SavedGame.Save();
        }
    }

    private void Forget()
    {
        (_reward, _videoShownAt) = (null, null);
        SessionUtils.SetEndGameType("endg");
    }

    private void HandleVideoWithoutMemory(object? sender, RewardedAdFailedMemoryThresholdEventArgs args) => Forget();
}
