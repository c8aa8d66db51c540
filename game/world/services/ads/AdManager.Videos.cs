using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <content>Shows videos that the player watches for a reward.</content>
public partial class AdManager
{
    /// <summary>
    /// Gives the reward for the current video, or null if there is none. Reset before it is called, so that no reward is given twice.
    /// </summary>
    private Action? _reward;
    private float? _videoShownAt;

    /// <summary>Returns whether a video is available.</summary>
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

    /// <summary>Shows a video.</summary>
    /// <param name="callback">Gives the reward. Called only if the player has watched the video to the end.</param>
    /// <param name="rewardedSurface">The place in the game where the player started the video, for analytics.</param>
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
            _reward = callback;
            _videoShownAt = Time.RealTime;
        }

        guard.ShowIfAvailableOrPrecache(rewardedSurface?.ToString());
    });

    /// <summary>Reports whether the player has seen or used a button that offers a video.</summary>
    public void NotifyRewardedAd(RewardedAdNotificationType notificationType, RewardedSurfaces? rewardedSurface = null) =>
        WhenStarted(ads => ads.RewardedAd!.Notify(notificationType, rewardedSurface?.ToString()));

    private static void Prepare(IAdTypeApiCacheable ads)
    {
        if (!ads.IsAvailable())
        {
            ads.Precache();
        }
    }

    /// <summary>Gives the reward, and saves the game immediately, so that the reward cannot be lost.</summary>
    private void Pay(bool isEarned)
    {
        var reward = _reward;
        _reward = null;
        _videoShownAt = null;
        if (isEarned && reward != null)
        {
            reward();
            SavedGame.Save();
        }
    }

    private void Forget()
    {
        _reward = null;
        _videoShownAt = null;
        SessionUtils.SetEndGameType("endg");
    }

    private void HandleVideoWithoutMemory(object? sender, RewardedAdFailedMemoryThresholdEventArgs args) => Forget();
}
