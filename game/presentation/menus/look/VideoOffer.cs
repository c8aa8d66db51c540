using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Offers a reward for watching a video while a menu is open. The offer appears as soon as a video is available.</summary>
/// <param name="getSurface">Returns where the offer is made, for reports.</param>
/// <param name="tryShowOffer">Shows the offer, or returns false if the reward would be useless now.</param>
internal sealed class VideoOffer(Func<RewardedSurfaces> getSurface, Func<bool> tryShowOffer)
{
    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Shows the offer as soon as a video is available. Must be called when the menu that contains the offer opens.</summary>
    public void Open()
    {
        ShowIfAvailable();
        Ads.OnVideoLoaded += ShowOffer;
    }

    /// <summary>Shows the offer if a video is available. Call this method when the reward may have become useful.</summary>
    public void ShowIfAvailable()
    {
        if (Ads.CanShowRewardedVideo())
        {
            ShowOffer();
        }
    }

    /// <summary>Stops waiting for a video to become available. Must be called when the menu that contains the offer closes.</summary>
    public void Close() => Ads.OnVideoLoaded -= ShowOffer;

    /// <summary>Plays a video, and rewards the player if they have watched the whole video.</summary>
    /// <param name="giveReward">Called if the player has watched the whole video.</param>
    public void PlayVideo(Action giveReward)
    {
        var adSurface = getSurface();
        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPromptAccept | RewardedAdNotificationType.DidSurfaceClick, adSurface);
        Ads.ShowRewardedVideo(giveReward, adSurface);
    }

    private void ShowOffer()
    {
        if (tryShowOffer())
        {
            Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, getSurface());
        }
    }
}
