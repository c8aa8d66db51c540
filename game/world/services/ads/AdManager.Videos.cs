using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Videos that the player watches for a reward.</summary>
public partial class AdManager
{
    private const float Gratitude = 900;
    private const float SecondsToNext = 10;

    /// <summary>What the video pays that was shown last. Each pays once, whoever hears of its end.</summary>
    private Action? _reward;
    private float? _videoShownAt;
    private float _paidAt = float.NegativeInfinity;
    private float _endedAt = float.NegativeInfinity;

    /// <summary>Right after one video the next is on its way: what offers it need not vanish for that moment.</summary>
    public bool IsNextVideoNear => _videoShownAt != null || Time.RealTime - _endedAt < SecondsToNext;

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

    /// <summary>Who has watched a video of his own will is left in peace for a while.</summary>
    private bool HasJustWatched => Time.RealTime - _paidAt < Gratitude;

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
        (_reward, _videoShownAt, _endedAt) = (null, null, Time.RealTime);
        if (isEarned && reward != null)
        {
            _paidAt = Time.RealTime;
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
