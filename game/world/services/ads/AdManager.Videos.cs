using Nexo;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <content>Shows videos that the player watches for a reward.</content>
public partial class AdManager
{
    /// <summary>
    /// Gives the player the reward for the current video. Null if no video is being shown. Set to null before the call, so that no reward
    /// is given twice.
    /// </summary>
    private Action? _giveReward;
    private float? _videoShownAt;

    /// <summary>Returns whether a video is ready to be shown.</summary>
    public bool CanShowRewardedVideo() => Ads is { IsInitialized: true, RewardedAd: { } videos } && videos.IsAvailable();

    public void PrepareRewardedVideo() => RunWhenStarted(ads =>
    {
        // The service has never reported the end of the last video.
        if (HasTimedOut(_videoShownAt))
        {
            CancelReward();
            ads.RewardedAd!.Destroy();
        }

        LoadIfNeeded(ads.RewardedAd!);
    });

    /// <summary>Shows a video advertisement that the player watches for a reward.</summary>
    /// <param name="callback">Gives the reward. Called only if the player has watched the video to the end.</param>
    /// <param name="rewardedSurface">The place in the game where the player started the video, for analytics.</param>
    public void ShowRewardedVideo(Action callback, RewardedSurfaces? rewardedSurface = null) => RunWhenStarted(ads =>
    {
        var displayGuard = ads.RewardedAd!.CreateGuardFailedToDisplayZone((_, dismissed, failed) =>
        {
            if (failed != null)
            {
                CancelReward();
            }

            if (dismissed != null)
            {
                GiveReward(dismissed.DidReceiveCredit);
            }

            LoadIfNeeded(ads.RewardedAd);
        });
        if (displayGuard.IsAvailable())
        {
            SessionUtils.SetEndGameType("rewarded");
            _giveReward = callback;
            _videoShownAt = Time.RealTime;
        }

        displayGuard.ShowIfAvailableOrPrecache(rewardedSurface?.ToString());
    });

    /// <summary>Reports to the advertising service that the player has seen or used a button that offers a video.</summary>
    public void NotifyRewardedAd(RewardedAdNotificationType notificationType, RewardedSurfaces? rewardedSurface = null) =>
        RunWhenStarted(ads => ads.RewardedAd!.Notify(notificationType, rewardedSurface?.ToString()));

    private static void LoadIfNeeded(IAdTypeApiCacheable ads)
    {
        if (!ads.IsAvailable())
        {
            ads.Precache();
        }
    }

    /// <summary>
    /// Gives the player the reward if they have earned it. Then saves the game immediately, so that the reward cannot be lost.
    /// </summary>
    private void GiveReward(bool isEarned)
    {
        var reward = _giveReward;
        _giveReward = null;
        _videoShownAt = null;
        if (isEarned && reward != null)
        {
            reward();
            SavedGame.Save();
        }
    }

    private void CancelReward()
    {
        _giveReward = null;
        _videoShownAt = null;
        SessionUtils.SetEndGameType("endg");
    }

    private void HandleVideoWithoutMemory(object? sender, RewardedAdFailedMemoryThresholdEventArgs args) => CancelReward();
}
